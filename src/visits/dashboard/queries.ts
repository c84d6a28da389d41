import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';

const PLANNED_CUSTOMERS = sql<{ RouteDate: number; Customers: number }, [after: number, upTo: number]>`
  SELECT RouteDate, COUNT(*) AS Customers FROM bfrdRoute WHERE RouteDate > ? AND RouteDate <= ? GROUP BY RouteDate`;
const RESET = sql<never, [key: string]>`UPDATE bfrdDashboard SET DashboardValue = '0' WHERE DashboardKey = ?`;
const RESET_ORDERS = sql<never>`UPDATE bfrdCustomer SET TodayOutstandingOrdersValue = 0`;
const RESET_SCORES = sql<never>`UPDATE bfrdScoreCardScoreElementKPI SET ScoreFactor = 0`;

/** How many customers were planned on each day after the first one given, up to the last. Days are numbers yyyyMMdd. */
export const plannedCustomers = (tx: Transaction, after: number, upTo: number) =>
  tx.getData(PLANNED_CUSTOMERS, after, upTo);

export const resetCounters = (tx: Transaction, keys: readonly string[]) =>
  tx.executeEach(
    RESET.text,
    keys.map((key) => [key]),
  );

export async function resetDayOfCustomers(tx: Transaction): Promise<void> {
  await tx.executeSql(RESET_ORDERS.text);
  await tx.executeSql(RESET_SCORES.text);
}
