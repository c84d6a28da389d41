/*
 * Drives the screens for stock requests and unload requests as a user would, by taps, typed
 * quantities and scans, and checks what is shown and what lands in the tables. Each test starts an
 * app of its own, so none builds on the rows of another. A save runs through Next, Confirm and
 * yes, after which the helpers read headers and lines in the order of their Id, so that rows can
 * be compared by position.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { Item } from '../../data/tables/items.ts';
import type { Owner } from '../../data/tables/owner.ts';
import type { PreparedGoods } from '../../data/tables/preparedLoads.ts';
import type { StockRequest, StockRequestLine } from '../../data/tables/stockRequests.ts';
import type { StockDocumentController } from './StockDocumentController.ts';

const WATER = 1013;

const headers = (t: TestApp) => t.rows<StockRequest>('SELECT * FROM bfruSRHeader ORDER BY Id');
const lines = async (t: TestApp) =>
  (await t.rows<StockRequestLine>('SELECT * FROM bfruSRDetail ORDER BY Id')).map(
    ({ ItemID, ItemStatusID, SRNumber, SRQty }) => [SRNumber, ItemID, ItemStatusID, SRQty],
  );
/**
 * First the value of requested goods still pending, then the number of pending unload requests; a
 * request for goods moves the first, one for goods going back the second.
 */
const pending = async (t: TestApp) => {
  const [owner] = await t.rows<Owner>('SELECT * FROM bfrdOwner');
  return [owner!.OwnerPendingSRVal, owner!.PendingUnloadSRCount];
};
async function taps(t: TestApp, ...keys: string[]): Promise<void> {
  for (const key of keys) await t.tap(key);
}

test('goods that are asked for stand ready with the next synchronisation, and move nothing before', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-stockrequest');
  // One step of plus is a whole carton of 48.
  await t.tap('ItemQtyAdd', 'Still water 600 ml');
  // Nobody has to say which pieces he wants.
  await t.enter('Hot and cold dispenser', 2);
  await taps(t, 'Next', 'Confirm');
  expect(t.shown()).toContain('Ask for goods worth');
  await t.tap('yes');
  expect(await headers(t)).toMatchObject([
    { SRType: 77, SRNumber: 'SRQ00001', SRStatus: 'N', StoreID: 1, SRLoadDate: '20260303000000000' },
  ]);
  expect(await lines(t)).toEqual([
    ['SRQ00001', WATER, 0, 48],
    ['SRQ00001', 12011, 0, 2],
  ]);
  expect(await pending(t)).toEqual([828, 0]);

  await t.run(() => t.app.sync.fullSync());
  const prepared = await t.rows<PreparedGoods>(
    "SELECT * FROM bfrdStockIODetail WHERE StockIONumber LIKE '%SRQ%'",
  );
  // The two dispensers come back as two rows of one piece each, while the water stays one row of
  // 48.
  expect(prepared.map(({ ItemID, PASItemQty }) => [ItemID, PASItemQty])).toEqual([
    [WATER, 48],
    [12011, 1],
    [12011, 1],
  ]);
  expect(await pending(t)).toEqual([0, 0]);
});

test('a saved request changes as long as the company does not have it', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-stockrequest');
  await t.enter('Still water 600 ml', 60);
  await taps(t, 'Next', 'Confirm', 'yes');
  const [{ SRNumber: StockRequestNumber, SRType: StockRequestType } = {}] = await headers(t);
  const edit = () => t.open('store-stockrequest', { StockRequestType, StockRequestNumber });

  await edit();
  // 60 pieces are one carton of 48 and one pack of 12. Setting the packs to 2 keeps the carton: 48
  // + 24 = 72.
  await t.enter('Still water 600 ml', 2, 2); // packs, beside its carton
  await taps(t, 'Next', 'Confirm', 'yes');
  expect([(await headers(t)).length, await lines(t)]).toEqual([1, [['SRQ00001', WATER, 0, 72]]]);
  // Whoever begins a new one while the saved one lies open does not change that.
  await edit();
  // Opened without parameters the screen begins a new request, even though the saved one was open
  // just before.
  await t.open('store-stockrequest');
  await t.enter('Still water 600 ml', 12);
  await taps(t, 'Next', 'Confirm', 'yes');
  expect((await lines(t)).at(-1)).toEqual(['SRQ00002', WATER, 0, 12]);

  // Nor is it changed by whoever has the device next.
  await t.rows('UPDATE bfruSRHeader SET _OwnerID = 999');
  await edit();
  expect(t.message()).toBe('VoucherOfColleague');
  await t.tap('ok');
  // Without this the next refusal could still be that of the colleague, and would say nothing
  // about the upload.
  await t.rows('UPDATE bfruSRHeader SET _OwnerID = NULL');

  await t.run(() => t.app.sync.fullUpload());
  await edit();
  expect(t.message()).toBe('VoucherIsUploaded');
});

test('goods go back state by state, those that are not sound in a request of their own', async () => {
  const t = await startTestApp({ user: 'sami', settings: { SplitUnloadRequestMode: 2 } });
  await t.open('store-stockunloadrequest');
  await t.tap('Status_2');
  await taps(t, 'more', 'UnloadAll');
  // Counted from the stock of the van before anything is saved, to tell below how many lines the
  // request for state 2 must have.
  const damaged = (
    await t.rows<{ count: number }>(
      'SELECT COUNT(*) AS count FROM bfrdOwnerItemQty WHERE ItemStatusID = 2 AND OwnerItemQty > 0',
    )
  )[0]!.count;
  await t.tap('Status_-1');
  await t.enter('Still water 600 ml', 6);
  await taps(t, 'Next', 'Confirm', 'yes');
  // One confirmation gives two requests, and the goods in state 0 take the first number although
  // those in state 2 were entered earlier.
  expect((await headers(t)).map(({ SRNumber }) => SRNumber)).toEqual(['URQ00001', 'URQ00002']);
  const asked = await lines(t);
  expect(asked[0]).toEqual(['URQ00001', WATER, 0, 6]);
  expect(asked.filter(([number]) => number === 'URQ00002')).toHaveLength(damaged);
  expect(await pending(t)).toEqual([0, 2]);
});

/**
 * The double cast goes unchecked, so call this only while one of the two request screens is open;
 * it returns whichever controller is active at that moment.
 */
const screenOf = (t: TestApp) => t.app.core.activePanel as unknown as StockDocumentController;
const LABAN = 2041;

test('a request begins with the template, and is filled up to the minimum without a word', async () => {
  const t = await startTestApp({
    user: 'sami',
    settings: { SRUseTemplate: 2, NumberOfItemsInMobileScreens: 5 },
  });
  await t.rows('DELETE FROM bfrdStockIOHeader'); // nothing stands ready for him
  await t.open('store-stockrequest');
  const { goods } = screenOf(t);
  const held = (id: number) => goods.line(id)!.VanQty;
  // Two cartons, less what the van has.
  expect(goods.line(WATER)!.ItemQty).toBe(96 - held(WATER));
  // Fill has to start from no quantities at all, or those of the template would be mistaken for
  // its work.
  await taps(t, 'more', 'Reset', 'yes');
  goods.clear();
  await taps(t, 'Fill', 'yes');
  // Goods by weight stay out here. As the number of entered lines must match this list in the end,
  // Fill has to leave them alone too.
  const lacking = goods.lines.filter(({ IsCWItem, MinQty, VanQty }) => !IsCWItem && VanQty < MinQty);
  // Without this an empty list would let the loop below pass with nothing checked.
  expect(lacking.length).toBeGreaterThan(1);
  for (const { ItemQty, MinOrderQty, MinQty, VanQty } of lacking) {
    // With 10 in the van, a minimum of 30 and lots of 12, the 20 lacking become 24: 34 reaches the
    // minimum and 24 divides by 12. Where no lot is set 1 stands in, as a remainder by 0 is NaN
    // and would fail.
    expect(VanQty + ItemQty).toBeGreaterThanOrEqual(MinQty);
    expect(ItemQty % (MinOrderQty || 1)).toBe(0);
  }
  expect(goods.entered).toHaveLength(lacking.length);
});

test('what misses the minimum is listed, and a supervisor looks at the list each time', async () => {
  const t = await startTestApp({ user: 'sami', settings: { SRValidateZeroQty: 2 } });
  await t.open('store-stockrequest');
  await taps(t, 'more', 'Fill', 'yes');
  await taps(t, 'Next');
  expect(t.shown()).toContain('Van can still take');
  await t.tap('backButton');
  // Laban comes in lots of twelve.
  await t.enter('Laban 200 ml', 5);
  // Twice, because the approval of the first round must not carry over to the second.
  for (const _ of [1, 2]) {
    await t.tap('Next');
    expect(t.shown()).toMatch(/1 item misses the minimum Laban 200 ml .* Comes in lots of 1 ct/);
    await t.tap('ok');
    await t.approve('EXCMINQTYORDQTY');
    expect(t.shown()).toContain('Van can still take');
    await t.tap('backButton');
  }
  await t.tap('Next');
  await t.tap('cancel');
  expect(screenOf(t).page?.name).toBe('items');
  // The remainder of 5 shows that the typed quantity was not rounded to a lot, whatever whole lots
  // stand there besides.
  expect(screenOf(t).goods.line(LABAN)!.ItemQty % 12).toBe(5);
});

test('limits of the value, of loads on the way and of the day need a supervisor', async () => {
  const settings = { AllowExceedMaxStockVal: 0, MaxNumOfPendingStockRequestsAndAutoLoadOrders: 2 };
  const t = await startTestApp({
    user: 'sami',
    settings: { ...settings, AllowChangeStockRequestDefaultDate: 2 },
  });
  await t.open('store-stockrequest');
  await t.tap('RequestDate');
  await t.tap('d_5');
  await t.tap('Ok');
  await t.approve('ALLWCHANGEDATE');
  await t.enter('Hot and cold dispenser', 200);
  await taps(t, 'Next', 'Confirm');
  await t.approve('EXDMAXSTOCKVAL');
  await t.tap('yes');
  expect(await headers(t)).toMatchObject([{ SRLoadDate: '20260305000000000' }]);
  // One reason for the date and one for the value.
  expect(await t.rows('SELECT * FROM bfruACReason')).toHaveLength(2);

  await t.run(() => t.app.sync.fullSync());
  await t.open('store-stockrequest');
  expect(t.shown()).toContain('You are waiting for 2 loads already');
  // Refreshing does not lift the limit; it takes an approval to get to the goods.
  await taps(t, 'refresh', 'ok');
  await t.approve('VIMAXPNDSTKAUTO');
  expect(t.shown()).toContain('Ask for stock');
  await t.tap('backButton');

  // Under these settings the screen refuses to open offline, whereas the next test opens it
  // offline under others.
  t.isOnline = false;
  await t.open('store-stockrequest');
  expect(t.message()).toBe('InvalidConnection');
});

test('the stock of the warehouse is shown as it was downloaded until the company answers, and stands on the request', async () => {
  const t = await startTestApp({ user: 'sami', settings: { ShowWHQtyInSR: 2 } });
  // Offline from before the screen opens, so the figure can only be the downloaded one.
  t.isOnline = false;
  await t.open('store-stockrequest');
  await t.enter('Still water 600 ml', 12);
  await t.type('searchtext', 'Still water 600');
  // These are 480 pieces at 48 a carton, the same 480 that the line is saved with after the failed
  // refresh.
  expect(t.shown()).toContain('warehouse 10 ct');
  await taps(t, 'more', 'RefreshWHQty');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  await taps(t, 'Next', 'Confirm', 'yes');
  expect(await t.rows('SELECT ItemWHQty FROM bfruSRDetail')).toEqual([{ ItemWHQty: 480 }]);
});

test('goods by weight are asked for in pieces, and an app that was killed knows them', async () => {
  const t = await startTestApp({ user: 'sami' });
  const [cheese] = await t.rows<{ ItemID: number; ItemNameLan1: string; ItemCWNominalQty: number }>(
    'SELECT * FROM bfrdItem WHERE IsCWItem = 1 LIMIT 1',
  );
  await t.open('store-stockrequest');
  await t.type('searchtext', cheese!.ItemNameLan1);
  await taps(t, 'item', 'unit1', '7', 'ok');
  await t.restart();
  await t.signIn('sami');
  // Next is tapped without opening the screen again, so signing in alone has to bring back the
  // draft with its 7 pieces.
  await taps(t, 'Next', 'Confirm', 'yes');
  expect(await t.rows('SELECT ItemID, SRQty, SRCWQty FROM bfruSRDetail')).toEqual([
    { ItemID: cheese!.ItemID, SRQty: 7 * cheese!.ItemCWNominalQty, SRCWQty: 7 },
  ]);
});

test('what goes back is weighed and counted by its state', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-stockunloadrequest');
  const { goods } = screenOf(t);
  const chicken = goods.lines.find(({ IsCWItem }) => IsCWItem)!;
  await t.type('searchtext', chicken.ItemNameLan1!);
  // The digits make 13, more than the van has; after the refusal the 3 begins a new number.
  await taps(t, 'item', 'field1', 'unit1', '1', '3', 'ok');
  expect(t.message()).toBe('CwQtyOverCWVan');
  await taps(t, 'ok', '3', 'ok');
  expect(chicken.ItemQty).toBe(3 * chicken.ItemCWNominalQty!);

  // Peas are there in two states: the next pack could be of either, and has to be there.
  await t.type('searchtext', 'Green peas 400 g');
  // Plus leads to the keys here instead of adding a pack at once, and 6 is refused because the
  // chosen state holds only 5.
  await t.tap('ItemQtyAdd');
  await taps(t, 'unit1', '6', 'ok');
  expect(t.message()).toBe('QtyOverVan');
  await taps(t, 'ok', 'delete', '5', 'ok');
  await taps(t, 'Next', 'Confirm', 'yes');
  expect(await t.rows('SELECT ItemStatusID, SRQty, SRCWQty, OwnerQty FROM bfruSRDetail')).toEqual([
    { ItemStatusID: 0, SRQty: chicken.ItemQty, SRCWQty: 3, OwnerQty: chicken.VanQty },
    { ItemStatusID: 0, SRQty: 5, SRCWQty: 0, OwnerQty: 5 },
  ]);
});

test('a code that stands on piece and pack is that of the pack', async () => {
  const t = await startTestApp({ user: 'sami', settings: { BarcodeCounting: 1 } });
  // The last code is of a unit that it has no more.
  await t.rows(
    'UPDATE bfrdItem SET ItemUnitBarcode2 = ItemUnitBarcode1, ItemUnitBarcode4 = ItemUnitBarcode1 WHERE ItemID = ?',
    WATER,
  );
  const [water] = await t.rows<Item>('SELECT * FROM bfrdItem WHERE ItemID = ?', WATER);
  for (const code of ['store-stockrequest', 'store-stockunloadrequest'] as const) {
    await t.open(code);
    await t.scan(water!.ItemUnitBarcode1!);
    expect(screenOf(t).goods.line(WATER)!.ItemQty).toBe(water!.ItemPackSize12);
  }
});

test('a proposed quantity takes the place of a typed one, which nobody is asked about again', async () => {
  const t = await startTestApp({ user: 'sami' });
  // With none in the van a single piece is sure to stay below the minimum.
  await t.rows('UPDATE bfrdOwnerItemQty SET OwnerItemQty = 0 WHERE ItemID = ?', LABAN);
  await t.open('store-stockrequest');
  await t.type('searchtext', 'Laban 200 ml');
  await taps(t, 'item', 'unit1', '1', 'ok');
  expect(t.shown()).toContain('the van should hold at least');
  await taps(t, 'cancel', 'MinQty');
  const { MinQty, ItemQty } = screenOf(t).goods.line(LABAN)!;
  expect([ItemQty, t.message()]).toEqual([MinQty, undefined]);
});

test('a saved unload request that changes asks for no more than is left', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-stockunloadrequest');
  await t.enter('Still water 600 ml', 24);
  await taps(t, 'Next', 'Confirm', 'yes');
  await t.rows('UPDATE bfrdOwnerItemQty SET OwnerItemQty = 10 WHERE ItemID = ? AND ItemStatusID = 0', WATER);
  const [{ SRNumber, SRType } = {}] = await headers(t);
  await t.open('store-stockunloadrequest', {
    StockUnloadRequestType: SRType!,
    StockUnloadRequestNumber: SRNumber!,
  });
  // 24 were saved but only 10 are left in that state, so Next refuses already and Confirm is not
  // reached.
  await t.tap('Next');
  expect(t.message()).toBe('QtyOverVan');
});

test('on a desktop the items can be chosen first', async () => {
  const t = await startTestApp({ user: 'sami', device: { deviceType: 'Desktop' } });
  await t.open('store-stockrequest');
  await t.tap('Items');
  await t.pick('Still water 600 ml');
  await t.pick('Laban 200 ml');
  await t.tap('ok');
  // Without a comparer sort() orders numbers as text, which gives the same order here as both have
  // four digits.
  expect(
    screenOf(t)
      .items.store.rows.map(({ ItemID }) => ItemID)
      .sort(),
  ).toEqual([WATER, LABAN]);
});

test.each(['store-stockrequest', 'store-stockunloadrequest'] as const)(
  'the draft of %s leaves nothing behind',
  async (screen) => {
    const t = await startTestApp({ user: 'sami' });
    await t.open(screen);
    await t.enter('Still water 600 ml', 24);
    await t.tap('Next');
    // Print stands on the summary already, so a draft can be printed before Confirm has saved
    // anything.
    await t.tap('Print');
    expect(t.shown()).toMatch(/request.*Still water 600 ml/i);
    expect(await t.rows('SELECT SRNumber FROM bfruSRHeader')).toEqual([]);
  },
);
