import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { type Customer, type InvoiceAging, LEFT_TO_PAY } from '../../data/tables/customers.ts';

/** Who owes an invoice. */
export type Debtor = Pick<
  Customer,
  | 'CustomerID'
  | 'CustomerNumber'
  | 'CustomerDescLan1'
  | 'CustomerDescLan2'
  | 'CustomerDescLan3'
  | 'CustomerDescLan4'
  | 'InTodayRoute'
>;

type OpenInvoice = Pick<
  InvoiceAging,
  | 'CustomerID'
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

/** An invoice in the list. There are tens of thousands in a large company: what all those of a customer have alike is held once. */
export interface ListedInvoice extends OpenInvoice {
  customer: Debtor;
}

/** Everybody's, or one customer's. The index of the customers brings them in their order. */
const OPEN_INVOICES = sql<OpenInvoice, [customerId: number]>`
  SELECT CustomerID, InvoiceType, InvoiceNumber, InvoiceDate, InvoiceDueDate, InvoiceNearDueDate, LineOfBusinessID,
    ${LEFT_TO_PAY} AS RemainingVal
  FROM bfrdInvoiceAging WHERE ?1 IN (0, CustomerID) AND ${LEFT_TO_PAY} > 0
  ORDER BY CustomerID, InvoiceDueDate`;

const IN_PROCESS = sql<OpenInvoice, [customerId: number]>`
  SELECT h.CustomerID, i.InvoiceType, i.InvoiceNumber, COALESCE(i._InvoiceDate, h.ReceiptDate) AS InvoiceDate,
    COALESCE(i._InvoiceDueDate, h.ReceiptDate) AS InvoiceDueDate, NULL AS InvoiceNearDueDate, h.LineOfBusinessID, i.InvoiceTotalPaidVal AS RemainingVal
  FROM bfruReceiptInvoice i
  JOIN bfruReceiptHeader h ON h.ReceiptType = i.ReceiptType AND h.ReceiptNumber = i.ReceiptNumber
  WHERE ?1 IN (0, h.CustomerID) AND h.ReceiptStatusID = 'P'
  ORDER BY h.CustomerID, InvoiceDueDate`;

const DEBTORS = sql<Debtor, [customerId: number]>`
  SELECT CustomerID, CustomerNumber, CustomerDescLan1, CustomerDescLan2, CustomerDescLan3, CustomerDescLan4, InTodayRoute
  FROM bfrdCustomer WHERE ?1 IN (0, CustomerID)`;

/** The invoices that are owed, and those paid with money that has not arrived yet, such as cheques; 0 for those of everybody. */
export async function readInvoices(tx: Transaction, customerId: number) {
  const customers = await tx.getHash('CustomerID', DEBTORS, customerId);
  const listed = (invoices: readonly OpenInvoice[]): ListedInvoice[] => {
    const known = invoices as ListedInvoice[];
    for (const invoice of known) invoice.customer = customers.get(invoice.CustomerID)!;
    return known.filter(({ customer }) => customer);
  };
  return {
    open: listed(await tx.getData(OPEN_INVOICES, customerId)),
    inProcess: listed(await tx.getData(IN_PROCESS, customerId)),
  };
}
