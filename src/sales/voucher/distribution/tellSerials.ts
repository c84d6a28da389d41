/** Where the company counts first (`DistributionQtyMode` 2), the serials that were found are told in the summary. */

import { trackingOf } from '../../../documents/places.ts';
import { UnitQuantity } from '../../../ui/unit-quantity/UnitQuantity.ts';
import type { Line } from '../../model/lines.ts';
import { foundField } from '../fields/distributionQuantities.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import texts from '../texts.ts';
import { countedPlaces } from './distribution.ts';

const COUNTED_FIRST = 2;

/** False when the user has left it. */
export async function tellSerials(screen: InvoiceController): Promise<boolean> {
  const { app, tolka, voucher } = screen;
  // Where the setting is absent the default 1 applies, which differs from `COUNTED_FIRST`, so
  // nobody is asked.
  const isAsked = tolka.getSetting('DistributionQtyMode', 1) === COUNTED_FIRST;
  if (!isAsked || voucher.header.DistItemIsBatch) return true;
  const uses = countedPlaces(app);
  // Gives the first counted place whose quantity differs from what its serials add up to. With
  // `ShelfQty` 5 and `SelectedShelfQty` 3 that is `ShelfQty`; undefined means that the line is
  // settled.
  const untold = ({ Distribution }: Line) =>
    uses.find((use) => Distribution[use] !== Distribution[`Selected${use}`]);
  // The line is looked up anew on each turn, so one that is closed with serials still untold is
  // asked for again. The loop ends when no such line is left, or when `keypad.closed` gives a
  // falsy value.
  for (;;) {
    const line = voucher.filled.find((one) => trackingOf(one) === 'Serial' && untold(one));
    if (!line) return true;
    const { TotalQty, SelectedTotalQty } = line.Distribution;
    const keypad: UnitQuantity<Line> = new UnitQuantity<Line>(screen, {
      fieldList: uses.filter((use) => line.Distribution[use] > 0).map((use) => foundField(screen, use, true)),
      title: () => screen.text(texts.takeFrom, screen.lan(line, 'ItemName')),
      about: () => screen.text(texts.stillToChoose, screen.utils.unitText(line, TotalQty - SelectedTotalQty)),
    });
    await keypad.show(line, `Distribution${untold(line)!}`, { feature: 'distribution' });
    if (!(await keypad.closed)) return false;
  }
}
