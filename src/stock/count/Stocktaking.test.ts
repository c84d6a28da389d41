/*
 * These tests drive the stocktaking screen in a started test app: they tap, type and scan as a
 * user does, then compare the shown texts and the rows in the tables. Most go through the first
 * page with a shared helper and then count a few goods whose stock is known from the demo data.
 * The setting `VanStocktakingMode` decides whether a count merely records what was found or also
 * settles it. Where taps are too coarse, a test takes the active screen and enters quantities on a
 * line directly. Each test starts its own app, so no stock or count carries over.
 */
import { expect, test } from 'vitest';
import { tableOf } from '../../../sandbox/data.ts';
import { SALESMAN_ACCOUNT } from '../../../sandbox/demo/owners.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { toToday, toTolkaString } from '../../base/dates.ts';
import type { Owner } from '../../data/tables/owner.ts';
import { TestPrinter } from '../../platform/device/standIns.ts';
import type { CountField } from './Count.ts';
import type { StocktakingController } from './StocktakingController.ts';

const WATER = 1013;

/** What a first page wants to know. */
async function begin(t: TestApp): Promise<void> {
  // The reason and the witness are both required here; without them the last tap would not reach
  // the goods. Nothing is counted yet when this returns, and the goods page is open.
  await t.open('store-stocktaking');
  await t.tap('SelectReason');
  await t.pick('Count at the end of the day');
  await t.type('CardName', 'Huda Nasser');
  await t.tap('Next');
}

// With the default mode the count is only recorded: the detail row holds 36 found beside 38
// expected, and no stock move is written. This test fills in the first page by itself, to see the
// refusal when the reason is missing.
test('a plain count tells what was found, and moves nothing', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-stocktaking');
  await t.tap('Next');
  expect(t.message()).toBe('EnterReasonName');
  await t.tap('ok');
  // The refusal opens the list of reasons itself, so the reason can be picked without tapping the
  // field.
  await t.pick('Count at the end of the day');
  await t.type('CardName', 'Huda Nasser');
  await t.tap('Next');
  await t.enter('Still water 600 ml', 36);
  expect(t.shown()).toContain('2 pc missing');
  // What was entered has to survive a restart: after signing in the same shortage of 2 is back
  // without typing anything again.
  await t.restart();
  await t.signIn('sami');
  expect(t.shown()).toContain('2 pc missing');
  await t.tap('Next');
  await t.tap('PrintDraft');
  // Quantities are packs/pieces with 12 to a pack: 38 in the books is 3/2, and 36 found is 3/0.
  expect(t.shown()).toMatch(/STK00001.*Still water 600 ml 3\/2 3\/0/);
  await t.tap('backButton');
  // Printing a draft must not save the count; the rows appear after the confirmation below.
  expect(await t.rows('SELECT * FROM bfruStocktakingDetail')).toEqual([]);
  await t.tap('Confirm');
  await t.tap('yes');
  expect(await t.rows('SELECT * FROM bfruStocktakingDetail')).toMatchObject([
    { ItemID: WATER, ItemStatusID: 0, StocktakingItemQty: 36, VanQty: 38 },
  ]);
  expect(await t.rows('SELECT * FROM bfruVanStockMove')).toEqual([]);
  expect(await t.rows('SELECT * FROM bfruHHUserLog WHERE HHActionID = 65')).toHaveLength(1);
});

// Tapping `AllItemsChecked` enters the untouched goods as counted with 0, so nothing is left under
// `Left` and the 7 glasses in the van turn into 7 missing.
test('whoever finds nothing more counts the rest as 0', async () => {
  const t = await startTestApp({ user: 'sami', settings: { VanStocktakingMode: 7 } });
  await begin(t);
  await t.tap('Status_0');
  await t.tap('AllItemsChecked');
  await t.tap('Left');
  expect(t.shown()).toContain('All is counted');
  await t.tap('Next');
  expect(t.shown()).toContain('Tea glass 0 7 pc in the van 7 pc missing');
  expect(t.shown()).toMatch(/\d+ items 0 /);
});

// One count leads to several documents here: an invoice for the 2 missing, and a load that adds
// the 2 found over and takes the 2 damaged off. The stock must then equal what was found, less
// what went back.
test('whoever settles a count pays for what is missing, and prints all that has come of it', async () => {
  const bluetooth = new TestPrinter();
  const t = await startTestApp({
    user: 'sami',
    settings: { VanStocktakingMode: 7 },
    device: { bluetooth },
  });
  t.app.core.setSetting('PrinterID', 2);
  await begin(t);
  await t.enter('Still water 600 ml', 36); // of 38
  await t.enter('Orange juice 200 ml', 309); // of 307
  await t.type('searchtext', 'Orange juice 1 L');
  await t.tap('item', 'Orange juice 1 L');
  // The keypad takes one digit at a time. It stays open for the next entry, so the 2 damaged ones
  // belong to the same item.
  for (const digit of '120') await t.tap(digit);
  await t.tap('entry', 'Damaged');
  await t.tap('2');
  await t.tap('ok');
  await t.type('searchtext', '');
  await t.tap('Next');
  // Most goods have not been counted, so the screen asks before it goes on. They are left as they
  // are.
  expect(t.message()).toBe('haveUnCheckedItem');
  await t.tap('yes');
  // What is over is not set off against what is missing. Missing 2.00 less over 3.00 gives -1.00
  // in all, yet he still pays the 2.00, which taxes raise to 2.30.
  expect(t.shown()).toMatch(/You pay, with taxes 2\.30.*Missing 2\.00.*Over 3\.00.*In all -1\.00/);
  await t.tap('Confirm');
  await t.tap('yes');
  const [invoice] = await t.rows('SELECT * FROM bfruInvoiceHeader');
  expect(invoice).toMatchObject({ CustomerID: SALESMAN_ACCOUNT, InvoiceTotalVal: 2.3, InvoiceIsUnpaid: 1 });
  expect(
    await t.rows('SELECT ItemID, ItemStatusID, LoadItemQty FROM bfruLoadDetail ORDER BY LoadItemQty'),
  ).toEqual([
    { ItemID: 1033, ItemStatusID: 2, LoadItemQty: -2 },
    { ItemID: 1031, ItemStatusID: 0, LoadItemQty: 2 },
  ]);
  expect(await t.rows('SELECT DocumentType FROM bfruStockTakingDocuments ORDER BY DocumentType')).toEqual([
    { DocumentType: 4 },
    { DocumentType: 21 },
    { DocumentType: 74 },
  ]);
  const held = await t.rows(
    'SELECT ItemID, sum(OwnerItemQty) AS held FROM bfrdOwnerItemQty WHERE ItemID IN (1013, 1031, 1033) GROUP BY ItemID',
  );
  // Water went from 38 to 36 and the small juice from 307 to 309. The large juice keeps its 120
  // sound ones, without the 2 damaged that have left.
  expect(held).toEqual([
    { ItemID: 1013, held: 36 },
    { ItemID: 1031, held: 309 },
    { ItemID: 1033, held: 120 },
  ]);
  // The invoice stays unpaid, so no receipt may come with it.
  expect(await t.rows('SELECT * FROM bfruReceiptHeader')).toEqual([]);

  await t.open('store-viewstockvou');
  await t.tap('voucher', 'Stocktaking');
  await t.tap('View');
  await t.tap('PrintAll');
  await t.wait(100);
  const printed = await t.rows(
    'SELECT HHActionID FROM bfruHHUserLog WHERE HHActionID IN (48, 52, 301) ORDER BY rowid',
  );
  // `rowid` gives the order in which the log was written, so this checks the order of the three
  // printouts as well as their number.
  expect([bluetooth.pieces.length, printed.map(({ HHActionID }) => HHActionID)]).toEqual([3, [301, 52, 48]]);
});

// The 2 found over are booked by an adjustment of their own. Cancelling the count leaves that
// adjustment active, which the last line checks.
test('a saved count names what has settled it, and is cancelled alone', async () => {
  const t = await startTestApp({ user: 'sami', settings: { VanStocktakingMode: 3 } });
  await begin(t);
  await t.enter('Still water 600 ml', 40); // of 38
  // The first `yes` accepts that other goods are still uncounted, the second one confirms the
  // count.
  for (const key of ['Next', 'yes', 'Confirm', 'yes']) await t.tap(key);
  await t.open('store-viewstockvou');
  await t.tap('voucher', 'Stocktaking');
  await t.tap('View');
  // With 12 to a pack, 40 found is 3 pk 4 pc and 38 in the books is 3 pk 2 pc.
  expect(t.shown()).toMatch(
    /Huda Nasser.*Store adjustment.*Still water 600 ml 3 pk 4 pc 1013 3 pk 2 pc in the books/,
  );
  await t.tap('STOREADJUSTMENT');
  expect(t.shown()).toContain('Still water 600 ml 2 pc');
  await t.tap('backButton');
  await t.tap('backButton');
  await t.tap('Delete');
  await t.tap('yes');
  const [reason] = await t.rows<{ ReasonUseACID: number }>(
    "SELECT ReasonUseACID FROM bfrdReasonUseAC WHERE ReasonUseACDescLan1 = 'Counted wrongly'",
  );
  await t.tap(`reason_${reason!.ReasonUseACID}`);
  await t.tap('ok');
  const states =
    'SELECT StocktakingStatusID FROM bfruStocktakingHeader UNION SELECT StocktakingStatusID FROM bfruStocktakingDetail';
  // UNION drops duplicates, so a single row means that the header and its details all have the
  // same state.
  expect(await t.rows(states)).toEqual([{ StocktakingStatusID: 'C' }]);
  expect(await t.rows("SELECT * FROM bfruLoadHeader WHERE LoadStatusID = 'A'")).toHaveLength(1);
});

// Whether a count can be cancelled has to be checked again at the end, not just when the dialog
// opens. Here the upload runs between choosing the reason and `ok`.
test('a count that the company gets while he gives his reasons stays', async () => {
  const t = await startTestApp({ user: 'sami' });
  await begin(t);
  await t.enter('Still water 600 ml', 36);
  for (const key of ['Next', 'Confirm', 'yes']) await t.tap(key);
  await t.open('store-viewstockvou');
  await t.tap('Delete');
  await t.tap('yes');
  const [reason] = await t.rows<{ ReasonUseACID: number }>(
    "SELECT ReasonUseACID FROM bfrdReasonUseAC WHERE ReasonUseACDescLan1 = 'Counted wrongly'",
  );
  await t.tap(`reason_${reason!.ReasonUseACID}`);
  await t.run(() => t.app.sync.fullUpload());
  await t.tap('ok');
  expect(t.message()).toBe('VoucherNotCancable');
  expect(await t.rows('SELECT StocktakingStatusID FROM bfruStocktakingHeader')).toEqual([
    { StocktakingStatusID: 'A' },
  ]);
});

const JUICE = 1033;
const CHEESE = 11011;

/**
 * `refused` is the key of the message that the step must bring up. A step without it has to be
 * accepted.
 */
type Step = [field: CountField, state: number, value: number, refused?: string];

// The steps of a case share one count, so each builds on those before it. In the first case 9 are
// found and 9 go back; lowering the find to 8 is then refused, because more would go back than
// there is. In mode 6 the same correction from 9 to 8 passes.
test.each<[string, { mode: number; item: number; steps: Step[] }]>([
  [
    'no more goes back than was found',
    {
      mode: 3,
      item: JUICE,
      steps: [
        ['UnloadQty', 0, 1, 'EnterStockQty'],
        ['ItemQty', 0, 9],
        ['UnloadQty', 0, 10, 'UnloadQtyOverStock'],
        ['UnloadQty', 0, 9],
        ['ItemQty', 0, 8, 'UnloadQtyOverStock'],
      ],
    },
  ],
  [
    'where the count says what goes back, it can be corrected',
    {
      mode: 6,
      item: JUICE,
      steps: [
        ['ItemQty', 0, 9],
        ['ItemQty', 0, 8],
        ['UnloadQty', 0, 7],
      ],
    },
  ],
  [
    'nine digits are a slip',
    {
      mode: 3,
      item: JUICE,
      steps: [
        ['ItemQty', 0, 123456789, 'QTYOverAllowed'],
        ['ItemQty', 0, 12345678],
      ],
    },
  ],
  [
    'what weighs something has pieces',
    {
      mode: 3,
      item: CHEESE,
      steps: [
        ['StockItemCWQty', 0, 2],
        ['StockItemCWQty', 0, 0, 'CWQuantityCantBeZero'],
        ['UnloadItemCWQty', 0, 3, 'UnloadCWQtyOverCWStock'],
        ['UnloadItemCWQty', 0, 1],
      ],
    },
  ],
])('%s', async (_, { item, mode, steps }) => {
  const t = await startTestApp({ user: 'sami', settings: { VanStocktakingMode: mode } });
  await begin(t);
  const screen = t.app.core.activePanel as StocktakingController;
  const line = screen.count.line(item)!;
  for (const [field, state, value, refused] of steps) {
    const place = line.places.find(({ ItemStatusID }) => ItemStatusID === state)!;
    const entered = await t.run(() => screen.enterAt(line, place, field, value));
    // The field and the value stand on both sides so that a failure names the step it came from.
    expect([field, value, t.message()]).toEqual([field, value, refused]);
    // The message has to be closed before the next step, or it would still be there when that one
    // is checked.
    if (refused) await t.tap('ok');
    expect(entered.answer).toBe(refused === undefined);
  }
});

// For goods by weight `ItemQty` holds the weight and `StockItemCWQty` the pieces, and one follows
// the other at its limits. Finding the full weight after 0 pieces brings back all the pieces; a
// weight of 0 takes the pieces down to 0 as well, and then everything is short.
test('nobody pays for pieces whose weight he has found, in whatever order he says so', async () => {
  const t = await startTestApp({ user: 'sami', settings: { VanStocktakingMode: 3 } });
  await begin(t);
  const screen = t.app.core.activePanel as StocktakingController;
  const line = screen.count.line(CHEESE)!;
  const enter = (field: CountField, value: number) =>
    t.run(() => screen.enterAt(line, line.mainPlace!, field, value));
  const { ExistCWQty, ExistQty } = line.mainPlace!;
  await enter('StockItemCWQty', 0);
  await enter('ItemQty', ExistQty);
  expect(line.mainPlace).toMatchObject({ StockItemCWQty: ExistCWQty, ShortQty: 0 });
  await enter('StockItemCWQty', ExistCWQty - 1);
  await enter('ItemQty', 0);
  expect(line.mainPlace).toMatchObject({ StockItemCWQty: 0, ShortQty: ExistQty });
});

// The same key and the same barcode change different places, depending on the state that is looked
// at. First 100 sound become 99; then, with state 2 chosen, 2 damaged go to 1 and the scan makes
// them 2 again.
test('keys and scans count the sound goods, or those of the state that is looked at', async () => {
  const t = await startTestApp({ user: 'sami', settings: { VanStocktakingMode: 3, BarcodeCounting: 1 } });
  await begin(t);
  const screen = t.app.core.activePanel as StocktakingController;
  const line = screen.count.line(JUICE)!;
  const found = () => line.allPlaces.slice(0, 2).map(({ ItemQty }) => ItemQty);
  await t.run(() => screen.enterAt(line, line.places[0]!, 'ItemQty', 100));
  await t.run(() => screen.enterAt(line, line.places[1]!, 'ItemQty', 2));
  await t.type('searchtext', 'Orange juice 1 L');
  await t.tap('ItemQtyMinus', 'Orange juice 1 L');
  expect(found()).toEqual([99, 2]);
  await t.tap('Status_2');
  await t.tap('ItemQtyMinus', 'Orange juice 1 L');
  expect(found()).toEqual([99, 1]);
  await t.scan(line.ItemUnitBarcode1!);
  expect(found()).toEqual([99, 2]);
  // Nothing is left of it when it is given up.
  await t.tap('backButton');
  await t.tap('yes');
  // The first page keeps its values when a count is given up, so one tap is enough to come back to
  // the goods.
  await t.tap('Next');
  expect(t.shown()).toContain('Still to count 218');
});

// The missing price stops the confirmation before anything is asked. Once the count of the water
// is taken back, the other shortage, 306 of 307, is settled alone.
test('what has no price cannot be paid for: it is left out', async () => {
  const t = await startTestApp({ user: 'sami', settings: { VanStocktakingMode: 3 } });
  await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdPriceList WHERE ItemID = ?', [WATER]));
  await begin(t);
  await t.enter('Still water 600 ml', 36);
  await t.enter('Orange juice 200 ml', 306);
  for (const key of ['Next', 'yes', 'Confirm']) await t.tap(key);
  expect(t.message()).toBe('ShortageWithoutPrice');
  await t.tap('ok');
  await t.tap('backButton');
  await t.tap('CheckItem', 'Still water 600 ml');
  for (const key of ['yes', 'Next', 'yes', 'Confirm', 'yes']) await t.tap(key);
  expect(await t.rows('SELECT ItemID, InvoiceItemQty FROM bfruInvoiceDetail')).toEqual([
    { ItemID: 1031, InvoiceItemQty: 1 },
  ]);
});

// The second batch adds 4 to the 38, so 42 have to be paid for. A sum below that would mean a
// batch was skipped, one above it that a batch was charged twice.
test('goods of one state that lie under different names are all paid for, once', async () => {
  const t = await startTestApp({ user: 'sami', settings: { VanStocktakingMode: 3 } });
  const more = { ItemID: WATER, ItemStatusID: 0, ItemBatch: 'B7', OwnerItemQty: 4, OwnerItemCWQty: 0 };
  await t.app.data.transaction((tx) => tx.insertData({ bfrdOwnerItemQty: [more] }));
  await begin(t);
  const screen = t.app.core.activePanel as StocktakingController;
  const line = screen.count.line(WATER)!;
  for (const place of line.places) await t.run(() => screen.enterAt(line, place, 'ItemQty', 0));
  for (const key of ['Next', 'yes', 'Confirm', 'yes']) await t.tap(key);
  const paid = 'SELECT sum(InvoiceItemQty) AS paid FROM bfruInvoiceDetail';
  expect(await t.rows(paid)).toEqual([{ paid: 42 }]);
  const held = `SELECT OwnerItemQty FROM bfrdOwnerItemQty WHERE ItemID = ${WATER} AND OwnerItemQty <> 0`;
  expect(await t.rows(held)).toEqual([]);
});

test('nobody pays more for what is missing than he has agreed to', async () => {
  const t = await startTestApp({ user: 'sami', settings: { VanStocktakingMode: 3 } });
  await begin(t);
  await t.enter('Still water 600 ml', 36);
  for (const key of ['Next', 'yes', 'Confirm']) await t.tap(key);
  expect(t.shown()).toContain('2.30');
  // While he is asked, new prices come.
  const dearer = 'UPDATE bfrdPriceList SET PListSellPrice1 = PListSellPrice1 * 2 WHERE ItemID = ?';
  // The prices change directly in the data and the screen still holds its quote of 2.30. The
  // settlement compares that total with the new one and writes no invoice.
  await t.app.data.transaction((tx) => tx.executeSql(dearer, [WATER]));
  await t.tap('yes');
  expect([t.message(), await t.rows('SELECT * FROM bfruInvoiceHeader')]).toEqual(['totalHasChanged', []]);
  await t.tap('ok');
  await t.tap('Confirm');
  // After the refusal the screen has read its data again, so the next question names the doubled
  // total.
  expect(t.shown()).toContain('4.60');
});

// Each price equals the number of its class, so the price that comes back tells which class was
// used. Both classes end today, which checks that the last day still counts.
test('of several price classes the last one holds for what is missing', async () => {
  const t = await startTestApp({ user: 'sami', settings: { PriceListOverItem: 1 } });
  const { data, vouchers } = t.app;
  const price = { ItemID: WATER, PLModeID: 1 };
  const classOf = (ClassID: number) => ({
    CustomerID: SALESMAN_ACCOUNT,
    ClassID,
    // Today is their last day.
    SalesFromDate: '20200101000000000',
    SalesToDate: toTolkaString(toToday(t.app.core.getDate())),
  });
  await data.transaction((tx) =>
    tx.insertData({
      bfrdCustomerClassDuration: [classOf(71), classOf(72)],
      bfrdPriceList: [71, 72].map((ClassID) => ({
        ...price,
        ClassID,
        PriceClassID: ClassID,
        PListSellPrice1: ClassID,
        PListReturnPrice1: ClassID,
        PListSmallSellingUnit: 1,
      })),
    }),
  );
  const { prices } = await vouchers.quoteSettlement({ CustomerID: SALESMAN_ACCOUNT, short: [] }, [WATER]);
  expect(prices.get(WATER)).toBe(72);
});

// A sale takes one water out after 36 were counted. Saving is refused, the water drops out of the
// count, and the second confirmation writes just the juice, whose stock did not move.
test('what moves in the van while it is counted has to be counted again', async () => {
  const t = await startTestApp({ user: 'sami' });
  await begin(t);
  await t.enter('Still water 600 ml', 36);
  await t.enter('Orange juice 200 ml', 309);
  const sold = { VouTypeID: 4, VouNumber: 'X' };
  await t.app.data.transaction((tx) =>
    t.app.tolka.moveVanStock(tx, sold, [{ ItemID: WATER, ItemStatusID: 0, ItemBatch: '0', Qty: -1 }]),
  );
  // Nobody has told the screen yet.
  await t.tap('Next');
  await t.tap('Confirm');
  await t.tap('yes');
  expect(t.message()).toBe('CountedGoodsMoved');
  await t.tap('ok');
  await t.tap('Confirm');
  await t.tap('yes');
  expect(await t.rows('SELECT ItemID FROM bfruStocktakingDetail')).toEqual([{ ItemID: 1031 }]);
});

// The summary was opened while a payer was still known. The sync removes him, so the confirmation
// must look at the payer again and save nothing.
test('when nobody pays for his shortages any more, a count that waits to be confirmed is not settled', async () => {
  const t = await startTestApp({ user: 'sami', settings: { VanStocktakingMode: 3 } });
  await begin(t);
  await t.enter('Still water 600 ml', 36); // of 38
  for (const key of ['Next', 'yes']) await t.tap(key);
  t.company.change((data) => {
    for (const owner of tableOf<Owner>(data, 'bfrdOwner')) owner.BindedCustomerID = -1;
  });
  await t.run(() => t.app.sync.fullSync());
  await t.tap('Confirm');
  expect(t.message()).toBe('NoBindedCustomer');
  expect(await t.rows('SELECT * FROM bfruStocktakingHeader')).toEqual([]);
});
