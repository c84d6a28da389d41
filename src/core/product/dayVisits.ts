/** Whom a salesman was to visit today, whom he has visited, and who of them has bought. Each customer counts once, however often he was visited. */
import type { App } from '../../app.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { wholePercent } from '../utils/numbers.ts';
import { IS_SOLD } from './countedSales.ts';
import { readCounters } from './dayCounters.ts';

/** Numbers of customers, on the route and beside it. */
export interface Visits {
  planned: number;
  inRoute: number;
  outRoute: number;
  soldInRoute: number;
  soldOutRoute: number;
}

/** Orders count as sales: who takes them sells nothing else. Visits of yesterday stand there until the next journey begins. */
const VISITED = sql<Omit<Visits, 'planned'>, [day: string]>`
  WITH Buyer AS (
    SELECT CustomerID FROM bfruInvoiceHeader h
      WHERE InvoiceFiscDate LIKE ?1 || '%' AND InvoiceStatusID <> 'C' AND ${IS_SOLD}
    UNION SELECT CustomerID FROM bfruOrderHeader
      WHERE OrderFiscDate LIKE ?1 || '%' AND OrderStatusID <> 'C' AND OrderType = 1)
  SELECT COUNT(*) FILTER (WHERE InTodayRoute = 1) AS inRoute, COUNT(*) FILTER (WHERE InTodayRoute = 0) AS outRoute,
    COUNT(*) FILTER (WHERE InTodayRoute = 1 AND CustomerID IN Buyer) AS soldInRoute,
    COUNT(*) FILTER (WHERE InTodayRoute = 0 AND CustomerID IN Buyer) AS soldOutRoute
  FROM bfrdCustomer WHERE IsVisited = 1 AND coalesce(_LastVisitDate, ?1) >= ?1`;

export async function readVisits({ core, utils }: App, tx: Transaction): Promise<Visits> {
  const day = toDateTolkaString(utils.toFiscDate(core.getDate()));
  const { InRouteCustomersPerDay: planned = 0 } = await readCounters(tx, ['InRouteCustomersPerDay']);
  return { planned, ...(await tx.getRecord(VISITED, day))! };
}

/** The same of a merchandiser. What is worth a visit to her is for the company to say. */
export async function readShopVisits(app: App, tx: Transaction): Promise<Visits> {
  const visits = await readVisits(app, tx);
  const { InRouteVisitedProductiveCustomersPerDay: productive = 0 } = await readCounters(tx, [
    'InRouteVisitedProductiveCustomersPerDay',
  ]);
  return { ...visits, soldInRoute: Math.max(visits.soldInRoute, productive) };
}

/** How much of the route was visited and has bought, and how many of the visits there were worth it: in percent. */
export const routeRates = ({ inRoute, planned, soldInRoute }: Visits) => ({
  coverage: wholePercent(inRoute, planned),
  productivity: wholePercent(soldInRoute, planned),
  efficiency: wholePercent(soldInRoute, inRoute),
});
