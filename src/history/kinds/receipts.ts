/** What customers have paid for their invoices. */
import { savedKind } from '../../documents/saved/savedKind.ts';
import { receiptLook } from '../receiptLook.ts';
import { voucherRows } from '../voucherRows.ts';

/**
 * Describes receipts almost wholly by data: the row query is built from the header table and a
 * column prefix, and the type and number of a row become the key for the panel. They can be viewed
 * and cancelled, but no edit is given.
 */
export default savedKind({
  lists: ['sales'],
  codes: ['RECEIPT'],
  rows: voucherRows('bfruReceiptHeader', 'Receipt', 'DocumentNumber'),
  tells: ['VoucherValue', 'LineOfBusinessID', 'DocumentNumber'],
  party: 'customer',
  look: receiptLook,
  view: ({ core }, { VoucherNumber, VoucherType }) =>
    core.addPanel('sales-viewreceipt', { ReceiptType: VoucherType, ReceiptNumber: VoucherNumber }),
  cancel: { operation: 'XRECEIPT', isApproved: true, isAfterUpload: true },
});
