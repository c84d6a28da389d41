/**
 * Asks where goods come from or go to, where that is not clear: which batch, which serials, in which state. What has been typed
 * for the line stays as it is.
 */
import type { Text } from '../../base/texts.ts';
import type { EntryHandlers, Field } from '../../ui/unit-quantity/fields.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import { enterPlacedQuantity, missingPlace } from '../model/entries/placedQuantity.ts';
import type { Line } from '../model/lines.ts';
import type { Use } from '../model/places.ts';
import { isInStates } from '../model/returnPlaces.ts';
import type { InvoiceController } from './InvoiceController.ts';
import texts from './texts.ts';

/**
 * The order counts: within a line, firstMissing finds what is sold before what comes back.
 */
const PARTS = ['Invoice', 'Return'] as const;
type PlacedPart = (typeof PARTS)[number];

/**
 * The keys also serve as the list of uses: placesKeypad takes them in this order, so it is the
 * order of the fields too.
 */
const titles: Record<PlacedPart, Record<Use, Text>> = {
  Invoice: { ItemQty: texts.sold, BonusQty: texts.bonus, ProQty: texts.promotion },
  Return: { ItemQty: texts.returned, BonusQty: texts.bonus, ProQty: texts.promotion },
};

/** Goes on until every quantity has its place. False when the user has left it. */
export async function allocate(screen: InvoiceController): Promise<boolean> {
  // Searches the voucher afresh in every round, since a keypad covers one part of one line and may
  // be closed with something still open; the same line then comes up again. Only a falsy
  // keypad.closed breaks this off.
  for (;;) {
    const missing = firstMissing(screen);
    if (!missing) return true;
    const { line, part, use } = missing;
    const keypad = placesKeypad(screen, line, part);
    // The name has to be spelled as in field() below, for example InvoiceBonusQty, so that the
    // keypad opens at the quantity that lacks its place.
    await keypad.show(line, `${part}${use}`, { feature: part.toLowerCase() });
    if (!(await keypad.closed)) return false;
  }
}

function firstMissing({ voucher }: InvoiceController) {
  for (const line of voucher.filled) {
    for (const part of PARTS) {
      const use = missingPlace(line, part);
      if (use) return { line, part, use };
    }
  }
  return undefined;
}

function placesKeypad(screen: InvoiceController, line: Line, part: PlacedPart): UnitQuantity<Line> {
  const { utils } = screen;
  const field = (use: Use): Field<Line> => {
    const handlers: EntryHandlers<Line> = {
      confirm: (_, index, value) => {
        // The index counts in the places of this part, so the keypad's list must keep their order.
        const place = line[part].places[index]!;
        return enterPlacedQuantity({ ...screen.entry(line, value), part, place, use }, screen.asker);
      },
    };
    return {
      fieldName: `${part}${use}`,
      fieldType: 'unitQty',
      title: titles[part][use],
      // The quantity itself is settled: only its places are asked for.
      confirm: () => false,
      disableNumpad: true,
      list: {
        feature: part.toLowerCase(),
        Status: handlers,
        Batch: handlers,
        Serial: handlers,
        Coupone: handlers,
      },
    };
  };
  const uses = (Object.keys(titles[part]) as Use[]).filter((use) => line[part][use] > 0);
  const missing = (use: Use) => line[part][use] - line[part][`Selected${use}`];
  const question = part === 'Return' && isInStates(line) ? texts.inWhichState : texts.takeFrom;
  // The callback for keys reads keypad itself, so it must not run before the constructor has
  // returned.
  const keypad: UnitQuantity<Line> = new UnitQuantity<Line>(screen, {
    fieldList: uses.map(field),
    title: () => screen.text(question, screen.lan(line, 'ItemName')),
    about: () => {
      const all = uses.reduce((sum, use) => sum + missing(use), 0);
      return screen.text(texts.stillToChoose, utils.unitText(line, all));
    },
    /** All that is left, in one tap. */
    keys: () => {
      const { featureIndex, fieldIndex, list } = keypad.place!;
      const use = uses[fieldIndex]!;
      const left = missing(use);
      if (left <= 0 || !list || list.isChosen) return [];
      // The key carries what the place holds in all, not what is added: with 24 sold and 10
      // placed, 14 are left, and a place that has 4 of those 10 is offered 18.
      const value = line[part].places[featureIndex]![use] + left;
      return [{ key: 'rest', text: utils.unitText(line, left), value }];
    },
  });
  return keypad;
}
