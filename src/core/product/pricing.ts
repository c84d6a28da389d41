/**
 * What a quantity costs, and the tax of a document. A quantity is counted in the item's smallest unit, while a price list has a
 * price for each unit: a box of twelve may cost less than twelve pieces.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { toTolkaString } from '../../base/dates.ts';
import { exact, round, toFloat, toZatcaPricing } from '../utils/numbers.ts';
import { normalPack, normalUnits, placeOfUnit, splitUnits, type UnitItem } from '../utils/units.ts';

type Value = number | null;

/** The columns of an item or voucher line that its prices depend on, besides those of its units. */
export interface PricedItem extends UnitItem {
  /** How its units are priced, see `isTied`. */
  PLModeID?: Value;
  ItemPriceUnit1?: Value;
  ItemPriceUnit2?: Value;
  ItemPriceUnit3?: Value;
  ItemPriceUnit4?: Value;
  /** The smallest pack without an extra charge. */
  ItemPriceSmallUnit?: Value;
  /** The unit that e-invoices name, and the codes of all. */
  ItemEInvoicingUnitID?: Value;
  ItemUnit1Short?: string | null;
  ItemUnit2Short?: string | null;
  ItemUnit3Short?: string | null;
  ItemUnit4Short?: string | null;
}

/** What the names of four prices begin with: "InvoiceItemPriceUnit" for `InvoiceItemPriceUnit1` to 4. */
export type PricePrefix<Item> = {
  [Name in keyof Item & string]: Name extends `${infer Prefix}1`
    ? `${Prefix}4` extends keyof Item
      ? Prefix
      : never
    : never;
}[keyof Item & string];

const BY_SMALLEST_UNIT = 1;

/**
 * Whether the price of one unit gives those of all others; else whole packs have prices of their own. What stands on no price list
 * is tied.
 */
export const isTied = (entry: { PLModeID?: Value } | undefined): boolean =>
  (entry?.PLModeID ?? BY_SMALLEST_UNIT) === BY_SMALLEST_UNIT;

/** The value of `ZatcaPriceRoundModeID` with which prices have no more decimals than e-invoices. */
const AS_ON_E_INVOICES = 2;

function pricesOf<Item extends PricedItem>(
  item: Item,
  prefix: PricePrefix<Item> | 'ItemPriceUnit' = 'ItemPriceUnit',
): number[] {
  return [1, 2, 3, 4].map((unit) => toFloat(item[`${prefix}${unit}` as keyof Item] as Value));
}

/** The value of a quantity without the last rounding, for what is stored. Without a mode, that of the item holds. */
export function getItemPriceQtyForSave<Item extends PricedItem>(
  app: App,
  item: Item,
  quantity: number,
  prefix?: PricePrefix<Item>,
  mode?: Value,
): number {
  const prices = pricesOf(item, prefix);
  if ((mode || item.PLModeID) === BY_SMALLEST_UNIT) {
    return exact(quantity * (roundsPrices(app) ? toZatcaPricing(prices[0]!) : prices[0]!));
  }
  const counts = splitUnits(normalUnits(item), quantity);
  return exact(sumOf(counts, (count, unit) => count * prices[unit]!));
}

const roundsPrices = (app: App): boolean =>
  isEInvoicing(app) && app.tolka.zatcaSetting?.ZatcaPriceRoundModeID === AS_ON_E_INVOICES;

export function isEInvoicing({ core, tolka }: App): boolean {
  const start = tolka.zatcaSetting?.ZatcaStartDate;
  return !!start && toTolkaString(core.getDate()) > start;
}

// Extra charges -----------------------------------------------------------------------------------------------------

/** The value of `ExtraChargePolicy` that charges what a quantity has beyond whole packs. */
const CHARGES_REST = 2;

/** The part of a quantity that costs extra, since it makes no whole pack. */
export function chargedQuantity({ tolka }: App, item: PricedItem, quantity: number): number {
  const pack = normalPack(item, item.ItemPriceSmallUnit);
  if (quantity < pack) return quantity;
  return tolka.getSetting('ExtraChargePolicy', 0) === CHARGES_REST ? round(quantity % pack, 6) : 0;
}

// E-invoices name one unit of each item -----------------------------------------------------------------------------

const placeOnEInvoice = (item: PricedItem): number => placeOfUnit(item, item.ItemEInvoicingUnitID);

export const getItemEInvoicingUnitPrice = <Item extends PricedItem>(
  item: Item,
  prefix?: PricePrefix<Item>,
): number => pricesOf(item, prefix)[placeOnEInvoice(item)]!;

export const getItemEInvoicingUnitQty = (item: PricedItem): number =>
  normalPack(item, item.ItemEInvoicingUnitID);

export const getItemEInvoicingUnitCode = (item: PricedItem): string =>
  [item.ItemUnit1Short, item.ItemUnit2Short, item.ItemUnit3Short, item.ItemUnit4Short][
    placeOnEInvoice(item)
  ] ?? '';

export const calculateItemEInvoicingUnitPrice = (item: PricedItem, smallestUnitPrice: number): number =>
  exact(smallestUnitPrice * getItemEInvoicingUnitQty(item));

// The tax of a document -----------------------------------------------------------------------------------------------

/** What the lines of one tax rate add up to, each value rounded as money before. */
export interface TaxGroup {
  totalItemQtyPriceVal: number;
  totalExtrachargeVal: number;
  totalItemTotalDiscountVal: number;
  totalItemTaxExciseTotalVal: number;
  totalItemTaxBonusVal: number;
  totalItemStampVal: number;
}

export interface TaxTotals {
  totalItemTaxVal: number;
  totalItemTotalVal: number;
}

/** Values without charges or stamps, each with the rate at which it is taxed. */
export function taxGroupsOf(
  values: Iterable<readonly [rate: number, value: number]>,
  toMoney: (value: number) => number,
): Map<number, TaxGroup> {
  const groups = new Map<number, TaxGroup>();
  for (const [rate, value] of values) {
    const totalItemQtyPriceVal = toMoney((groups.get(rate)?.totalItemQtyPriceVal ?? 0) + value);
    groups.set(rate, { ...NOTHING_ELSE, totalItemQtyPriceVal });
  }
  return groups;
}

const NOTHING_ELSE = {
  totalExtrachargeVal: 0,
  totalItemTotalDiscountVal: 0,
  totalItemTaxExciseTotalVal: 0,
  totalItemTaxBonusVal: 0,
  totalItemStampVal: 0,
};

/**
 * The tax of a document as the authority adds it up: once for all lines of a rate, not line by line. The difference may be
 * a cent. Rates are shares, such as 0.15.
 */
export function calculateTaxValue(
  groups: ReadonlyMap<number, TaxGroup>,
  toMoney: (value: number) => number,
): TaxTotals {
  const totals = { totalItemTaxVal: 0, totalItemTotalVal: 0 };
  for (const [rate, group] of groups) {
    // Sums of money are money: what lies behind its decimals is a trace of adding, and could tip the tax over.
    const base = toMoney(
      group.totalItemQtyPriceVal +
        group.totalExtrachargeVal -
        group.totalItemTotalDiscountVal +
        group.totalItemTaxExciseTotalVal,
    );
    const tax = toMoney(base * rate + group.totalItemTaxBonusVal);
    totals.totalItemTaxVal = toMoney(totals.totalItemTaxVal + tax);
    totals.totalItemTotalVal = toMoney(
      totals.totalItemTotalVal + toMoney(base + tax + group.totalItemStampVal),
    );
  }
  return totals;
}
