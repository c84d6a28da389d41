/*
 * Plays stock adjustments from the first tap to what stands in the tables. Each test starts its
 * own app, so numbers begin at ADJ00001 and the van holds 120 sound and 2 damaged juices, 5 sound
 * and 2 damaged peas. `enter` fills in the same adjustment each time and stops before anything is
 * saved; a test then goes on with Save, which keeps a draft, or Confirm, which moves goods. The
 * outcome is read back through `held` for the van, `lines` for the changes and `headers` for
 * number and status.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { StockAdjustment, StockAdjustmentLine } from '../../data/tables/stockAdjustments.ts';
import { paperOf } from '../../printing/testPaper.ts';
import type { NewStockAdjustmentController } from './NewStockAdjustmentController.ts';

const JUICE = 1033;
const PEAS = 4082;

const held = async (t: TestApp, ItemID: number) =>
  (
    await t.rows<{ ItemStatusID: number; OwnerItemQty: number }>(
      `SELECT ItemStatusID, OwnerItemQty FROM bfrdOwnerItemQty WHERE ItemID = ${ItemID} ORDER BY ItemStatusID`,
    )
  ).map(({ ItemStatusID, OwnerItemQty }) => [ItemStatusID, OwnerItemQty]);

/**
 * Gives item, state, change and what was held before. The change carries a sign: [JUICE, 0, -2,
 * 120] is two sound juices leaving a van that held 120.
 */
const lines = async (t: TestApp) =>
  (await t.rows<StockAdjustmentLine>('SELECT * FROM bfruStockAdjustmentRequestDetail ORDER BY Id')).map(
    ({ ItemID, ItemQty, ItemStatusID, OriginalItemQty }) => [ItemID, ItemStatusID, ItemQty, OriginalItemQty],
  );

const headers = async (t: TestApp) =>
  (await t.rows<StockAdjustment>('SELECT * FROM bfruStockAdjustmentRequestHeader ORDER BY Id')).map(
    ({ StockAdjustmentRequestNumber, StockAdjustmentRequestStatusID }) => [
      StockAdjustmentRequestNumber,
      StockAdjustmentRequestStatusID,
    ],
  );

/** Opens the keypad for what comes into the van. */
async function find(t: TestApp, name: string): Promise<void> {
  await t.type('searchtext', name);
  await t.tap('item', name);
  await t.tap('field1');
}

/** Two of the juices are damaged, and somebody has found three tins. */
async function enter(t: TestApp): Promise<void> {
  await t.open('store-stockadjustment');
  await t.tap('New');
  await t.enter('Orange juice 1 L', 2);
  await find(t, 'Orange juice 1 L');
  // Without a state the juices would come in as sound ones and meet the two that leave: -2 + 2 =
  // 0, and changesOf drops a place where nothing changes.
  await t.tap('featuregoods');
  await t.tap('entry', 'Damaged');
  await t.tap('2');
  await t.tap('ok');
  await find(t, 'Green peas 400 g');
  await t.tap('3');
  await t.tap('ok');
  await t.tap('Next');
}

test('goods change their state, and what turns up comes into the van', async () => {
  const t = await startTestApp({ user: 'sami' });
  expect([await held(t, JUICE), await held(t, PEAS)]).toEqual([
    [
      [0, 120],
      [2, 2],
    ],
    [
      [0, 5],
      [2, 2],
    ],
  ]);
  await enter(t);
  await t.type('reason', 'Broken on the road');
  await t.tap('Confirm');
  await t.tap('yes');
  // The quantity held is read before the goods move, so the lines say 120, 2 and 5, not the 118, 4
  // and 8 that the van has afterwards.
  expect(await lines(t)).toEqual([
    [JUICE, 0, -2, 120],
    [JUICE, 2, 2, 2],
    [PEAS, 0, 3, 5],
  ]);
  expect([await held(t, JUICE), await held(t, PEAS)]).toEqual([
    [
      [0, 118],
      [2, 4],
    ],
    [
      [0, 8],
      [2, 2],
    ],
  ]);
  await t.run(() => t.app.sync.fullSync());
  expect(await held(t, JUICE)).toEqual([
    [0, 118],
    [2, 4],
  ]);
});

test('a draft moves nothing, and is confirmed later under its number', async () => {
  const t = await startTestApp({ user: 'sami' });
  await enter(t);
  await t.tap('Save');
  expect(await headers(t)).toEqual([['ADJ00001', 'D']]);
  expect(await held(t, PEAS)).toEqual([
    [0, 5],
    [2, 2],
  ]);

  await t.open('store-stockadjustment');
  expect(t.shown()).toMatch(/ADJ00001.*draft/);
  await t.tap('Edit');
  // One tin leaves while the draft brings in three: changesOf adds -1 and 3 under one key and
  // writes a single line of 2. The key is first met on the way out, which is why the peas stand
  // before the damaged juices in the lines below.
  await t.enter('Green peas 400 g', 1);
  await t.tap('Next');
  await t.tap('Confirm');
  await t.tap('yes');
  // Confirming deletes the rows of the draft and writes them again under the same number, so there
  // is one header here and not a D beside an A.
  expect(await headers(t)).toEqual([['ADJ00001', 'A']]);
  // What goes and what comes at the same place is one change.
  expect(await lines(t)).toEqual([
    [JUICE, 0, -2, 120],
    [PEAS, 0, 2, 5],
    [JUICE, 2, 2, 2],
  ]);
  expect(await held(t, PEAS)).toEqual([
    [0, 7],
    [2, 2],
  ]);
  await t.open('store-stockadjustment');
  await t.tap('New');
  await t.enter('Green peas 400 g', 1);
  await t.tap('Next');
  await t.tap('Save');
  expect(await headers(t)).toEqual([
    ['ADJ00001', 'A'],
    ['ADJ00002', 'D'],
  ]);
});

test('a draft knows goods of one state apart that lie under different names', async () => {
  const t = await startTestApp({ user: 'sami' });
  const more = { ItemID: PEAS, ItemStatusID: 0, ItemBatch: 'B7', OwnerItemQty: 4, OwnerItemCWQty: 0 };
  await t.app.data.transaction((tx) => tx.insertData({ bfrdOwnerItemQty: [more] }));
  await t.open('store-newstockadjustment');
  const { goods } = t.app.core.activePanel as NewStockAdjustmentController;
  const { out } = goods.item(PEAS)!;
  const sound = out.places.filter(({ ItemStatusID }) => ItemStatusID === 0);
  await t.run(async () => {
    for (const place of sound) goods.out.enterAt(out, place, { ItemQty: place.ExistQty });
    t.app.core.redraw();
  });
  await t.tap('Next');
  await t.tap('Save');
  // Kept for comparison: restore has to put each quantity back at the batch that it came from.
  // Going by the state alone would land both on the first place.
  const saved = await lines(t);
  await t.open('store-stockadjustment');
  for (const key of ['Edit', 'Next', 'Confirm', 'yes']) await t.tap(key);
  expect(await lines(t)).toEqual(saved);
  // Both lines say 9, the 5 and the 4 together, since the quantity held is summed over the state
  // and not over the batch.
  expect(saved).toEqual([
    [PEAS, 0, -5, 9],
    [PEAS, 0, -4, 9],
  ]);
  expect(await headers(t)).toEqual([['ADJ00001', 'A']]);
});

test('goods of a draft that were sold meanwhile do not leave the van twice', async () => {
  const t = await startTestApp({ user: 'sami' });
  await enter(t);
  await t.tap('Save');
  // Leaves 120 - 119 = 1 sound juice, while the draft takes two. Restoring still enters both, and
  // the refusal comes on Confirm, before any yes.
  await t.app.data.transaction((tx) =>
    t.app.tolka.moveVanStock(tx, { VouTypeID: 21, VouNumber: 'U1' }, [
      { ItemID: JUICE, ItemStatusID: 0, Qty: -119 },
    ]),
  );
  await t.open('store-stockadjustment');
  await t.tap('Edit');
  await t.tap('Next');
  await t.tap('Confirm');
  expect(t.message()).toBe('QtyOverVan');
  expect(await headers(t)).toEqual([['ADJ00001', 'D']]);
});

test.each([
  [1, 'stockAdjustmentCancelationMessage'],
  [2, undefined],
  [3, undefined],
])('with StockAdjustmentCancellationMode %i an adjustment is taken back or not', async (mode, refused) => {
  const t = await startTestApp({ user: 'sami', settings: { StockAdjustmentCancellationMode: mode } });
  await enter(t);
  await t.tap('Confirm');
  await t.tap('yes');
  await t.open('store-stockadjustment');
  await t.tap('Delete');
  // The question comes before the mode is looked at, so it is answered even where mode 1 then
  // refuses.
  await t.tap('yes');
  if (mode === 3) await t.approve('XSTOCKADJUST');
  // Success is told through core.tell, which does not count as a message here, hence undefined.
  expect(t.message()).toBe(refused);
  expect(await headers(t)).toEqual([['ADJ00001', refused ? 'A' : 'C']]);
  expect([await held(t, JUICE), await held(t, PEAS)]).toEqual(
    refused
      ? [
          [
            [0, 118],
            [2, 4],
          ],
          [
            [0, 8],
            [2, 2],
          ],
        ]
      : [
          [
            [0, 120],
            [2, 2],
          ],
          [
            [0, 5],
            [2, 2],
          ],
        ],
  );
});

test('goods that came in and were sold cannot go back', async () => {
  const t = await startTestApp({ user: 'sami', settings: { StockAdjustmentCancellationMode: 2 } });
  await enter(t);
  await t.tap('Confirm');
  await t.tap('yes');
  // The van has 5 + 3 = 8 sound peas by now. Selling 7 leaves 1, too few to take the 3 back.
  await t.app.data.transaction((tx) =>
    t.app.tolka.moveVanStock(tx, { VouTypeID: 21, VouNumber: 'U1' }, [
      { ItemID: PEAS, ItemStatusID: 0, Qty: -7 },
    ]),
  );
  await t.open('store-stockadjustment');
  await t.tap('Delete');
  await t.tap('yes');
  expect(t.message()).toBe('QtyOverVan');
  // cancelAdjustment sets the status to C and moves the goods back before it finds them short, so
  // the A and the one pea show that a refusal undoes the whole transaction.
  expect(await headers(t)).toEqual([['ADJ00001', 'A']]);
  expect(await held(t, PEAS)).toEqual([
    [0, 1],
    [2, 2],
  ]);
});

test('what a colleague has adjusted on this device does not come back into the van of the next one', async () => {
  // Mode 2 lets the cancellation get as far as the check of the owner; mode 1 would refuse it
  // earlier.
  const t = await startTestApp({ user: 'sami', settings: { StockAdjustmentCancellationMode: 2 } });
  await enter(t);
  await t.tap('Confirm');
  await t.tap('yes');
  await t.rows('UPDATE bfruStockAdjustmentRequestHeader SET _OwnerID = 999');
  const before = await held(t, JUICE);
  await t.open('store-stockadjustment');
  await t.tap('Delete');
  await t.tap('yes');
  expect([t.message(), await held(t, JUICE)]).toEqual(['VoucherOfColleague', before]);
});

test('what the company has is neither changed nor cancelled', async () => {
  const t = await startTestApp({ user: 'sami' });
  await enter(t);
  await t.tap('Save');
  // Once uploaded, the draft still offers both keys, but each answers with a message. For Delete
  // that comes before the question, so no yes is tapped.
  await t.run(() => t.app.sync.fullUpload());
  await t.open('store-stockadjustment');
  for (const key of ['Edit', 'Delete']) {
    await t.tap(key);
    expect(t.message()).toBe('VoucherIsUploaded');
    await t.tap('ok');
  }
});

test('pieces are told by their numbers, whichever way they go', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-stockadjustment');
  await t.tap('New');
  await t.scan('WD-4713');
  await t.type('searchtext', 'dispenser');
  await t.tap('item', 'Hot and cold dispenser');
  await t.tap('field1');
  await t.tap('featuregoods');
  await t.scan('WD-4711');
  expect(t.message()).toBe('ItemBatchExists');
  await t.tap('ok');
  await t.scan('WD-9001');
  await t.tap('ok');
  await t.tap('Next');
  await t.tap('Confirm');
  await t.tap('yes');
  // Counts only pieces still in the van, whether or not a row with zero stays for one that left:
  // WD-4713 is gone, WD-9001 is new.
  const pieces = await t.rows<{ ItemBatch: string }>(
    "SELECT ItemBatch FROM bfrdOwnerItemQty WHERE ItemBatch LIKE 'WD-%' AND OwnerItemQty > 0 ORDER BY ItemBatch",
  );
  expect(pieces.map(({ ItemBatch }) => ItemBatch)).toEqual([
    'WD-4711',
    'WD-4712',
    'WD-4714',
    'WD-4715',
    'WD-9001',
  ]);
});

test('its draft is printed with the number that it will have, and leaves nothing behind', async () => {
  const t = await startTestApp({ user: 'sami' });
  await enter(t);
  const screen = t.app.core.activePanel as NewStockAdjustmentController;
  const paper = await paperOf(t, () => screen.printDraft());
  // The paper names the way instead of using a sign: the change of -2 is printed as 2 with Out. A
  // missing reference becomes a dash.
  expect(paper?.printData).toMatchObject({
    StockAdjustmentHeader: [{ StockAdjustmentNumber: 'ADJ00001', StockAdjustmentReferenceNumber: '-' }],
    StockAdjustmentDetail: [
      { ItemID: JUICE, ItemQty: 2, AdjustmentTypeDescLan1: 'Out' },
      { ItemID: JUICE, ItemQty: 2, AdjustmentTypeDescLan1: 'In', ItemStatusDescLan1: 'Damaged' },
      { ItemID: PEAS, ItemQty: 3, AdjustmentTypeDescLan1: 'In' },
    ],
  });
  // No header is left, so ADJ00001 is still free when the adjustment is really saved.
  expect(await headers(t)).toEqual([]);
});

test('what is entered outlives a killed app', async () => {
  const t = await startTestApp({ user: 'sami' });
  await enter(t);
  await t.type('reason', 'Broken on the road');
  // Neither Save nor Confirm was tapped, so there is no draft in the tables from which the entries
  // could come back.
  await t.restart();
  await t.open('store-newstockadjustment');
  await t.tap('Next');
  await t.tap('Confirm');
  await t.tap('yes');
  expect(await lines(t)).toHaveLength(3);
  const [header] = await t.rows<StockAdjustment>('SELECT * FROM bfruStockAdjustmentRequestHeader');
  expect(header!.StockAdjustmentRequestCustomReason).toBe('Broken on the road');
});

test('no more leaves the van than it has, and some companies want no new adjustments', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-newstockadjustment');
  await t.type('searchtext', 'Green peas 400 g');
  await t.tap('item', 'Green peas 400 g');
  await t.tap('8'); // of 5 sound and 2 damaged ones
  await t.tap('ok');
  expect(t.message()).toBe('EnteredItems');
  await t.tap('ok');
  // 6 is within the 5 + 2 = 7 of all states but above the 5 sound ones, so AdjustedGoods.enter
  // assigns no state and the next step has to ask.
  await t.tap('6');
  await t.tap('ok');
  await t.tap('Next');
  expect(t.shown()).toContain('in which state?');
  const other = await startTestApp({ user: 'sami', settings: { StockAdjustmentRestrictions: 2 } });
  await other.open('store-stockadjustment');
  await other.tap('New');
  expect(other.message()).toBe('stockAdjustmentNewVoucherMessage');
});

test('an open adjustment follows the van', async () => {
  const t = await startTestApp({ user: 'sami' });
  await enter(t);
  const gone = { pk: { ItemID: JUICE, ItemStatusID: 0 }, dt: { OwnerItemQty: 1 } };
  await t.app.data.transaction((tx) => tx.updateData({ bfrdOwnerItemQty: [gone] }));
  for (const key of ['Confirm', 'yes']) await t.tap(key);
  expect(t.message()).toBe('QtyOverVan');
  await t.tap('ok');
  const back = { ...gone, dt: { OwnerItemQty: 2 } };
  await t.app.data.transaction((tx) => tx.updateData({ bfrdOwnerItemQty: [back] }));
  // Tells the open panel that the data has changed. The entries must survive it, as nothing is
  // typed again before Confirm.
  await t.run(() => t.app.core.onPanelChange('download', {}));
  for (const key of ['Confirm', 'yes']) await t.tap(key);
  // The juices say 2 held, not the 120 of when they were entered, because writeAdjustment reads
  // the van afresh.
  expect(await lines(t)).toEqual([
    [JUICE, 0, -2, 2],
    [JUICE, 2, 2, 2],
    [PEAS, 0, 3, 5],
  ]);
});
