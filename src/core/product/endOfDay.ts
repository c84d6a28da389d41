/** Where somebody stands with closing his day at the company. */
import type { App } from '../../app.ts';
import { toDateTolkaString } from '../../base/dates.ts';

/** He has worked on an earlier day that the company wants closed before he goes on. */
export function isDayLeftOpen({ core, tolka }: App): boolean {
  if (tolka.getSetting('HHEndOfDayPolicy', 0) <= 0 || core.getSetting('DateIsChanged') !== '1') return false;
  const lastClosed = core.getSetting('LastEODSync');
  const lastStarted = core.getSetting('LastSJAction');
  if (!lastClosed) return true;
  if (!lastStarted || lastClosed >= lastStarted) return false;
  return lastStarted.slice(0, 8) !== toDateTolkaString(core.getDate());
}

/** He has been on the road today, and not only come back to fill up his van. */
export const hasTravelled = ({ core }: App): boolean =>
  core.getSetting('LastSJAction', '').startsWith(toDateTolkaString(core.getDate())) &&
  core.getIntSetting('IsReplenishment', 0) !== 1;

/** After his last journey of today he has closed the day. */
export const isDayClosed = (app: App): boolean =>
  hasTravelled(app) && app.core.getSetting('LastEODSync', '') >= app.core.getSetting('LastSJAction', '');
