/** The route of the day: in the device's settings, and in what the customers say of themselves. */
import type { App } from '../../app.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { toInt } from '../utils/numbers.ts';
import {
  FORGET_EARLIER_VISITS,
  MARK_VISITED_CUSTOMERS,
  PLAN_CUSTOMERS_OF_DAY,
  ROUTES_OF_DAY,
} from './queries.ts';

export interface DayRoutes {
  /** The first route of today; 0 when none is planned. */
  today: number;
  /** The route in which the customer is to be visited today; 0 outside all of them. */
  customer: number;
}

export async function getRoute({ core }: App, tx: Transaction, customerId: number): Promise<DayRoutes> {
  const routes = await tx.getData(ROUTES_OF_DAY, toInt(core.getDate()));
  const own = routes.find((route) => route.CustomerID === customerId);
  return { today: routes[0]?.RouteID ?? 0, customer: own?.RouteID ?? 0 };
}

/** The journey follows the salesman's own route where he has a fixed one, else the one planned for today. */
export async function setRoute(app: App, tx: Transaction): Promise<void> {
  const { today } = await getRoute(app, tx, 0);
  const owner = await app.tolka.getOwner(tx);
  tx.setSetting('TodayRouteID', today);
  tx.setSetting('RouteID', owner?.SmartRouteID || today);
}

export async function updateCustomerRouteAfterSync({ core }: App, tx: Transaction): Promise<void> {
  await tx.executeSql(PLAN_CUSTOMERS_OF_DAY.text, [toInt(core.getDate())]);
}

export async function updateUnvisitedCustomers({ core }: App, tx: Transaction): Promise<void> {
  await tx.executeSql(MARK_VISITED_CUSTOMERS.text, [toDateTolkaString(core.getDate())]);
}

/**
 * A device that has not synchronised today still has the customers of an earlier day. The company's plan, which reaches
 * ahead, tells who is on today's route; nobody there has been visited.
 */
export async function planToday(app: App, tx: Transaction): Promise<void> {
  const today = toDateTolkaString(app.core.getDate());
  if (app.core.getSetting('lastSync', '') >= today) return;
  await tx.executeSql(FORGET_EARLIER_VISITS.text, [today]);
  await updateCustomerRouteAfterSync(app, tx);
  await setRoute(app, tx);
}
