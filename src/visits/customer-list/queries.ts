import type { Transaction } from '../../data/database/types.ts';
import { sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { ListedCustomer } from '../customers/ListedCustomer.ts';

/** Everything that the list shows and filters by, in one statement. */
const CUSTOMERS = sql<ListedCustomer>`
  SELECT c.*, NULL AS Distance,
    g.GeoDescLan1, g.GeoDescLan2, g.GeoDescLan3, g.GeoDescLan4,
    p.GeoDescLan1 AS ParentGeoDescLan1, p.GeoDescLan2 AS ParentGeoDescLan2,
    p.GeoDescLan3 AS ParentGeoDescLan3, p.GeoDescLan4 AS ParentGeoDescLan4,
    m.PaymentMethodLan1, m.PaymentMethodLan2, m.PaymentMethodLan3, m.PaymentMethodLan4
  FROM bfrdCustomer c
  LEFT JOIN bfrdGeo g ON g.GeoID = c.GeoID
  LEFT JOIN bfrdGeo p ON p.GeoID = g.GeoParentID
  LEFT JOIN bfrdPaymentMethod m ON m.PaymentMethodID = c.PaymentMethodID`;

export const listedCustomers = (tx: Transaction): Promise<ListedCustomer[]> => tx.getData(CUSTOMERS);

// The printed route ---------------------------------------------------------------------------------------------------

export type RouteLine = Pick<Customer, 'CustomerSequence' | 'CustomerID' | 'CustomerNumber' | 'IsVisited'>;

const ROUTE_LINES = sql<RouteLine>`
  SELECT c.CustomerSequence, c.CustomerID, c.CustomerNumber,
    c.CustomerDescLan1, c.CustomerDescLan2, c.CustomerDescLan3, c.CustomerDescLan4,
    g.GeoDescLan1, g.GeoDescLan2, g.GeoDescLan3, g.GeoDescLan4,
    c.CustomerAddress, c.CustomerMobile, c.IsVisited
  FROM bfrdCustomer c LEFT JOIN bfrdGeo g ON g.GeoID = c.GeoID
  WHERE c.InTodayRoute = 1 ORDER BY c.CustomerSequence, c.Id`;

/** The customers of today's route in the order of their visits, with the columns that the print layout knows. */
export const routeLines = (tx: Transaction): Promise<RouteLine[]> => tx.getData(ROUTE_LINES);
