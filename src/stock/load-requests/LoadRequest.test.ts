/*
 * Plays whole loads and unloads through the screens of a test app, and compares the stock of the
 * van, the saved rows and the messages with what should come of them. Each test starts its own app
 * and reads the stock with held before it does anything. The stock expected afterwards is counted
 * from that, so the figures do not depend on what the van starts with. Where news has to travel
 * between company and phone, the test runs a sync itself.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { tableOf } from '../../../sandbox/data.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { RequestedGoods } from '../../data/tables/loadRequests.ts';
import { paperOf } from '../../printing/testPaper.ts';

const [WATER, SUGAR, MILK] = [1013, 6071, 2011];

/**
 * SQLite's total gives 0 where sum would give null, so goods of which the van has no row count as
 * 0.
 */
const held = async (t: TestApp, ItemID: number) =>
  (
    await t.rows<{ held: number }>(
      'SELECT total(OwnerItemQty) AS held FROM bfrdOwnerItemQty WHERE ItemID = ?',
      ItemID,
    )
  )[0]!.held;

test('what a warehouse asks to load is accepted line by line, and is in the van then', async () => {
  const t = await startTestApp({ user: 'sami', settings: { LoadScreenMode: 2 } });
  const before = [await held(t, WATER), await held(t, SUGAR), await held(t, MILK)] as const;
  await t.open('store-manualload');
  await t.tap('ChooseItem', 'Still water 600 ml');
  // Only the water is accepted so far; sugar and milk are still open and hold the answer back.
  await t.tap('Confirm');
  expect(t.message()).toBe('MustCheckAllItems');
  await t.tap('ok');
  await t.tap('AcceptAll');
  await t.tap('yes');
  // Sugar was accepted with the rest, so one more tap turns it into rejected.
  await t.tap('ChooseItem', 'Sugar 1 kg');
  // The decisions have to outlive the restart: after signing in he confirms without deciding
  // anything again.
  await t.restart();
  await t.signIn('sami');
  await t.tap('Confirm');
  await t.tap('yes');

  // The accepted 48 water and 24 milk have come, the rejected sugar has not.
  const after = [before[0] + 48, before[1], before[2] + 24];
  expect([await held(t, WATER), await held(t, SUGAR), await held(t, MILK)]).toEqual(after);
  expect(await t.rows('SELECT ItemID FROM bfruLoadRequestDetail WHERE IsConfirmed = 0')).toEqual([
    { ItemID: SUGAR },
  ]);
  // Milk lies in a batch, so its line is in the other table.
  expect(await t.rows('SELECT ItemID, IsConfirmed FROM bfruLoadRequestBatchDetail')).toEqual([
    { ItemID: MILK, IsConfirmed: 1 },
  ]);

  // The company has not heard of it yet, and then it has.
  for (const download of [
    () => t.app.sync.startPartialDownload({ SynchBatchID: 4 }),
    () => t.app.sync.fullSync(),
  ]) {
    await t.run(download);
    await t.open('store-manualload');
    expect(t.message()).toBe('NoLoadRequests');
    await t.tap('ok');
    expect([await held(t, WATER), await held(t, SUGAR), await held(t, MILK)]).toEqual(after);
  }
});

test('what the warehouse changes while it is decided is decided again', async () => {
  const t = await startTestApp({ user: 'sami', settings: { LoadScreenMode: 2 } });
  const before = await held(t, WATER);
  await t.open('store-manualload');
  await t.tap('AcceptAll');
  await t.tap('yes');
  // 12 in place of 48 makes other goods of the water line, so it alone loses its decision.
  t.company.change((data) => {
    for (const line of tableOf<RequestedGoods>(data, 'bfrdLoadRequestDetail'))
      if (line.ItemID === WATER) line.ItemQty = 12;
  });
  await t.run(() => t.app.sync.fullSync());
  expect(t.message()).toBe('LoadRequestHasChanged');
  await t.tap('ok');
  await t.tap('Confirm');
  expect(t.message()).toBe('MustCheckAllItems');
  await t.tap('ok');
  await t.tap('ChooseItem', 'Still water 600 ml');
  await t.tap('Confirm');
  await t.tap('yes');
  expect(await held(t, WATER)).toBe(before + 12);
});

test('a load that two phones of a salesman have accepted has come once', async () => {
  const company = createCompany();
  company.setSetting('LoadScreenMode', 2);
  const first = await startTestApp({ company, user: 'sami' });
  const second = await startTestApp({ company, user: 'sami', device: { identifier: 'second-phone' } });
  const before = await held(first, WATER);
  // Both phones answer before this test has either of them synchronise.
  for (const t of [first, second]) {
    await t.open('store-manualload');
    for (const key of ['AcceptAll', 'yes', 'Confirm', 'yes']) await t.tap(key);
  }
  // The first phone synchronises both before and after the second. Each has to show 48 more every
  // time, not 96.
  for (const t of [first, second, second, first]) {
    await t.run(() => t.app.sync.fullSync());
    expect(await held(t, WATER)).toBe(before + 48);
  }
});

test('where a warehouse wants to be asked first, an unload moves nothing, and names its batches', async () => {
  const settings = { LoadScreenMode: 2, ConfirmUnloadRequestMode: 1 };
  const t = await startTestApp({ user: 'sami', settings });
  const before = await held(t, MILK);
  await t.open('store-manualunload');
  await t.tap('ItemQtyAdd', 'Hot and cold dispenser');
  expect(t.message()).toBe('PiecesGoTogether');
  await t.tap('ok');
  await t.enter('Still water 600 ml', 12);
  await t.enter('Fresh milk 200 ml', 2);
  await t.tap('Next');
  await t.approve('UNLOADREQSTVOU');
  await t.tap('1'); // the batch that expires first
  await t.tap('PrintUnloadRequest');
  expect(t.shown()).toMatch(/Fresh milk 200 ml.*Good *L2026/);
  await t.tap('backButton');
  await t.tap('Confirm');
  await t.tap('yes');

  // The unload is only asked for, so the milk is still in the van.
  expect(await held(t, MILK)).toBe(before);
  const line = 'SELECT ItemID, ItemQty, BatchID FROM bfruLoadRequestBatchDetail';
  // Water has no batch and is missing here; the batch of the milk is 2011 * 10 = 20110.
  expect(await t.rows(line)).toEqual([{ ItemID: MILK, ItemQty: 2, BatchID: MILK * 10 }]);
  const [saved] = await t.rows<{ LoadRequestType: number; LoadRequestNumber: string }>(
    'SELECT * FROM bfruLoadRequestHeader',
  );
  const record = { VoucherType: saved!.LoadRequestType, VoucherNumber: saved!.LoadRequestNumber };
  const paper = await paperOf(t, () => t.app.printing.print({ VoucherCode: 'UNLOADREQUEST', ...record }));
  // 12 water and 2 milk make the 14 of the header. Both are among the goods, but only the milk has
  // a batch.
  expect(paper).toMatchObject({
    LayoutDocID: 49,
    printData: {
      LoadOrderHeader: [{ LoadNumber: saved!.LoadRequestNumber, TotalQty: 14, WHName: 'Main warehouse' }],
      LoadOrderDetail: [
        { ItemID: WATER, LoadItemQty: 12 },
        { ItemID: MILK, LoadItemQty: 2 },
      ],
      LoadOrderBatchDetail: [{ ItemID: MILK, BatchID: MILK * 10, ItemStatus: 'Good' }],
    },
  });
});
