/** Receipts: what was paid, and for which invoices. */
import { printedDocument } from '../printedDocument.ts';
import { readReceipt } from '../receipts.ts';
import { printSlip } from './paymentSlip.ts';

/**
 * After the receipt, `printSlip` may print a second paper, but not without a payment id or when
 * `EPaymentPrintingBehaviour` is neither 2 nor 3.
 */
export default printedDocument({
  codes: ['RECEIPT'],
  layout: 3,
  needs: ['ReceiptHeader', 'ReceiptDetail', 'ReceiptInvoice'],
  // The voucher being printed is itself the receipt, so its own key is passed.
  read: (reader) => readReceipt(reader, reader.VoucherType, reader.VoucherNumber),
  lineOfBusiness: 'ReceiptHeader',
  isDirect: true,
  isCounted: true,
  log: {
    saved: 'receipt',
    draft: 'receiptDraft',
    value: 'ReceiptTotalValue',
    type: 'ReceiptTypeID',
    number: 'ReceiptNumber',
    date: 'ReceiptDate',
  },
  follow: printSlip,
});
