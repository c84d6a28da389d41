/**
 * Asks where goods come from or go to, where that is not clear: which batch, which serials, in which state. What has been typed
 * for the line stays as it is.
 */
import { sumOf } from '../../../base/arrays.ts';
import type { Text } from '../../../base/translations.ts';
import { askPlace, placeQuestion } from '../../../documents/askPlace.ts';
import { type PlacedQuantities, trackingOf, type Use } from '../../../documents/places.ts';
import { UnitQuantity } from '../../../ui/unit-quantity/UnitQuantity.ts';
import {
  answerInRun,
  type EntryHandlers,
  type KeypadField,
} from '../../../ui/unit-quantity/UnitQuantityConfig.ts';
import { usualState } from '../../model/counterTerms.ts';
import { piecesOf } from '../../model/entries/catchWeight.ts';
import {
  enterPlacedPieces,
  enterPlacedQuantity,
  missingPlace,
  placesToChoose,
  takeRestAt,
} from '../../model/entries/placedQuantity.ts';
import { findSerial } from '../../model/entries/serials.ts';
import type { Line } from '../../model/lines.ts';
import { returnedSerials } from '../keypadFields.ts';
import texts from '../texts.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

/**
 * Also the order of asking: for each line, what is handed over comes before what comes back.
 */
const PARTS = ['Invoice', 'Return'] as const;
type PlacedPart = (typeof PARTS)[number];

const titles: Record<PlacedPart, Record<Use, Text>> = {
  Invoice: { ItemQty: texts.sold, BonusQty: texts.bonus, ProQty: texts.promotion },
  Return: { ItemQty: texts.returned, BonusQty: texts.bonus, ProQty: texts.promotion },
};

const piecesTitles: Record<Use, Text> = {
  ItemQty: texts.pieces,
  BonusQty: texts.bonusPieces,
  ProQty: texts.promotionPieces,
};

/** Goes on until every quantity has its place. False when the user has left it. */
export async function allocate(screen: VoucherScreen): Promise<boolean> {
  // The search starts afresh after each answer, because an answer may cover only part of a
  // quantity. The rest is then found in the next round.
  for (;;) {
    const missing = firstMissing(screen);
    if (!missing) return true;
    if (!(await choosePlaces(screen, missing.line, missing.part))) return false;
  }
}

/** Of one line. What has its places already can be moved. */
export async function choosePlaces(screen: VoucherScreen, line: Line, part: PlacedPart): Promise<boolean> {
  // Taken before anything is asked; it decides which field the keypad opens on.
  const missing = missingPlace(line, part);
  // With everything placed there is nothing left to ask for, so the keypad opens at once for
  // moving goods.
  const isPlaced = line[part].SelectedTotalQty === line[part].TotalQty;
  const chosen = isPlaced ? 'several' : await askForOne(screen, line, part);
  // One place has taken the goods: true. The question was left: undefined, which gives false and
  // ends `allocate` too.
  if (chosen !== 'several') return chosen === 'one';
  const keypad = placesKeypad(screen, line, part);
  // The name must match a `fieldName` of `placesKeypad`, such as `InvoiceBonusQty`. Where nothing
  // is missing, it opens on the item quantity.
  await keypad.show(line, `${part}${missing ?? 'ItemQty'}`, { feature: part.toLowerCase() });
  return Boolean(await keypad.closed);
}

function firstMissing({ voucher }: VoucherScreen) {
  for (const line of voucher.filled) {
    for (const part of PARTS) {
      const use = missingPlace(line, part);
      if (use) return { line, part };
    }
  }
  return undefined;
}

/** Where goods go both ways, which of them are meant. */
const wayOf = (screen: VoucherScreen, part: PlacedPart): string =>
  screen.voucher.kind.parts.length > 1
    ? screen.text(part === 'Invoice' ? texts.handedOver : texts.comesBack)
    : '';

/**
 * Tries to settle it with a single question. The answer `several` sends `choosePlaces` on to the
 * keypad, undefined means that the user has left.
 */
async function askForOne(
  screen: VoucherScreen,
  line: Line,
  part: PlacedPart,
): Promise<'one' | 'several' | undefined> {
  const places = ofUsualState(screen, line, part);
  // Without a place to offer, the question would be empty; on the keypad a serial can still be
  // added.
  if (places.length === 0) return 'several';
  // Only the open part is asked for: of 12 with 2 placed, 10.
  const quantity = line[part].TotalQty - line[part].SelectedTotalQty;
  // There is no more of it anywhere else.
  const isClear = places.length === 1 && part === 'Invoice';
  // Goods that come back are asked about even where there is one place, as they may belong
  // elsewhere.
  const place = isClear
    ? places[0]
    : await askPlace(screen, { item: line, places, quantity, way: wayOf(screen, part) });
  if (!place || place === 'several') return place;
  takeRestAt(screen.voucher, line, part, place);
  return 'one';
}

/** At the counter only the batch is asked for: the state is the usual one, unless the cashier looks for another. */
function ofUsualState({ voucher }: VoucherScreen, line: Line, part: PlacedPart): PlacedQuantities[] {
  const places = placesToChoose(line, part);
  // Compared with undefined below because 0 is a state as well; a plain truth test would offer all
  // states for it.
  const state = voucher.terms.counter && usualState(line[part].places, part);
  return state === undefined ? places : places.filter(({ ItemStatusID }) => ItemStatusID === state);
}

/**
 * Builds a keypad on which the quantities stay fixed and only their places are entered. Its fields
 * are chosen when it is built, from the quantities that the line has then.
 */
export function placesKeypad(screen: VoucherScreen, line: Line, part: PlacedPart): UnitQuantity<Line> {
  const { utils } = screen;
  const feature = part === 'Invoice' ? 'invoice' : 'return';
  // The index is that of the list for the item's tracking, for instance `invoiceItemSerial`. It
  // must point to an existing entry.
  const placeAt = (index: number) => line[`${feature}Item${trackingOf(line)}`][index]!;
  const field = (use: Use): KeypadField<Line> => {
    const enter = (place: PlacedQuantities, value: number, isByHand: boolean, isTyped = false) =>
      enterPlacedQuantity(
        { ...screen.entry(line, value), part, place, use, isByHand, isTyped },
        screen.asker,
      );
    const handlers: EntryHandlers<Line> = {
      // In a run the value does not count as entered by hand, and `answerInRun` shapes the answer.
      confirm: async (_, index, value, isRun) =>
        answerInRun(await enter(placeAt(index), value, !isRun), isRun),
    };
    const ofSerial: EntryHandlers<Line> = {
      ...handlers,
      // A serial stands for one piece, hence the 1. If none is found the answer is false, at which
      // `addSerials` in `scan.ts` stops reading further codes.
      add: async (_, { ItemBatch: serial, isTyped = false }) => {
        const place = await findSerial({ line, serial }, screen.asker);
        return place !== undefined && enter(place, 1, isTyped, isTyped);
      },
    };
    const serials =
      part === 'Return' ? returnedSerials(screen, handlers, (_, place) => enter(place, 1, false)) : ofSerial;
    return {
      fieldName: `${part}${use}`,
      fieldType: 'unitQty',
      title: titles[part][use],
      // The quantity itself is settled: only its places are asked for.
      confirm: () => false,
      disableNumpad: true,
      list: {
        feature,
        Status: handlers,
        Batch: handlers,
        Serial: serials,
        Coupone: part === 'Return' ? serials : handlers,
      },
    };
  };
  /** Of what is sold by weight, the pieces are counted where they lie as well. */
  const piecesField = (use: Use): KeypadField<Line> => {
    // Pieces go through `enterPlacedPieces`, apart from the weight, so each is entered for a place
    // by itself.
    const handlers: EntryHandlers<Line> = {
      confirm: (_, index, value) =>
        enterPlacedPieces({ ...screen.entry(line, value), part, place: placeAt(index), use }, screen.asker),
    };
    return {
      fieldName: `${part}${piecesOf[use]}`,
      fieldType: 'unitQty',
      title: piecesTitles[use],
      focusUnitFieldName: 'ItemCWDefaultSellUnitID',
      UseItemCWUnitList: true,
      confirm: () => false,
      disableNumpad: true,
      list: { feature, Status: handlers, Batch: handlers },
    };
  };
  const isCounted = part === 'Invoice' && Boolean(line.IsCWItem);
  // Uses without a quantity get no field: a line with no bonus shows none.
  const uses = (Object.keys(titles[part]) as Use[]).filter((use) => line[part][use] > 0);
  const missing = (use: Use) => line[part][use] - line[part][`Selected${use}`];
  return new UnitQuantity<Line>(screen, {
    fieldList: uses.flatMap((use) => (isCounted ? [field(use), piecesField(use)] : [field(use)])),
    title: () => placeQuestion(screen, line, '', wayOf(screen, part)),
    about: () => {
      // Adds up all uses: 12 sold with 10 placed and 2 bonus with none placed leave 4. Pieces of
      // goods by weight are not part of it.
      const all = sumOf(uses, missing);
      return all > 0 ? screen.text(texts.stillToChoose, utils.unitText(line, all)) : '';
    },
  });
}
