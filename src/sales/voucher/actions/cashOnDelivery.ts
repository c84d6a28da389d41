/** The customer pays an order when he gets it. */
import { messages, texts } from '../../../base/translations.ts';
import { paysOnDelivery } from '../../model/start.ts';
import type { VoucherAction } from '../actions.ts';

messages({
  ConfrimCOD: [
    'Is the order paid in cash on delivery?',
    'هل تُدفع الطلبية نقدًا عند التسليم؟',
    'La commande est-elle payée à la livraison ?',
  ],
});
const { onDelivery } = texts({ onDelivery: ['Cash on delivery', 'نقدًا عند التسليم', 'À la livraison'] });

const cashOnDelivery: VoucherAction = {
  key: 'COD',
  icon: 'money',
  text: onDelivery,
  isOn: ({ voucher }) => voucher.header.isCashOnDelivery,
  // Both must agree: the kind of voucher, and what `paysOnDelivery` finds for this customer and
  // for pre-sales or other orders.
  isOffered: ({ app, customerData, voucher }) =>
    voucher.kind.mayPayOnDelivery && paysOnDelivery(app, customerData, voucher.header.isPreSalesOrder),
  async tap(screen) {
    const { core, voucher } = screen;
    // The state before the tap. Switching on also sets `orderType` to a normal order; switching
    // off leaves `orderType` alone, so an earlier type does not come back.
    const isOn = voucher.header.isCashOnDelivery;
    // Only switching on is asked about. Any answer but true leaves the voucher as it was.
    if (!isOn && (await core.showConfirmMessage('ConfrimCOD')) !== true) return;
    // What is free is not paid.
    voucher.change({ isCashOnDelivery: !isOn, ...(!isOn && { orderType: 'normalOrder' }) });
    screen.nameVoucher();
  },
};
export default cashOnDelivery;
