/**
 * What the pages of an order count besides its money. Units of different items are added up as they are: 2:5 may be two cartons of
 * water and five packs of rice.
 */
import { addItemUnitQty, type UnitTotals, unitTotalsText } from '../../core/utils/units.ts';
import type { Line } from '../model/lines.ts';

const quantities = {
  TotalItemUnitQty: 'OrderItemQty',
  TotalBonusUnitQty: 'OrderBonusQty',
  TotalProUnitQty: 'OrderProQty',
} as const satisfies Record<string, keyof Line>;

export type UnitQuantities = Record<keyof typeof quantities, string>;

export const unitQuantities = (lines: Iterable<Line>): UnitQuantities => {
  const all = [...lines];
  return Object.fromEntries(
    Object.entries(quantities).map(([name, field]) => {
      const totals: UnitTotals = [0, 0, 0, 0];
      for (const line of all) addItemUnitQty(line, totals, field);
      return [name, unitTotalsText(totals, ':')];
    }),
  ) as UnitQuantities;
};
