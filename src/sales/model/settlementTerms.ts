/** Reads how the value of returned goods is settled with a customer, and what he owes. */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { type Customer, leftToPay } from '../../data/tables/customers.ts';
import { getCustomerDueDiscount, getTermDiscounts } from '../../ui/payment/customerStanding.ts';
import type { CustomerContext } from './customer/customerContext.ts';
import type { Voucher } from './Voucher.ts';

/**
 * The open invoices come from the customer context that is passed in; the transaction serves only
 * to read the discounts of the payment term.
 */
export async function settlementTerms(
  app: App,
  tx: Transaction,
  { CustomerID, PaymentMethodID, PaymentTermID }: Customer,
  { open }: CustomerContext,
): Promise<Voucher['settlesBy']> {
  const mode = app.tolka.getCustomerSetting('ReturnSettlementMode', CustomerID, 0);
  // Mode 0 ends here with undefined, before any discount is read, so callers have to expect a
  // voucher without these terms.
  if (mode === 0) return undefined;
  // Read once for the payment term; each invoice below then gets its own discount from them by its
  // date.
  const discounts = await getTermDiscounts(tx, PaymentTermID);
  const invoices = open.map((invoice) => ({
    InvoiceType: invoice.InvoiceType,
    InvoiceNumber: invoice.InvoiceNumber,
    InvoiceDate: invoice.InvoiceDate,
    InvoiceDueDate: invoice.InvoiceDueDate,
    InvoiceTotalVal: invoice.InvoiceTotalVal,
    InvoiceRemainingVal: app.utils.toMoney(leftToPay(invoice)),
    InvoiceDueDiscount: getCustomerDueDiscount(app, discounts, invoice.InvoiceDate),
  }));
  return { mode, PaymentMethodID, open: invoices };
}
