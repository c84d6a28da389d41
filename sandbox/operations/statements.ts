/** What has moved a customer's account between two days: his invoices, and what he has paid for them. */
import { round } from '../../src/core/utils/numbers.ts';
import { type Customer, type InvoiceAging, leftToPay } from '../../src/data/tables/customers.ts';
import type { EarlierInvoice } from '../../src/data/tables/earlierInvoices.ts';
import type { InvoiceDiscount, ReceiptHeader, ReceiptInvoice } from '../../src/data/tables/receipts.ts';
import { inLan, tableOf } from '../data.ts';
import { operations } from '../operation.ts';
import { CANCELLED } from '../records.ts';

/**
 * Each name is a triple in the order English, Arabic, French, which `inLan` spreads over the
 * columns of the languages.
 */
const INVOICE = ['Invoice', 'فاتورة', 'Facture'] as const;
const PAID_AT_ONCE = ['Paid with the invoice', 'مدفوع مع الفاتورة', 'Payé avec la facture'] as const;
const RECEIPT = ['Receipt', 'سند قبض', 'Reçu'] as const;
const PROMOTION = ['Promotion', 'عرض', 'Promotion'] as const;

export default operations(({ masterData, records }) => ({
  GetCustomerCreditTransaction: async ({ customerid, fromdate = '', todate = '' }, owner) => {
    const data = await masterData(owner);
    const isHis = ({ CustomerID }: { CustomerID: number }) => String(CustomerID) === customerid;
    const customer = tableOf<Customer>(data, 'bfrdCustomer').find(isHis);

    const open = tableOf<InvoiceAging>(data, 'bfrdInvoiceAging').filter(isHis);
    // Number and type together identify an invoice. One that is still open may stand in the
    // history too, and without this test it would be charged twice.
    const isOpen = ({ InvoiceNumber, InvoiceType }: EarlierInvoice) =>
      open.some((one) => one.InvoiceNumber === InvoiceNumber && one.InvoiceType === InvoiceType);
    const paid = tableOf<EarlierInvoice>(data, 'bfrdInvoiceHistory').filter(
      (invoice) => isHis(invoice) && !isOpen(invoice),
    );
    // Both kinds get a `left`: what is still owed on an open invoice, and 0 on the others.
    const invoices = [
      ...open.map((one) => ({ ...one, left: leftToPay(one) })),
      ...paid.map((one) => ({ ...one, left: 0 })),
    ];

    const uploaded = await records;
    const receipts = (uploaded.rows('bfruReceiptHeader', owner.id) as unknown as ReceiptHeader[]).filter(
      (receipt) => isHis(receipt) && receipt.ReceiptStatusID !== CANCELLED,
    );
    const shares = uploaded.rows('bfruReceiptInvoice', owner.id) as unknown as ReceiptInvoice[];
    const discounts = uploaded.rows('bfruInvoiceDiscountHeader', owner.id) as unknown as InvoiceDiscount[];
    // Discounts take on the field name of the receipts' shares, so that both can be subtracted in
    // the same way below.
    const settled = [
      ...shares.map((one) => ({ ...one, name: RECEIPT })),
      ...discounts.map((one) => ({
        ...one,
        name: PROMOTION,
        InvoiceTotalPaidVal: one.InvoiceTotalDiscountVal,
      })),
    ];
    // Shares have no date of their own here and take that of their receipt; those of a cancelled
    // receipt drop out. A share whose receipt names the same invoice as its document is left out
    // as well, and so ends up in what was paid at once.
    const collected = receipts.flatMap(({ DocumentNumber, ReceiptDate, ReceiptNumber }) =>
      settled
        .filter((one) => one.ReceiptNumber === ReceiptNumber && one.InvoiceNumber !== DocumentNumber)
        .map((one) => ({ ...one, ReceiptDate })),
    );

    const moves = invoices.flatMap((invoice) => {
      const { InvoiceDate: date, InvoiceNumber: number, InvoiceTotalVal: total, left } = invoice;
      const later = collected.filter((one) => one.InvoiceNumber === number);
      // What is neither left nor collected later must have been paid with the invoice: of 100 with
      // 30 left and 50 collected, 20. The moves +100, -20 and -50 then add up to the 30 that are
      // left.
      const atOnce = total - left - later.reduce((sum, one) => sum + one.InvoiceTotalPaidVal, 0);
      return [
        { date, number, name: INVOICE, amount: total },
        { date, number, name: PAID_AT_ONCE, amount: -atOnce },
        ...later.map((one) => ({
          date: one.ReceiptDate,
          number: one.ReceiptNumber,
          name: one.name,
          amount: -one.InvoiceTotalPaidVal,
        })),
      ];
    });

    let RunningTotal = 0;
    // Sorting must come before the adding up. It is stable, so an invoice stays ahead of its own
    // payment of the same date. Moves of nothing, such as 0 paid at once, are dropped.
    const account = moves
      .filter(({ amount }) => Math.abs(amount) > 0.000_001)
      .sort((a, b) => a.date.localeCompare(b.date))
      .map(({ amount, date, name, number }) => {
        // Rounding at each step keeps small binary errors from growing along the account.
        RunningTotal = round(RunningTotal + amount, 6);
        return {
          ...inLan('DocumentType', name),
          DocumentNumber: number,
          DocumentDate: date,
          TotalAmount: round(amount, 6),
          RunningTotal,
        };
      });
    // The total runs over all moves, also those before the period, because the last of them gives
    // the opening balance. Without one it is 0.
    const before = account.findLast(({ DocumentDate }) => dayOf(DocumentDate) < dayOf(fromdate));
    const about = {
      ...inLan('CustomerName', [
        customer?.CustomerDescLan1 ?? '',
        customer?.CustomerDescLan2 ?? '',
        customer?.CustomerDescLan3 ?? '',
      ]),
      OpeningBalance: before?.RunningTotal ?? 0,
      FromDate: fromdate,
      ToDate: todate,
    };
    // Both end days count. With an empty `todate` no move qualifies.
    const isAsked = ({ DocumentDate }: { DocumentDate: string }) =>
      dayOf(DocumentDate) >= dayOf(fromdate) && dayOf(DocumentDate) <= dayOf(todate);
    return { success: true, data: account.filter(isAsked).map((one) => ({ ...about, ...one })) };
  },
}));

/**
 * The first eight characters are the day; the time behind them is cut off.
 */
const dayOf = (date: string): string => date.slice(0, 8);
