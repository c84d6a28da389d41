/** What a customer has taken as he paid an invoice is not offered again. */
import type { InvoicePromotion } from '../../src/data/tables/invoicePromotions.ts';
import type { InvoiceDiscount } from '../../src/data/tables/receipts.ts';
import { tableOf } from '../data.ts';
import { cancelledDocuments, effect } from '../effect.ts';

export default effect((data, { uploaded }) => {
  const cancelled = cancelledDocuments(uploaded);
  // The promotion is part of the key, so taking one leaves the others of the same invoice on
  // offer.
  const keyOf = (of: Pick<InvoicePromotion, 'InvoiceType' | 'InvoiceNumber' | 'ProID'>) =>
    `${of.InvoiceType} ${of.InvoiceNumber} ${of.ProID}`;
  // Whether it was cancelled is asked of the receipt, but what is remembered is the invoice. A
  // cancelled receipt thus leaves its promotions on offer.
  const taken = new Set(
    uploaded<InvoiceDiscount>('bfruInvoiceDiscountHeader')
      .filter(({ ReceiptNumber, ReceiptType }) => !cancelled.has(`${ReceiptType} ${ReceiptNumber}`))
      .map(keyOf),
  );
  const offered = tableOf<InvoicePromotion>(data, 'bfrdOutstandingInvPromotions');
  data.set(
    'bfrdOutstandingInvPromotions',
    offered.filter((promotion) => !taken.has(keyOf(promotion))),
  );
});
