/**
 * The lines of a document on paper. Invoices, returns and orders store them alike, so each reads its own with `storedLines`, and completes
 * them with `printedLine` or `withBonusLines`:
 *
 *   const LINES = storedLines('Return', 'bfruReturnDetail', { each: 'd.Id', columns: 'd.ItemStatusID' });
 *   const lines = (await tx.getData(LINES, CustomerID, ReturnType, ReturnNumber)).map((line) => printedLine(app, line));
 */
import type { App } from '../app.ts';
import { sumOf } from '../base/arrays.ts';
import { toTolkaDate } from '../base/dates.ts';
import { anyNameOf, type InLanguages } from '../base/names.ts';
import { messages } from '../base/translations.ts';
import { exact } from '../core/utils/numbers.ts';
import {
  addCWItemUnitQty,
  addItemUnitQty,
  catchWeightUnits,
  normalUnits,
  placeOfUnit,
  type QuantityField,
  splitUnits,
  type UnitItem,
  type UnitTotals,
} from '../core/utils/units.ts';
import { type Statement, sql } from '../data/sql.ts';
import { type Item, unitColumns, weightColumns } from '../data/tables/items.ts';
import { inAll, messageFields } from './headers.ts';
import type { PrintRow } from './printData.ts';

/** Units are numbered like languages. */
const FOUR = [1, 2, 3, 4] as const;

/** An item with its names. */
export interface NamedItem extends UnitItem, Partial<InLanguages<'ItemNameShort'>> {
  ItemID: number;
  ItemNameLan1: string | null;
  ItemTaxExciseUnitID?: number | null;
}

/** A line as it is stored: the names are those that layouts know. Quantities count the smallest unit. */
export interface StoredLine extends NamedItem {
  ItemWeight: Item['ItemWeight'] | null;

  ItemSoldQty: number;
  ItemBonus: number;
  /** The pieces of what is sold by weight, and the quantities of all other goods. */
  ItemSmartSoldQTY: number;
  ItemSmartBonus: number;

  ItemPrice: number;
  ItemTotalValueWithoutBonus: number;
  /** What the item and promotions take off. */
  ItemOwnDiscount: number;
  ItemCashDiscount: number;
  ItemNetDiscount: number;
  ItemTaxPercent: number;
  ItemNetTax: number;
  ItemStampVal: number;
  ItemNetValue: number;

  ItemTaxExciseItemVal: number;
  ItemTaxExciseBonusVal: number;
  ItemTaxExciseBonusActualVal: number;
  ItemTaxExciseTotalVal: number;
  ItemTaxBonusVal: number;

  /** Of the price class by which the customer bought: the prices of the item's units, before anybody changed them. */
  OriginalPListSellPrice1: number | null;
  OriginalPListSellPrice2: number | null;
  OriginalPListSellPrice3: number | null;
  OriginalPListSellPrice4: number | null;
}

const ITEM = [
  'ItemNumber',
  'ItemRefNo',
  'ItemCustomField1',
  'ItemCustomField2',
  'ItemCustomField3',
  ...FOUR.flatMap((language) => [`ItemNameLan${language}`, `ItemNameShortLan${language}`]),
  ...unitColumns,
  'DefaultSalesUnit',
  'DefaultReturnUnit',
  ...weightColumns,
  'ItemWeight',
];

/**
 * The lines of a document, by its customer, type and number. Rows that are the same in `each` are one line; `columns` are those that only
 * this document has. What the company no longer sells has no name here, but its price still counts.
 */
export const storedLines = <Own = unknown>(
  document: 'Invoice' | 'Return' | 'ReturnRequest' | 'Order',
  table: string,
  { each, columns = 'd.Id', join = '' }: { each: string; columns?: string; join?: string },
): Statement<StoredLine & Own, [customerId: number, type: number, number: string]> => {
  const list = document.startsWith('Return') ? 'PListReturnPrice' : 'PListSellPrice';
  const sum = (column: string) => `sum(d.${document}${column})`;
  return sql`
    SELECT ${columns}, d.ItemID, d.ItemNote, ${ITEM.map((column) => `i.${column}`).join(', ')},
      coalesce(
        (SELECT CustomerItemNumber FROM bfrdCustomerItemInfo WHERE CustomerID = ?1 AND ItemID = d.ItemID),
        (SELECT g.CustomerGroupItemNumber
          FROM bfrdCustomerGroupDetail c JOIN bfrdCustomerGroupItemInfo g ON g.CustomerGroupID = c.CustomerGroupID
          WHERE c.CustomerID = ?1 AND g.ItemID = d.ItemID ORDER BY c.Id)) AS CustomerItemNumber,

      ${sum('ItemQty')} AS ItemSoldQty, ${sum('ItemBonusTotalQty')} AS ItemBonus,
      iif(i.IsCWItem = 1, ${sum('ItemCWQty')}, ${sum('ItemQty')}) AS ItemSmartSoldQTY,
      iif(i.IsCWItem = 1, ${sum('ItemBonusTotalCWQty')}, ${sum('ItemBonusTotalQty')}) AS ItemSmartBonus,

      d.${document}ItemPrice AS ItemPrice, ${sum('ItemQtyPriceVal')} AS ItemTotalValueWithoutBonus,
      ${sum('ItemDiscountVal')} + ${sum('ItemPromotionDiscountVal')} AS ItemOwnDiscount,
      ${sum('CashDiscountVal')} AS ItemCashDiscount, ${sum('ItemTotalDiscountVal')} AS ItemNetDiscount,
      d.${document}ItemTaxPer AS ItemTaxPercent, ${sum('ItemTaxVal')} AS ItemNetTax,
      ${sum('ItemStampVal')} AS ItemStampVal, ${sum('ItemTotalVal')} AS ItemNetValue,

      d.ItemTaxExciseUnitID, d.ItemTaxExciseVal, d.ItemTaxExcisePer,
      ${sum('ItemTaxExciseItemVal')} AS ItemTaxExciseItemVal, ${sum('ItemTaxExciseBonusVal')} AS ItemTaxExciseBonusVal,
      ${sum('ItemTaxExciseBonusActualVal')} AS ItemTaxExciseBonusActualVal,
      ${sum('ItemTaxExciseTotalVal')} AS ItemTaxExciseTotalVal, ${sum('ItemTaxBonusVal')} AS ItemTaxBonusVal,

      ${FOUR.map((unit) => `p.${list}${unit} AS OriginalPListSellPrice${unit}`).join(', ')}
    FROM ${table} d
    LEFT JOIN bfrdItem i ON i.ItemID = d.ItemID
    LEFT JOIN bfrdPriceList p ON p.Id =
      (SELECT max(Id) FROM bfrdPriceList WHERE ItemID = d.ItemID AND ClassID = d.ClassID)
    ${join}
    WHERE d.${document}Type = ?2 AND d.${document}Number = ?3
    GROUP BY ${each} ORDER BY min(d.Id)`;
};

const BATCH_DATES = ['ProductionDate', 'ExpiryDate', 'GRNDate', 'WHReceivedDate', 'BestBeforeDate'] as const;
export type StoredBatch = Record<(typeof BATCH_DATES)[number], string | null>;

/** Beside the columns of a line, for `storedLines`. */
export const ofBatch = {
  columns: `d.ItemBatch, d.BatchID, d.BatchNumber, b.BatchBarcode, b.BatchGRNumber, b.LotNumber, d.ProductionDate, d.ExpiryDate,
    b.GRNDate, b.WHReceivedDate, b.BestBeforeDate, b.BatchCostPrice,
    b.BatchCode1, b.BatchCode2, b.BatchCode3, b.BatchCode4, b.BatchCode5, b.BatchCode6`,
  join: 'LEFT JOIN bfrdItemBatch b ON b.BatchID = d.BatchID AND b.ItemID = d.ItemID',
};
export const datedBatch = (line: StoredLine & StoredBatch) => ({
  ...line,
  ...Object.fromEntries(BATCH_DATES.map((name) => [name, toTolkaDate(line[name])])),
});

/** A line with everything that follows from what is stored. */
export const printedLine = (app: App, line: StoredLine) => ({
  ...line,
  ...namesOf(app, line),
  ...quantitiesOf(app, line),
  ...pricesOf(app, line),
  ...valuesOf(app, line),
  ...situationOf(app, line),
});
export type PrintedLine = ReturnType<typeof printedLine>;

// What follows --------------------------------------------------------------------------------------------------------

/** There are few units, and hundreds of lines that name several of them. */
const unitNamesOf = new WeakMap<App['tolka']['itemUnits'], Map<string, Readonly<PrintRow>>>();

/** What a unit is called, as `ItemUnitLan1` … and `ItemUnitShort`. */
export function unitNames(
  { tolka: { itemUnits } }: App,
  field: string,
  unit: number | null | undefined,
): Readonly<PrintRow> {
  const known = unitNamesOf.get(itemUnits) ?? new Map<string, Readonly<PrintRow>>();
  unitNamesOf.set(itemUnits, known);
  const key = `${field} ${unit}`;
  const found = itemUnits.get(unit ?? 0);
  const names = known.get(key) ?? {
    ...inAll(field, (n) => found?.[`ItemUnitDescLan${n}`] ?? ''),
    [`${field}Short`]: found?.ItemUnitShort ?? '',
  };
  known.set(key, names);
  return names;
}

/** What an item and its units are called. */
export function namesOf(app: App, line: NamedItem) {
  const units = FOUR.map((n) => unitNames(app, `ItemUnit${n}`, line[`ItemUnitID${n}`]));
  const ofSale = unitNames(app, 'ItemUnit', line.DefaultSalesUnit);
  const { count, ids } = line.IsCWItem ? catchWeightUnits(line) : normalUnits(line);
  return {
    ItemName: line.ItemNameLan1,
    ItemShortName: anyNameOf(line, 'ItemNameShort'),
    ItemUnit: ofSale.ItemUnitLan1,
    ...ofSale,
    ...Object.assign({}, ...units),
    ...unitNames(app, 'ItemSmartUnit', ids[Math.max(1, count) - 1]),
    ...unitNames(app, 'ItemTaxExciseUnit', line.ItemTaxExciseUnitID),
  };
}

function quantitiesOf(app: App, line: StoredLine) {
  const { ItemBonus, ItemSoldQty, ItemSmartBonus, ItemSmartSoldQTY } = line;
  const total = ItemSoldQty + ItemBonus;
  const text = (quantity: number) => unitText(app, line, quantity);
  const smart = (quantity: number) => unitText(app, line, quantity, true);
  const box = (line.NumberOfUnits > 1 && line.ItemPackSize12) || 0;
  return {
    ItemTotalQty: total,
    ItemSoldQtyWithBonusQty: total,
    ItemSoldQtyDesc: text(ItemSoldQty),
    ItemBonusDesc: text(ItemBonus),
    ItemTotalQtyDesc: text(total),
    ItemSoldQtyWithBonusQtyDesc: text(total),
    ItemSmartSoldQTYDesc: smart(ItemSmartSoldQTY),
    ItemSmartBonusDesc: smart(ItemSmartBonus),
    // Whole boxes and the pieces beside them, also where boxes make cartons.
    SoldQtyUnit1: box ? ItemSoldQty % box : ItemSoldQty,
    SoldQtyUnit2: box ? Math.floor(ItemSoldQty / box) : 0,
    ItemSoldQtyUnit2: box ? Math.floor(ItemSoldQty / box) : 0,
    ItemBonusUnit2: box ? Math.floor(ItemBonus / box) : 0,
    /** In kilograms. Items sold by weight are counted in grams. */
    ItemSmartWeight: exact((ItemSoldQty * (line.IsCWItem ? 1 : (line.ItemWeight ?? 0))) / 1000),
  };
}

/** What rounding may leave on either line. */
const A_COIN = 0.011;

/**
 * What each unit costs: by the price list, or by the price that was typed for the smallest. Where that is not all, the price of the largest
 * unit on the line was typed too, and its value tells it. -1 for a unit that has no price.
 */
function pricesOf({ utils }: App, line: StoredLine): PrintRow {
  const { ItemPrice, ItemSoldQty, ItemTotalValueWithoutBonus: value } = line;
  const units = normalUnits(line);
  const by = (smallest: number, unit: number): number =>
    smallest >= 0 && unit <= Math.max(1, units.count) ? exact(smallest * units.packs[unit - 1]!) : -1;
  const listed = FOUR.map(
    (unit) => line[`OriginalPListSellPrice${unit}`] ?? by(line.OriginalPListSellPrice1 ?? -1, unit),
  );
  const counts = splitUnits(units, ItemSoldQty);
  const worth = (prices: readonly number[]) => sumOf(counts, (count, index) => count * prices[index]!);
  const isValue = (sum: number) => utils.toMoney(sum) === utils.toMoney(value);
  // An order knows what a piece costs on average, so what its value says counts too.
  const isListed = ItemPrice === listed[0] || (ItemSoldQty > 0 && isValue(worth(listed)));
  const own = isListed ? [...listed] : FOUR.map((unit) => by(ItemPrice, unit));
  const largest = counts.findLastIndex((count) => count > 0);
  const sum = worth(own);
  if (largest >= 0 && !isValue(sum)) {
    // Two packs that come back in two states are two lines, and loose pieces of them cost what they do in a pack. No unit on the line is larger
    // than that pack.
    const split = FOUR.findLast((unit) => {
      const price = listed[unit - 1]!;
      const share = (ItemSoldQty * price) / units.packs[unit - 1]!;
      return isListed && unit > largest && price > 0 && Math.abs(share - value) < A_COIN;
    });
    if (split)
      for (let unit = 1; unit < split; unit++)
        own[unit - 1] = exact((listed[split - 1]! / units.packs[split - 1]!) * units.packs[unit - 1]!);
    else own[largest] = exact(own[largest]! + (value - sum) / counts[largest]!);
  }
  const named = (name: string, prices: readonly number[]) =>
    prices.map((price, index) => [`${name}${index + 1}`, price] as const);
  return {
    ItemSmartPrice: by(ItemPrice, Math.max(1, units.count)),
    ...Object.fromEntries([
      ...named('OriginalPListSellPrice', listed),
      ...named('PListSellPrice', own),
      ...named('PListPrintDefultPrice', own),
    ]),
  };
}

function valuesOf({ utils }: App, line: StoredLine) {
  const { ItemCashDiscount, ItemNetDiscount, ItemNetValue, ItemTotalValueWithoutBonus: sold } = line;
  const money = (value: number): number => utils.toMoney(value);
  const bonus = line.ItemPrice * line.ItemBonus;
  return {
    ItemNetTax: money(line.ItemNetTax),
    ItemNetValue: money(ItemNetValue),
    ItemNetValueWithBonus: money(ItemNetValue + sold + bonus),
    ItemTotalValueWithoutBonus: money(sold),
    ItemBonusValue: money(bonus),
    ItemTotalValue: money(sold + bonus),
    ItemCashDiscount: money(ItemCashDiscount),
    ItemNonCashDiscount: money(ItemNetDiscount - ItemCashDiscount),
    ItemNetDiscount: money(ItemNetDiscount),
    ItemDiscountPer: sold ? money(ItemNetDiscount / sold) : 0,
    ItemDiscountValueWithItemBounsValue: money(line.ItemOwnDiscount + bonus),
    // A product, as it has always been printed.
    ItemTotalValueMinusDisc: money(bonus + sold * ItemNetDiscount),
    ItemTaxPercentDesc: line.ItemTaxPercent,
  };
}

const SITUATIONS = ['SoldWithBonus', 'SoldWithoutBonus', 'BonusOnly'] as const;

/** Whether it is sold, given free, or both. */
function situationOf(app: App, { ItemBonus, ItemSoldQty }: StoredLine) {
  const SituationID = ItemSoldQty > 0 ? (ItemBonus > 0 ? 0 : 1) : ItemBonus > 0 ? 2 : undefined;
  return { SituationID, ...messageFields(app, 'SituationDesc', SITUATIONS[SituationID ?? 2]) };
}

// Quantities in words -------------------------------------------------------------------------------------------------

/** A quantity unit by unit. A smart one has all units of its item, and the pieces of what is sold by weight. */
export function unitText({ utils }: App, line: UnitItem, quantity: number, isSmart = false): string {
  const totals: UnitTotals = [0, 0, 0, 0];
  const isCatchWeight = isSmart && line.IsCWItem;
  (isCatchWeight ? addCWItemUnitQty : addItemUnitQty)({ ...line, quantity }, totals, 'quantity');
  if (!isSmart) return utils.toItemUnitQtyString(totals);
  return utils.toItemUnitQtyString(totals, (isCatchWeight ? line.CWNumberOfUnits : line.NumberOfUnits) ?? 1);
}

/** The same quantity of all lines together. */
export function totalUnitText<Line extends UnitItem>(
  { utils }: App,
  lines: readonly Line[],
  quantity: QuantityField<Line>,
): string {
  const totals: UnitTotals = [0, 0, 0, 0];
  for (const line of lines) addItemUnitQty(line, totals, quantity);
  return utils.toItemUnitQtyString(totals);
}

/** What the free goods of a document are worth, as its lines say it, and all goods together: `ReturnBonusValue`, `ReturnTotalValue`. */
export function withBonusValue(
  { utils }: App,
  document: 'Invoice' | 'Return' | 'OrderTaking',
  header: PrintRow,
  lines: readonly PrintedLine[],
): PrintRow {
  const bonus = sumOf(lines, ({ ItemBonusValue }) => ItemBonusValue);
  const paid = Number(header[`${document}TotalValueWithoutBonus`]);
  return {
    ...header,
    [`${document}BonusValue`]: utils.toMoney(bonus),
    [`${document}TotalValue`]: utils.toMoney(paid + bonus),
  };
}

// Free goods on a line of their own -----------------------------------------------------------------------------------

/** The lines once more, with the free goods before those that are paid for. They cost nothing, but their taxes are theirs. */
export const withBonusLines = (app: App, lines: readonly StoredLine[]): PrintedLine[] =>
  lines.flatMap((line) =>
    line.ItemSoldQty > 0 && line.ItemBonus > 0
      ? [bonusLine(app, line), soldLine(app, line)]
      : printedLine(app, line),
  );

const taxOfBonus = ({ utils }: App, line: StoredLine): number =>
  utils.toMoney(line.ItemTaxExciseBonusVal * line.ItemTaxPercent + line.ItemTaxBonusVal);

function bonusLine(app: App, line: StoredLine): PrintedLine {
  const tax = taxOfBonus(app, line);
  const free = printedLine(app, {
    ...line,
    ItemSoldQty: 0,
    ItemSmartSoldQTY: 0,
    ItemTotalValueWithoutBonus: 0,
    ItemOwnDiscount: 0,
    ItemCashDiscount: 0,
    ItemNetDiscount: 0,
    ItemStampVal: 0,
    ItemNetTax: tax,
    ItemNetValue: tax,
    ItemTaxExciseItemVal: 0,
    ItemTaxExciseTotalVal: line.ItemTaxExciseBonusVal,
  });
  return { ...free, ItemTotalValueMinusDisc: 0 };
}

function soldLine(app: App, line: StoredLine): PrintedLine {
  const tax = taxOfBonus(app, line);
  const sold = printedLine(app, {
    ...line,
    ItemBonus: 0,
    ItemSmartBonus: 0,
    ItemNetTax: line.ItemNetTax - tax,
    ItemNetValue: line.ItemNetValue - tax,
    ItemTaxExciseBonusVal: 0,
    ItemTaxExciseBonusActualVal: 0,
    ItemTaxBonusVal: 0,
    ItemTaxExciseTotalVal: line.ItemTaxExciseItemVal,
  });
  // It is still one that was sold with a bonus.
  return { ...sold, ...situationOf(app, line) };
}

// In the unit of sale -------------------------------------------------------------------------------------------------

/** The quantity of a line, which is sold or free, with the price and the name of the unit in which its item is sold. */
export const inSellingUnit = (line: PrintedLine) => {
  const isFree = line.ItemSoldQty === 0 && line.ItemBonus > 0;
  return {
    ...line,
    SalesBonusQtyString: isFree ? line.ItemSmartBonusDesc : line.ItemSmartSoldQTYDesc,
    SalesBonusQtyInt: isFree ? line.ItemBonus : line.ItemSoldQty,
    SalesBonusUnitPrice: getPListSellingUnitPrice(line),
    ...getPListSellingUnitDesc(line),
  };
};

type SoldUnits = PrintRow & UnitItem;

const sellingUnit = (line: SoldUnits): number => placeOfUnit(line, line.DefaultSalesUnit) + 1;

export const getPListSellingUnitPrice = (line: SoldUnits): number =>
  Number(line[`PListPrintDefultPrice${sellingUnit(line)}`]);

export const getPListSellingUnitDesc = (line: SoldUnits): PrintRow =>
  inAll('SalesBonusUnitDesc', (n) => line[`ItemUnit${sellingUnit(line)}Lan${n}`]);

messages({
  SoldWithBonus: ['Sold with bonus', 'مباع مع مجاني', 'Vendu avec gratuit'],
  SoldWithoutBonus: ['Sold', 'مباع', 'Vendu'],
  BonusOnly: ['Bonus', 'مجاني', 'Gratuit'],
});
