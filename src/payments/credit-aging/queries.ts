/*
 * Reads the open invoices and the customers behind them from the local database for the list of
 * debts by age. Both queries run in the caller's transaction, so a caller that passes the same one
 * to both gets lists that fit together.
 */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { type Customer, LEFT_TO_PAY, type OutstandingInvoice } from '../../data/tables/customers.ts';

export type AgedInvoice = Pick<
  OutstandingInvoice,
  'CustomerID' | 'InvoiceType' | 'InvoiceNumber' | 'InvoiceDate' | 'InvoiceDueDate' | 'RemainingVal'
>;

/** Of the salesman's own customers. */
const INVOICES = sql<AgedInvoice>`
  SELECT CustomerID, InvoiceType, InvoiceNumber, InvoiceDate, InvoiceDueDate, ${LEFT_TO_PAY} AS RemainingVal
  FROM bfrdInvoiceAging WHERE ${LEFT_TO_PAY} > 0 AND CustomerID IN (SELECT CustomerID FROM bfrdCustomer)
  ORDER BY InvoiceDueDate, Id`;

export type Debtor = Pick<Customer, 'CustomerID' | 'CustomerNumber' | `CustomerDescLan${1 | 2 | 3 | 4}`>;
/**
 * A row in the aging table is enough here, whatever is left to pay on it, so a debtor can come
 * without an invoice from INVOICES.
 */
const DEBTORS = sql<Debtor>`
  SELECT CustomerID, CustomerNumber, CustomerDescLan1, CustomerDescLan2, CustomerDescLan3, CustomerDescLan4
  FROM bfrdCustomer WHERE CustomerID IN (SELECT CustomerID FROM bfrdInvoiceAging)`;

/** What all customers have left to pay. */
export const getCreditAging = (tx: Transaction) => tx.getData(INVOICES);
export const getDebtors = (tx: Transaction) => tx.getData(DEBTORS);
