/**
 * Synchronisations that the company wants: at fixed times of the day, and at named moments of the work.
 *
 * Which one comes next follows from the schedule and from when the last one ran or was skipped. So nothing has to be
 * remembered of one that failed, or that fell due while the device was off: it is due until it has run.
 */
import type { App } from '../../app.ts';
import { addDays, toToday } from '../../base/dates.ts';
import { sql } from '../sql.ts';
import { Scope, type SynchEvent, type SynchSchedule } from '../tables/sync.ts';

const SCHEDULE = sql<SynchSchedule>`SELECT * FROM bfrdSynchSchedule ORDER BY Id`;

export interface ScheduledRun {
  entry: SynchSchedule;
  /** Due since then, or from then on. */
  time: Date;
}

/** The scopes, the one that does most first: of several runs that are due only that one takes place. */
const MOST_FIRST: readonly number[] = [
  Scope.SyncWithMedia,
  Scope.Sync,
  Scope.UploadWithPictures,
  Scope.Upload,
];

export function nextRun(
  entries: readonly SynchSchedule[],
  last: Date,
  now: Date,
  isDayOff: (day: Date) => boolean = () => false,
): ScheduledRun | undefined {
  const runs = entries
    .flatMap((entry) => {
      const time = firstAfter(last, entry.SynchTime, isDayOff);
      return time ? [{ entry, time }] : [];
    })
    .sort((one, other) => one.time.getTime() - other.time.getTime());
  const due = runs.filter(({ time }) => time <= now);
  const rank = ({ entry }: ScheduledRun): number => MOST_FIRST.indexOf(entry.SynchScopeID);
  return due.sort((one, other) => rank(one) - rank(other))[0] ?? runs[0];
}

/** A calendar without a single working day must not keep the app busy. */
const MOST_DAYS = 366;

function firstAfter(last: Date, time: string, isDayOff: (day: Date) => boolean): Date | undefined {
  const [hours, minutes, seconds] = [8, 10, 12].map((from) => Number(time.slice(from, from + 2)));
  for (let days = 0; days < MOST_DAYS; days++) {
    const day = addDays(toToday(last), days);
    const moment = new Date(day);
    moment.setHours(hours!, minutes!, seconds!);
    if (moment > last && !isDayOff(day)) return moment;
  }
  return undefined;
}

/** The scheduled synchronisation that should run now. */
export async function dueRun({ core, data, tolka }: App): Promise<ScheduledRun | undefined> {
  const entries = await data.transaction((tx) => tx.getData(SCHEDULE));
  if (entries.length === 0) return undefined;
  const now = core.getDate();
  const last = core.getDateSetting('lastScheduleDate');
  // A schedule begins with the first look at it, and anew when the clock was ahead then.
  if (!last || last > now) {
    core.setSetting('lastScheduleDate', now);
    return undefined;
  }
  const skipsDaysOff = tolka.getSetting('ScheduledSynchMode', 2) === 0;
  const isDayOff = (day: Date): boolean => skipsDaysOff && tolka.GetNonWorkingDaysInPeriod(day, day) > 0;
  const next = nextRun(entries, last, now, isDayOff);
  return next && next.time <= now ? next : undefined;
}

/** Whether the user is at home and nothing runs. Approvers have no home screen: their one list goes on by itself. */
export function isFree({ core, sync }: App): boolean {
  const code = core.activePanel?.panelCode ?? '';
  const isInPlace = core.hhType === 'KyAC' ? !code.startsWith('core-login') : code.startsWith('tolka-home');
  const isBusy = core.modalPanels.length > 0 || core.messages.mask !== undefined;
  return isInPlace && !isBusy && !sync.isSyncStarted && !sync.isScheduledStarted;
}

// Named moments -------------------------------------------------------------------------------------------------------

/** A mode of events: the company demands this synchronisation, and the work may not go on without it. */
export const MUST_STOP = 3;

export type SyncEventAnswer =
  { ok: true } | { ok: false; message: string; params?: readonly unknown[] | undefined; mode: number };

const EVENT = sql<SynchEvent, [code: string]>`
  SELECT * FROM bfrdSynchEvent WHERE SynchEventCode = ? ORDER BY Id LIMIT 1`;

/** The setting that names a moment whose synchronisation was interrupted. */
const UNFINISHED = 'syncEventConnectionMsg';

/**
 * Asked at a named moment, such as the start of a visit: the company's table says whether it wants a synchronisation then, how
 * much, and whether the work may go on without it.
 */
export async function checkSyncEvent(app: App, code: string, customer?: object): Promise<SyncEventAnswer> {
  const { core, data, sync } = app;
  const event = await data.transaction((tx) => tx.getRecord(EVENT, code));
  if (!event) return { ok: true };
  core.setSetting(UNFINISHED, JSON.stringify({ SynchEventCode: code, customerData: customer }));
  const ended = await sync.runScope(event.SynchScopeID);
  // What the company refuses, no further synchronisation would bring it.
  if (ended.ok) {
    core.setSetting(UNFINISHED, null);
    return { ok: true };
  }
  const { message = 'ManualInterruption', params } = ended;
  const mode = event.SynchEventModeID ?? 0;
  if (mode === MUST_STOP) await core.showMessage('syncEventRequired', params, { because: message });
  return { ok: false, message, params, mode };
}
