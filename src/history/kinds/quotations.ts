/** What customers were offered, and at which prices. */
import { savedKind } from '../../documents/saved/savedKind.ts';
import { orderLook } from '../orderLook.ts';
import { voucherRows } from '../voucherRows.ts';

/**
 * Quotations are read from the same header table as orders and told with the same look. What
 * differs is their code, their panel and their cancelling operation, and that `tells` leaves out
 * DocumentNumber although the rows select it.
 */
export default savedKind({
  lists: ['sales'],
  codes: ['PRICEQUOTATION'],
  rows: voucherRows('bfruOrderHeader', 'Order', 'DocumentNumber'),
  tells: ['VoucherValue', 'LineOfBusinessID'],
  party: 'customer',
  look: orderLook,
  view: ({ core }, { VoucherNumber, VoucherType }) =>
    core.addPanel('sales-viewpricequotation', { OrderType: VoucherType, OrderNumber: VoucherNumber }),
  cancel: { operation: 'XPRICEQUO', isApproved: true, isAfterUpload: true },
});
