/**
 * The prices of an item's units. A price list has one price for each unit, or one for the smallest that gives all others. Then a
 * price that is typed for a carton is that of its pieces too.
 */
import { isTied } from '../../core/product/pricing.ts';
import { exact, round } from '../../core/utils/numbers.ts';
import { normalPack, normalUnits, placeOfUnit, UNITS, type UnitNumber } from '../../core/utils/units.ts';
import type { Line, OfferedItem, PartEntries, PartLine } from './lines.ts';
import { averageOf, type EarlierSale } from './returns/soldBefore.ts';
import type { OrderedLine } from './sources/orderDelivery.ts';
import type { Terms } from './terms.ts';
import type { PricedPart } from './voucherKinds.ts';

/** The fields of a line that hold them. */
export const PRICES = ['ItemPriceUnit1', 'ItemPriceUnit2', 'ItemPriceUnit3', 'ItemPriceUnit4'] as const;
export type UnitPrices = Pick<PartEntries, `ItemPriceUnit${UnitNumber}`>;

/** Whether one price gives all others. Returns go by their own list. */
export const hasTiedPrices = ({ returning, selling }: Line, part: PricedPart): boolean =>
  isTied(part === 'Return' ? returning : selling);

/** The prices of a line, for the units that the item has, the smallest first. */
export function unitPrices(line: Line, part: PricedPart): number[] {
  const { count } = normalUnits(line);
  return UNITS.slice(0, Math.max(1, count)).map((unit) => line[part][`ItemPriceUnit${unit}`]);
}

/** The decimals with which prices are typed and shown. */
const DECIMALS = 6;

/**
 * What is typed on a line, made whole. Of tied prices one is meant, and the others follow from it: 10 for a dozen is 0.833333 for a
 * piece, but 1,200 pieces have to cost 1,000 and not 999.9996.
 */
export function typedPrices(line: Line, part: PricedPart, typed: readonly (number | null)[]): UnitPrices {
  const { packs } = normalUnits(line);
  const prices = typed.map((price) => price ?? -1);
  const meant = hasTiedPrices(line, part) ? meantUnit(prices, packs) : undefined;
  const priceOf = (unit: number): number => {
    const price = prices[unit] ?? -1;
    if (meant === undefined || price < 0 || unit === meant) return price;
    return (prices[meant]! / packs[meant]!) * packs[unit]!;
  };
  return {
    ItemPriceUnit1: priceOf(0),
    ItemPriceUnit2: priceOf(1),
    ItemPriceUnit3: priceOf(2),
    ItemPriceUnit4: priceOf(3),
  };
}

/** The largest unit whose price gives those of all others. */
function meantUnit(prices: readonly number[], packs: readonly number[]): number {
  const gives = (price: number, unit: number): boolean =>
    prices.every(
      (other, index) =>
        other < 0 || round((price / packs[unit]!) * packs[index]!, DECIMALS) === round(other, DECIMALS),
    );
  return Math.max(
    0,
    prices.findLastIndex((price, unit) => price >= 0 && gives(price, unit)),
  );
}

/** What each price comes to for a smallest unit, by which limits are set. */
export const pricesOfSmallest = (line: Line, prices: UnitPrices): number[] => {
  const { count, packs } = normalUnits(line);
  return UNITS.slice(0, Math.max(1, count))
    .map((unit, index) => exact(prices[`ItemPriceUnit${unit}`] / packs[index]!))
    .filter((price) => price >= 0);
};

// Before anybody changes them -----------------------------------------------------------------------------------------

/**
 * What a line costs before anybody changes it: by the customer's price list, with the taxes that he pays. What was ordered costs
 * what was agreed then, and what comes back from an invoice what it did there.
 */
export function startPrices(
  item: OfferedItem & { readonly Return?: Pick<PartLine, 'sales'> },
  part: PricedPart,
  terms: Terms,
  /** What comes back from several invoices costs what its parts did. */
  sales: readonly EarlierSale[] = (part === 'Return' && item.rfmi && item.Return?.sales) || [],
): Partial<PartEntries> {
  const ItemTaxPer = exact(
    terms.taxes[0] * item.ItemTax1 + terms.taxes[1] * item.ItemTax2 + terms.taxes[2] * item.ItemTax3,
  );
  // What is only exchanged costs what it did, whatever the price is today.
  const isExchanged = part === 'Invoice' && item.rfi && item.DisableSoldQtyWhenReplacement === 1;
  if (isExchanged) return soldPrices(item, item.rfi!.InvoiceItemPrice, item.rfi!);
  const isReturn = part === 'Return';
  if (!isReturn && item.ordered) return orderedPrices(item, item.ordered);
  if (isReturn && item.rfi) return soldPrices(item, item.rfi.InvoiceItemPrice, item.rfi);
  const average =
    isReturn && item.rfmi ? averageOf(sales.length > 0 ? sales : item.rfmi.slice(0, 1)) : undefined;
  if (average) return soldPrices(item, average.ItemPrice, average);
  const prices = isReturn ? item.returning : item.selling;
  if (!prices) return { ItemTaxPer };
  const list = isReturn ? 'PListReturnPrice' : 'PListSellPrice';
  const { [`${list}1` as const]: ofSmallest } = prices;
  const { count, packs } = normalUnits(item);
  // A list may leave out what follows from the smallest unit.
  const priceOf = (unit: 2 | 3 | 4): number =>
    prices[`${list}${unit}`] ??
    (unit <= count && ofSmallest >= 0 ? exact(ofSmallest * packs[unit - 1]!) : -1);
  // At the counter the company says what is taken off returned goods as well.
  const isGiven = (rate: 'CashDiscountPer' | 'ItemDiscountPer'): boolean =>
    !isReturn || (terms.counter?.discountsOnReturns[rate] ?? true);
  const isOpen = terms.isDiscountOnlyGranted && !isReturn;
  return {
    ItemTaxPer,
    ItemPriceUnit1: ofSmallest,
    ItemPriceUnit2: priceOf(2),
    ItemPriceUnit3: priceOf(3),
    ItemPriceUnit4: priceOf(4),
    CashDiscountPer: isGiven('CashDiscountPer') ? prices.PListCashDiscountPer : 0,
    ItemDiscountPer: isGiven('ItemDiscountPer') && !isOpen ? prices.PListOtherDiscountPer : 0,
    ExtrachargePer: isReturn ? 0 : prices.PListExtrachargePer,
  };
}

/** The cash discount is earned by whoever pays now, unless it was offered. */
function orderedPrices(item: OfferedItem, ordered: OrderedLine): Partial<PartEntries> {
  const rates = {
    CashDiscountPer: ordered.OrderCashDiscountPer ?? item.selling?.PListCashDiscountPer ?? 0,
    ItemDiscountPer: ordered.OrderItemDiscountPer,
    ItemTaxPer: ordered.OrderItemTaxPer,
  };
  const prices = soldPrices(item, ordered.OrderItemPrice, rates);
  return { ...prices, ExtrachargePer: ordered.OrderItemExtraChargePer };
}

type Rates = Pick<PartEntries, 'CashDiscountPer' | 'ItemDiscountPer' | 'ItemTaxPer'>;

function soldPrices(item: OfferedItem, price: number, rates: Rates): Partial<PartEntries> {
  const { count, packs } = normalUnits(item);
  const priceOf = (unit: number): number =>
    unit <= count && price >= 0 ? exact(price * packs[unit - 1]!) : -1;
  const { CashDiscountPer, ItemDiscountPer, ItemTaxPer } = rates;
  return {
    ItemPriceUnit1: priceOf(1),
    ItemPriceUnit2: priceOf(2),
    ItemPriceUnit3: priceOf(3),
    ItemPriceUnit4: priceOf(4),
    CashDiscountPer,
    ItemDiscountPer,
    ItemTaxPer,
  };
}

// In the unit of sale -------------------------------------------------------------------------------------------------

/**
 * The names of the unit in which an item is sold or returned, as the prints of vouchers know them. Where the item does not have that
 * unit, it is the smallest.
 */
interface UnitNames {
  SalesBonusUnitDescLan1: string | null;
  SalesBonusUnitDescLan2: string | null;
  SalesBonusUnitDescLan3: string | null;
  SalesBonusUnitDescLan4: string | null;
}

/** The number of the item's unit, from 1 to 4. */
const numberOf = (line: Line, unit: number | null): 1 | 2 | 3 | 4 =>
  (placeOfUnit(line, unit) + 1) as 1 | 2 | 3 | 4;

const priceIn = (line: Line, part: PricedPart, unit: number | null): number =>
  line[part][`ItemPriceUnit${numberOf(line, unit)}`];

function namesOf(line: Line, unit: number | null): UnitNames {
  const number = numberOf(line, unit);
  return {
    SalesBonusUnitDescLan1: line[`ItemUnit${number}DescLan1`] ?? null,
    SalesBonusUnitDescLan2: line[`ItemUnit${number}DescLan2`] ?? null,
    SalesBonusUnitDescLan3: line[`ItemUnit${number}DescLan3`] ?? null,
    SalesBonusUnitDescLan4: line[`ItemUnit${number}DescLan4`] ?? null,
  };
}

export const getPListSellingUnitPrice = (line: Line): number =>
  priceIn(line, 'Invoice', line.DefaultSalesUnit);
export const getPListSellingUnitDesc = (line: Line): UnitNames => namesOf(line, line.DefaultSalesUnit);

export const getPListReturnUnitPrice = (line: Line): number =>
  priceIn(line, 'Return', line.DefaultReturnUnit);
export const getPListReturnUnitDesc = (line: Line): UnitNames => namesOf(line, line.DefaultReturnUnit);
export const getPListReturnUnitQty = (line: Line): number => normalPack(line, line.DefaultReturnUnit);
