/** Orders that were delivered, sent back or rejected wait in no van any more. */
import type { Customer } from '../../src/data/tables/customers.ts';
import type { Delivery, DeliveryLine, DeliveryStatus } from '../../src/data/tables/deliveries.ts';
import { tableOf } from '../data.ts';
import { GIFT_ORDER } from '../demo/deliveries.ts';
import { cancelledDocuments, effect } from '../effect.ts';
import { CANCELLED } from '../records.ts';

export default effect((data, { uploaded }) => {
  const keyOf = ({ OrderType, OrderNumber }: DeliveryStatus | Delivery | DeliveryLine) =>
    `${OrderType} ${OrderNumber}`;
  const told = uploaded<DeliveryStatus>('bfruDeliveryStatus');
  const cancelled = cancelledDocuments(uploaded);
  const isValid = ({ InvoiceNumber, InvoiceType, OrderStatusID }: DeliveryStatus) =>
    OrderStatusID !== CANCELLED && !cancelled.has(`${InvoiceType} ${InvoiceNumber}`);
  // One valid status is enough to close an order. If the status itself or the invoice it names was
  // cancelled, the order stays open.
  const closed = new Set(told.filter(isValid).map(keyOf));
  const orders = tableOf<Delivery>(data, 'bfrdDeliveryHeader');
  for (const customer of tableOf<Customer>(data, 'bfrdCustomer')) {
    const own = orders.filter(({ CustomerID }) => CustomerID === customer.CustomerID);
    // Orders of the other kind pass untested: with isGift false, a gift order counts as done
    // whether it is closed or not.
    const isDone = (isGift: boolean) =>
      own.every((order) => closed.has(keyOf(order)) || (order.OrderType === GIFT_ORDER) !== isGift);
    // A test of every order holds for an empty list too, so without the check of the length
    // customers with no orders would lose their flags.
    if (own.length > 0 && isDone(false)) customer.IsOrderDelivery = 0;
    if (own.length > 0 && isDone(true)) customer.IsGiftOrderDelivery = 0;
  }
  // Closed orders go last: the flags above need them to tell a customer whose orders are all done
  // from one who had none.
  for (const table of ['bfrdDeliveryHeader', 'bfrdDeliveryDetail']) {
    data.set(
      table,
      tableOf<Delivery | DeliveryLine>(data, table).filter((order) => !closed.has(keyOf(order))),
    );
  }
});
