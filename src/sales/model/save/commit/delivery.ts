/** An order is delivered once: it waits no more, and the company hears of that with the invoice. */
import { DeliveryState } from '../../../../data/tables/deliveries.ts';
import { closeOrders } from '../../delivery/deliveryStatus.ts';
import type { CommitStep } from '../saveVoucher.ts';

const closeOrder: CommitStep = async (tx, save, { stamp, voucher }) => {
  if (!voucher.delivery) return;
  const { order } = voucher.delivery;
  const gone = await closeOrders(
    tx,
    [order],
    DeliveryState.delivered,
    stamp.madeBy.YearID,
    stamp.numbers.invoice,
  );
  if (gone) save.refuse('OrderIsClosed', gone);
};
export default closeOrder;
