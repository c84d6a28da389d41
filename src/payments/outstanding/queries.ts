import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { type Customer, type InvoiceAging, LEFT_TO_PAY } from '../../data/tables/customers.ts';

/** Whose invoice it is. */
type Debtor = Pick<
  Customer,
  | 'CustomerID'
  | 'CustomerNumber'
  | 'CustomerDescLan1'
  | 'CustomerDescLan2'
  | 'CustomerDescLan3'
  | 'CustomerDescLan4'
  | 'InTodayRoute'
>;

/** An invoice in the list. There are tens of thousands in a large company, so each column has its price. */
export type ListedInvoice = Debtor &
  Pick<
    InvoiceAging,
    | 'InvoiceType'
    | 'InvoiceNumber'
    | 'InvoiceDate'
    | 'InvoiceDueDate'
    | 'InvoiceNearDueDate'
    | 'LineOfBusinessID'
  > & {
    /** What is left to pay; of one in process, what was paid with money that has not arrived yet. */
    RemainingVal: number;
  };

const OF_CUSTOMER = `c.CustomerNumber, c.CustomerDescLan1, c.CustomerDescLan2, c.CustomerDescLan3, c.CustomerDescLan4, c.InTodayRoute`;

/** Everybody's, or one customer's. The index of the customers brings them in their order. */
export const OPEN_INVOICES = sql<ListedInvoice, [customerId: number]>`
  SELECT i.CustomerID, ${OF_CUSTOMER}, i.InvoiceType, i.InvoiceNumber, i.InvoiceDate, i.InvoiceDueDate, i.InvoiceNearDueDate,
    i.LineOfBusinessID, ${LEFT_TO_PAY} AS RemainingVal
  FROM bfrdInvoiceAging i JOIN bfrdCustomer c ON c.CustomerID = i.CustomerID
  WHERE ?1 IN (0, i.CustomerID) AND ${LEFT_TO_PAY} > 0.001
  ORDER BY i.CustomerID, i.InvoiceDueDate`;

const IN_PROCESS = sql<ListedInvoice, [customerId: number]>`
  SELECT h.CustomerID, ${OF_CUSTOMER}, i.InvoiceType, i.InvoiceNumber, COALESCE(i._InvoiceDate, h.ReceiptDate) AS InvoiceDate,
    COALESCE(i._InvoiceDueDate, h.ReceiptDate) AS InvoiceDueDate, NULL AS InvoiceNearDueDate, h.LineOfBusinessID, i.InvoiceTotalPaidVal AS RemainingVal
  FROM bfruReceiptInvoice i
  JOIN bfruReceiptHeader h ON h.ReceiptType = i.ReceiptType AND h.ReceiptNumber = i.ReceiptNumber
  JOIN bfrdCustomer c ON c.CustomerID = h.CustomerID
  WHERE ?1 IN (0, h.CustomerID) AND h.ReceiptStatusID = 'P'
  ORDER BY h.CustomerID, InvoiceDueDate`;

/** The invoices that are owed, and those paid with money that has not arrived yet, such as cheques; 0 for those of everybody. */
export const readInvoices = async (tx: Transaction, customerId: number) => ({
  open: await tx.getData(OPEN_INVOICES, customerId),
  inProcess: await tx.getData(IN_PROCESS, customerId),
});
