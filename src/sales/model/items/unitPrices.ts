/**
 * The prices of an item's units. A price list has one price for each unit, or one for the smallest that gives all others. Then a
 * price that is typed for a carton is that of its pieces too.
 */
import { exact, round } from '../../../core/utils/numbers.ts';
import { normalUnits } from '../../../core/utils/units.ts';
import type { PricedPart } from '../kinds.ts';
import type { Line } from '../lines.ts';
import type { PartEntries } from '../partFields.ts';

export const UNITS = [1, 2, 3, 4] as const;
/** Those of a line. */
export const PRICES = ['ItemPriceUnit1', 'ItemPriceUnit2', 'ItemPriceUnit3', 'ItemPriceUnit4'] as const;
export type UnitPrices = Pick<PartEntries, `ItemPriceUnit${(typeof UNITS)[number]}`>;

const OWN_PRICES = 2;

/** Returns go by their own list. */
export const hasTiedPrices = ({ returning, selling }: Line, part: PricedPart): boolean =>
  (part === 'Return' ? returning : selling)?.PLModeID !== OWN_PRICES;

/** Of the units that the item has, the smallest first. */
export function unitPrices(line: Line, part: PricedPart): number[] {
  const { count } = normalUnits(line);
  return UNITS.slice(0, Math.max(1, count)).map((unit) => line[part][`ItemPriceUnit${unit}`]);
}

/** With these decimals prices are typed and shown. */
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
