import { CASH_INVOICE } from '../../core/product/money.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import { type Customer, type InvoiceAging, LEFT_TO_PAY } from '../../data/tables/customers.ts';

/** A cash invoice, paid or not. */
export type CashInvoice = Pick<
  Customer,
  | 'CustomerID'
  | 'CustomerNumber'
  | 'CustomerDescLan1'
  | 'CustomerDescLan2'
  | 'CustomerDescLan3'
  | 'CustomerDescLan4'
> &
  Pick<InvoiceAging, 'InvoiceType' | 'InvoiceNumber' | 'InvoiceDate' | 'InvoiceTotalVal'> & {
    InvoiceIsUnpaid: 0 | 1;
    /** Some of it may have been collected. */
    RemainingVal: number;
  };

/** Those that he has made on this device, and others of which something is owed. */
const INVOICES = sql<CashInvoice, [customerId: number, type: number]>`
  SELECT c.CustomerID, c.CustomerNumber, c.CustomerDescLan1, c.CustomerDescLan2, c.CustomerDescLan3, c.CustomerDescLan4,
    i.InvoiceType, i.InvoiceNumber, i.InvoiceDate, i.InvoiceTotalVal, i.RemainingVal, i.RemainingVal > 0 AS InvoiceIsUnpaid
  FROM (
    SELECT h.CustomerID, h.InvoiceType, h.InvoiceNumber, h.InvoiceDate, h.InvoiceTotalVal,
      coalesce((SELECT ${LEFT_TO_PAY} FROM bfrdInvoiceAging d WHERE d.CustomerID = h.CustomerID
        AND d.InvoiceType = h.InvoiceType AND d.InvoiceNumber = h.InvoiceNumber), 0) AS RemainingVal
    FROM bfruInvoiceHeader h WHERE h.InvoiceStatusID = 'A' AND h.InvoiceTotalVal > 0 AND ${isOwn('h.')}
    UNION ALL
    SELECT CustomerID, InvoiceType, InvoiceNumber, InvoiceDate, InvoiceTotalVal, ${LEFT_TO_PAY} FROM bfrdInvoiceAging d
    WHERE ${LEFT_TO_PAY} > 0 AND NOT EXISTS (
      SELECT 1 FROM bfruInvoiceHeader h WHERE h.InvoiceType = d.InvoiceType AND h.InvoiceNumber = d.InvoiceNumber AND ${isOwn('h.')})
  ) i JOIN bfrdCustomer c ON c.CustomerID = i.CustomerID
  WHERE ?1 IN (0, i.CustomerID) AND i.InvoiceType = ?2
  ORDER BY i.InvoiceDate DESC`;

/** The newest first: of one customer, or with 0 of everybody. */
export const getInvoicesStore = (tx: Transaction, customerId: number): Promise<CashInvoice[]> =>
  tx.getData(INVOICES, customerId, CASH_INVOICE);
