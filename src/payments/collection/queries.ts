import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { ReceiptInvoice } from '../../data/tables/receipts.ts';
import { earlyDiscountOn, getTermDiscounts } from '../../ui/payment/customerStanding.ts';
import type { OpenInvoice } from './Collection.ts';

/** What the customer owes, with what he is let off when he pays today. */
export async function readOpenInvoices(
  app: App,
  tx: Transaction,
  { CustomerID, PaymentTermID }: Customer,
): Promise<OpenInvoice[]> {
  const discounts = await getTermDiscounts(tx, PaymentTermID);
  const open = await app.customer.getCustomerOutstandingInvoice(tx, CustomerID);
  const isOpen = ({ InvoiceNumber: VouNumber, InvoiceType: VouTypeID }: (typeof open)[number]) =>
    !app.sales.isBeingCancelled(tx, { VouTypeID, VouNumber });
  return open.filter(isOpen).map((invoice) => ({
    ...invoice,
    disc: earlyDiscountOn(app, discounts, invoice),
    promotionDiscount: 0,
  }));
}

export interface InProcessInvoice
  extends Pick<ReceiptInvoice, 'InvoiceType' | 'InvoiceNumber' | 'ReceiptNumber'> {
  PaymentVal: number;
  ReceiptDate: string;
}

const IN_PROCESS = sql<InProcessInvoice, [customerId: number]>`
  SELECT i.InvoiceType, i.InvoiceNumber, i.ReceiptNumber, i.InvoiceTotalPaidVal AS PaymentVal, h.ReceiptDate
  FROM bfruReceiptInvoice i
  JOIN bfruReceiptHeader h ON h.ReceiptType = i.ReceiptType AND h.ReceiptNumber = i.ReceiptNumber
  WHERE h.CustomerID = ? AND h.ReceiptStatusID = 'P' ORDER BY h.ReceiptDate DESC, i.Id`;

/** Invoices that were paid with money that has not arrived yet, such as cheques. */
export const getInProcessInvoices = (tx: Transaction, customerId: number) =>
  tx.getData(IN_PROCESS, customerId);
