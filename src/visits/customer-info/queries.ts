import type { Transaction } from '../../data/database/types.ts';
import { sql } from '../../data/sql.ts';
import type { Customer, InactiveCustomer } from '../../data/tables/customers.ts';
import type { CustomerLastVoucher } from '../../data/tables/visits.ts';

type InLanguages<Prefix extends string> = { [Name in `${Prefix}Lan${1 | 2 | 3 | 4}`]: string | null };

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

export const getCustomer = (tx: Transaction, customerId: number) => tx.getRecord(CUSTOMER, customerId);
export const getInactiveCustomer = (tx: Transaction, customerId: number) =>
  tx.getRecord(INACTIVE_CUSTOMER, customerId);

/** What the documents on this device add to his balance, as long as the company does not have them. */
const IN_PROCESS = sql<{ CustomerInProcessBalance: number }, [customerId: number]>`
  SELECT
    (SELECT coalesce(sum(InvoiceTotalVal), 0) FROM bfruInvoiceHeader
      WHERE CustomerID = ?1 AND InvoiceStatusID <> 'C' AND _IsUploaded IS NOT 1)
    - (SELECT coalesce(sum(ReturnTotalVal), 0) FROM bfruReturnHeader
      WHERE CustomerID = ?1 AND ReturnStatusID <> 'C' AND _IsUploaded IS NOT 1)
    - (SELECT coalesce(sum(ReceiptTotalVal), 0) FROM bfruReceiptHeader
      WHERE CustomerID = ?1 AND ReceiptStatusID <> 'C' AND _IsUploaded IS NOT 1)
    AS CustomerInProcessBalance`;

export const getCustomerInProcessBalance = async (tx: Transaction, customerId: number): Promise<number> =>
  (await tx.getRecord(IN_PROCESS, customerId))?.CustomerInProcessBalance ?? 0;

const LAST_VOUCHERS = sql<CustomerLastVoucher, [customerId: number]>`
  SELECT * FROM bfrdCustomerLastVoucher WHERE CustomerID = ? ORDER BY VouDate`;

export const getLastVoucher = (tx: Transaction, customerId: number) => tx.getData(LAST_VOUCHERS, customerId);
