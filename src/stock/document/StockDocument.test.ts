/*
 * Drives the stock documents through a whole test app with taps, typing and scans, and checks the
 * messages shown and the rows a save writes. Each test starts its own app for one user, often with
 * company settings, and opens a document by its code. The usual path is entry, then "Next" to the
 * summary, then "Confirm" and "yes". Many tests change the tables, sync or save another document
 * between those steps, because an open screen must bring what was entered into line with a van
 * that has changed. Saved rows are read back in order, and an invoice tells what can be sold
 * afterwards.
 */
import { expect, test } from 'vitest';
import { tableOf } from '../../../sandbox/data.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { LoadLine } from '../../data/tables/loads.ts';
import type { OwnerItemQty } from '../../data/tables/stock.ts';
import { paperOf } from '../../printing/testPaper.ts';
import { printDraft } from './drafts.ts';
import type { StockDocumentController, StockDraft } from './StockDocumentController.ts';

const WATER = 1013;
const MILK = 2011;

/** What an invoice offers of an item. */
async function offered(t: TestApp, ItemID: number): Promise<number> {
  // The invoice opens above whatever is on the screen and is left again by the back button, so the
  // caller finds its own screen as it was. Both tests that use this visit a customer first.
  await t.open('sales-invoice');
  const { voucher } = t.app.core.activePanel as unknown as {
    voucher: { line(id: number): { VanQty: number } };
  };
  const { VanQty } = voucher.line(ItemID);
  await t.tap('backButton');
  return VanQty;
}

/**
 * Rows come in the order they were written, as item, state and quantity. The quantity is signed:
 * goods that come into the van are positive, goods that leave it negative.
 */
const lines = async (t: TestApp) =>
  (await t.rows<LoadLine>('SELECT * FROM bfruLoadDetail ORDER BY Id')).map(
    ({ ItemID, ItemStatusID, LoadItemQty }) => [ItemID, ItemStatusID, LoadItemQty],
  );

test('goods are loaded by keys and scans, and are in the van at once', async () => {
  const t = await startTestApp({ user: 'sami', settings: { BarcodeCounting: 1 } });
  await t.visitCustomer();
  const before = await offered(t, WATER);
  await t.open('store-manualload');
  await t.tap('ItemQtyAdd', 'Still water 600 ml');
  await t.scan('6281000010131'); // a pack of it
  expect(t.shown()).toMatch(/Still water 600 ml 1 ct 1 pk/);

  // Each piece is told by its number, and is not there yet.
  await t.enter('Hot and cold dispenser', 2);
  await t.tap('Next');
  // Of these four numbers two are refused: WD-4711 is a piece the van already holds, and the
  // second WD-9001 repeats the one just added. WD-9001 and WD-9002 remain, which makes up the
  // quantity of 2 entered above.
  for (const serial of ['WD-4711', 'WD-9001', 'WD-9001', 'WD-9002']) {
    await t.type('ItemBatch', serial);
    await t.tap('addFeature');
    if (t.message()) {
      expect(t.message()).toBe('ItemBatchExists');
      await t.tap('ok');
    }
  }
  await t.tap('ok');
  expect(t.shown()).toContain('Van can still take 38,991.40');
  await t.tap('Confirm');
  await t.tap('yes');
  // Pieces told by number get a row each with quantity 1, while the water, one ct and one pk, is a
  // single row of 60.
  expect(await lines(t)).toEqual([
    [WATER, 0, 60],
    [12011, 0, 1],
    [12011, 0, 1],
  ]);
  expect(await offered(t, WATER)).toBe(before + 60);
  // The first look sees only what the phone booked itself. After the sync the quantity must still
  // be 60 more, neither lost nor counted a second time.
  await t.run(() => t.app.sync.fullSync());
  expect(await offered(t, WATER)).toBe(before + 60);
});

test('goods that name no batch can be sold, and are not those of a batch', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('store-manualload');
  await t.tap('ItemQtyAdd', 'Fresh milk 200 ml');
  await t.tap('Next');
  await t.tap('Confirm');
  await t.tap('yes');
  // This is a fixed number, not a difference from before, so it changes with the milk in the
  // sandbox data.
  expect(await offered(t, MILK)).toBe(25);
});

test('an unload asks in which state goods are, and takes no more than lie there', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-manualunload');
  await t.enter('Orange juice 1 L', 121);
  await t.tap('Next');
  // The van holds 121 in two states together, but only 120 in the first, so the total passes and
  // the place refuses. After the refusal the keypad has to start afresh, since 120 is typed
  // without deleting anything.
  for (const digit of '121') await t.tap(digit);
  await t.tap('ok');
  expect(t.message()).toBe('QtyOverVan');
  await t.tap('ok');
  for (const digit of '120') await t.tap(digit);
  await t.tap('entry', 'Damaged');
  await t.tap('1');
  await t.tap('ok');
  await t.tap('Confirm');
  await t.tap('yes');
  // Each state is a row of its own: 120 sound and 1 damaged give the 121 entered.
  expect(await lines(t)).toEqual([
    [1033, 0, -120],
    [1033, 2, -1],
  ]);
});

test('where a signed draft confirms a load, only its code does', async () => {
  const t = await startTestApp({ user: 'sami', settings: { ConfirmLoadOrderMode: 2 } });
  await t.open('store-manualload');
  await t.enter('Hot and cold dispenser', 2);
  await t.tap('Next');
  // The code of the item is no piece of it.
  await t.scan('62810000120110');
  expect(t.message()).toBe('InvalidBarcode');
  await t.tap('ok');
  for (const serial of ['WD-9001', 'WD-9002']) await t.scan(serial);
  await t.tap('ok');
  // The entered goods and their serials are kept as unsaved work and taken up again after signing
  // in, so "Next" reaches the summary without asking for the pieces once more.
  await t.restart();
  await t.signIn('sami');
  await t.tap('Next');

  // In this mode the button prints the draft instead of asking the question, so nothing is saved
  // by it.
  await t.tap('Confirm');
  expect(t.message()).toBe('EnterLoadOrderBarcode');
  await t.tap('ok');
  expect(t.shown()).toContain('WD-9002'); // the paper
  await t.tap('backButton');
  const { VouNumber } = (t.app.core.activePanel as unknown as { vou: { VouNumber: string } }).vou;
  // On the summary a scan is compared with the voucher number alone. Even the code of an item in
  // the document is refused there, and no row is written until the right number is scanned and
  // "yes" follows.
  await t.scan('62810000120110');
  expect(t.message()).toBe('InvalidBarcode');
  await t.tap('ok');
  expect(await lines(t)).toEqual([]);
  await t.scan(VouNumber);
  await t.tap('yes');
  expect(await lines(t)).toHaveLength(2);
});

test.each([
  ['store-manualload', '0/1/1/0/'],
  ['store-manualunload', '1/1/0'],
] as const)('the draft of %s tells all of it as its layout wants it', async (code, TotalQtyStr) => {
  const t = await startTestApp({ user: 'sami' });
  await t.open(code);
  await t.enter('Orange juice 1 L', 30);
  await t.tap('Next');
  // Oranges lie in the van in more than one state, so the unload asks which one is meant; the load
  // does not ask.
  if (code === 'store-manualunload') await t.pick('Good');
  const screen = t.app.core.activePanel as unknown as StockDocumentController;
  const paper = await paperOf(t, () => printDraft(screen));
  expect(paper?.printData.LoadOrderHeader).toMatchObject([{ LoadNumber: '', TotalQty: 30, TotalQtyStr }]);
});

test.each([
  [4, 'ALLOWUNLOADING'],
  [5, 'UNLOADEXMINLQTY'],
  [6, undefined],
])('with ManualUnloadMode %i the company holds on to its goods', async (ManualUnloadMode, operation) => {
  const t = await startTestApp({ user: 'sami', settings: { ManualUnloadMode } });
  // Unloading 34 of 38 leaves 4, one less than the 5 that must stay. Modes 4 and 5 then save after
  // an approval, while mode 6 refuses and writes nothing.
  const keep = { pk: { ItemID: WATER }, dt: { MinLoadQty: 5 } };
  await t.app.data.transaction((tx) => tx.updateData({ bfrdItemLoadLimit: [keep] }));
  await t.open('store-manualunload');
  await t.enter('Still water 600 ml', 34); // of 38
  await t.tap('Next');
  await t.tap('Confirm');
  await t.tap('yes');
  if (operation) await t.approve(operation);
  else {
    expect(t.message()).toBe('MinLoadQtyNotAchieved');
  }
  expect(await lines(t)).toEqual(operation ? [[WATER, 0, -34]] : []);
});

test('an approval to unload damaged goods is none for sound ones; what has gone meanwhile is seen', async () => {
  const t = await startTestApp({ user: 'sami', settings: { ManualUnloadMode: 4 } });
  await t.open('store-manualunload');
  await t.tap('Status_2');
  await t.enter('Orange juice 1 L', 2);
  await t.tap('Next');
  // Only the table changes and the open screen is not told, so its summary still counts on two
  // damaged cartons or pieces that are no longer there.
  const gone = { pk: { ItemID: 1033, ItemStatusID: 2 }, dt: { OwnerItemQty: 0 } };
  await t.app.data.transaction((tx) => tx.updateData({ bfrdOwnerItemQty: [gone] }));
  await t.tap('Confirm');
  await t.tap('yes');
  await t.approve('ALLOWUNLOADING');
  // The save finds this out, after the approval. The screen then reads the van again, and the next
  // "Confirm" asks anew where the goods lie.
  expect(t.message()).toBe('VanHoldsLess');
  await t.tap('ok');
  await t.tap('Confirm');
  await t.tap('1'); // all that is there is sound
  await t.tap('yes');
  // The approval given before was for state 2. The goods are now in state 0, so it is asked for
  // again.
  await t.approve('ALLOWUNLOADING');
  expect(await lines(t)).toEqual([[1033, 0, -2]]);
});

test('new data change what an open unload can take', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-manualunload');
  await t.enter('Still water 600 ml', 12);
  t.company.change((data) => {
    const places = tableOf<OwnerItemQty>(data, 'bfrdOwnerItemQty');
    for (const place of places) if (place.ItemID === WATER) place.OwnerItemQty = 60;
  });
  // The sync makes the open screen read the van again while keeping the 12 already entered.
  // Without that the total of 12 + 48 = 60 would be more than the 38 it was opened with.
  await t.run(() => t.app.sync.fullSync());
  await t.enter('Still water 600 ml', 48); // besides the pack
  await t.tap('Next');
  await t.tap('Confirm');
  await t.tap('yes');
  expect(await lines(t)).toEqual([[WATER, 0, -60]]);
});

/** Another document is saved while one lies below it. */
async function saveAbove(t: TestApp, code: 'store-manualload' | 'store-manualunload', quantity: number) {
  // The caller's document stays open beneath. After the last "yes" it is on top again and gets the
  // next tap.
  await t.open(`${code}.{isOther:1}`);
  await t.enter('Still water 600 ml', quantity);
  await t.tap('Next');
  await t.tap('Confirm');
  await t.tap('yes');
}

/** Room in the van for one and a half of these loads, by what each limit weighs. */
const room = {
  // One load raises the van by 1 and fits under 1.5; two raise it by 2 and do not. For the
  // quantity limit with 24 entered, the room is 36: the first 24 fit, 48 are too many.
  EXDMAXSTOCKVAL: ({ OrderStockValue, van }: StockDraft) =>
    `UPDATE bfrdOwner SET OwnerMaxStockVal = ${van.CurrentVanValue + 1.5 * OrderStockValue}`,
  EXDMAXVANSIZE: ({ OrderStockSize, van }: StockDraft) =>
    `UPDATE bfrdOwnerVan SET VanSize = ${van.CurrentVanSize + 1.5 * OrderStockSize}`,
  EXDMAXQTY: ({ goods: { entered } }: StockDraft) =>
    `UPDATE bfrdItemLoadLimit SET MaxQty = ${entered[0]!.VanQty + 1.5 * entered[0]!.ItemQty} WHERE ItemID = ${WATER}`,
};

test.each([
  ['store-manualload', 'EXDMAXSTOCKVAL'],
  ['store-manualload', 'EXDMAXVANSIZE'],
  ['store-manualload', 'EXDMAXQTY'],
  ['store-stockrequest', 'EXDMAXSTOCKVAL'],
  ['store-stockrequest', 'EXDMAXQTY'],
] as const)('what was loaded meanwhile counts for the open %s: %s', async (code, limit) => {
  const settings = { AllowExceedMaxStockVal: 0, AllowExceedMaxVanSize: 0 };
  const t = await startTestApp({ user: 'sami', settings });
  await t.open(code);
  await t.enter('Still water 600 ml', 24);
  const { draft } = t.app.core.activePanel as unknown as StockDocumentController;
  await t.app.data.transaction((tx) => tx.executeSql(room[limit](draft)));
  // The limit was written straight to the table, so the screen has to be told before it reads it.
  // "Next" then passes, as this document alone still fits.
  await t.run(() => t.app.core.onPanelChange('download', {}));
  await t.tap('Next');
  await saveAbove(t, 'store-manualload', 24);
  await t.tap('Confirm');
  // Where goods move at once, the limits on value and size are checked last, after the question.
  // The quantity of an item is weighed again before it, and a request has its limits checked
  // before it too.
  if (code === 'store-manualload' && limit !== 'EXDMAXQTY') await t.tap('yes');
  await t.approve(limit);
});

test('a limit that changes while he says yes is looked at again in the save', async () => {
  const t = await startTestApp({ user: 'sami', settings: { AllowExceedMaxStockVal: 0 } });
  await t.open('store-manualload');
  await t.enter('Still water 600 ml', 24);
  await t.tap('Next');
  await t.tap('Confirm');
  // The question is already open here, so the checks before it passed with the old limit. The save
  // reads the van's limits again, and nothing is written until the approval.
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdOwner SET OwnerMaxStockVal = 1'));
  await t.tap('yes');
  expect(await lines(t)).toEqual([]);
  await t.approve('EXDMAXSTOCKVAL');
  expect(await lines(t)).toEqual([[WATER, 0, 24]]);
});

test('a van without any room is not full by some percent', async () => {
  const t = await startTestApp({ user: 'sami', settings: { AllowExceedMaxVanSize: 0 } });
  // With a size of 0 no percentage can be reckoned, so the text shown has to be another one. The
  // size is set before the screen opens, which reads it then.
  await t.rows('UPDATE bfrdOwnerVan SET VanSize = 0');
  await t.open('store-manualload');
  await t.enter('Still water 600 ml', 24);
  for (const key of ['Next', 'Confirm', 'yes']) await t.tap(key);
  expect(t.shown()).toContain('allows no goods in this van');
  await t.approve('EXDMAXVANSIZE');
});

test('goods that were unloaded meanwhile are not asked for', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-stockunloadrequest');
  const { goods } = t.app.core.activePanel as unknown as StockDocumentController;
  // Takes the whole quantity held, so that any unload in between leaves too little. With 38 in the
  // van, 24 go and 14 remain, and the check before the question refuses the 38.
  await t.enter('Still water 600 ml', goods.line(WATER)!.VanQty);
  await t.tap('Next');
  await saveAbove(t, 'store-manualunload', 24);
  await t.tap('Confirm');
  expect(t.message()).toBe('QtyOverVan');
});

test('a piece from the middle of a range leaves the van alone', async () => {
  const t = await startTestApp({ user: 'sami' });
  const pieces = async () =>
    (
      await t.rows<{ ItemBatch: string }>(
        "SELECT ItemBatch FROM bfrdOwnerItemQty WHERE ItemBatch LIKE 'WD-%' AND OwnerItemQty > 0 ORDER BY ItemBatch",
      )
    ).map(({ ItemBatch }) => ItemBatch);
  await t.open('store-manualunload');
  // No item has this code, so it is tried as a serial number. That opens the keypad of its item,
  // which shows the pieces chosen so far.
  await t.scan('WD-4713');
  expect(t.shown()).toContain('1 of 5 chosen');
  await t.tap('ok');
  await t.tap('Next');
  await t.tap('Confirm');
  await t.tap('yes');
  // The query reads only where a row begins, not where its range ends. The four numbers therefore
  // appear only if each remaining piece has a row of its own, before the sync and after it.
  const left = ['WD-4711', 'WD-4712', 'WD-4714', 'WD-4715'];
  expect(await pieces()).toEqual(left);
  await t.run(() => t.app.sync.fullSync());
  expect(await pieces()).toEqual(left);
});

test('a piece that has come into the van meanwhile is not there twice', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-manualload');
  await t.enter('Hot and cold dispenser', 1);
  await t.tap('Next');
  await t.scan('WD-9001');
  await t.tap('ok');
  // Another phone of his has loaded it.
  t.company.change((data) => {
    const place = { ItemID: 12011, ItemStatusID: 0, ItemBatch: 'WD-9001', ItemBatchTo: 'WD-9001' };
    tableOf<OwnerItemQty>(data, 'bfrdOwnerItemQty').push({ ...place, OwnerItemQty: 1, OwnerItemCWQty: 0 });
  });
  await t.run(() => t.app.sync.fullSync());
  await t.tap('Confirm');
  await t.tap('yes');
  // The piece was free when it was scanned and came into the van with the sync. The save is
  // refused as a whole, so no row is left behind.
  expect([t.message(), await lines(t)]).toEqual(['ItemBatchExists', []]);
});

test.each<[string, Record<string, number>, string?]>([
  ['too much cash', { SalesmanMaxFieldCashVal: 0 }, 'NEGLECTSETTELE'],
  ['cash that he may carry', { SalesmanMaxFieldCashVal: 0, AllowExceedSalesmanFieldCashLimit: 1 }],
])('a salesman with %s asks before he loads', async (_, settings, operation) => {
  const t = await startTestApp({ user: 'sami', settings });
  // Cash of 1 is over the limit of 0 in both cases. The second setting alone decides whether an
  // approval is asked for; the load is saved either way.
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfrdRemainingCashSettlement: [{ CurrencyID: 1, TotalCashValue: 1, TotalChecksValue: 0 }],
    }),
  );
  await t.open('store-manualload');
  await t.tap('ItemQtyAdd', 'Still water 600 ml');
  await t.tap('Next');
  await t.tap('Confirm');
  await t.tap('yes');
  if (operation) await t.approve(operation);
  expect(await lines(t)).toHaveLength(1);
});

test('a booklet of coupons leaves with all its leaves', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-manualunload');
  await t.scan('471101');
  await t.tap('ok');
  await t.tap('Next');
  await t.tap('Confirm');
  await t.tap('yes');
  // The scanned number stands for the whole range 471101 to 471120, which is 20 leaves, yet it is
  // one row and counts as one booklet.
  expect(await t.rows('SELECT ItemBatch, ItemBatchTo, LoadItemQty FROM bfruLoadDetail')).toEqual([
    { ItemBatch: '471101', ItemBatchTo: '471120', LoadItemQty: -1 },
  ]);
});

test('goods by weight leave no piece behind that weighs nothing', async () => {
  const t = await startTestApp({ user: 'sami' });
  const CHICKEN = 11011;
  // The two weights add up to 13,540, which is all the van holds. When the weight reaches 0 the
  // count of pieces must reach 0 with it.
  for (const grams of [13_000, 540]) {
    await t.open('store-manualunload');
    await t.enter('Whole chicken', grams, 5);
    for (const key of ['Next', 'Confirm', 'yes']) await t.tap(key);
  }
  const held = 'SELECT OwnerItemQty, OwnerItemCWQty FROM bfrdOwnerItemQty WHERE ItemID = ?';
  expect(await t.rows(held, CHICKEN)).toEqual([{ OwnerItemQty: 0, OwnerItemCWQty: 0 }]);
});

test('everything in a state is unloaded at once, then all the rest; an empty van offers nothing to look for', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-manualunload');
  await t.tap('Status_2');
  for (const key of ['UnloadAll', 'yes', 'Next', 'Confirm', 'yes']) await t.tap(key);
  const unloaded = await lines(t);
  // The length is checked as well because "every" is also true of an empty list, which would hide
  // an unload that wrote nothing.
  expect([unloaded.length > 0, unloaded.every(([, state]) => state === 2)]).toEqual([true, true]);
  await t.open('store-manualunload');
  // No state is chosen this time, so whatever the first unload left goes now and the third screen
  // has nothing to list.
  for (const key of ['UnloadAll', 'yes', 'Next', 'Confirm', 'yes']) await t.tap(key);
  await t.open('store-manualunload');
  expect(t.shown()).toContain('Nothing to choose from');
});

test('what leaves in whole packs only stays with its loose pieces; its summary can be searched', async () => {
  const t = await startTestApp({ user: 'sami', settings: { EnforceMinUnitPolicy: 1 } });
  await t.open('store-manualunload');
  await t.tap('UnloadAll');
  await t.tap('yes');
  // Loose pieces that fill no pack stay in the van and he is told so. What was taken is still
  // entered, so "Next" opens the summary, where the search is tried.
  expect(t.message()).toBe('NotAllUnloaded');
  await t.tap('ok');
  await t.tap('Next');
  await t.tap('titlebarSearch');
  await t.type('searchField', 'no such item');
  expect(t.shown()).toContain('No item found');
});
