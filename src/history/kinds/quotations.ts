/** What customers were offered, and at which prices. */
import { savedKind } from '../../documents/saved/savedKind.ts';
import { goodsLook } from '../goodsLook.ts';
import { voucherRows } from '../voucherRows.ts';

export default savedKind({
  lists: ['sales'],
  codes: ['PRICEQUOTATION'],
  rows: voucherRows('bfruOrderHeader', 'Order', 'DocumentNumber'),
  tells: ['VoucherValue', 'LineOfBusinessID'],
  party: 'customer',
  look: goodsLook('OrderTaking', 'OrderTakingHeader', 'OrderTakingDetail'),
  cancel: { operation: 'XPRICEQUO', isApproved: true },
});
