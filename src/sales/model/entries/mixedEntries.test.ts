/**
 * Entries in any order: for the line, for its places, in pieces, and placed afterwards. However they are mixed, the line holds together.
 */
import { expect, test } from 'vitest';
import { Random } from '../../../../tests/faults/random.ts';
import { settings, startRules } from '../../../core/product/testRules.ts';
import { takenWith } from '../../../documents/places.ts';
import type { Objection } from '../../../ui/asking/agree.ts';
import type { Line } from '../lines.ts';
import type { SoldLine } from '../returns/soldBefore.ts';
import { type TestItem, testVoucher } from '../testVoucher.ts';
import { piecesOf } from './catchWeight.ts';
import {
  enterPlacedPieces,
  enterPlacedQuantity,
  missingPlace,
  placesForAll,
  takeRestAt,
} from './placedQuantity.ts';
import { enterReturnedPieces, enterReturnedQuantity } from './returnedQuantity.ts';
import { enterSoldPieces, enterSoldQuantity } from './soldQuantity.ts';

// To search for longer: ROUNDS=100000 npx vitest run mixedEntries. To repeat a failure: SEED=… with its number.
const { ROUNDS = '500', SEED = '1' } = process.env;

type Part = 'Invoice' | 'Return';

/** Told by state, by batch, by serial, or sold by weight. */
function randomItem(random: Random): TestItem {
  // Up to three places, each with something in it: the added 1 keeps zero out of both numbers.
  const inStates = Array.from({ length: 1 + random.below(3) }, (_, ItemStatusID) => ({
    ItemStatusID,
    ExistQty: 1 + random.below(12),
  }));
  // The same quantities once more, told apart by batch alone, so one VanQty fits both kinds of
  // item.
  const inBatches = inStates.map((place, index) => ({ ...place, ItemStatusID: 0, BatchID: index + 1 }));
  const serials = (names: string) => [...names].map((ItemBatch) => ({ ItemBatch, ExistQty: 1 }));
  // A return may put a batch back in either state, so two batches make four places.
  const returnPlaces = [0, 1].flatMap((ItemStatusID) =>
    inBatches.map(({ BatchID, ExistQty }) => ({ ItemStatusID, BatchID, ExistQty })),
  );
  // The van holds exactly what its places hold, say 3 + 5 = 8; otherwise the limits for line and
  // place would contradict each other.
  const VanQty = inStates.reduce((sum, { ExistQty }) => sum + ExistQty, 0);
  // These add up to the 60 and 11 given to the item below. At 5 a piece the second place has more
  // weight than its pieces account for (3 × 5 = 15 of 20), so weight and pieces run out at
  // different moments.
  const byWeight = [
    { ItemStatusID: 0, ExistQty: 40, ExistCWQty: 8 },
    { ItemStatusID: 1, ExistQty: 20, ExistCWQty: 3 },
  ];
  return random.pick<TestItem>([
    { VanQty, places: inStates },
    { VanQty, places: inBatches, returnPlaces, BatchTrackingModeID: 2 },
    { VanQty, places: inBatches, BatchTrackingModeID: 3 },
    { VanQty: 4, places: serials('ABCD'), returnPlaces: serials('XYZ'), ItemTypeID: 6 },
    {
      VanQty: 60,
      VanCWQty: 11,
      places: byWeight,
      IsCWItem: 1,
      ItemCWNominalQty: 5,
      ItemCWTolerance: 0.2,
    },
  ]);
}

/**
 * The total bonus is built on the custom one and so is never less than it, whichever of the two
 * later sets the limit.
 */
function randomSale(random: Random): SoldLine {
  const InvoiceItemBonusCustomQty = random.below(4);
  return {
    InvoiceItemQty: random.below(12),
    InvoiceItemBonusCustomQty,
    InvoiceItemBonusTotalQty: InvoiceItemBonusCustomQty + random.below(3),
    InvoiceItemPrice: 2,
    isNetPrice: random.isOnceIn(2),
    ItemDiscountPer: 0,
    CashDiscountPer: 0,
    ItemTaxPer: 0.15,
  };
}

/** What is wrong with the line; nothing, as it should be. */
function faultsOf(line: Line, part: Part): string[] {
  const { places, ...values } = line[part];
  const { BonusQty, ItemBonusCWQty, ItemCWQty, ItemQty } = values;
  // An invoice line without places also has none missing, so the length is needed to tell it from
  // one that is fully placed.
  const isPlaced = missingPlace(line, part) === undefined && places.length > 0;
  const pieces = places.reduce((sum, place) => sum + place.ItemCWQty, 0);
  const { rfi } = line;
  // With 10 bought, a custom bonus of 2 and a total of 4, at most 12 may come back at a net price
  // and 14 otherwise. Without an invoice this is undefined and sets no limit.
  const sold = rfi && rfi.InvoiceItemQty + rfi[`InvoiceItemBonus${rfi.isNetPrice ? 'Custom' : 'Total'}Qty`];
  // True means that the rule is broken. Pieces per place count only once everything is placed and
  // the van has enough pieces, as in missingPlace. The comparison of weight with pieces works both
  // ways: neither may be there without the other.
  const faults: Record<string, boolean> = {
    'more than the van has': part === 'Invoice' && ItemQty + BonusQty > line.VanQty,
    // What is left of the weight when all pieces are gone is one more.
    'more pieces than the van has':
      part === 'Invoice' && Boolean(line.IsCWItem) && ItemCWQty + ItemBonusCWQty > line.VanCWQty + 1,
    'more than a place has': places.some(
      (place) => takenWith(part === 'Return', places, place, 'TotalQty') > place.ExistQty,
    ),
    'more placed than entered': values.SelectedItemQty > ItemQty || values.SelectedBonusQty > BonusQty,
    'pieces without a place': isPlaced && pieces !== ItemCWQty,
    'more pieces than a place has':
      isPlaced &&
      part === 'Invoice' &&
      Boolean(line.IsCWItem) &&
      ItemCWQty + ItemBonusCWQty <= line.VanCWQty &&
      places.some(({ ExistCWQty, TotalCWQty }) => TotalCWQty > ExistCWQty),
    'weight without pieces': Boolean(line.IsCWItem) && ItemQty > 0 !== ItemCWQty > 0,
    'more than the invoice had': part === 'Return' && sold !== undefined && ItemQty + BonusQty > sold,
  };
  return Object.keys(faults).filter((name) => faults[name]);
}

test('a line holds together, however it is filled', async () => {
  const app = await startRules({ bfrdSetting: settings({ MoneyRound: 3 }) });
  // Everything random comes from the seed, so a number repeats its whole round. One more draw
  // anywhere shifts all that follow it, and old numbers then stand for other rounds.
  for (let seed = Number(SEED); seed < Number(SEED) + Number(ROUNDS); seed++) {
    const random = new Random(seed);
    const part: Part = random.pick(['Invoice', 'Return']);
    const rfi = part === 'Return' && random.isOnceIn(2) ? randomSale(random) : undefined;
    const featureCode = part === 'Invoice' ? 'I' : 'F';
    const { voucher, lines } = testVoucher(app, [{ ...randomItem(random), rfi }], { featureCode });
    const line = lines[0]!;
    // Its content is not filled in: mayTap, for one, only looks whether there is an invoice at
    // all.
    if (rfi) voucher.rfi = {} as never;
    // Agrees to whatever has an approval and to nothing else, not even a mere notice. The line
    // must hold together after refusals as well.
    const asker = { settle: async ({ approval }: Objection) => approval !== undefined };
    const steps: string[] = [];
    for (let step = 0; step < 8; step++) {
      const { places } = line[part];
      const place = places.length > 0 && random.isOnceIn(2) ? random.pick([...places]) : undefined;
      const use = random.pick(['ItemQty', 'ItemQty', 'BonusQty'] as const);
      // A serial is there or not, hence 0 or 1. The other ranges go past what many places hold, so
      // that limits are met: 13 is more than any state or batch has.
      const value = random.below(line.ItemTypeID === 6 && place ? 2 : line.IsCWItem ? 40 : 14);
      const entry = { app, voucher, line, use, place, value };
      // Keypads hand over what has changed.
      if (value % 12 === (place ?? line[part])[piecesOf[use]] || value === (place ?? line[part])[use])
        continue;
      // Half of the entries are quantities. By weight the other half is split between pieces and
      // places; for other items it all goes to places.
      const way = random.pick(['quantity', 'quantity', line.IsCWItem ? 'pieces' : 'place', 'place']);
      if (way === 'quantity') {
        await (part === 'Invoice' ? enterSoldQuantity : enterReturnedQuantity)(entry, asker);
      } else if (way === 'pieces') {
        // The remainder brings a value meant for weight down to a count of pieces, 0 to 11: 27
        // becomes 3. The comparison above uses the same remainder.
        await (part === 'Invoice' ? enterSoldPieces : enterReturnedPieces)(
          { ...entry, value: value % 12 },
          asker,
        );
      } else if (place && part === 'Invoice' && line.IsCWItem && random.isOnceIn(2)) {
        await enterPlacedPieces({ ...entry, part, place, value: value % 12 }, asker);
      } else if (place) {
        await enterPlacedQuantity({ ...entry, part, place }, asker);
      } else {
        // Without a chosen place, the rest goes where all of it fits. Serials get no such offer,
        // and nothing happens when no place has the room.
        const all = missingPlace(line, part) ? placesForAll(line, part) : [];
        if (all.length > 0) takeRestAt(voucher, line, part, random.pick(all));
      }
      // Refused entries are noted too, and the value is the one before the remainder: 27 for
      // pieces means 3.
      steps.push(`${way} ${use} ${place ? places.indexOf(place) : 'line'} ${value}`);
      // Looked at after each step, so the last step in the message is the one that broke the line.
      expect(faultsOf(line, part), `seed ${seed}: ${steps.join(', ')}`).toEqual([]);
    }
  }
}, 3_600_000);
