import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { InactiveCustomer } from '../../data/tables/customers.ts';

const INACTIVE_CUSTOMERS = sql<InactiveCustomer>`
  SELECT CustomerID, CustomerNumber, CustomerDescLan1, CustomerDescLan2, CustomerDescLan3, CustomerDescLan4,
    Latitude, Longitude
  FROM bfrdCustomerInactive ORDER BY Id`;
const PRINTED_CUSTOMERS = sql<InactiveCustomer>`
  SELECT * FROM bfrdCustomerInactive ORDER BY CustomerDescLan1, CustomerNumber`;

export const inactiveCustomers = (tx: Transaction) => tx.getData(INACTIVE_CUSTOMERS);
/** These customers with every column that the company has given them, for its print layout. */
export const printedCustomers = (tx: Transaction) => tx.getData(PRINTED_CUSTOMERS);
