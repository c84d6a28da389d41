/** The route of the day, in the device's settings and in what the customers say of themselves, and the van that drives it. */
import type { App } from '../../app.ts';
import { dayNumber, toDateTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import {
  FORGET_EARLIER_VISITS,
  MARK_VISITED_CUSTOMERS,
  OWNER_VANS,
  PLAN_CUSTOMERS_OF_DAY,
  ROUTES_OF_DAY,
  SPEED_METER,
} from './queries.ts';

export interface DayRoutes {
  /** The first route of today; 0 when none is planned. */
  today: number;
  /** The route in which the customer is to be visited today; 0 outside all of them. */
  customer: number;
}

/** Today's routes. */
export async function getRoute({ core }: App, tx: Transaction, customerId: number): Promise<DayRoutes> {
  const routes = await tx.getData(ROUTES_OF_DAY, dayNumber(core.getDate()));
  const own = routes.find((route) => route.CustomerID === customerId);
  return { today: routes[0]?.RouteID ?? 0, customer: own?.RouteID ?? 0 };
}

/** Sets the route that the journey follows: the salesman's own route where he has a fixed one, else the one planned for today. */
export async function setRoute(app: App, tx: Transaction): Promise<void> {
  const { today } = await getRoute(app, tx, 0);
  const owner = await app.tolka.getOwner(tx);
  tx.setSetting('TodayRouteID', today);
  tx.setSetting('RouteID', owner?.SmartRouteID || today);
}

/** Tells the customers whether they are on today's route. */
export async function updateCustomerRouteAfterSync({ core }: App, tx: Transaction): Promise<void> {
  await tx.executeSql(PLAN_CUSTOMERS_OF_DAY.text, [dayNumber(core.getDate())]);
}

/** Tells customers who were visited today that they were. */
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

// The van -------------------------------------------------------------------------------------------------------------

const NO_VAN = -1;
/** Values of the setting `ReadVanBarcodeMode`. In the others the van stays as it is. */
const SCANNED_LATER = 1;
const DEFAULT_VAN = [2, 4];

/** Chooses the van. */
export async function setVanSetting({ tolka }: App, tx: Transaction): Promise<void> {
  const van = await tx.getRecord(OWNER_VANS);
  const mode = tolka.getSetting('ReadVanBarcodeMode', 0);
  if (!van || mode === SCANNED_LATER) tx.setSetting('VanID', NO_VAN);
  else if (DEFAULT_VAN.includes(mode)) {
    tx.setSetting('VanID', van.VanID);
    await tolka.setPreviousSpeedMeter(tx, van.VanID);
  }
}

/** Notes the last reading of its odometer. */
export async function setPreviousSpeedMeter(tx: Transaction, vanId: number): Promise<void> {
  if (vanId === NO_VAN) return;
  const reading = await tx.getRecord(SPEED_METER, vanId);
  if (reading) tx.setSetting('PreviousSpeedMeter', reading.SpeedMeter);
}

export interface VanSize {
  CurrentVanSize: number;
  CurrentVanValue: number;
}

/** What has no price of its own is worth nothing here. */
const VAN_SIZE = sql<VanSize, [classId: number]>`
  SELECT COALESCE(SUM(q.OwnerItemQty * i.ItemSize), 0) AS CurrentVanSize,
    COALESCE(SUM(q.OwnerItemQty * MAX(p.PListSellPrice1, 0)), 0) AS CurrentVanValue
  FROM bfrdOwnerItemQty q JOIN bfrdItem i ON i.ItemID = q.ItemID AND i.ItemIsService = 0
  JOIN bfrdPriceList p ON p.ItemID = q.ItemID AND p.ClassID = ?`;

/** How much room the goods in the van take, and what they are worth by the company's price class for that. */
export const getCurrentVanSize = async ({ tolka }: App, tx: Transaction): Promise<VanSize> =>
  (await tx.getRecord(VAN_SIZE, tolka.getSetting('VanStockValClass', 0)))!;
