/*
 * Checks what one tap or scan at a counter does to a voucher line, and how a line shares its
 * quantity among places of different states. Each row of a table sets up one item on a fresh
 * voucher, enters what is on the line before, and then sends its taps through addUnit all at once.
 * What is compared is the outcome, the quantities by state and, where given, further values of the
 * line. Two tests of their own follow: totals typed over places already taken, and good stock that
 * shrinks after it was entered.
 */
import { expect, test } from 'vitest';
import type { Objection } from '../../../ui/asking/agree.ts';
import type { PartEntries } from '../lines.ts';
import { startVoucher, type TestItem } from '../testVoucher.ts';
import { isOverVan, thereOf } from '../vanLimits.ts';
import type { PricedPart } from '../voucherKinds.ts';
import { addUnit, type OneMore } from './addUnit.ts';
import { enterReturnedQuantity } from './returnedQuantity.ts';
import { enterSoldQuantity } from './soldQuantity.ts';

type Unit = OneMore['unit'];
/**
 * Whatever a row leaves out falls back to the defaults in the test: a plain item, no settings, one
 * tap in no unit, and the answer "added".
 */
interface Case {
  comesBack?: true;
  item?: TestItem;
  settings?: Record<string, string | number>;
  isOnline?: true;
  /** What is on the line before: typed for it, or taken of places, by their states. */
  typed?: number;
  /**
   * Number-like keys are walked in ascending order, so { 1: 2, 0: 3 } takes the three good ones
   * first.
   */
  taken?: Record<number, number>;
  /** What is tapped (undefined), or scanned in a unit. */
  units?: Unit[];
  /**
   * Either what addUnit answers, or the message of the first objection.
   */
  answer?: 'added' | 'asks' | string;
  /** By state. */
  places: Record<number, number>;
  /**
   * Compared only as far as named; other fields of the line may hold anything.
   */
  values?: Partial<PartEntries>;
}

/** Good, short-dated and damaged. */
const states = [0, 1, 2].map((ItemStatusID) => ({ ItemStatusID, ExistQty: 10 }));
/**
 * One batch of ten for each state given, numbered from 1: inBatches(0, 1) has a single good batch,
 * which is taken without asking, while inBatches(0, 0) has two and asks.
 */
const inBatches = (...ofState: number[]): TestItem => ({
  BatchTrackingModeID: 2,
  places: ofState.map((ItemStatusID, index) => ({ ItemStatusID, BatchID: index + 1, ExistQty: 10 })),
});
const gone = { VanQty: 0, places: [] };
/**
 * With this value a line of 30 out of 30 still takes a 31st.
 */
const freely = { ValidateStockOnPOSOperations: 2 };
/**
 * Counted in pieces as well as in its smallest unit: 6000 at 500 each are 12 pieces. Three taps in
 * a unit of 1000 make 3000, so 6 pieces.
 */
const chicken: TestItem = {
  IsCWItem: 1,
  ItemCWNominalQty: 500,
  ItemCWTolerance: 0.1,
  ItemPackSize12: 1000,
  DefaultSalesUnit: 2,
  VanQty: 6000,
  VanCWQty: 12,
  places: [{ ExistQty: 6000, ExistCWQty: 12 }],
};

/** A carton holds 12; the van 30. */
const cases: Record<string, Case> = {
  'a tap': { places: { 0: 1 } },
  'taps and scans count together': { units: [undefined, 2, 1], places: { 0: 14 } },
  'in the unit of sale': { item: { DefaultSalesUnit: 2 }, places: { 0: 12 } },
  'more than there is': { typed: 30, answer: 'QtyOverVan', places: { 0: 30 } },
  'more than there is, in a carton': { typed: 20, units: [2], answer: 'QtyOverVan', places: { 0: 20 } },
  'more than there is, where the shop counts later': { settings: freely, typed: 30, places: { 0: 31 } },
  'nothing there': { item: gone, answer: 'QtyOverVan', places: {} },
  'nothing there, where the shop counts later': { item: gone, settings: freely, places: { 0: 1 } },
  'a service': { item: { ItemIsService: 1, VanQty: -1, places: [] }, places: {}, values: { ItemQty: 1 } },
  'from the warehouse, without an order first': {
    isOnline: true,
    places: { 0: 1 },
    values: { ItemOrderedQty: 1 },
  },
  'goods of another state stay on the line': {
    item: { places: states },
    taken: { 1: 2, 0: 3 },
    places: { 0: 4, 1: 2 },
  },
  'good ones beside others': { item: { places: states }, taken: { 1: 2 }, places: { 0: 1, 1: 2 } },
  'only others are left': { item: { places: states.slice(1) }, answer: 'QtyOverVan', places: {} },
  'its only batch': { item: inBatches(0), places: { 0: 1 } },
  'its only good batch': { item: inBatches(0, 1), places: { 0: 1 } },
  'one of several batches': { item: inBatches(0, 0), answer: 'asks', places: {} },
  'a serial': { item: { ItemTypeID: 6 }, answer: 'asks', places: {} },
  'batches that the app would choose': {
    item: { BatchTrackingModeID: 3 },
    answer: 'wrongDefinition',
    places: {},
  },
  'another chicken': {
    item: chicken,
    units: [undefined, undefined, undefined],
    places: { 0: 3000 },
    values: { ItemCWQty: 6 },
  },

  'what comes back': { comesBack: true, item: { DefaultReturnUnit: 2 }, places: { 0: 12 } },
  'what usually comes back damaged': {
    comesBack: true,
    item: { returnPlaces: [states[2]!, states[0]!, states[1]!] },
    taken: { 0: 1 },
    places: { 0: 1, 2: 1 },
  },
  'what comes back in one of its batches': {
    comesBack: true,
    item: { BatchTrackingModeID: 2, returnPlaces: [{ BatchID: 1 }, { BatchID: 2, ItemStatusID: 0 }] },
    places: {},
    values: { ItemQty: 1, SelectedItemQty: 0 } as Partial<PartEntries>,
  },
};

test.each(Object.entries(cases))('one more: %s', async (_, one) => {
  const {
    answer = 'added',
    comesBack,
    item = {},
    settings = {},
    taken = {},
    typed,
    units = [undefined],
  } = one;
  const { app, lines, voucher } = await startVoucher([item], {
    isAtCounter: true,
    featureCode: comesBack ? 'R' : 'I',
    settings,
    ...(one.isOnline && { terms: { AllowOnlineInvoice: true } }),
  });
  const line = lines[0]!;
  const part: PricedPart = comesBack ? 'Return' : 'Invoice';
  const told: string[] = [];
  // push answers the new length, at least 1, so this notes the message and then refuses every
  // objection.
  const asker = { settle: async ({ message }: Objection) => told.push(message) < 0 };
  const entry = { app, voucher, line, use: 'ItemQty' } as const;
  const enter = comesBack ? enterReturnedQuantity : enterSoldQuantity;
  if (typed) await enter({ ...entry, value: typed }, asker);
  for (const [state, value] of Object.entries(taken)) {
    // The first place of that state. Were there none, the value would be entered as the line's
    // total instead.
    const place = line[part].places.find(({ ItemStatusID }) => ItemStatusID === Number(state));
    await enter({ ...entry, place, value }, asker);
  }

  // A queue does not wait for the till.
  const added = await Promise.all(units.map((unit) => addUnit({ app, voucher, line, unit }, asker)));
  // An objection outranks the answer, and those raised while the line was being prepared count
  // too.
  expect(told[0] ?? added.at(-1)).toBe(answer);
  // Untouched places drop out, so {} means that nothing was taken from any place. Of two places
  // with the same state only the last would show.
  const places = line[part].places.filter(({ ItemQty }) => ItemQty > 0);
  expect(Object.fromEntries(places.map(({ ItemQty, ItemStatusID }) => [ItemStatusID, ItemQty]))).toEqual(
    one.places,
  );
  expect(line[part]).toMatchObject(one.values ?? {});
});

test('a total that is typed for a line leaves what was taken elsewhere', async () => {
  const { app, lines, voucher } = await startVoucher([{ places: states }], { isAtCounter: true });
  const [line] = lines;
  const asker = { settle: async () => false };
  const type = async (value: number, at?: number) => {
    const place = at === undefined ? undefined : line!.Invoice.places[at];
    await enterSoldQuantity({ app, voucher, line: line!, use: 'ItemQty', place, value }, asker);
    return line!.Invoice.places.map(({ ItemQty }) => ItemQty);
  };
  expect(await type(3)).toEqual([3, 0, 0]);
  expect(await type(2, 1)).toEqual([3, 2, 0]);
  // Two are short-dated, so the good ones make up the other 7.
  expect(await type(9)).toEqual([7, 2, 0]);
  // 13 less the 2 short-dated would need 11 good ones. It is refused and the line stays as it was.
  expect(await type(13), 'ten are good').toEqual([7, 2, 0]);
  // Less than the 2 taken elsewhere: these are given up, and the one comes from the good ones.
  expect(await type(1)).toEqual([1, 0, 0]);
  expect(await type(0)).toEqual([0, 0, 0]);
});

test('good stock that has gone since is missed, whatever there is of other states', async () => {
  const { lines, voucher } = await startVoucher([{ places: states }], { isAtCounter: true });
  const line = lines[0]!;
  const [good, shortDated] = line.Invoice.places;
  voucher.enter(line, 'Invoice', { ItemQty: 8 });
  voucher.take(line, 'Invoice', shortDated!, { ItemQty: 2 });
  expect([isOverVan(line), thereOf(line)]).toEqual([false, 12]);
  // 15 is the 5 good ones left and the 10 short-dated, more than the 8 entered, so a look at the
  // van's total alone would miss the shortage.
  voucher.restock(new Map([[line.ItemID, [{ ...good!, ExistQty: 5 }, shortDated!]]]), () => 15);
  expect([isOverVan(line), thereOf(line)]).toEqual([true, 5]);
});
