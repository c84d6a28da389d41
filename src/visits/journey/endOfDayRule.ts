/**
 * A day that has not been closed with the company comes before any new work, where the company demands it. Asked at the
 * start of a journey, before a visit and after it.
 */
import './texts.ts';
import type { App } from '../../app.ts';
import { toDateTolkaString } from '../../base/dates.ts';

/** True when the salesman must close his day first, which he has been told. */
export async function mustEndDay(app: App): Promise<boolean> {
  if (!isDayLeftOpen(app)) return false;
  app.tolka.MustEndJourney = 1;
  await app.core.showMessage('MustDoEODSynch');
  return true;
}

function isDayLeftOpen({ core, tolka }: App): boolean {
  if (tolka.getSetting('HHEndOfDayPolicy', 0) <= 0 || core.getSetting('DateIsChanged') !== '1') return false;
  const lastClosed = core.getSetting('LastEODSync');
  const lastStarted = core.getSetting('LastSJAction');
  if (!lastClosed) return true;
  if (!lastStarted || lastClosed >= lastStarted) return false;
  return lastStarted.slice(0, 8) !== toDateTolkaString(core.getDate());
}
