/** A value that is about to be entered on a line, and what an approval of it covers. */
import type { App } from '../../../app.ts';
import { exact } from '../../../core/utils/numbers.ts';
import { addItemUnitQty, UNITS, type UnitTotals } from '../../../core/utils/units.ts';
import type { Figures } from '../../../ui/access-card/Approvals.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import { type Line, type PartEntries, untouched } from '../lines.ts';
import { startPrices } from '../unitPrices.ts';
import type { Voucher } from '../Voucher.ts';
import type { PricedPart } from '../voucherKinds.ts';

export interface Entry<Value = number> {
  app: App;
  voucher: Voucher;
  line: Line;
  value: Value;
}

/** The customer's price list says what he can buy. */
export const hasPrice =
  (part: PricedPart): Check<Entry> =>
  ({ app, line }) =>
    line[part].ItemPriceUnit1 < 0
      ? { message: 'ItemIsBlock', params: [line.ItemNumber, app.core.lan(line, 'ItemName')] }
      : undefined;

/** A part of a line, with the voucher that it is on. */
export type AboutPart = Omit<Entry, 'value'> & { part: PricedPart };

/** A value for each unit that the item has, and nothing for the others: `NewPriceUnit1` to 4. */
export const byUnit = (name: string, { NumberOfUnits }: Line, of: (unit: 1 | 2 | 3 | 4) => unknown): object =>
  Object.fromEntries(UNITS.map((unit) => [`${name}${unit}`, unit <= NumberOfUnits ? of(unit) : null]));

/**
 * How far these values are from where they began, and of how much. What was allowed may come nearer to that again, for as many or fewer.
 * Sold goods are another matter than those that come back.
 */
export function lineFigures(
  { line, part, voucher }: AboutPart,
  values: Partial<PartEntries>,
  quantity = line[part].ItemQty,
): Figures {
  const start = { ...untouched, ...startPrices(line, part, voucher.terms) };
  const distances = Object.entries(values).map(([name, value]) => {
    const more = exact(value - start[name as keyof PartEntries]);
    return [`${part}${name} ${more < 0 ? 'below' : 'above'}`, Math.abs(more)];
  });
  return { [`${part}ItemQty`]: quantity, ...Object.fromEntries(distances) };
}

/** All goods of a part, as supervisors read them in one line: 2/5 is two boxes and five pieces. */
export function unitTotalOf({ utils }: App, { filled }: Voucher, part: 'Invoice' | 'Return'): string {
  const totals: UnitTotals = [0, 0, 0, 0];
  for (const line of filled) addItemUnitQty(line, totals, `${part}TotalQty`);
  return utils.toItemUnitQtyString(totals);
}
