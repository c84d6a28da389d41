import type { InLanguages } from '../../base/names.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Customer, InactiveCustomer } from '../../data/tables/customers.ts';
import type { CustomerLastVoucher } from '../../data/tables/visits.ts';

export type KnownCustomer = Customer &
  InLanguages<'GeoDesc'> &
  InLanguages<'PaymentMethod'> &
  InLanguages<'PaymentTermDesc'>;

const CUSTOMER = sql<KnownCustomer, [customerId: number]>`
  SELECT c.*, g.GeoDescLan1, g.GeoDescLan2, g.GeoDescLan3, g.GeoDescLan4,
    m.PaymentMethodLan1, m.PaymentMethodLan2, m.PaymentMethodLan3, m.PaymentMethodLan4,
    t.PaymentTermDescLan1, t.PaymentTermDescLan2, t.PaymentTermDescLan3, t.PaymentTermDescLan4
  FROM bfrdCustomer c
  LEFT JOIN bfrdGeo g ON g.GeoID = c.GeoID
  LEFT JOIN bfrdPaymentMethod m ON m.PaymentMethodID = c.PaymentMethodID
  LEFT JOIN bfrdPaymentTerm t ON t.PaymentTermID = c.PaymentTermID
  WHERE c.CustomerID = ?`;
const INACTIVE_CUSTOMER = sql<InactiveCustomer, [customerId: number]>`
  SELECT * FROM bfrdCustomerInactive WHERE CustomerID = ?`;

export const getKnownCustomer = (tx: Transaction, customerId: number) => tx.getRecord(CUSTOMER, customerId);
export const getInactiveCustomer = (tx: Transaction, customerId: number) =>
  tx.getRecord(INACTIVE_CUSTOMER, customerId);

const LAST_VOUCHERS = sql<CustomerLastVoucher, [customerId: number]>`
  SELECT * FROM bfrdCustomerLastVoucher WHERE CustomerID = ? ORDER BY VouDate`;

export const getLastVoucher = (tx: Transaction, customerId: number) => tx.getData(LAST_VOUCHERS, customerId);
