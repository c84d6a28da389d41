/*
 * Plays a salesman's entries of what a shop holds against a started voucher and checks both the
 * questions raised and the Distribution that results. Each case is a row of steps on one line of
 * the voucher. The steps run in order and share that line, so each builds on the counts the one
 * before it left. A second table checks serials against the number format of an item.
 */
import { expect, test } from 'vitest';
import type { Objection } from '../../../ui/asking/agree.ts';
import { startVoucher, type TestItem } from '../testVoucher.ts';
import { enterFoundQuantity, type FoundUse, findDate, findShopSerial, removeFound } from './foundQuantity.ts';

/**
 * One entry. A serial goes before a day, a day before a removal, and what has none of these is a
 * quantity.
 */
interface Step {
  /** A new serial, or a day of March 2026. */
  serial?: string;
  day?: number;
  /** Of the serial or date at this place; else of the line. */
  at?: number;
  value?: number;
  isRemoved?: boolean;
  use?: FoundUse;
  /**
   * The message that must be raised. The entry is then refused, so the counts stay as they were.
   */
  asked?: string;
}

interface Case {
  item?: TestItem;
  settings?: Record<string, string | number>;
  /** Serials of which the quantity is settled. */
  isSettled?: boolean;
  isDated?: boolean;
  /**
   * Entered straight on the line, without checks and without serials or dates, so what is told
   * starts at 0 beside it.
   */
  before?: number;
  /** A date of the last time. */
  known?: string;
  steps: Step[];
  /**
   * Matched in part: fields left out are not compared, but a list must have the same length, so
   * `counts: [{}]` still says there is exactly one.
   */
  found: object;
}

const cooler = { ItemTypeID: 6, places: [{ ItemBatch: 'VAN-1', ExistQty: 1 }] };
const serials = (...all: string[]): Step[] => all.map((serial) => ({ serial }));
/**
 * A new date holds 0 in both places, so its quantity needs a later step with `at`.
 */
const days = (...all: number[]): Step[] => all.map((day) => ({ day }));

/**
 * The line follows its serials only once both are equal. With 3 counted before, A, B and C leave
 * it at 3, and D makes it 4. With dates, 12 counted before gives way to the first dated 6, and 2
 * more make 8.
 */
const cases: Record<string, Case> = {
  'none is left, but they sell it': { steps: [{ value: 0 }], found: { ShelfQty: 0, IsExist: 1 } },
  'only given with promotions': {
    item: { ItemKindID: 2, ViewInSales: 0 },
    steps: [{ value: 1, asked: 'CantSellPromotedItem' }],
    found: { ShelfQty: 0, IsExist: 0 },
  },
  'serials fill what was counted, and then it grows': {
    item: cooler,
    before: 3,
    steps: serials('A', 'B', 'C', 'D'),
    found: { ShelfQty: 4, SelectedShelfQty: 4 },
  },
  'a serial less leaves what was counted': {
    item: cooler,
    before: 2,
    steps: [...serials('A'), { at: 0, value: 0 }],
    found: { ShelfQty: 2, SelectedShelfQty: 0 },
  },
  'a serial that is there, or in the van': {
    item: cooler,
    steps: [
      ...serials('A'),
      { serial: ' A ', asked: 'ItemBatchExists' },
      { serial: 'VAN-1', asked: 'ItemBatchExists' },
      { serial: ' ' },
    ],
    found: { ShelfQty: 1 },
  },
  'a removed serial stays in the store room': {
    item: cooler,
    steps: [...serials('A'), { at: 0, use: 'StoreQty', value: 1 }, { at: 0, isRemoved: true }],
    found: { ShelfQty: 0, StoreQty: 1, counts: [{ ItemBatch: 'A' }] },
  },
  'no more serials than were counted': {
    item: cooler,
    isSettled: true,
    before: 1,
    steps: [...serials('A'), { serial: 'B', asked: 'SelectedQtyExceedRequired' }],
    found: { ShelfQty: 1, SelectedShelfQty: 1 },
  },
  'dates, each once': {
    isDated: true,
    steps: [
      ...days(14),
      { day: 14, asked: 'BatchExists' },
      ...days(15),
      { at: 0, value: 6 },
      { at: 1, value: 2 },
    ],
    found: { ShelfQty: 8, IsExist: 1, counts: [{ ItemBatch: '14-03-2026 00:00:00' }, {}] },
  },
  'what was counted without dates is counted anew with them': {
    isDated: true,
    before: 12,
    steps: [...days(14, 15), { at: 0, value: 6 }, { at: 1, value: 2 }],
    found: { ShelfQty: 8, SelectedShelfQty: 8 },
  },
  'no fewer than have a date': {
    isDated: true,
    steps: [...days(14), { at: 0, value: 8 }, { value: 4, asked: 'FoundQtyBelowTold' }, { value: 9 }],
    found: { ShelfQty: 9, SelectedShelfQty: 8 },
  },
  'months, each once': {
    settings: { DistributionBatchDateFormat: 2 },
    isDated: true,
    steps: [...days(14), { day: 30, asked: 'BatchExists' }],
    found: { counts: [{ ItemBatch: '01-03-2026 00:00:00' }], IsExist: 0 },
  },
  'a month that the company knows by a day of it': {
    settings: { DistributionBatchDateFormat: 2 },
    isDated: true,
    known: '14-03-2026 00:00:00',
    steps: [{ day: 30, asked: 'BatchExists' }],
    found: { counts: [{}] },
  },
  'as many dates as the larger setting allows': {
    settings: { DistributionDateListSize: 6 },
    isDated: true,
    steps: [...days(1, 2, 3, 4, 5, 6), { day: 7, asked: 'DistributionBatchOverLimit' }],
    found: {},
  },
};

test.each(Object.entries(cases))(
  '%s',
  async (_, { item = {}, settings, isDated, isSettled, before, known, ...of }) => {
    const { app, voucher, lines } = await startVoucher([item], { featureCode: 'D', settings });
    const line = lines[0]!;
    // Where months are told, only "03-2026" of this batch is compared, so March 30 meets March 14.
    if (known)
      voucher.foundBefore = new Map([
        [line.ItemID, [{ ItemBatch: known, isDated: true, ShelfQty: 0, StoreQty: 0 }]],
      ]);
    voucher.change({ DistItemIsBatch: isDated ? 1 : 0 });
    if (before) voucher.enter(line, 'Distribution', { ShelfQty: before });
    for (const { asked, at, day, isRemoved, serial, use = 'ShelfQty', value = 0 } of of.steps) {
      const told: string[] = [];
      // `push` returns the new length, which is never below 0: the message is noted and the answer
      // is always no.
      const asker = { settle: async ({ message }: Objection) => told.push(message) < 0 };
      // Looked up anew at each step, because a change puts a new object in the list and the old
      // one is found by identity. Without `at`, place -1 gives undefined, and the entry is about
      // the line.
      const entry = { app, voucher, line, use, value, isSettled, count: line.Distribution.counts[at ?? -1] };
      if (serial !== undefined) await findShopSerial({ ...entry, serial }, asker);
      else if (day) await findDate({ ...entry, date: new Date(2026, 2, day) }, asker);
      else if (isRemoved) removeFound(entry);
      else await enterFoundQuantity(entry, asker);
      // A question that was not expected fails the step too.
      expect(told).toEqual(asked ? [asked] : []);
    }
    expect(line.Distribution).toMatchObject(of.found);
  },
);

test.each([
  ['00123', true],
  ['124', false],
  ['A123', false],
])('a serial by the format of its item: %s', async (serial, isTaken) => {
  const { app, voucher, lines } = await startVoucher([cooler], { featureCode: 'D' });
  // The key has to be the ItemID of the line: without formats any serial would be taken. Leading
  // zeros go before the test, so 00123 is read as 123, while A123 is no number at all.
  voucher.serialFormats = new Map([[1, [/^123$/i]]]);
  const found = { app, voucher, line: lines[0]!, use: 'ShelfQty', serial } as const;
  expect(await findShopSerial(found, { settle: async () => false })).toBe(isTaken);
});
