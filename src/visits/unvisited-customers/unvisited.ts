/**
 * Who was to be visited and was not, as it is looked at when a journey ends. That accounts for its day and for the days of the
 * plan since the last one that did: nobody is forgotten because the salesman was ill.
 */
import type { App } from '../../app.ts';
import { addDays, dayNumber, toDateTolkaString, toTolkaDate } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { getACTransaction, getReasonUseAC } from '../../ui/access-card/queries.ts';
import { ReasonChoice } from '../../ui/access-card/ReasonChoice.ts';

/**
 * The access-card operation that keeps the reasons for unvisited customers, and its number, which is the same in every
 * company.
 */
export const UNVISITED = { code: 'ENDJRNYUNVISIT', id: 19 };

type Named = 'CustomerID' | 'CustomerNumber' | 'CustomerNumberInt' | `CustomerDescLan${1 | 2 | 3 | 4}`;

/** A customer on one day of the plan, as the number yyyyMMdd. */
export type UnvisitedCustomer = Pick<Customer, Named> & { RouteDate: number };

/**
 * Who was left out. Companies without a plan only say who is on today's route. Who was visited on a later day is not left out.
 */
const LEFT_OUT = sql<UnvisitedCustomer, [after: number, day: number]>`
  WITH Planned AS (
    SELECT RouteDate, CustomerID, CustomerSequence FROM bfrdRoute WHERE RouteDate > ?1 AND RouteDate <= ?2
    UNION ALL
    SELECT ?2, CustomerID, CustomerSequence FROM bfrdCustomer
    WHERE InTodayRoute = 1 AND ?1 < ?2 AND NOT EXISTS (SELECT 1 FROM bfrdRoute)
  )
  SELECT c.CustomerID, c.CustomerNumber, c.CustomerNumberInt,
    c.CustomerDescLan1, c.CustomerDescLan2, c.CustomerDescLan3, c.CustomerDescLan4, p.RouteDate
  FROM Planned p JOIN bfrdCustomer c ON c.CustomerID = p.CustomerID
  WHERE coalesce(substr(c._LastVisitDate, 1, 8), '') < CAST(p.RouteDate AS TEXT)
  GROUP BY p.RouteDate, c.CustomerID
  ORDER BY p.RouteDate, p.CustomerSequence`;

/** The day of the running journey is that on which it began. */
const journeyDay = ({ core }: App): Date => core.getDateSetting('LastSJAction', core.getDate());

export async function getUnVisitedRoutedCustomers(app: App, tx: Transaction): Promise<UnvisitedCustomer[]> {
  const day = journeyDay(app);
  const accountedFor = app.core.getIntSetting('AccountedRouteDate', dayNumber(addDays(day, -1)));
  const customers = await tx.getData(LEFT_OUT, accountedFor, dayNumber(day));
  return customers.filter(({ RouteDate }) => !app.tolka.isHoliday(toTolkaDate(`${RouteDate}000000000`)));
}

const REASONS_SINCE = sql<{ HaveAcReason: number }, [operation: number, from: string]>`
  SELECT COUNT(*) AS HaveAcReason FROM bfruACReason WHERE ACTransID = ? AND ACReasonDate >= ? AND ${isOwn()}`;

/**
 * Whether the company wants reasons that were not given today. One that demands them and offers none must not keep its
 * salesmen on the road.
 */
export async function mustExplain(app: App, tx: Transaction): Promise<boolean> {
  const { tolka } = app;
  if (tolka.getSetting('UnvisitedReasonMode') === undefined) return false;
  const given = await tx.getRecord(REASONS_SINCE, UNVISITED.id, toDateTolkaString(journeyDay(app)));
  if (given?.HaveAcReason) return false;
  const offered = await getReasonUseAC(tx, UNVISITED.id);
  const isPossible = new ReasonChoice(offered, tolka.getSetting('HHEntryReasonsMode', 0)).isPossible;
  return isPossible && (await getACTransaction(tx, UNVISITED.code)) !== undefined;
}

const VISITED = sql<{ VisitedCustomers: number }>`
  SELECT COUNT(*) AS VisitedCustomers FROM bfrdCustomer WHERE IsVisited = 1`;

export const getVisitedCustomer = async (tx: Transaction): Promise<number> =>
  (await tx.getRecord(VISITED))?.VisitedCustomers ?? 0;

/** Notes, with the end of a journey, that what was left out until then has been explained. */
export const markAccountedFor = (app: App, tx: Transaction): void =>
  tx.setSetting('AccountedRouteDate', dayNumber(journeyDay(app)));
