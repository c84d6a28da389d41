/**
 * How long the user has worked today, how much of that he was between customers, and how long he has been in this shop: by his log
 * of the day, in whole minutes.
 */
import { diffMinutes, type Moment, toDateTolkaString, toToday, toTolkaDate } from '../base/dates.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import type { UserLog } from '../data/tables/activityLog.ts';
import type { HomeController } from './HomeController.ts';

export interface WorkTimes {
  working: number;
  travelling: number;
}

type Step = Pick<UserLog, 'HHActionID' | 'HHLogDate'>;

/** What begins and what ends it. */
const JOURNEY = [11, 33] as const;
const VISIT = [13, 28] as const;

const LOG_OF_DAY = sql<Step, [user: number, from: string, before: string]>`
  SELECT HHActionID, HHLogDate FROM bfruHHUserLog
  WHERE HHActionID IN (11, 13, 28, 33) AND HHUserID = ? AND HHLogDate BETWEEN ? AND ? ORDER BY HHLogDate, HHLogSerial`;
const VISIT_BEGIN = sql<Pick<Step, 'HHLogDate'>, [visit: number]>`
  SELECT HHLogDate FROM bfruHHUserLog WHERE HHActionID = 13 AND HHLogSerial = ? ORDER BY Id DESC`;

/** Nothing on a day without a journey. */
export async function readWorkTimes(
  { core }: HomeController,
  tx: Transaction,
): Promise<WorkTimes | undefined> {
  const now = core.getDate();
  const day = toDateTolkaString(now);
  const log = await tx.getData(LOG_OF_DAY, core.getIntSetting('HHUserID', 0), day, `${day}~`);
  return workTimes(log, core.getIntSetting('LogJourneyID', 0) === 0 ? undefined : now);
}

/** The minutes of the open visit. Nothing between visits. */
export async function readShopTime({ core }: HomeController, tx: Transaction): Promise<number | undefined> {
  const visit = core.getIntSetting('LogVisitID', 0);
  const begin = core.getIntSetting('VisitCustomerID', 0) !== 0 && (await tx.getRecord(VISIT_BEGIN, visit));
  return begin ? minutesBetween(begin.HHLogDate, core.getDate()) : undefined;
}

/** By a log in the order of its times, with the present moment while a journey runs. */
export function workTimes(log: readonly Step[], now?: Date): WorkTimes | undefined {
  const hasStarted = log.some(({ HHActionID }) => HHActionID === JOURNEY[0]);
  if (log.length === 0 || (now && !hasStarted)) return undefined;
  const working = minutesOf(log, JOURNEY, now);
  // A visit may have begun before the journey.
  return { working, travelling: Math.max(0, working - minutesOf(log, VISIT, now)) };
}

/** What was begun the day before counts from midnight. What has no end counts until now, or not at all. */
function minutesOf(log: readonly Step[], [begins, ends]: readonly [number, number], now?: Date): number {
  const steps = log.filter(({ HHActionID }) => HHActionID === begins || HHActionID === ends);
  const first = toTolkaDate(steps[0]?.HHLogDate);
  let begun: Moment = first && toToday(first);
  let minutes = 0;
  for (const { HHActionID, HHLogDate } of steps) {
    if (HHActionID === ends && begun) minutes += minutesBetween(begun, HHLogDate);
    begun = HHActionID === begins ? HHLogDate : undefined;
  }
  return begun && now ? minutes + minutesBetween(begun, now) : minutes;
}

/** A clock that was set back in between tells nothing. */
export const minutesBetween = (begin: Moment, end: Moment): number => Math.max(0, diffMinutes(end, begin));
