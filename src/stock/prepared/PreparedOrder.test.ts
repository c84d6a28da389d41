/*
 * Plays a salesman's work with prepared orders through the running app and checks what reaches the
 * tables of the device. A test starts its own app, opens an order from the list, counts by taps,
 * keypad and scans, and then confirms it or sends it back. Stock is compared as a difference from
 * what `held` gave beforehand, so the tests do not depend on the opening quantities. Some tests
 * also change the order while it is open, or synchronise afterwards, to see that nothing is booked
 * twice or kept wrongly.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { tableOf } from '../../../sandbox/data.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { Item } from '../../data/tables/items.ts';
import type { PreparedGoods, PreparedLoad } from '../../data/tables/preparedLoads.ts';
import { readVanPlaces } from '../../documents/vanPlaces.ts';
import { paperOf } from '../../printing/testPaper.ts';

const LOAD = 'PL-20418';
const UNLOAD = 'PU-20033';

/**
 * In pieces, and exactly what was prepared over all states of an item: entering these four leaves
 * no line open.
 */
const COUNTED = [
  ['Still water 600 ml', 96],
  ['Orange juice 1 L', 26],
  ['Sugar 1 kg', 30],
  ['Hot and cold dispenser', 2],
] as const;

async function openOrder(settings = {}, number = LOAD): Promise<TestApp> {
  const t = await startTestApp({ user: 'sami', settings });
  await t.open('store-confirmautoload');
  await t.tap('order', number);
  return t;
}

/**
 * An aggregate gives one row even when nothing matches, and `total` then gives 0 instead of null,
 * so differences can be taken for goods the van never held. States are kept apart: sound goods
 * unless another state is asked for.
 */
const held = async (t: TestApp, ItemID: number, ItemStatusID = 0) =>
  (
    await t.rows<{ held: number }>(
      'SELECT total(OwnerItemQty) AS held FROM bfrdOwnerItemQty WHERE ItemID = ? AND ItemStatusID = ?',
      ItemID,
      ItemStatusID,
    )
  )[0]!.held;

test('scans count only what the warehouse has released', async () => {
  const t = await startTestApp({ user: 'sami', settings: { BarcodeCounting: 1 } });
  // Set before the list is opened, because the screen judges scans by the status in the record it
  // is handed. Only `R` lets them count.
  await t.rows("UPDATE bfrdStockIOHeader SET StockIOStatusID = 'P'");
  await t.open('store-confirmautoload');
  await t.tap('order', LOAD);
  const before = t.shown();
  const [water] = await t.rows<Item>('SELECT * FROM bfrdItem WHERE ItemID = 1013');
  // One code for each way a scan could go: an item, a piece with its number, and the order's own
  // paper, which would otherwise confirm it.
  for (const code of [water!.ItemUnitBarcode1!, 'WD-5501', LOAD]) await t.scan(code);
  expect([t.message(), t.shown()]).toEqual([undefined, expect.stringContaining(before)]);
});

test('what was counted as prepared comes into the van, and waits no more', async () => {
  const t = await openOrder({ BarcodeCounting: 1 });
  const [before, damaged] = [await held(t, 1013), await held(t, 1033, 2)];
  // Each tap adds one normal pack, here 48 pieces, so two of them make the 96 that were prepared.
  for (let carton = 0; carton < 2; carton++) await t.tap('ItemQtyAdd', 'Still water 600 ml');
  await t.enter('Orange juice 1 L', 26);
  await t.enter('Sugar 1 kg', 30);
  await t.scan('WD-5501');
  // One of the two dispensers has been scanned, so that line is still open and the order cannot be
  // confirmed.
  await t.tap('Next');
  expect(t.message()).toBe('WrongAutoLoad');
  await t.tap('ok');
  await t.scan('WD-5501');
  expect(t.message()).toBe('AlreadyScanned');
  await t.tap('ok');
  await t.scan('WD-5502');
  await t.scan(LOAD); // his paper
  await t.tap('yes');
  expect(await held(t, 1013)).toBe(before + 96);
  // The 26 bottles of juice were typed as one figure, yet 2 of them arrive as damaged: a line
  // counted as a whole is booked place by place, as it was prepared.
  expect(await held(t, 1033, 2)).toBe(damaged + 2);
  expect(t.shown()).not.toContain(LOAD);
  // A full synchronisation must neither bring the answered order back nor add its goods a second
  // time.
  await t.run(() => t.app.sync.fullSync());
  expect(t.shown()).not.toContain(LOAD);
  expect(await held(t, 1013)).toBe(before + 96);

  await t.rows("UPDATE bfrdItemStatus SET ItemStatusDescLan2 = ItemStatusDescLan1, ItemStatusDescLan1 = ''");
  await t.rows('UPDATE bfrdStore SET StoreDescLan2 = StoreDescLan1, StoreDescLan1 = NULL');
  const record = { VoucherCode: 'STOCKIOLOAD', VoucherType: 32, VoucherNumber: LOAD };
  const paper = await paperOf(t, () => t.app.printing.print(record));
  // 96 + 26 + 30 + 2 make 154, and as everything was taken, prepared and received agree.
  expect(paper?.printData.AutoLoadHeader).toMatchObject([{ TotalPASItemQty: 154, TotalOwnerItemQty: 154 }]);
  // States and stores that have a name in the second language only are named by it.
  expect(paper?.printData.AutoLoadDetail?.[0]?.ItemStatus).toBe('Good');
  expect(paper?.printData.AutoLoadHeader?.[0]?.LoadFromStoreDescLan1).toBe('Main warehouse');
});

test('where he may reject, he answers for what he takes', async () => {
  // With mode 6 a released load may be rejected in part. `LOExpectedAsActual` then fills in
  // nothing, as he has to decide himself.
  const t = await openOrder({ SalesOwnerConfirmationMode: 6, LOExpectedAsActual: 1 });
  const [water, devices] = [await held(t, 1013), await held(t, 12011)];
  // Types 97 single pieces where 96 were prepared, one more than he may take.
  for (const key of ['item', 'unit1', '9', '7', 'ok'])
    await t.tap(key, key === 'item' ? 'Still water 600 ml' : undefined);
  expect(t.message()).toBe('QtyOverConfirmedOrderedQty');
  for (const key of ['ok', '9', '0', 'ok']) await t.tap(key);
  await t.enter('Orange juice 1 L', 24);
  // Zero is an answer here, not a gap: the line is done, with all 30 rejected.
  await t.enter('Sugar 1 kg', 0); // none of it is there
  await t.tap('item', 'Hot and cold dispenser');
  await t.scan('WD-5501');
  expect(t.shown()).toMatch(/WD-5501.*Taken.*WD-5502/); // while its pieces are shown
  await t.tap('ChangeStatus', 'WD-5502');
  await t.tap('Reject');
  await t.tap('ok');
  await t.tap('Next');
  expect(t.message()).toBe('WrongAutoLoad'); // he has not said whether he takes the damaged ones
  await t.tap('ok');
  await t.tap('item', 'Orange juice 1 L');
  await t.tap('entry', 'of 2 pc'); // the damaged ones
  await t.tap('0');
  await t.tap('ok');
  // Water 90 of 96, juice 24 of 26, sugar 0 of 30 and dispensers 1 of 2: each of the four lines
  // takes less than was prepared.
  expect(t.shown()).toMatch(/4 items differ/);
  await t.tap('Next');
  await t.tap('yes');
  expect([await held(t, 1013), await held(t, 12011)]).toEqual([water + 90, devices + 1]);
  // The rows are places, not items. The 24 sound bottles and the piece that was taken match and
  // are left out; the 2 damaged bottles and the rejected piece stand with 0.
  expect(
    await t.rows('SELECT PASItemQty, OwnerItemQty FROM bfruStockIODetail WHERE PASItemQty <> OwnerItemQty'),
  ).toEqual([
    { PASItemQty: 96, OwnerItemQty: 90 },
    { PASItemQty: 2, OwnerItemQty: 0 },
    { PASItemQty: 30, OwnerItemQty: 0 },
    { PASItemQty: 1, OwnerItemQty: 0 },
  ]);
});

test('what goes back to the warehouse moves nothing, and is answered once', async () => {
  const t = await openOrder({}, UNLOAD);
  const before = await held(t, 4082, 2);
  await t.tap('more');
  await t.tap('SendBack');
  await t.tap('yes');
  expect([await held(t, 4082, 2), t.shown().includes(UNLOAD)]).toEqual([before, false]);
  // The answer is still recorded as a document, with the status `S`, although no stock has moved.
  expect(await t.rows('SELECT StockIOStatusID FROM bfruStockIOHeader')).toEqual([{ StockIOStatusID: 'S' }]);
});

test('another order that is chosen while one lies open takes its place, if he says so', async () => {
  const t = await openOrder();
  // One counted item is enough to make leaving the order a loss, so the app has to ask.
  await t.enter('Sugar 1 kg', 30);
  const choose = async () => {
    await t.open('store-confirmautoload');
    await t.tap('order', UNLOAD);
  };
  await choose();
  await t.tap('no');
  // After a no, the first order is still there together with what was counted of it.
  expect(t.shown()).toMatch(new RegExp(`${LOAD}.*Sugar 1 kg`));
  await choose();
  await t.tap('yes');
  expect(t.shown()).toContain(UNLOAD);
  expect(t.shown()).not.toContain(LOAD);
});

test('an unload takes what the van holds; whoever has only looked at it leaves without a question', async () => {
  const t = await openOrder({ LOExpectedAsActual: 1 }, UNLOAD);
  const before = await held(t, 4082, 2);
  // The presumed quantities are the starting point of the lines and not a change, so nothing would
  // be lost and the list opens at once.
  await t.tap('backButton');
  await t.tap('order', UNLOAD);
  expect(t.shown()).toContain('2 of 2'); // pieces, as they make no whole carton
  await t.tap('Next');
  await t.tap('yes');
  expect(await held(t, 4082, 2)).toBe(before - 2);
});

test('whoever has let too much become due takes prepared goods with an approval alone', async () => {
  const limited = { AllowExceedSalesmanDueInvPercent: 0, SalesmanMaxDueInvPercent: 0 };
  const t = await openOrder({ LOExpectedAsActual: 1, ...limited });
  await t.tap('Next');
  expect(t.shown()).toMatch(/% of what your customers owe is overdue/);
  await t.approve('EXDSALESMANCRD');
  await t.tap('yes');
  expect(await t.rows('SELECT StockIOStatusID FROM bfruStockIOHeader')).toHaveLength(1);
});

/** The warehouse changes its mind, and the van hears of it. */
async function fetchChanged(t: TestApp, change: (order: PreparedLoad, lines: PreparedGoods[]) => void) {
  t.company.change((data) => {
    // Serves for the header and the lines alike, as both carry the number of the order.
    const isIt = ({ StockIONumber }: { StockIONumber: string }) => StockIONumber === LOAD;
    const order = tableOf<PreparedLoad>(data, 'bfrdStockIOHeader').find(isIt)!;
    change(order, tableOf<PreparedGoods>(data, 'bfrdStockIODetail').filter(isIt));
  });
  await t.run(() => t.app.sync.fullSync());
}

test('what the warehouse changes while it is counted is counted again', async () => {
  const t = await openOrder();
  const before = await held(t, 1013);
  for (const [name, quantity] of COUNTED) await t.enter(name, quantity);
  await fetchChanged(t, (_, lines) => {
    // Only the water changes, from 96 to 48. Its count is dropped, while the other three items
    // stay counted and need no second entry.
    for (const line of lines) if (line.ItemID === 1013) line.PASItemQty = 48;
  });
  expect(t.message()).toBe('PreparedHasChanged');
  await t.tap('ok');
  await t.tap('Next');
  expect(t.shown()).toMatch(/Still water 600 ml: .* 0 counted/);
  // The keypad leads there at once.
  for (const key of ['ok', 'unit3', '1', 'ok']) await t.tap(key);
  await t.tap('Next');
  await t.tap('yes');
  // One of the third unit is 48 pieces, just what is prepared now; the earlier 96 must not come
  // through.
  expect(await held(t, 1013)).toBe(before + 48);
});

test('an order that is taken back while it is counted ends', async () => {
  const t = await openOrder({ LOExpectedAsActual: 1 });
  // Leaves the confirmation open, so the order is withdrawn at the last moment before it would be
  // written.
  await t.tap('Next');
  await fetchChanged(t, (order) => {
    order.StockIOStatusID = 'C';
  });
  expect(t.message()).toBe('PreparedIsGone');
  await t.tap('ok');
  expect(await t.rows('SELECT * FROM bfruStockIOHeader')).toEqual([]);
});

test('what was sent back and is prepared once more is one document', async () => {
  const t = await openOrder({ LOExpectedAsActual: 1 });
  for (const key of ['more', 'SendBack', 'yes']) await t.tap(key);
  await t.run(() => t.app.sync.fullSync());
  const again = [{ pk: { StockIONumber: LOAD }, dt: { StockIOStatusID: 'R' } }];
  // Written straight into the tables of the device, so the open list has to be told of it by hand
  // in the next step.
  await t.app.data.transaction((tx) => tx.updateData({ bfrdStockIOHeader: again }));
  await t.run(() => t.app.core.onPanelChange('download', {}));
  await t.tap('order', LOAD);
  await t.tap('Next');
  await t.tap('yes');
  await t.run(() => t.app.sync.fullUpload());
  // The second answer replaces the first: one header with `A` in place of `S`, and no lines left
  // over with the earlier status.
  expect(await t.rows('SELECT StockIOStatusID FROM bfruStockIOHeader')).toEqual([{ StockIOStatusID: 'A' }]);
  expect(await t.rows('SELECT DISTINCT StockIOStatusID FROM bfruStockIODetail')).toHaveLength(1);
});

test('an order with goods that the device does not know waits until it does', async () => {
  const t = await startTestApp({ user: 'sami' });
  // Removed before the order is opened. The order has to be refused as a whole, not shown with a
  // line too few.
  await t.app.data.transaction((tx) => tx.deleteData({ bfrdItem: { ItemID: 6071 } }));
  await t.open('store-confirmautoload');
  await t.tap('order', LOAD);
  expect(t.message()).toBe('PreparedIsUnknown');
});

test('an order that two phones of a salesman have taken has come once', async () => {
  const company = createCompany();
  company.setSetting('LOExpectedAsActual', 1);
  const first = await startTestApp({ company, user: 'sami' });
  const second = await startTestApp({ company, user: 'sami', device: { identifier: 'second-phone' } });
  const before = await held(first, 1013);
  // Both phones confirm before either synchronises, so neither can know of the other's answer.
  for (const t of [first, second]) {
    await t.open('store-confirmautoload');
    await t.tap('order', LOAD);
    await t.tap('Next');
    await t.tap('yes');
  }
  // Each phone synchronises twice, in changing order, and after each time the 96 pieces must have
  // been added once.
  for (const t of [first, second, second, first]) {
    await t.run(() => t.app.sync.fullSync());
    expect(await held(t, 1013)).toBe(before + 96);
  }
});

test('goods of a batch that the device has never heard of can be sold', async () => {
  const t = await startTestApp({ user: 'sami', settings: { LOExpectedAsActual: 1 } });
  const [MILK, BatchID] = [2011, 990];
  const milk = {
    StockIOType: 32,
    StockIONumber: LOAD,
    ItemID: MILK,
    ItemStatusID: 0,
    ItemBatch: 'L990',
    BatchID,
    StockIOItemQty: 24,
    StockIOItemCWQty: 0,
    PASItemQty: 24,
    PASItemCWQty: 0,
  };
  // Only the line of the order names this batch; no record of the batch itself is added.
  await t.app.data.transaction((tx) => tx.insertData({ bfrdStockIODetail: [milk] }));
  await t.open('store-confirmautoload');
  for (const key of ['order', 'Next', 'yes']) await t.tap(key, key === 'order' ? LOAD : undefined);
  const places = (await t.app.data.transaction((tx) => readVanPlaces(tx, 1))).get(MILK)!;
  // The batch is kept with its 24 pieces among the places of the van, which is where a sale would
  // look for them.
  expect(places).toContainEqual(expect.objectContaining({ BatchID, ExistQty: 24 }));
});
