/*
 * Drives the app the way a warehouse user does, by taps, scans and typing, and checks what ends up
 * on the screen and what reaches the company. Each test starts its own app with its own company,
 * except the one that calls confirmedLines directly, so no state passes between them. A test opens
 * a list, taps an order, and from then on order(t) gives the controller of the open order.
 * Uploaded orders are read back as JSON, the newest last, and putOrder places an order at the
 * company as if somebody else had sent it.
 */
import { expect, test, vi } from 'vitest';
import { demoOrders } from '../../../sandbox/demo/teamOrders.ts';
import { putOrder } from '../../../sandbox/loadOrders.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { OwnerItemQty } from '../../data/tables/stock.ts';
import type { WarehouseOrderController } from './WarehouseOrderController.ts';
import { confirmedLines } from './warehouseService.ts';

const startWalid = () => startTestApp({ user: 'walid' });
/**
 * The cast is not checked at run time, so this holds only while an order is the open panel.
 */
const order = (t: TestApp) => t.app.core.activePanel as WarehouseOrderController;
/**
 * One key after the other: a tap can open the question that the next key answers.
 */
async function taps(t: TestApp, ...keys: string[]): Promise<void> {
  for (const key of keys) await t.tap(key);
}

/** What the company has of them, a line for each step. */
const steps = async (t: TestApp) =>
  (await t.company.uploaded('LoadOrder')).map(({ Content }) => {
    // An order becomes its state followed by its goods, such as ['P', [1013, 96, undefined]]. The
    // undefined stands for goods without a piece number.
    const { goods, state } = JSON.parse(String(Content));
    return [
      state,
      ...goods.map((one: Record<string, number | string>) => [one.ItemID, one.ItemQty, one.ItemBatch]),
    ];
  });

test('an order is changed and accepted, whatever is searched for, and picked from nothing up to what was ordered', async () => {
  const t = await startWalid();
  await t.open('store-managevanloadoperations');
  await t.tap('order', 'Tariq Salem');
  await t.tap('ItemQtyAdd', 'Laban 200 ml');
  // The search text is still there when Next is tapped, so the upload below shows that both items
  // go along and not just those that match.
  await t.type('searchtext', 'laban');
  await taps(t, 'Next', 'yes');
  // 'P' is the state in which the picking list looks for orders, so acceptance is what makes the
  // order appear there.
  expect((await steps(t)).at(-1)).toEqual(['P', [1013, 96, undefined], [2041, 60, undefined]]);

  await t.open('store-processvanloadoperations');
  await t.tap('order', 'Tariq Salem');
  await t.tap('Next');
  // Picking starts from nothing, so the order cannot be finished before anything is counted.
  expect(t.message()).toBe('ItemNotValidQty');
  await t.tap('ok');
  // 96 were ordered, and 97 is the first quantity above that.
  await t.run(() => order(t).confirmItemQty(order(t).goods.line(1013)!, 97));
  expect(t.message()).toBe('ExceedExpectedQty');
  await t.tap('ok');
  await t.run(() => order(t).confirmItemQty(order(t).goods.line(1013)!, 96));
  // What was picked is there again.
  await t.restart();
  // Signing in leads straight back to the open order, with no list opened in between.
  await t.signIn('walid');
  expect(order(t).goods.line(1013)).toMatchObject({ ItemQty: 96 });
  // With 60 of 2041 next to the 96 of 1013 both lines are complete, and Next now asks instead of
  // refusing.
  await t.run(() => order(t).confirmItemQty(order(t).goods.line(2041)!, 60));
  await taps(t, 'Next', 'yes');
  expect((await steps(t)).at(-1)).toEqual(['R', [1013, 96, undefined], [2041, 60, undefined]]);
});

test('pieces are picked by their numbers, and an order that is left is free again', async () => {
  const t = await startWalid();
  await t.open('store-processvanloadoperations');
  await t.tap('order', 'Omar Khalil');
  await t.scan('WD-7002');
  // The same number twice is refused and not counted, which leaves room for WD-7003 below.
  await t.scan('WD-7002');
  expect(t.message()).toBe('ItemBatchExists');
  await t.tap('ok');
  await t.scan('WD-7003');
  // Two pieces are ordered and two are scanned, so a third is too much even though its number is
  // new.
  await t.scan('WD-7001');
  expect(t.message()).toBe('ExceedExpectedQty');
  await t.tap('ok');
  await t.run(() => order(t).confirmItemQty(order(t).goods.line(1032)!, 48));
  await taps(t, 'Next', 'yes');
  // Counted goods stay one line with their quantity, while each piece becomes a line of its own
  // with quantity 1 and its number.
  expect((await steps(t)).at(-1)).toEqual([
    'R',
    [1032, 48, undefined],
    [12011, 1, 'WD-7002'],
    [12011, 1, 'WD-7003'],
  ]);
  expect(t.shown()).toContain('Nothing to pick');
});

test('a piece that has gone with another load meanwhile is named, and the order stays open', async () => {
  const t = await startWalid();
  await t.open('store-processvanloadoperations');
  await t.tap('order', 'Omar Khalil');
  for (const piece of ['WD-7002', 'WD-7003']) await t.scan(piece);
  await t.run(() => order(t).confirmItemQty(order(t).goods.line(1032)!, 48));
  const [other] = demoOrders(t.app.core.getDate());
  // Another order, already in state 'R', takes WD-7003 after it was scanned here, so the clash
  // only shows when the picked order is sent.
  const goods = [{ ItemID: 12011, ItemStatusID: 0, ItemQty: 1, ItemBatch: 'WD-7003' }];
  await putOrder(await t.company.records, { ...other!, state: 'R', goods });
  await taps(t, 'Next', 'yes');
  expect(t.message()).toBe('PiecesRefused');
  expect(t.shown()).toContain('WD-7003');
  // Only the piece that is gone may be named, since the other one can stay picked.
  expect(t.shown()).not.toContain('WD-7002');
});

test('an order goes back to the supervisor', async () => {
  const t = await startWalid();
  await t.open('store-managevanloadoperations');
  await t.tap('order', 'Tariq Salem');
  await taps(t, 'more', 'SendBack', 'yes');
  // The state comes first in each step, and 'B' is the one that sending back leaves.
  expect((await steps(t)).at(-1)?.[0]).toBe('B');
  expect(t.shown()).toContain('No order waits');
});

test('only a warehouse gets in', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-processvanloadoperations');
  expect(t.message()).toBe('NoPrivilegeToAccess');
});

test('an order that was left without a network is free again as soon as there is one', async () => {
  const t = await startWalid();
  // JSON leaves out fields that are undefined, so an order nobody holds gives undefined here.
  const pickers = async () =>
    (await t.company.uploaded('LoadOrder')).map(({ Content }) => JSON.parse(String(Content)).pickedBy);
  await t.open('store-processvanloadoperations');
  await t.tap('order', 'Omar Khalil');
  t.isOnline = false;
  // Leaving works offline too, but the company cannot be told, and the message about it has to be
  // closed with ok.
  await taps(t, 'backButton', 'ok');
  t.isOnline = true;
  // The network alone changes nothing: the order is still held by 104 until the app is started and
  // the list opened again.
  expect(await pickers()).toEqual([104]);
  await t.restart();
  await t.open('store-processvanloadoperations');
  expect(await pickers()).toEqual([104, undefined]);
});

test('nobody waits for the company to sign in, and what was picked is there once it answers', async () => {
  const t = await startWalid();
  await t.open('store-processvanloadoperations');
  await t.tap('order', 'Omar Khalil');
  await t.scan('WD-7002');
  t.isOnline = false;
  await t.restart();
  // The restart itself stays silent while offline; the missing server is reported only after
  // signing in.
  expect(t.message()).toBeUndefined();
  await t.signIn('walid');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  t.isOnline = true;
  await t.open('store-processvanloadoperations');
  await t.tap('order', 'Omar Khalil');
  // The piece scanned before the restart still counts, although the company could not be reached
  // in between.
  expect(order(t).goods.line(12011)).toMatchObject({ ItemQty: 1 });
});

test('an order that somebody else picks stays his, and nothing is asked of goods that are picked whole', async () => {
  const t = await startWalid();
  // 38 is the type of an unload, as in the confirm operations of the stages; 32 is a load.
  const [unload] = demoOrders(t.app.core.getDate()).filter(({ StockIOType }) => StockIOType === 38);
  const taken = await t.company.records;
  // 999 differs from 104, the number under which walid holds an order in the test above.
  await putOrder(taken, { ...unload!, state: 'P', pickedBy: 999 });
  await t.open('store-processvanloadoperations');
  await t.tap('order', 'Tariq Salem');
  expect(t.message()).toBe('LoadOrderIsPicked');
  await t.tap('ok');
  expect(JSON.parse(String((await t.company.uploaded('LoadOrder')).at(-1)!.Content)).pickedBy).toBe(999);

  // One item in two conditions, 3 with status 0 and 2 with status 2, which have to remain separate
  // lines.
  const goods = [
    { ItemID: 4082, ItemStatusID: 0, ItemQty: 3 },
    { ItemID: 4082, ItemStatusID: 2, ItemQty: 2 },
  ];
  await putOrder(taken, { ...unload!, state: 'P', goods });
  await t.tap('order', 'Tariq Salem');
  // A single tap is enough: the upload must then equal the ordered goods, both quantities and
  // statuses included.
  await t.tap('ItemQtyAdd', 'Green peas');
  await taps(t, 'Next', 'yes');
  expect(JSON.parse(String((await t.company.uploaded('LoadOrder')).at(-1)!.Content)).goods).toEqual(goods);
});

test('of an unload everything may stay on the van', async () => {
  const t = await startWalid();
  const [unload] = demoOrders(t.app.core.getDate()).filter(({ StockIOType }) => StockIOType === 38);
  const goods = [{ ItemID: 4082, ItemStatusID: 0, ItemQty: 3 }];
  await putOrder(await t.company.records, { ...unload!, state: 'S', goods });
  await t.open('store-managevanloadoperations');
  await t.tap('order', unload!.StockIONumber);
  // Zero is a valid answer here, as the goods then simply stay where they are.
  await t.run(() => order(t).confirmItemQty(order(t).goods.line(4082)!, 0));
  await taps(t, 'Next', 'yes');
  // The line with zero is gone from the stored order, so steps gives the state and nothing after
  // it.
  expect((await steps(t)).at(-1)).toEqual(['P']);
});

test('the company gets what it asks for, and nothing else', async () => {
  const t = await startWalid();
  const asked = new Map<string, string>();
  // Taken before the spy replaces it; calling t.company.fetch inside the spy would call the spy
  // again without end.
  const { fetch } = t.company;
  vi.spyOn(t.company, 'fetch').mockImplementation((address, init) => {
    const names = init?.body instanceof URLSearchParams ? [...init.body.keys()] : [];
    // The last part of the address is the operation. The first two field names are dropped, and a
    // later call of the same operation replaces the earlier one.
    asked.set(String(address).split('/').at(-1)!, names.slice(2).join(' '));
    return fetch(address, init);
  });
  await t.open('store-processvanloadoperations');
  await t.tap('order', 'Omar Khalil');
  await taps(t, 'more', 'SendBack', 'yes');
  // Further operations may be called, but for these the names and their order must match exactly,
  // because they are compared as one string.
  expect(Object.fromEntries(asked)).toMatchObject({
    GetStoreVoucherData: 'WHID loadType loadStatusID',
    GetLoadOrderItemWithSerials: 'StockIOType StockIONumber TransferorStoreID',
    CheckPickLoadOrder: 'StockIOType StockIONumber HHOwnerID Status',
    SendBackLoadOrder: 'HHOwnerID HHUserID WHID StockIONumber StockIOType ISWHSOwner Status',
    UnPickLoadOrder: 'StockIOType StockIONumber',
  });
});

test('a damaged piece leaves the van as damaged, and none in its place', async () => {
  const t = await startWalid();
  t.company.change((data) => {
    const held = data.get('bfrdOwnerItemQty') as OwnerItemQty[];
    const pieces = held.find(({ ItemID }) => ItemID === 12011)!;
    // Adds one damaged piece, WD-1, to the stock by copying the row of the same item and changing
    // its status, number and quantity.
    held.push({ ...pieces, ItemStatusID: 2, ItemBatch: 'WD-1', ItemBatchTo: null, OwnerItemQty: 1 });
  });
  const [unload] = demoOrders(t.app.core.getDate()).filter(({ StockIOType }) => StockIOType === 38);
  const goods = [{ ItemID: 12011, ItemStatusID: 2, ItemQty: 1 }];
  await putOrder(await t.company.records, { ...unload!, state: 'P', goods });
  await t.open('store-processvanloadoperations');
  await t.tap('order', 'Tariq Salem');
  // One piece is ordered, so there is exactly one place to fill.
  expect(order(t).goods.line(12011)!.places).toHaveLength(1);
  await t.scan('WD-1');
  await taps(t, 'Next', 'yes');
  const picked = JSON.parse(String((await t.company.uploaded('LoadOrder')).at(-1)!.Content));
  expect(picked).toMatchObject({ state: 'R', goods: [{ ItemBatch: 'WD-1', ItemStatusID: 2 }] });
});

test('an order that has gone back closes, also when the answer was lost', async () => {
  const t = await startWalid();
  await t.open('store-processvanloadoperations');
  await t.tap('order', 'Omar Khalil');
  // The company carries out the first attempt but its answer does not arrive, so the second
  // attempt finds the order already gone back.
  t.company.fail('SendBackLoadOrder', 'lose');
  await taps(t, 'more', 'SendBack', 'yes', 'ok', 'more', 'SendBack', 'yes');
  expect(t.shown()).toContain('Somebody has dealt with it already');
  await t.tap('ok');
  expect(t.shown()).toContain('Nothing to pick');
});

test('who may not change an order changes nothing by a scan', async () => {
  // Scanning counts goods with these settings, but editing is switched off, so the 96 must survive
  // the scan.
  const settings = { WHMCanEditAutoLoad: 0, BarcodeCounting: 1 };
  const t = await startTestApp({ user: 'walid', settings });
  await t.open('store-managevanloadoperations');
  await t.tap('order', 'Tariq Salem');
  await t.scan('6281000010130');
  expect(order(t).goods.line(1013)).toMatchObject({ ItemQty: 96 });
});

test('of an item that does not go the company hears as well, and of none that is sound', () => {
  const none = { ItemID: 1013, ItemSerial: '', ItemQty: 0, ItemStatusID: 0 };
  expect(confirmedLines(1013, [{ ItemQty: 0, ItemStatusID: 0 }])).toEqual([none]);
  const damaged = { ItemQty: 2, ItemStatusID: 2 };
  // Two damaged ones alone still produce a line of 0 with status 0 in front, which tells the
  // company that no sound ones go.
  expect(confirmedLines(1013, [damaged])).toEqual([none, { ...none, ...damaged }]);
});

test('what was entered for an order is not taken for other goods that have come under its number', async () => {
  const t = await startWalid();
  await t.open('store-managevanloadoperations');
  await t.tap('order', 'Tariq Salem');
  await t.tap('ItemQtyAdd', 'Laban 200 ml');
  const [, ordered] = demoOrders(t.app.core.getDate());
  // The order keeps its number but gets other goods: 24 each of 1013 and 1032, and no 2041.
  const goods = [1013, 1032].map((ItemID) => ({ ItemID, ItemStatusID: 0, ItemQty: 24 }));
  await putOrder(await t.company.records, { ...ordered!, goods });
  await t.restart();
  await t.signIn('walid');
  // The quantities are those newly ordered, so nothing entered before was carried over. Sorting
  // compares the pairs as text, which suffices for item numbers of equal length.
  expect(
    order(t)
      .goods.lines.map(({ ItemID, ItemQty }) => [ItemID, ItemQty])
      .sort(),
  ).toEqual([
    [1013, 24],
    [1032, 24],
  ]);
});
