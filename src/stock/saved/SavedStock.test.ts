/*
 * Drives the saved stock documents through a running test app: they are made by tapping through
 * the entry screens, then found, opened, printed or cancelled from the list at store-viewstockvou.
 * Each test starts an app of its own and first brings it to the state it needs with the small
 * functions at the top. What comes of it is read from the texts and messages shown, from the rows
 * of the open document and from the database itself, so that a refusal is proved by unchanged
 * figures as well as by its message.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { bfruLoadDetail } from '../../data/tables/loads.ts';
import type { Row } from '../../data/tables/table.ts';
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { paperOf } from '../../printing/testPaper.ts';

type LoadLine = Row<typeof bfruLoadDetail>;

const WATER = 'Still water 600 ml';

/**
 * One tap of ItemQtyAdd puts in a whole 1 ct, which is 48 pieces; the quantities expected further
 * down rest on this.
 */
async function load(t: TestApp): Promise<void> {
  await t.open('store-manualload');
  await t.tap('ItemQtyAdd', WATER);
  await t.tap('Next');
  await t.tap('Confirm');
  await t.tap('yes');
}

async function request(t: TestApp): Promise<void> {
  await t.open('store-stockrequest');
  await t.tap('ItemQtyAdd', WATER);
  await t.tap('Next');
  await t.tap('Confirm');
  await t.tap('yes');
}

/**
 * Reads the owner's row anew at each call, so that values from before and after a step can be
 * compared.
 */
const pending = async (t: TestApp) =>
  (
    await t.rows<{ OwnerPendingSRVal: number }>('SELECT OwnerPendingSRVal FROM bfrdOwner WHERE OwnerID = 101')
  )[0]!.OwnerPendingSRVal;

/**
 * Picks no document first, so the keys must already act on the wanted one when the list opens.
 */
async function takeBack(t: TestApp) {
  await t.open('store-viewstockvou');
  await t.tap('Delete');
  await t.tap('yes');
  // The key of a reason carries its id, which is looked up by its text to keep the number out of
  // the test.
  const [reason] = await t.rows<{ ReasonUseACID: number }>(
    "SELECT r.ReasonUseACID FROM bfrdReasonUseAC r WHERE r.ReasonUseACDescLan1 = 'Entered by mistake'",
  );
  await t.tap(`reason_${reason!.ReasonUseACID}`);
  await t.tap('ok');
}

test('a request that nobody has yet can be taken back, with what it has counted', async () => {
  const t = await startTestApp({ user: 'sami' });
  const before = await pending(t);
  await request(t);
  // Without this step, a request that had counted nothing would also pass the check for equality
  // below.
  expect(await pending(t)).toBeGreaterThan(before);
  await takeBack(t);
  expect(t.shown()).toMatch(/Stock request.*cancelled/);
  expect(await pending(t)).toBe(before);
  // The line stays in the table and is only marked, so exactly one row is still found.
  expect(await t.rows('SELECT SRStatus FROM bfruSRDetail')).toEqual([{ SRStatus: 'C' }]);
  await expect(t.tap('Edit')).rejects.toThrow('no "Edit"');
});

test('the request of a colleague who had the device before stays as it is', async () => {
  const t = await startTestApp({ user: 'sami' });
  await request(t);
  // The amount is read after the owner is changed, so only the attempt to cancel could still alter
  // it.
  await t.rows('UPDATE bfruSRHeader SET _OwnerID = 999');
  const before = await pending(t);
  await takeBack(t);
  expect([t.message(), await pending(t)]).toEqual(['VoucherOfColleague', before]);
});

test('what the company has stays as it is', async () => {
  const t = await startTestApp({ user: 'sami' });
  await request(t);
  await t.run(() => t.app.sync.fullUpload());
  await t.open('store-viewstockvou');
  // Both keys are still offered after the upload, but each is answered with its own message, which
  // is closed before the next tap.
  for (const [key, message] of [
    ['Edit', 'VoucherIsUploaded'],
    ['Delete', 'VoucherNotCancable'],
  ]) {
    await t.tap(key!);
    expect(t.message()).toBe(message);
    await t.tap('ok');
  }
});

test('a load is found among others, and opened as its paper says it', async () => {
  const t = await startTestApp({ user: 'sami' });
  await load(t);
  await request(t);
  await t.open('store-viewstockvou');
  const [saved] = await t.rows<{ LoadBarcode: string }>('SELECT LoadBarcode FROM bfruLoadHeader');
  await t.scan(saved!.LoadBarcode);
  await t.tap('View');
  const screen = t.app.core.activePanel as SavedViewerController<object>;
  expect(screen.opened.store.rows.map(({ ItemNameLan1, ItemQty }) => [ItemNameLan1, ItemQty])).toEqual([
    [WATER, 48],
  ]);
  // 48 pieces with a value of 48.00 come to 1.00 for each piece.
  expect(t.shown()).toMatch(/Main warehouse.*Value 48\.00/);
  const paper = await paperOf(t, () => screen.onViewerLabelTap({ key: 'Print' }));
  expect(paper).toMatchObject({
    LayoutDocID: 4,
    printData: {
      LoadOrderHeader: [{ LoadNumber: 'LOD00001', WHName: 'Main warehouse', TotalQty: 48 }],
      LoadOrderDetail: [{ ItemName: WATER, LoadItemQty: 48, ItemStatus: 'Good' }],
    },
  });
  const asked = await paperOf(t, () =>
    t.app.printing.print({ VoucherCode: 'STOCKREQUEST', VoucherType: 77, VoucherNumber: 'SRQ00001' }),
  );
  expect(asked?.printData.StockRequestHeader).toMatchObject([{ RequestDate: expect.any(Date) }]);
  await t.tap('backButton');
  // Narrowing the list to loads has to hide the request that was made beside the load.
  await t.tap('LOADORDER');
  expect(t.shown()).not.toContain('SRQ00001');
});

test('goods in several states are one line, which tells them apart, and can be narrowed, searched and scanned', async () => {
  const t = await startTestApp({ user: 'sami' });
  await load(t);
  // The Id is taken out so that the copies inserted below do not bring along the one of the row
  // they were made from.
  const [{ Id: _, ...line }] = (await t.rows('SELECT * FROM bfruLoadDetail')) as [LoadLine & { Id: number }];
  const shortDated = { ...line, ItemStatusID: 1 };
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruLoadDetail: [
        { ...shortDated, LoadItemQty: 3 },
        { ...shortDated, ItemID: 1033, LoadItemQty: 12 },
      ],
    }),
  );
  const { LoadNumber: LoadOrderNumber, LoadType: LoadOrderType } = line;
  await t.open('store-viewmanualload', { LoadOrderNumber, LoadOrderType });
  const { opened } = t.app.core.activePanel as SavedViewerController<object>;
  const shown = () => opened.store.rows.map(({ ItemID, ItemQty }) => [ItemID, ItemQty]);
  // The 48 good pieces and the 3 of the other state make one line of 51; three rows thus give two
  // lines.
  expect(shown()).toEqual([
    [1013, 51],
    [1033, 12],
  ]);
  expect(t.shown()).toMatch(/1 ct Good · 3 pc Short-dated.*2 items/);
  await t.tap('choice_1');
  expect(shown()).toEqual([
    [1013, 3],
    [1033, 12],
  ]);
  await t.run(() => t.app.core.activePanel?.geTitlebarSearchData?.('juice'));
  expect(shown()).toEqual([[1033, 12]]);
  await t.run(() => t.app.core.activePanel?.geTitlebarSearchData?.(''));
  const [water] = await t.rows<{ code: string }>(
    'SELECT ItemUnitBarcode1 AS code FROM bfrdItem WHERE ItemID = 1013',
  );
  await t.scan(water!.code);
  // The line has 51 pieces again, not 3: the search has also dropped the state chosen before it.
  expect(opened.seek.record).toMatchObject({ ItemID: 1013, ItemQty: 51 });
  await t.scan('4711');
  expect(t.message()).toBe('InvalidBarcode');
});

test('what was sent back says so, and what had been prepared', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-confirmautoload');
  await t.tap('order', 'PL-20418');
  for (const key of ['more', 'SendBack', 'yes']) await t.tap(key);
  await t.open('store-viewstockvou');
  await t.tap('View');
  expect(t.shown()).toMatch(/sent back Not sent yet.*Still water 600 ml 1013 2 ct prepared/);
});
