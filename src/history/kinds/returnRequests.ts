/** Goods that customers want to give back. */
import { savedKind } from '../../documents/saved/savedKind.ts';
import { goodsLook } from '../goodsLook.ts';
import { voucherRows } from '../voucherRows.ts';

/**
 * Requests have a table and a column prefix of their own, yet are told as returns. The look gets
 * the word 'Return', so it reads header columns such as ReturnNetValue and ReturnNote, not ones
 * that begin with ReturnRequest.
 */
export default savedKind({
  lists: ['sales'],
  codes: ['RETRNREQST'],
  rows: voucherRows('bfruReturnRequestHeaderV2', 'ReturnRequest', '_InvoiceNumber AS DocumentNumber'),
  tells: ['VoucherValue', 'LineOfBusinessID', 'DocumentNumber'],
  party: 'customer',
  look: goodsLook('Return', 'ReturnHeader', 'ReturnDetail'),
  view: ({ core }, { VoucherNumber, VoucherType }) =>
    core.addPanel('sales-viewreturnrequest', {
      ReturnRequestType: VoucherType,
      ReturnRequestNumber: VoucherNumber,
    }),
  cancel: { operation: 'XRETRNREQST', isApproved: true, isAfterUpload: true },
});
