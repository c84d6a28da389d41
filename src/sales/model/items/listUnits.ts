/**
 * The unit in which an item is sold, returned or placed in a shop, as papers name it and as keys count in it. Where the item does not
 * have that unit, it is the smallest.
 */
import { exact } from '../../../core/utils/numbers.ts';
import { catchWeightUnits, normalPack, placeOfUnit } from '../../../core/utils/units.ts';
import type { PricedPart } from '../kinds.ts';
import type { Line } from '../lines.ts';

const LANGUAGES = [1, 2, 3, 4] as const;
type UnitNames = Record<`SalesBonusUnitDescLan${(typeof LANGUAGES)[number]}`, string | null>;

/** From 1 to 4. */
const numberOf = (line: Line, unit: number | null): 1 | 2 | 3 | 4 =>
  (placeOfUnit(line, unit) + 1) as 1 | 2 | 3 | 4;

const priceIn = (line: Line, part: PricedPart, unit: number | null): number =>
  line[part][`ItemPriceUnit${numberOf(line, unit)}`];

const namesOf = (line: Line, unit: number | null): UnitNames =>
  Object.fromEntries(
    LANGUAGES.map((language) => [
      `SalesBonusUnitDescLan${language}`,
      line[`ItemUnit${numberOf(line, unit)}DescLan${language}`] ?? null,
    ]),
  ) as UnitNames;

export const getPListSellingUnitPrice = (line: Line): number =>
  priceIn(line, 'Invoice', line.DefaultSalesUnit);
export const getPListSellingUnitDesc = (line: Line): UnitNames => namesOf(line, line.DefaultSalesUnit);
export const calculatePListSellingUnitPrice = (line: Line, smallestUnitPrice: number): number =>
  exact(smallestUnitPrice * normalPack(line, line.DefaultSalesUnit));

export const getPListReturnUnitPrice = (line: Line): number =>
  priceIn(line, 'Return', line.DefaultReturnUnit);
export const getPListReturnUnitDesc = (line: Line): UnitNames => namesOf(line, line.DefaultReturnUnit);
export const getPListReturnUnitQty = (line: Line): number => normalPack(line, line.DefaultReturnUnit);
/** The company takes a bare 1 where the unit is not one of the item's. */
export function getPListReturnUnitCode(line: Line): string | null | 1 {
  const number = numberOf(line, line.DefaultReturnUnit);
  return line[`ItemUnitID${number}`] === line.DefaultReturnUnit
    ? (line[`ItemUnit${number}Short`] ?? null)
    : 1;
}

export const getPListDistUnitQty = (line: Line): number => normalPack(line, line.ItemDefaultDistUnitID);

export function getDefaultSellCWUnitQty(line: Line): number {
  const { count, ids, packs } = catchWeightUnits(line);
  return packs[ids.slice(0, count).indexOf(line.ItemCWDefaultSellUnitID)] ?? 1;
}
