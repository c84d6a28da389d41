/** All goods of a part, as supervisors read them in one line: 2/5 is two boxes and five pieces. */
import type { App } from '../../../app.ts';
import { addItemUnitQty, type UnitTotals } from '../../../core/utils/units.ts';
import type { Voucher } from '../Voucher.ts';

export function unitTotalOf({ utils }: App, { filled }: Voucher, part: 'Invoice' | 'Return'): string {
  const totals: UnitTotals = [0, 0, 0, 0];
  for (const line of filled) addItemUnitQty(line, totals, `${part}TotalQty`);
  return utils.toItemUnitQtyString(totals);
}
