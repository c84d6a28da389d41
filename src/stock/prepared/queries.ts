/** The orders that wait for the salesman, and what they consist of. */
import type { App } from '../../app.ts';
import { grouped } from '../../base/arrays.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { PreparedLoad } from '../../data/tables/preparedLoads.ts';
import type { Store } from '../../data/tables/stores.ts';
import { readVanPlaces } from '../../documents/vanPlaces.ts';
import { readStockItems } from '../document/queries.ts';
import { mayReject, PreparedLine, type PreparedPlace, preparedText } from './PreparedOrder.ts';

export interface WaitingOrder extends PreparedLoad, Pick<Store, `StoreDescLan${1 | 2 | 3 | 4}`> {
  ItemCount: number;
  StockIOValue: number;
}

/** What he has answered waits no more, although a download may bring it once more. What has no price counts nothing. */
const WAITING = sql<WaitingOrder, [classId: number]>`
  SELECT h.*, s.StoreDescLan1, s.StoreDescLan2, s.StoreDescLan3, s.StoreDescLan4,
    count(DISTINCT d.ItemID) AS ItemCount, total(d.PASItemQty * max(coalesce(p.PListSellPrice1, 0), 0)) AS StockIOValue
  FROM bfrdStockIOHeader h
  JOIN bfrdStockIODetail d ON d.StockIOType = h.StockIOType AND d.StockIONumber = h.StockIONumber
  LEFT JOIN bfrdPriceList p ON p.ItemID = d.ItemID AND p.ClassID = ?
  LEFT JOIN bfrdStore s ON s.StoreID = iif(h.StockIOType = 32, h.TransferorStoreID, h.RecipientStoreID)
  WHERE h.StockIOStatusID NOT IN ('A', 'C')
  GROUP BY h.StockIOType, h.StockIONumber ORDER BY h.StockIODate, h.StockIONumber`;

export const readWaitingOrders = ({ tolka }: App, tx: Transaction) =>
  tx.getData(WAITING, tolka.getSetting('VanStockValClass', 0));

const ONE = sql<PreparedLoad, [type: number, number: string]>`
  SELECT * FROM bfrdStockIOHeader
  WHERE StockIOType = ? AND StockIONumber = ? AND StockIOStatusID NOT IN ('A', 'C')`;

/** Nothing when it was answered before, or the warehouse has taken it back. */
export const readWaitingOrder = (tx: Transaction, { StockIONumber, StockIOType }: PreparedLoad) =>
  tx.getRecord(ONE, StockIOType, StockIONumber);

const PLACES = sql<PreparedPlace, [type: number, number: string]>`
  SELECT d.ItemID, d.ItemBatch, d.BatchID, d.StockIOItemQty, d.PASItemQty, d.PASItemCWQty, d.PASItemQty AS ExistQty,
    d.PASItemCWQty AS ExistCWQty, d.ItemStatusID, s.ItemStatusDescLan1, s.ItemStatusDescLan2, s.ItemStatusDescLan3,
    s.ItemStatusDescLan4, b.BatchNumber, b.ExpiryDate, b.ProductionDate
  FROM bfrdStockIODetail d
  LEFT JOIN bfrdItem i ON i.ItemID = d.ItemID
  LEFT JOIN bfrdItemStatus s ON s.ItemStatusID = d.ItemStatusID
  LEFT JOIN bfrdItemBatch b ON b.BatchID = d.BatchID AND b.ItemID = d.ItemID
  WHERE d.StockIOType = ? AND d.StockIONumber = ? AND coalesce(i.ItemIsService, 0) = 0 ORDER BY d.Id`;

/** In the company's order of sale. */
export async function readPreparedLines(
  app: App,
  tx: Transaction,
  order: PreparedLoad,
): Promise<PreparedLine[]> {
  const places = await tx.getData(PLACES, order.StockIOType, order.StockIONumber);
  const byItem = grouped(places, ({ ItemID }) => ItemID);
  const items = await readStockItems(app, tx, await readVanPlaces(tx));
  return items
    .filter(({ ItemID }) => byItem.has(ItemID))
    .map((item) => new PreparedLine(item, byItem.get(item.ItemID)!, mayReject(app, order)));
}

/** Whether these lines are all that the order has. The warehouse may have changed it; or the device does not know an item of it yet. */
export async function areAllOf(
  tx: Transaction,
  { StockIONumber, StockIOType }: PreparedLoad,
  lines: readonly PreparedLine[],
): Promise<boolean> {
  const places = await tx.getData(PLACES, StockIOType, StockIONumber);
  return preparedText(places) === preparedText(lines.flatMap(({ all }) => all));
}
