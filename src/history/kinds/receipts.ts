/** What customers have paid for their invoices. */
import { savedKind } from '../../documents/saved/savedKind.ts';
import { voucherRows } from '../voucherRows.ts';

export default savedKind({
  lists: ['sales'],
  codes: ['RECEIPT'],
  rows: voucherRows('bfruReceiptHeader', 'Receipt', 'DocumentNumber'),
  tells: ['VoucherValue', 'LineOfBusinessID', 'DocumentNumber'],
  party: 'customer',
  cancel: { operation: 'XRECEIPT', isApproved: true },
});
