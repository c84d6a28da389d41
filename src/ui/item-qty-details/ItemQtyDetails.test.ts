/*
 * Runs the item details dialog inside a started test app and checks what it shows, what it asks of
 * its opener and what it leaves on the items. Each test builds its lines in memory, opens the
 * dialog through one helper, then types and taps by key. The setting for the page size decides
 * whether the rows are searched on the spot or read by a callback.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { Answer } from '../unit-quantity/UnitQuantityConfig.ts';
import { type DetailedItem, type StockDetail, showItemQtyDetails } from './showItemQtyDetails.ts';

interface Detail extends StockDetail {
  OwnerItemQty: number;
}

/**
 * A row counts 1 unless it brings its own OwnerItemQty, because the row is spread last.
 */
const line = (name: string, rows: Partial<Detail>[]): DetailedItem<Detail> =>
  Object.assign(
    {
      ItemTypeID: 6,
      NumberOfUnits: 1,
      itemQtyDetails: new RecordStore(rows.map((row) => ({ OwnerItemQty: 1, ...row }))),
    },
    { ItemNameLan1: name },
  );

/**
 * The first item is the one opened, and all of them form the store that the arrows walk through.
 * Since options are spread last, a test can add callbacks or replace the defaults.
 */
async function open(items: DetailedItem<Detail>[], settings = {}, options = {}) {
  const t = await startTestApp({ user: 'sami', settings });
  const itemStore = new RecordStore(items);
  const asked = await t.run(() =>
    showItemQtyDetails(t.app.core.activePanel!, {
      itemRecord: items[0]!,
      itemStore,
      quantity: ({ OwnerItemQty }: Detail) => OwnerItemQty,
      ...options,
    }),
  );
  return { t, asked };
}

const ALL_AT_ONCE = { NumberOfItemSerialsInMobileScreens: -1 };

test('the rows of one status are searched while typing, and the search goes on with the next item', async () => {
  const good = { ItemStatusID: 0, ItemStatusDescLan1: 'Good' };
  const items = [
    line('Dispenser', [
      { ...good, ItemBatch: 'WD-4711' },
      { ...good, ItemBatch: 'WD-4712' },
      { ItemStatusID: 2, ItemBatch: 'WD-4722' },
    ]),
    line('Cooler', [
      { ...good, ItemBatch: 'CO-1' },
      { ...good, ItemBatch: 'CO-2' },
    ]),
  ];
  const { t, asked } = await open(items, ALL_AT_ONCE, { statusFilterID: 0 });
  await t.type('Search', 'wd-4712');
  expect(t.shown()).toMatch(/WD-4712(?!.*WD-47)/);
  // A "2" is found in WD-4712 and also in CO-2, so the step down can show that the search was
  // carried over.
  await t.type('Search', '2');
  await t.tap('down');
  expect(t.shown()).toMatch(/Cooler.*CO-2/);
  expect(t.shown()).not.toContain('CO-1');
  await t.tap('ok');
  // Closing empties the search on the item shown last, which is the second one here.
  expect([asked.answer, items[1]!.filterValue]).toEqual([true, '']);
});

test('what is too much at once is read page by page', async () => {
  const read: unknown[] = [];
  // The two values are copied at each call, as the dialog goes on changing the same line.
  const readDetails = ({ offset, filterValue }: DetailedItem<Detail>) => read.push([offset, filterValue]);
  // With 45 rows and pages of 20 the offsets are 0, 20 and 40. At 40 the page reaches past 45, so
  // Next is disabled.
  const item = { ...line('Dispenser', [{ ItemBatch: 'WD-4711' }]), ItemBatchCount: 45, filterValue: '' };
  const { t } = await open([item], { NumberOfItemSerialsInMobileScreens: 20 }, { readDetails });
  await t.tap('Next');
  await t.tap('Next');
  await expect(t.tap('Next')).rejects.toThrow('disabled');
  await t.type('Search', '47');
  // Typing alone reads nothing here; the third read comes with Find and starts at 0 again.
  expect(read).toHaveLength(2);
  await t.tap('Find');
  expect(read).toEqual([
    [20, ''],
    [40, ''],
    [0, '47'],
  ]);
});

test('where serials are only found by a search, there is no page to turn', async () => {
  const readDetails = vi.fn();
  const { t } = await open(
    [line('Dispenser', [])],
    { NumberOfItemSerialsInMobileScreens: 0 },
    { readDetails },
  );
  await expect(t.tap('Next')).rejects.toThrow('no "Next"');
  await t.type('Search', '47');
  await t.tap('Find');
  expect(readDetails).toHaveBeenCalledOnce();
});

test('a serial is taken or rejected by hand', async () => {
  const ChangeSerialStatus = vi.fn(
    (_line: DetailedItem<Detail>, _status: number, _serial: string): Answer => true,
  );
  const { t } = await open([line('Dispenser', [{ ItemBatch: 'WD-4711' }])], ALL_AT_ONCE, {
    ChangeSerialStatus,
  });
  // Each round taps the row first, which opens the question again. The cancelled round makes no
  // call, so three rounds leave two entries.
  for (const key of ['Scan', 'Reject', 'cancel']) {
    await t.tap('ChangeStatus', 'WD-4711');
    await t.tap(key);
  }
  expect(ChangeSerialStatus.mock.calls.map(([, status, serial]) => [status, serial])).toEqual([
    [1, 'WD-4711'],
    [2, 'WD-4711'],
  ]);
});
