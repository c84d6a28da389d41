/** Asks where the goods come from, where that is not clear: which batch, which serials, sound ones or short-dated ones. */
import type { Text } from '../../base/texts.ts';
import type { EntryHandlers, Field } from '../../ui/unit-quantity/fields.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import { enterPlacedQuantity, missingPlace } from '../model/entries/placedQuantity.ts';
import type { Line } from '../model/lines.ts';
import type { Use } from '../model/places.ts';
import type { InvoiceController } from './InvoiceController.ts';
import texts from './texts.ts';

const uses: readonly [Use, Text][] = [
  ['ItemQty', texts.sold],
  ['BonusQty', texts.bonus],
  ['ProQty', texts.promotion],
];

/** Goes on until every quantity has its place. False when the user has left it. */
export async function allocate(screen: InvoiceController): Promise<boolean> {
  for (;;) {
    const line = screen.voucher.filled.find((one) => missingPlace(one, 'Invoice'));
    if (!line) return true;
    const keypad = placesKeypad(screen, line);
    await keypad.show(line, `Invoice${missingPlace(line, 'Invoice')!}`, { feature: 'invoice' });
    if (!(await keypad.closed)) return false;
  }
}

function placesKeypad(screen: InvoiceController, { Invoice }: Line): UnitQuantity<Line> {
  const field = (use: Use, title: Text): Field<Line> => {
    const handlers: EntryHandlers<Line> = {
      confirm: (line, index, value) => {
        const place = line.Invoice.places[index]!;
        return enterPlacedQuantity(
          { ...screen.entry(line, value), part: 'Invoice', place, use },
          screen.asker,
        );
      },
    };
    return {
      fieldName: `Invoice${use}`,
      fieldType: 'unitQty',
      title,
      // The quantity itself is settled: only its places are asked for.
      confirm: () => false,
      disableNumpad: true,
      list: { feature: 'invoice', Status: handlers, Batch: handlers, Serial: handlers, Coupone: handlers },
    };
  };
  const missing = (line: Line) =>
    uses.reduce((sum, [use]) => sum + line.Invoice[use] - line.Invoice[`Selected${use}`], 0);
  return new UnitQuantity<Line>(screen, {
    fieldList: uses.filter(([use]) => Invoice[use] > 0).map(([use, title]) => field(use, title)),
    title: (line) => screen.text(texts.takeFrom, screen.lan(line, 'ItemName')),
    about: (line) => screen.text(texts.stillToChoose, screen.utils.toUnitQty(line, missing(line))),
  });
}
