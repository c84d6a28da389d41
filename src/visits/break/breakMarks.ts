/**
 * The user's break as the device remembers it. Beginning and end are moments, so that a break goes on whatever becomes of
 * the app, and over midnight.
 */
import type { App } from '../../app.ts';
import { TimeBetween, toDateTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';

export interface Break {
  start: Date;
  expectedEnd: Date;
}

/** How long a break may last, in minutes. */
export const TotalAllowedBreakTime = ({ tolka }: App): number =>
  60 * tolka.getSetting('LunchBreakPeriodInHrs', 0);

export function newBreak(app: App): Break {
  const start = app.core.getDate();
  return { start, expectedEnd: new Date(start.getTime() + TotalAllowedBreakTime(app) * 60_000) };
}

export function runningBreak({ core, menu }: App): Break | undefined {
  const start = core.getDateSetting('BreakStartTime');
  const expectedEnd = core.getDateSetting('BreakExpectedEnd');
  return menu.isOnBreak && start && expectedEnd ? { start, expectedEnd } : undefined;
}

/** One break a day, in the hours that the company allows. */
export function mayStartBreak({ core, tolka }: App): boolean {
  const now = core.getDate();
  const isOwn = core.getSetting('BreakHHUserID') === core.getSetting('HHUserID');
  const lastDay = core.getSetting('BreakStartTime', '').slice(0, 8);
  if (isOwn && lastDay === toDateTolkaString(now)) return false;
  const timeOf = (setting: string): Date | undefined => {
    const second = tolka.getSetting<number>(setting);
    return second === undefined ? undefined : new Date(2000, 0, 1, 0, 0, second);
  };
  return TimeBetween(now, timeOf('AllowedBreakStartTime'), timeOf('AllowedBreakEndTime'));
}

export function markStart({ core }: App, tx: Transaction, { start, expectedEnd }: Break): void {
  tx.setSetting('BreakHHUserID', core.getIntSetting('HHUserID', 0));
  tx.setSetting('BreakStartTime', start);
  tx.setSetting('BreakExpectedEnd', expectedEnd);
  tx.setSetting('BreakStarted', 1);
  tx.setSetting('BreakEnded', 0);
}

export const markEnd = (_app: App, tx: Transaction): void => tx.setSetting('BreakEnded', 1);
