/** Orders, also of goods that cost nothing. As long as the company does not have one, it is changed where it was made. */
import { type SavedDocument, savedKind } from '../../documents/saved/savedKind.ts';
import { goodsLook } from '../goodsLook.ts';
import { voucherRows } from '../voucherRows.ts';

export default savedKind({
  lists: ['sales'],
  codes: ['ORDER', 'FREEORDER', 'GIFTORDER'],
  rows: voucherRows('bfruOrderHeader', 'Order', 'DocumentNumber'),
  tells: ['VoucherValue', 'LineOfBusinessID', 'DocumentNumber'],
  party: 'customer',
  look: goodsLook('OrderTaking', 'OrderTakingHeader', 'OrderTakingDetail'),
  cancel: { operation: ({ VoucherCode }: SavedDocument) => `X${VoucherCode}`, isApproved: true },
});
