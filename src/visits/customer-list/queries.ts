import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';

export type RouteLine = Pick<Customer, 'CustomerSequence' | 'CustomerID' | 'CustomerNumber' | 'IsVisited'>;

const ROUTE_LINES = sql<RouteLine>`
  SELECT c.CustomerSequence, c.CustomerID, c.CustomerNumber,
    c.CustomerDescLan1, c.CustomerDescLan2, c.CustomerDescLan3, c.CustomerDescLan4,
    g.GeoDescLan1, g.GeoDescLan2, g.GeoDescLan3, g.GeoDescLan4,
    c.CustomerAddress, c.CustomerMobile1, c.IsVisited
  FROM bfrdCustomer c LEFT JOIN bfrdGeo g ON g.GeoID = c.GeoID
  WHERE c.InTodayRoute = 1 ORDER BY c.CustomerSequence, c.Id`;

/** The customers of today's route in the order of their visits, with the columns that the print layout knows. */
export const routeLines = (tx: Transaction): Promise<RouteLine[]> => tx.getData(ROUTE_LINES);
