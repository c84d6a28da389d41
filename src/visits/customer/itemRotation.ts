/** The goods at a customer's locations are turned round now and then, so that the oldest are sold first. */
import type { App } from '../../app.ts';
import { diffDays, toTolkaDate } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { locationRotations } from './queries.ts';

/** Whether this should have happened by now at one of the locations. */
export async function isRotationDue(
  { core, tolka }: App,
  tx: Transaction,
  customerId: number,
): Promise<boolean> {
  const usualPeriod = tolka.getSetting('DefLocRotationPeriod', 0);
  return (await locationRotations(tx, customerId)).some((location) => {
    const last = toTolkaDate(location.LocationLastRotationDate);
    return !last || diffDays(core.getDate(), last) > (location.LocationRotationPeriodInDays ?? usualPeriod);
  });
}
