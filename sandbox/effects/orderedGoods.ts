/** What was ordered is taken off the quotas, and is no longer free in the warehouse. */
import { MinIntValue } from '../../src/core/utils/units.ts';
import type { Item } from '../../src/data/tables/items.ts';
import type { OrderDetail, OrderHeader } from '../../src/data/tables/orders.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

/**
 * Collects the keys of order headers with status 'A' and a listed type, then lowers the limits of
 * the items on their lines. Lines of other documents, or of items that are not in the table,
 * change nothing.
 */
const ORDERS = [1, 2];

export default effect((data, { uploaded }) => {
  const keyOf = ({ OrderType, OrderNumber }: OrderHeader | OrderDetail) => `${OrderType} ${OrderNumber}`;
  const valid = new Set(
    uploaded<OrderHeader>('bfruOrderHeader')
      .filter(({ OrderStatusID, OrderType }) => OrderStatusID === 'A' && ORDERS.includes(OrderType))
      .map(keyOf),
  );
  const items = new Map(tableOf<Item>(data, 'bfrdItem').map((item) => [item.ItemID, item]));
  for (const line of uploaded<OrderDetail>('bfruOrderDetail')) {
    const item = items.get(line.ItemID);
    if (!item || !valid.has(keyOf(line))) continue;
    // Bonus goods use up the limits too, in the same measure as the ordered ones.
    const ordered = item.IsCWItem
      ? line.OrderItemCWQty + line.OrderItemBonusTotalCWQty
      : line.OrderItemQty + line.OrderItemBonusTotalQty;
    for (const limit of ['QuotaQty', 'WHQty'] as const) {
      // MinIntValue is a marker, not an amount, so it must not be reduced. Otherwise a limit of 5
      // with 8 ordered stops at 0.
      if (item[limit] !== MinIntValue) item[limit] = Math.max(0, item[limit] - ordered);
    }
  }
});
