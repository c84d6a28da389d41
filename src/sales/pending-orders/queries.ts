/** What waits in the van for a customer, gifts included: the goods that deliveries are filled with. */
import { IS_WAITING, STOCK_REQUEST } from '../../core/product/waitingOrders.ts';
import { sql } from '../../data/sql.ts';
import type { DeliveryLine } from '../../data/tables/deliveries.ts';
import type { Item } from '../../data/tables/items.ts';

export type PendingItem = Item &
  Pick<DeliveryLine, 'OrderNumber' | 'OrderItemQty' | 'OrderItemCWQty'> & { OrderDate: string };

export const PENDING = sql<PendingItem, [customerId: number]>`
  SELECT i.*, h.OrderNumber, h.OrderDate, d.OrderItemQty + d.OrderItemBonusTotalQty AS OrderItemQty, d.OrderItemCWQty
  FROM bfrdDeliveryHeader h
  JOIN bfrdDeliveryDetail d ON d.OrderType = h.OrderType AND d.OrderNumber = h.OrderNumber
  JOIN bfrdItem i ON i.ItemID = d.ItemID
  WHERE h.CustomerID = ? AND ${IS_WAITING}
    AND h.OrderType <> ${String(STOCK_REQUEST)}
  ORDER BY h.OrderDate, h.OrderNumber, d.Id`;
