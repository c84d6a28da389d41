/*
 * Checks what a Count makes of the quantities found on a small made-up van. A table of cases
 * enters findings place by place, looks at one state or all, and compares the line's figures.
 * Separate tests cover how unloading follows a new count, that a change leaves other lines'
 * computed values alone, and what survives when kept work is restored.
 */
import { expect, test } from 'vitest';
import { SOUND } from '../../data/tables/stock.ts';
import type { StockPlace } from '../../documents/places.ts';
import type { StockItem } from '../document/queries.ts';
import { Count, type CountLine, type Found } from './Count.ts';

/**
 * Has to differ from SOUND, or the cases about separate states would prove nothing.
 */
const DAMAGED = 2;

const place = (ItemStatusID: number, ExistQty: number, ExistCWQty = 0, ItemBatch = ''): StockPlace => ({
  ItemStatusID,
  ItemBatch,
  BatchID: 0,
  ExistQty,
  ExistCWQty,
  ItemStatusDescLan1: null,
  ItemStatusDescLan2: null,
  ItemStatusDescLan3: null,
  ItemStatusDescLan4: null,
});
/**
 * The cast lets an item carry just the fields that counting reads.
 */
const item = (ItemID: number, more: Partial<StockItem> = {}) =>
  ({ ItemID, ItemTypeID: 1, BatchTrackingModeID: 1, IsCWItem: 0, ...more }) as StockItem;

const JUICE = 1;
const CHEESE = 2;
const COOLER = 3;
const TEA = 4;
/**
 * The order of places matters, since the cases enter their findings by index. TEA has a negative
 * book quantity in one state, CHEESE has 12 pieces beside its weight, and the COOLER cases rely on
 * its pieces being told one by one.
 */
const van: Record<number, StockPlace[]> = {
  [TEA]: [place(SOUND, 5), place(DAMAGED, -5)],
  [JUICE]: [place(SOUND, 120), place(DAMAGED, 2)],
  [CHEESE]: [place(SOUND, 9940, 12)],
  [COOLER]: [place(SOUND, 1, 0, 'WD-1'), place(SOUND, 1, 0, 'WD-2'), place(DAMAGED, 1, 0, 'WD-3')],
};
const counted = (unloads: (place: StockPlace) => boolean = () => false) =>
  new Count(
    [
      item(JUICE),
      item(CHEESE, { IsCWItem: 1, ItemCWNominalQty: 800 }),
      item(COOLER, { ItemTypeID: 6 }),
      item(TEA),
    ],
    { placesOf: ({ ItemID }) => van[ItemID]!, unloads },
  );

/**
 * The line's own ItemQty comes last to replace the summed one: before anybody has looked it is
 * null, where the sum would say 0.
 */
const shown = ({ figures, IsChecked, ItemQty }: CountLine) => ({ ...figures, IsChecked, ItemQty });

interface Case {
  of: number;
  /** What is said, place by place. */
  found: readonly (Partial<Found> | undefined)[];
  /** The state that is looked at then. */
  state?: number;
  unloads?: (place: StockPlace) => boolean;
  /**
   * Only the figures named here are compared; a case says nothing of the others.
   */
  comesTo: Partial<ReturnType<typeof shown>>;
}

const notSound = ({ ItemStatusID }: StockPlace) => ItemStatusID !== SOUND;

// In the cheese cases a piece usually weighs 800. With 8340 of 9940 found, 1600 is short, and the
// two missing pieces add nothing to it. With the full weight but 11 of 12 pieces, the one missing
// piece counts as 800. For tea, 3 found against -5 in the books makes 8 extra.
test.each<[string, Case]>([
  [
    'nobody has looked',
    { of: JUICE, found: [], comesTo: { IsChecked: 0, ItemQty: null, ShortQty: 0, MinusQty: 0 } },
  ],
  [
    'nothing was found',
    { of: JUICE, found: [{ ItemQty: 0 }], comesTo: { IsChecked: 1, ItemQty: 0, ShortQty: 120 } },
  ],
  [
    'what one state lacks another does not make up for',
    {
      of: JUICE,
      found: [{ ItemQty: 118 }, { ItemQty: 5 }],
      comesTo: { ItemQty: 123, ShortQty: 2, ExtraQty: 3 },
    },
  ],
  [
    'a state alone',
    {
      of: JUICE,
      found: [{ ItemQty: 118 }],
      state: DAMAGED,
      comesTo: { IsChecked: 0, ExistQty: 2, ShortQty: 0 },
    },
  ],
  [
    'what is not sound goes back by itself',
    { of: JUICE, found: [{ ItemQty: 120 }, { ItemQty: 2 }], unloads: notSound, comesTo: { UnloadQty: 2 } },
  ],
  [
    'unless somebody says otherwise',
    {
      of: JUICE,
      found: [
        { ItemQty: 120, UnloadQty: 4 },
        { ItemQty: 2, UnloadQty: 1 },
      ],
      unloads: notSound,
      comesTo: { UnloadQty: 5 },
    },
  ],
  [
    'a weight that matches lacks no pieces',
    { of: CHEESE, found: [{ ItemQty: 9940 }], comesTo: { StockItemCWQty: 12, ShortQty: 0 } },
  ],
  [
    'missing weight is paid for, and not its pieces once more',
    {
      of: CHEESE,
      found: [{ ItemQty: 8340, StockItemCWQty: 10 }],
      comesTo: { ShortQty: 1600, MinusCWQty: -2 },
    },
  ],
  [
    'missing pieces alone are paid for by their usual weight',
    { of: CHEESE, found: [{ ItemQty: 9940, StockItemCWQty: 11 }], comesTo: { ShortQty: 800, MinusQty: 0 } },
  ],
  [
    'more weight lacks no pieces that nobody has counted',
    { of: CHEESE, found: [{ ItemQty: 9950 }], comesTo: { ExtraQty: 10, ShortQty: 0, MinusCWQty: 0 } },
  ],
  [
    'whoever finds one piece has seen that the other is missing',
    { of: COOLER, found: [{ ItemQty: 1 }], comesTo: { ItemQty: 1, ShortQty: 1 } },
  ],
  [
    'what is found makes up for what the books lack, and what they hold in another state is still there',
    { of: TEA, found: [undefined, { ItemQty: 3 }], comesTo: { ExistQty: 5, ExtraQty: 8, ShortQty: 0 } },
  ],
  [
    'whoever looks for the damaged pieces has not looked for the sound ones',
    { of: COOLER, found: [undefined, undefined, { ItemQty: 0 }], comesTo: { ItemQty: 0, ShortQty: 1 } },
  ],
])('%s', (_, { comesTo, found, of, state, unloads }) => {
  const count = counted(unloads);
  const line = count.line(of)!;
  // An undefined entry is skipped, so its place stays one at which nobody has looked. That is not
  // the same as a found quantity of 0.
  for (const [index, told] of found.entries()) if (told) count.enterAt(line, line.places[index]!, told);
  // The state is chosen after entering, because line.places then holds that state alone and the
  // indexes above would point elsewhere.
  count.look(state);
  expect(shown(line)).toMatchObject(comesTo);
});

test('a new count is what goes back, where that follows by itself', () => {
  const count = counted(() => true);
  const juice = count.line(JUICE)!;
  count.enterAt(juice, juice.places[0]!, { ItemQty: 100 });
  count.enterAt(juice, juice.places[0]!, { UnloadQty: 3 });
  // The new count drops the 3 entered before, so unloading follows the count again and comes to
  // 90.
  count.enterAt(juice, juice.places[0]!, { ItemQty: 90 });
  expect(juice.UnloadQty).toBe(90);
});

test('a digit computes its own line', () => {
  const count = counted();
  const [juice, ...others] = count.lines;
  // Reading the values here makes the lines compute and keep them, so that there is something to
  // compare with later.
  const before = others.map(({ figures, places }) => [figures, places]);
  count.enterAt(juice!, juice!.places[0]!, { ItemQty: 7 });
  expect(count.progress).toEqual({ all: 4, left: 3, found: 1, missing: 1, over: 0 });
  for (const [index, { figures, places }] of others.entries()) {
    // toBe compares identity: equal figures in a new object would fail, as they would mean that
    // the line was computed again.
    expect(figures).toBe(before[index]![0]);
    expect(places).toBe(before[index]![1]);
  }
});

test('of what was kept only those items stay counted that have not moved since', () => {
  const before = counted();
  for (const line of before.lines) before.enterAt(line, line.places[0]!, { ItemQty: 1 });
  // One juice less changes what the line holds from 120 to 119, which is enough to drop its count.
  // The cooler's places are unchanged, so its count is taken up again.
  const sold: typeof van = { ...van, [JUICE]: [place(SOUND, 119), place(DAMAGED, 2)] };
  const after = new Count([item(JUICE), item(COOLER, { ItemTypeID: 6 })], {
    placesOf: ({ ItemID }) => sold[ItemID]!,
    unloads: () => false,
  });
  expect(after.restore(before.kept)).toBe(3); // cheese and tea are offered no more
  expect(after.entered.map(({ ItemID }) => ItemID)).toEqual([COOLER]);
});
