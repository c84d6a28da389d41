import type { InLanguages } from '../../base/names.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';

/** The columns that lists show of a customer, search and order him by. Thousands are read at once, so each has its price. */
const COLUMNS = [
  'CustomerID',
  'CustomerNumber',
  'CustomerNumberInt',
  'CustomerRefNo',
  'CustomerDescLan1',
  'CustomerDescLan2',
  'CustomerDescLan3',
  'CustomerDescLan4',
  'CustomerBarcode',
  'Latitude',
  'Longitude',
  'InTodayRoute',
  'IsVisited',
  '_LastVisitDate',
  'CustomerSequence',
  'TaskCreationDate',
  'TaskScheduleDate',
  'IsOrderDelivery',
  'IsGiftOrderDelivery',
  'PendingReturnRequestCount',
  'IsConfirmed',
  'IsStandby',
  'OutstandingOrdersValue',
] as const satisfies (keyof Customer)[];

/** A customer as lists show him. */
export type ListedCustomer = Pick<Customer, (typeof COLUMNS)[number]> &
  InLanguages<'GeoDesc'> &
  InLanguages<'ParentGeoDesc'> &
  InLanguages<'PaymentMethod'> & {
    /** Metres from the salesman; nothing where either position is unknown. */
    Distance: number | null;
  };

export const CUSTOMERS = sql<ListedCustomer>`
  SELECT ${COLUMNS.map((name) => `c.${name}`).join(', ')}, NULL AS Distance,
    g.GeoDescLan1, g.GeoDescLan2, g.GeoDescLan3, g.GeoDescLan4,
    p.GeoDescLan1 AS ParentGeoDescLan1, p.GeoDescLan2 AS ParentGeoDescLan2,
    p.GeoDescLan3 AS ParentGeoDescLan3, p.GeoDescLan4 AS ParentGeoDescLan4,
    m.PaymentMethodLan1, m.PaymentMethodLan2, m.PaymentMethodLan3, m.PaymentMethodLan4
  FROM bfrdCustomer c
  LEFT JOIN bfrdGeo g ON g.GeoID = c.GeoID
  LEFT JOIN bfrdGeo p ON p.GeoID = g.GeoParentID
  LEFT JOIN bfrdPaymentMethod m ON m.PaymentMethodID = c.PaymentMethodID`;

export const listedCustomers = (tx: Transaction): Promise<ListedCustomer[]> => tx.getData(CUSTOMERS);
