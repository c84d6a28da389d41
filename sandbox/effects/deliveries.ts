/** Orders that were delivered, sent back or rejected wait in no van any more. */
import type { Delivery, DeliveryLine, DeliveryStatus } from '../../src/data/tables/deliveries.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

/** What the salesman has taken back, such as with its invoice. */
const CANCELLED = 'C';

export default effect((data, { uploaded }) => {
  const keyOf = ({ OrderType, OrderNumber }: DeliveryStatus | Delivery | DeliveryLine) =>
    `${OrderType} ${OrderNumber}`;
  const told = uploaded<DeliveryStatus>('bfruDeliveryStatus');
  const closed = new Set(told.filter(({ OrderStatusID }) => OrderStatusID !== CANCELLED).map(keyOf));
  for (const table of ['bfrdDeliveryHeader', 'bfrdDeliveryDetail']) {
    data.set(
      table,
      tableOf<Delivery | DeliveryLine>(data, table).filter((order) => !closed.has(keyOf(order))),
    );
  }
});
