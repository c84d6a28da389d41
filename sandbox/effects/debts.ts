/** What a customer has bought on credit stands among his open invoices from the next download on, less what he has paid of it since. */
import { sumOf } from '../../src/base/arrays.ts';
import { round } from '../../src/core/utils/numbers.ts';
import { bfrdInvoiceAging, type Customer, type InvoiceAging } from '../../src/data/tables/customers.ts';
import type { InvoiceHeader } from '../../src/data/tables/invoices.ts';
import type { Owner } from '../../src/data/tables/owner.ts';
import type { InvoiceDiscount, ReceiptHeader, ReceiptInvoice } from '../../src/data/tables/receipts.ts';
import { tableOf, withColumns } from '../data.ts';
import { effect } from '../effect.ts';
import { CANCELLED } from '../records.ts';

const CASH_INVOICE = 4;

export default effect((data, { uploaded }) => {
  const invoices = tableOf<InvoiceAging>(data, 'bfrdInvoiceAging');
  // An uploaded debt gets its line of business from the header of its invoice, found by type and
  // number together. Without such a header it stays undefined.
  const lineOf = new Map(
    uploaded<InvoiceHeader>('bfruInvoiceHeader').map((sold) => [
      `${sold.InvoiceType} ${sold.InvoiceNumber}`,
      sold.LineOfBusinessID,
    ]),
  );
  // The new debts are pushed into the table's own list, so the payments, balances and totals below
  // count them together with the earlier ones. This has to come before the payments, which look up
  // their invoice in that list.
  invoices.push(
    ...uploaded('bfruInvoiceAging')
      .filter(({ PaymentStatusID }) => PaymentStatusID !== CANCELLED)
      .map((debt) => {
        const LineOfBusinessID = lineOf.get(`${debt.InvoiceType} ${debt.InvoiceNumber}`);
        return withColumns<InvoiceAging>(bfrdInvoiceAging, { ...debt, LineOfBusinessID, NewPaymentVal: 0 });
      }),
  );
  const receipts = new Map(
    uploaded<ReceiptHeader>('bfruReceiptHeader').map((receipt) => [receipt.ReceiptNumber, receipt]),
  );
  // What promotions take off an invoice as it is paid is owed no more either.
  const discounts = uploaded<InvoiceDiscount>('bfruInvoiceDiscountHeader').map((discount) => ({
    ...discount,
    InvoiceTotalPaidVal: discount.InvoiceTotalDiscountVal,
  }));
  for (const paid of [...uploaded<ReceiptInvoice>('bfruReceiptInvoice'), ...discounts]) {
    // A payment whose receipt has no uploaded header still counts, as neither test can then hold
    // it back.
    const receipt = receipts.get(paid.ReceiptNumber);
    // What was paid as an invoice was made is no longer in its debt.
    if (receipt?.ReceiptStatusID === CANCELLED || receipt?.DocumentNumber === paid.InvoiceNumber) continue;
    const invoice = invoices.find(
      ({ InvoiceNumber, InvoiceType }) =>
        InvoiceNumber === paid.InvoiceNumber && InvoiceType === paid.InvoiceType,
    );
    // This changes the row in the table itself. An invoice of 100 with 20 paid, a receipt of 30
    // and a discount of 5 ends with 55 paid, so 45 is still owed. Rounding to 6 places keeps
    // errors of binary fractions from adding up.
    if (invoice) invoice.InvoicePaidVal = round(invoice.InvoicePaidVal + paid.InvoiceTotalPaidVal, 6);
  }
  const owed = new Map<number, number>();
  for (const { CustomerID, InvoicePaidVal, InvoiceTotalVal } of invoices)
    owed.set(CustomerID, (owed.get(CustomerID) ?? 0) + InvoiceTotalVal - InvoicePaidVal);
  // The balance is set anew from the open invoices and not adjusted, so a customer without any
  // gets 0.
  for (const customer of tableOf<Customer>(data, 'bfrdCustomer'))
    customer.CustomerBalance = round(owed.get(customer.CustomerID) ?? 0, 6);
  // Only invoices of type 4 count here, and every owner row gets the same sum.
  const inCash = invoices.filter(({ InvoiceType }) => InvoiceType === CASH_INVOICE);
  const OwnerUnpaidInvoicesValue = round(
    sumOf(inCash, ({ InvoicePaidVal, InvoiceTotalVal }) => InvoiceTotalVal - InvoicePaidVal),
    6,
  );
  for (const owner of tableOf<Owner>(data, 'bfrdOwner')) Object.assign(owner, { OwnerUnpaidInvoicesValue });
});
