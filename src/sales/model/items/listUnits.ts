/**
 * The unit in which an item is sold or returned, as keys count in it, and as the prints of vouchers will name it and its price. Where
 * the item does not have that unit, it is the smallest.
 */
import { normalPack, placeOfUnit } from '../../../core/utils/units.ts';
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

export const getPListReturnUnitPrice = (line: Line): number =>
  priceIn(line, 'Return', line.DefaultReturnUnit);
export const getPListReturnUnitDesc = (line: Line): UnitNames => namesOf(line, line.DefaultReturnUnit);
export const getPListReturnUnitQty = (line: Line): number => normalPack(line, line.DefaultReturnUnit);
