/** What can go back to the vendor from a customer's shop, and why. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Item } from '../../data/tables/items.ts';
import { SETTLED_ITEMS } from '../../documents/queries.ts';
import type { VendorItem, VendorReason } from './VendorReturn.ts';

const ITEMS = sql<Item>`SELECT * FROM bfrdItem WHERE ItemIsService = 0 ORDER BY SalesSequence, ItemID`;

/** A state without reasons stands above those that have some. Sound goods go back rarely: they come last. */
const REASONS = sql<VendorReason>`
  SELECT s.ItemStatusID, s.ItemStatusDescLan1, s.ItemStatusDescLan2, s.ItemStatusDescLan3, s.ItemStatusDescLan4,
    coalesce(r.ItemStatusReasonID, 0) AS ItemStatusReasonID, r.ItemStatusReasonNameLan1, r.ItemStatusReasonNameLan2,
    r.ItemStatusReasonNameLan3, r.ItemStatusReasonNameLan4,
    coalesce(r.ItemStatusReasonDateModeID, 0) AS ItemStatusReasonDateModeID
  FROM bfrdItemStatus s LEFT JOIN bfrdItemStatusReason r ON r.ItemStatusID = s.ItemStatusID
  ORDER BY r.Id IS NOT NULL, s.ItemStatusID = 0, s.ItemStatusSequence, s.ItemStatusID, r.Id`;

/** As in returns: the salesman who fetches the goods takes them in with one. What was listed before stays on offer, by its `itemIds`. */
export async function readVendorGoods(tx: Transaction, customerId: number, itemIds: ReadonlySet<number>) {
  const settled = await tx.getHash('ItemID', SETTLED_ITEMS, customerId);
  const items = (await tx.getKept(ITEMS)).flatMap((item): VendorItem | [] => {
    const own = settled.get(item.ItemID);
    const isOffered = (own?.ViewInReturn ?? item.ViewInReturn) === 1 || itemIds.has(item.ItemID);
    if (!isOffered) return [];
    return own ? { ...item, CustomerItemNumber: own.CustomerItemNumber } : item;
  });
  return { items, reasons: await tx.getKept(REASONS) };
}
