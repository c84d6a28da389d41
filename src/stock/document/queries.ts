/** What a stock document is made of: the items, their worth for the van, and what the company wants there. */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { type Item, movedColumns } from '../../data/tables/items.ts';
import type { ItemLoadLimit } from '../../data/tables/loads.ts';
import type { Store } from '../../data/tables/stores.ts';
import { type PlacesOfItems, quantityAt } from '../../documents/vanPlaces.ts';

const itemColumns = [
  ...movedColumns,
  'VoucherSplitCategoryID',
  'ItemKindID',
  'ItemIsService',
  'ItemUnitListID',
  'ItemCWDefaultLoadUnitID',
  'ItemCWDefaultSellUnitID',
  'ItemSize',
] as const satisfies (keyof Item)[];

type ItemLimits = Omit<ItemLoadLimit, 'ItemID'>;

export interface StockItem extends Pick<Item, (typeof itemColumns)[number]>, ItemLimits {
  /** On the van now, in the smallest unit, and its pieces. */
  VanQty: number;
  VanCWQty: number;
  /** What one of it counts against the value that a van may hold; -1 without a price. */
  ItemPriceUnit1: number;
}

/** Without a row the company wants nothing of an item, but for the least that it has itself. */
export const STOCK_ITEMS = sql<Omit<StockItem, 'VanQty' | 'VanCWQty' | 'ItemPriceUnit1'>>`
  SELECT ${itemColumns.map((column) => `i.${column}`).join(', ')},
    coalesce(l.MinQty, i.MinQty) AS MinQty, coalesce(l.MaxQty, -1) AS MaxQty, coalesce(l.MinOrderQty, 0) AS MinOrderQty,
    coalesce(l.MinLoadQty, 0) AS MinLoadQty, coalesce(l.SugVanQty, 0) AS SugVanQty, coalesce(l.TargetQty, 0) AS TargetQty,
    coalesce(l.AchievedQty, 0) AS AchievedQty
  FROM bfrdItem i LEFT JOIN bfrdItemLoadLimit l ON l.ItemID = i.ItemID
  WHERE i.ItemIsService = 0 ORDER BY i.SalesSequence, i.ItemID`;

export const STOCK_PRICES = sql<{ ItemID: number; PListSellPrice1: number }, [classId: number]>`
  SELECT ItemID, PListSellPrice1 FROM bfrdPriceList WHERE ClassID = ?`;

/** Each document has rows of its own, in the company's order of sale. */
export async function readStockItems(
  { tolka }: App,
  tx: Transaction,
  van: PlacesOfItems,
): Promise<StockItem[]> {
  const prices = await tx.getHash('ItemID', STOCK_PRICES, tolka.getSetting('VanStockValClass', 0));
  return (await tx.getKept(STOCK_ITEMS)).map((item) => {
    const places = van.get(item.ItemID) ?? [];
    return {
      ...item,
      VanQty: quantityAt(places),
      VanCWQty: sumOf(places, ({ ExistCWQty }) => ExistCWQty),
      ItemPriceUnit1: prices.get(item.ItemID)?.PListSellPrice1 ?? -1,
    };
  });
}

/** What goods count against the value that a van may hold. */
export async function valueOfGoods(
  { tolka, utils }: App,
  tx: Transaction,
  goods: readonly { ItemID: number; ItemQty: number }[],
): Promise<number> {
  const prices = await tx.getHash('ItemID', STOCK_PRICES, tolka.getSetting('VanStockValClass', 0));
  const priceOf = (item: number) => Math.max(0, prices.get(item)?.PListSellPrice1 ?? 0);
  return utils.toMoney(sumOf(goods, ({ ItemID, ItemQty }) => ItemQty * priceOf(ItemID)));
}

/** The company's warehouses. The van's own store is none of them. */
const STORES = sql<Store, [vanStoreId: number]>`
  SELECT * FROM bfrdStore WHERE StoreID <> ? ORDER BY Id`;

export const readWarehouses = (tx: Transaction, vanStoreId: number | null | undefined) =>
  tx.getData(STORES, vanStoreId ?? 0);
