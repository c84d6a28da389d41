/** Credit notes for a discount, which a promotion gives after the sale. They go with their invoice, and never alone. */
import { savedKind } from '../../documents/saved/savedKind.ts';
import { goodsLook } from '../goodsLook.ts';
import { noteState, voucherRows } from '../voucherRows.ts';
import returns from './returns.ts';

export default savedKind({
  lists: ['sales'],
  codes: ['DISCOUNTCN'],
  // They are stored as returns without goods.
  rows: voucherRows('bfruReturnHeader', 'Return', 'IsDeliveryNote, _InvoiceNumber AS DocumentNumber'),
  tells: ['VoucherValue', 'LineOfBusinessID', 'IsDeliveryNote', 'DocumentNumber'],
  party: 'customer',
  isTaxed: true,
  state: noteState,
  view: returns.view!,
  look: goodsLook('Return', 'DiscountCreditNoteHeader', 'DiscountCreditNotDetail'),
});
