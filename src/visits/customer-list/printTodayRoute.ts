/** Today's route on paper. */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { planned } from '../../base/planned.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Owner } from '../../data/tables/owner.ts';
import { type RouteLine, routeLines } from './queries.ts';

/**
 * The same number as ROUTE_LAYOUT in the controller.
 */
const LAYOUT = 15;

/** The print screen asks for it when it is done, whether something came out or not. */
type OnPrinted = (tx: Transaction, isPrinted: boolean) => Promise<unknown>;

/**
 * Reads everything in one transaction before the print screen opens. A failed read becomes
 * undefined and ends with one message; data with an empty part ends with another.
 */
export async function printTodayRoute(app: App): Promise<void> {
  const { action, core, data } = app;
  const printData = await data.transaction((tx) => routeData(app, tx)).catch(() => undefined);
  if (!printData) return core.showMessage('InvalidPrint');
  // Header and lines must both have rows. A route of 0 customers still yields a header with a
  // total of 0, but its empty detail stops the print here.
  if (Object.values(printData).some((rows) => rows.length === 0)) return core.showMessage('InvalidPrintData');

  // Runs only when the print screen calls it, in the transaction that screen passes, not the one
  // the route was read in.
  const callback: OnPrinted = (tx, isPrinted) =>
    action.PrintAction(tx, action.prints.todaysRoute, 1, isPrinted, 0, 0, '', core.getDate());
  await core.addPanel(planned('core-print'), { LayoutDocID: LAYOUT, printData, callback });
}

async function routeData({ core, tolka }: App, tx: Transaction) {
  const TodayRouteDetail = await routeLines(tx);
  const owner = await tolka.getOwner(tx);
  // Without an owner the header is an empty list, which printTodayRoute refuses.
  return {
    TodayRouteHeader: owner ? [header(owner, TodayRouteDetail, core.getDate())] : [],
    TodayRouteDetail,
  };
}

const header = (owner: Owner, route: readonly RouteLine[], now: Date) => ({
  OwnerName: owner.OwnerDescLan1,
  OwnerDescLan1: owner.OwnerDescLan1,
  OwnerDescLan2: owner.OwnerDescLan2,
  OwnerDescLan3: owner.OwnerDescLan3,
  OwnerDescLan4: owner.OwnerDescLan4,
  SupervisorName: owner.SupervisorNameLan1,
  SupervisorNameLan1: owner.SupervisorNameLan1,
  SupervisorNameLan2: owner.SupervisorNameLan2,
  SupervisorNameLan3: owner.SupervisorNameLan3,
  SupervisorNameLan4: owner.SupervisorNameLan4,
  PrintDate: toTolkaString(now),
  TotalTodayCustomer: route.length,
});
