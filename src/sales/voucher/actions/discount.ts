/** A discount on the whole invoice. Orders have a page for it. */
import { isLocked } from '../../model/delivery/delivery.ts';
import { discountedPart } from '../../model/entries/discountRules.ts';
import type { VoucherAction } from '../actions.ts';

const discount: VoucherAction = {
  key: 'Discount',
  icon: 'discount',
  text: ['Discount', 'خصم', 'Remise'],
  isOffered: ({ app, voucher }) =>
    voucher.totals.InvoiceItemQtyPriceVal > 0 &&
    discountedPart(app, voucher) === 'Invoice' &&
    !isLocked(voucher),
  tap: ({ wholeDiscount }) => wholeDiscount.ask('Invoice'),
};
export default discount;
