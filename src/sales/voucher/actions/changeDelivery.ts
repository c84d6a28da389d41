/*
 * Offers the key for changing a delivery as long as `canBeChanged` allows it for this voucher, and
 * leaves the work to `changeDelivery`.
 */
import { canBeChanged } from '../../model/delivery/delivery.ts';
import type { VoucherAction } from '../actions.ts';
import { changeDelivery } from '../delivery/changeDelivery.ts';
import texts from '../delivery/texts.ts';

const change: VoucherAction = {
  key: 'EditOrderDelivery',
  icon: 'lock',
  text: texts.change,
  isOffered: ({ app, voucher }) => canBeChanged(app, voucher),
  tap: changeDelivery,
};
export default change;
