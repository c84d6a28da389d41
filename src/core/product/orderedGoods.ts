/**
 * How much of each item this device has ordered beyond what the company's quotas and warehouse stock know of. They come with a download,
 * and count the orders that had arrived by then: all others are subtracted here.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';

/** Goods by weight are ordered in pieces. */
const ORDERED = sql<{ ItemID: number; Qty: number }, [edited: string | null]>`
  SELECT d.ItemID, SUM(CASE i.IsCWItem WHEN 1 THEN d.OrderItemCWQty + d.OrderItemBonusTotalCWQty
    ELSE d.OrderItemQty + d.OrderItemBonusTotalQty END) AS Qty
  FROM bfruOrderHeader h JOIN bfruOrderDetail d ON d.OrderType = h.OrderType AND d.OrderNumber = h.OrderNumber
  JOIN bfrdItem i ON i.ItemID = d.ItemID
  WHERE h.OrderStatusID = 'A' AND (h._IsUploaded IS NOT 1 OR h._IsCounted = 0) AND h.OrderNumber IS NOT ?1
    AND h.OrderType IN (SELECT VouTypeID FROM bfrdOwnerVou WHERE VouTypeCode IN ('ORDER', 'FREEORDER'))
  GROUP BY d.ItemID`;

/** By the items' ids. An order that is being changed wants its goods only once. */
export const readOrderedGoods = async (
  tx: Transaction,
  edited: string | null,
): Promise<ReadonlyMap<number, number>> =>
  new Map((await tx.getData(ORDERED, edited)).map(({ ItemID, Qty }) => [ItemID, Qty]));

/** After a download: the company has taken off what it had heard of. */
export const countOrdersAfterSync = (_: App, tx: Transaction): Promise<number> =>
  tx.executeSql('UPDATE bfruOrderHeader SET _IsCounted = 1 WHERE _IsUploaded = 1');
