/** A discount on the whole also holds for lines that came after it: they have to bear it as well. */
import type { Check } from '../../../ui/asking/agree.ts';
import { discountedPart } from '../../model/entries/discountRules.ts';
import { bears, voucherDiscount } from '../../model/entries/voucherDiscount.ts';
import type { InvoiceController } from '../InvoiceController.ts';

const isBearable: Check<InvoiceController> = ({ app, voucher }) => {
  const part = discountedPart(app, voucher);
  const { rate } = part ? voucherDiscount(voucher, part) : { rate: 0 };
  return part && rate > 0 ? bears(app, voucher, part, rate) : undefined;
};
export default isBearable;
