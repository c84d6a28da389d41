/** How much a customer gets for his money: the quantity that comes closest to a value of the line. */
import { exact } from '../../../core/utils/numbers.ts';
import type { Line } from '../lines.ts';
import type { Voucher } from '../Voucher.ts';

/** Enough to see what a piece costs, however little that is. */
const MANY = 1000;
/** Packs may be cheaper than their pieces, and their number depends on the quantity. */
const STEPS = 4;

/** Nothing where the goods cost nothing. */
export function quantityFor(voucher: Voucher, line: Line, total: number): number | undefined {
  const worth = (ItemQty: number) => voucher.totalsWith(line, 'Invoice', { ItemQty }).InvoiceItemTotalVal;
  const others = worth(0);
  let quantity = MANY;
  for (let step = 0; step < STEPS && quantity > 0; step++) {
    const value = worth(quantity) - others;
    if (value <= 0) return undefined;
    quantity = Math.round(exact((total / value) * quantity));
  }
  return quantity;
}
