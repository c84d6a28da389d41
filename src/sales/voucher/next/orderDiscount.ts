/** The discount on a whole order has a page of its own, which is passed once. */
import type { Check } from '../../../ui/asking/agree.ts';
import { discountedPart } from '../../model/entries/discountRules.ts';
import type { InvoiceController } from '../InvoiceController.ts';

const isPassed: Check<InvoiceController> = (screen) => {
  const { app, voucher } = screen;
  if (discountedPart(app, voucher) !== 'Order' || voucher.header.orderDiscountFilled) return undefined;
  return {
    message: 'Loading',
    fetch: async () => {
      screen.show('orderDiscount');
      return false;
    },
  };
};
export default isPassed;
