/** Everything that an invoice still has comes back in one step: in its batches, with its serials, and in the usual state. */

import type { PlacedQuantities, Taken } from '../../../documents/places.ts';
import { type Asker, agree } from '../../../ui/asking/agree.ts';
import type { Line } from '../lines.ts';
import { returnableQty, type SoldLine } from '../returns/earlierInvoice.ts';
import type { Voucher } from '../Voucher.ts';
import type { Entry } from './lineChecks.ts';
import type { ReturnEntry } from './returnChecks.ts';
import { enterReturnedQuantity } from './returnedQuantity.ts';
import { mayTakeAll } from './serials.ts';

type Run = Pick<Entry, 'app' | 'voucher'>;

export async function returnWholeInvoice(run: Run, asker: Asker<ReturnEntry>): Promise<void> {
  const { voucher } = run;
  for (const line of voucher.lines) {
    if (!line.rfi) continue;
    const whole = wholeOf(line.rfi);
    const entry: ReturnEntry = { ...run, line, use: 'ItemQty', value: whole.ItemQty };
    if (!(await agree([mayTakeAll], entry, asker))) continue;
    if (!(await enterReturnedQuantity(entry, asker))) continue;
    if (whole.BonusQty > 0) {
      await enterReturnedQuantity({ ...entry, use: 'BonusQty', value: whole.BonusQty }, asker);
    }
    findPlaces(voucher, line);
  }
}

/** Where the invoice spread its prices over free goods, these come back as paid ones. */
const wholeOf = (sold: SoldLine): Goods => ({
  ItemQty: returnableQty(sold),
  BonusQty: sold.isNetPrice ? sold.InvoiceItemBonusCustomQty : 0,
});
type Goods = Pick<Taken, 'ItemQty' | 'BonusQty'>;

/** In the usual state, as much of each batch and serial as was sold. What finds no place so is asked for in the summary. */
function findPlaces(voucher: Voucher, line: Line): void {
  const { ItemQty, BonusQty, places } = line.Return;
  const left = { ItemQty, BonusQty };
  for (const place of places.filter(({ ItemStatusID }) => ItemStatusID === places[0]!.ItemStatusID)) {
    const taken = roomFor(left, place, line.rfi!);
    left.ItemQty -= taken.ItemQty;
    left.BonusQty -= taken.BonusQty;
    voucher.take(line, 'Return', place, taken);
  }
}

function roomFor(left: Goods, { ExistQty, sold }: PlacedQuantities, { isNetPrice }: SoldLine): Goods {
  const isLimited = sold && isNetPrice;
  const ItemQty = Math.min(left.ItemQty, isLimited ? sold.ItemQty : ExistQty);
  return { ItemQty, BonusQty: Math.min(left.BonusQty, isLimited ? sold.BonusQty : ExistQty - ItemQty) };
}
