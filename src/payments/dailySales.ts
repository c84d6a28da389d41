/**
 * The goods of a day: what was sold less what came back, what was given along with it, and what left the van for nothing. All vouchers
 * count that were made on this device and hold, whether the company has received them or not.
 */
import { grouped, sumOf } from '../base/arrays.ts';
import { IS_GIFT } from '../core/product/waitingOrders.ts';
import { round } from '../core/utils/numbers.ts';
import { totalSellQtyCalculationWithFractions } from '../core/utils/units.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import { isOwn } from '../data/sync/upload/queries.ts';
import type { Item, ItemCategory } from '../data/tables/items.ts';

/** Goods are counted in the unit in which each item is sold, with fractions (2), or in the smallest one (3). */
export type DisplayMode = 2 | 3;
const SMALLEST_UNIT: DisplayMode = 3;

const ITEM_COLUMNS = [
  'ItemNameLan2',
  'ItemNameLan3',
  'ItemNameLan4',
  'DefaultSalesUnit',
  'ItemUnitID1',
  'ItemUnitID2',
  'ItemUnitID3',
  'ItemUnitID4',
  'ItemPackSize12',
  'ItemPackSize23',
  'ItemPackSize34',
  'IsCWItem',
  'CWNumberOfUnits',
  'ItemCWUnitID1',
] as const satisfies (keyof Item)[];

const CATEGORY_COLUMNS = [
  'CategoryNumber',
  'CategoryDescLan1',
  'CategoryDescLan2',
  'CategoryDescLan3',
  'CategoryDescLan4',
] as const satisfies (keyof ItemCategory)[];

type ItemFacts = Pick<
  Item,
  (typeof ITEM_COLUMNS)[number] | 'ItemID' | 'ItemNumber' | 'ItemNameLan1' | 'NumberOfUnits'
>;
type CategoryFacts = Pick<ItemCategory, (typeof CATEGORY_COLUMNS)[number] | 'CategoryID'>;

export interface SoldItem extends ItemFacts, CategoryFacts {
  /** In smallest units, in which different goods add up; of what is sold by weight, its pieces. */
  TotalQty: number;
  TotalBonusQty: number;
  TotalFreeQty: number;
  /** In the unit of the display mode. */
  NetSales: number;
  BonusQty: number;
  FreeQty: number;
}

/** It has as much as its items have together, as these are shown. */
export interface SoldCategory extends CategoryFacts {
  CategoryNetSales: number;
  CategoryBonusQty: number;
  CategoryFreeQty: number;
}

export interface DailySales {
  items: SoldItem[];
  categories: SoldCategory[];
}

const FREE_INVOICE = 9;

const linesOf = (document: 'Invoice' | 'Return', sign: '+' | '-', isFree: string): string => `
  SELECT d.ItemID, ${isFree} AS IsFree,
    ${sign}d.${document}ItemQty AS Qty, ${sign}d.${document}ItemBonusTotalQty AS BonusQty,
    ${sign}d.${document}ItemCWQty AS Pieces, ${sign}d.${document}ItemBonusTotalCWQty AS BonusPieces
  FROM bfru${document}Header h
  JOIN bfru${document}Detail d ON d.${document}Type = h.${document}Type AND d.${document}Number = h.${document}Number
  WHERE substr(h.${document}Date, 1, 8) = ?1 AND h.${document}StatusID = 'A' AND ${isOwn('h.')}`;

const total = (quantity: string, isFree: boolean): string =>
  `TOTAL(${quantity}) FILTER (WHERE l.IsFree IS ${isFree ? '' : 'NOT'} TRUE)`;
const inTotals = (quantity: string, pieces: string): string =>
  `CASE i.IsCWItem WHEN 1 THEN ${pieces} ELSE ${quantity} END`;

/** The company may have taken an item from its list since: it was sold all the same. */
const SOLD = sql<SoldItem, [day: string]>`
  SELECT l.ItemID, coalesce(i.ItemNumber, '') AS ItemNumber, coalesce(i.ItemNameLan1, CAST(l.ItemID AS TEXT)) AS ItemNameLan1,
    coalesce(i.NumberOfUnits, 1) AS NumberOfUnits, ${ITEM_COLUMNS.map((column) => `i.${column}`).join(', ')},
    coalesce(c.CategoryID, 0) AS CategoryID, ${CATEGORY_COLUMNS.map((column) => `c.${column}`).join(', ')},
    ${total('l.Qty', false)} AS NetSales,
    ${total('l.BonusQty', false)} AS BonusQty,
    ${total('l.Qty + l.BonusQty', true)} AS FreeQty,
    ${total(inTotals('l.Qty', 'l.Pieces'), false)} AS TotalQty,
    ${total(inTotals('l.BonusQty', 'l.BonusPieces'), false)} AS TotalBonusQty,
    ${total(inTotals('l.Qty + l.BonusQty', 'l.Pieces + l.BonusPieces'), true)} AS TotalFreeQty
  FROM (
    ${linesOf('Invoice', '+', `(h.InvoiceType = ${FREE_INVOICE} OR ${IS_GIFT})`)}
    UNION ALL ${linesOf('Return', '-', `d.InvoiceType = ${FREE_INVOICE}`)}
  ) l
  LEFT JOIN bfrdItem i ON i.ItemID = l.ItemID
  LEFT JOIN bfrdAllItemCategory c ON c.CategoryID = i.CategoryID AND c.CategoryItemTypeID = 0
  GROUP BY l.ItemID`;

export async function getDailySalesData(
  tx: Transaction,
  day: string,
  displayMode: DisplayMode,
): Promise<DailySales> {
  const sold = await tx.getData(SOLD, day);
  const items = sold.map((item) => ({ ...item, ...shownQuantities(item, displayMode) }));
  const categories = [...grouped(items, ({ CategoryID }) => CategoryID).values()].map(categoryOf);
  return { items, categories };
}

function shownQuantities(item: SoldItem, displayMode: DisplayMode) {
  if (displayMode === SMALLEST_UNIT)
    return { NetSales: item.TotalQty, BonusQty: item.TotalBonusQty, FreeQty: item.TotalFreeQty };
  const inSalesUnit = (quantity: number) => totalSellQtyCalculationWithFractions(item, quantity);
  return {
    NetSales: inSalesUnit(item.NetSales),
    BonusQty: inSalesUnit(item.BonusQty),
    FreeQty: inSalesUnit(item.FreeQty),
  };
}

function categoryOf(items: readonly SoldItem[]): SoldCategory {
  const [
    { CategoryDescLan1, CategoryDescLan2, CategoryDescLan3, CategoryDescLan4, CategoryID, CategoryNumber },
  ] = items as [SoldItem];
  const sum = (quantity: 'NetSales' | 'BonusQty' | 'FreeQty') =>
    round(
      sumOf(items, (item) => item[quantity]),
      2,
    );
  return {
    CategoryID,
    CategoryNumber,
    CategoryDescLan1,
    CategoryDescLan2,
    CategoryDescLan3,
    CategoryDescLan4,
    CategoryNetSales: sum('NetSales'),
    CategoryBonusQty: sum('BonusQty'),
    CategoryFreeQty: sum('FreeQty'),
  };
}
