/*
 * Reads today's route from the device's database and shapes it for printing. One query gives the
 * lines, the owner gives the header, and both are read in the caller's transaction. The result has
 * the two names that the controller lists as needed.
 */
import type { App } from '../../app.ts';
import { namesFrom } from '../../base/names.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';

type RouteLine = Pick<Customer, 'CustomerSequence' | 'CustomerID' | 'CustomerNumber' | 'IsVisited'>;

/**
 * The left join keeps a customer whose area is unknown, with empty area names. Customers with the
 * same sequence number follow their Id, so the order stays the same from print to print.
 */
const ROUTE_LINES = sql<RouteLine>`
  SELECT c.CustomerSequence, c.CustomerID, c.CustomerNumber,
    c.CustomerDescLan1, c.CustomerDescLan2, c.CustomerDescLan3, c.CustomerDescLan4,
    g.GeoDescLan1, g.GeoDescLan2, g.GeoDescLan3, g.GeoDescLan4,
    c.CustomerAddress, c.CustomerMobile1, c.IsVisited
  FROM bfrdCustomer c LEFT JOIN bfrdGeo g ON g.GeoID = c.GeoID
  WHERE c.InTodayRoute = 1 ORDER BY c.CustomerSequence, c.Id`;

/** Today's route as the print layout knows it: whose it is, and the customers in the order of their visits. */
export async function printedRoute({ core, tolka }: App, tx: Transaction) {
  const lines = await tx.getData(ROUTE_LINES);
  const owner = await tolka.getOwner(tx);
  const header = owner && {
    OwnerName: owner.OwnerDescLan1,
    ...namesFrom(owner, 'OwnerDesc'),
    SupervisorName: owner.SupervisorNameLan1,
    ...namesFrom(owner, 'SupervisorName'),
    PrintDate: core.getDate(),
    TotalTodayCustomer: lines.length,
  };
  // A missing owner gives an empty header list, not a list holding undefined.
  return { TodayRouteHeader: header ? [header] : [], TodayRouteDetail: lines };
}
