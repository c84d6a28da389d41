/*
 * Checks that a partial download replaces the van's stock and nothing else. The quantity of item
 * 1011 is the gauge: a test reads it, changes the company's data, its answers or the device's
 * sales, downloads, and reads it again. Several tests put their own function in place of the
 * platform's fetch; the app is started afresh before each test, so this does not carry over.
 */
import { gzipSync, strToU8 } from 'fflate';
import { beforeEach, expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { quiet } from '../../../tests/quiet.ts';

let t: TestApp;
beforeEach(async () => {
  t = await startTestApp({ user: 'sami' });
});

const VAN_STOCK = 4;
const fetchStock = async () =>
  (await t.run(() => t.app.sync.startPartialDownload({ SynchBatchID: VAN_STOCK }))).answer;
const stock = async () => {
  const [row] = await t.rows('SELECT OwnerItemQty FROM bfrdOwnerItemQty WHERE ItemID = 1011');
  return row?.OwnerItemQty;
};

test('one group of tables is taken anew, after the work is sent; everything else stays', async () => {
  const before = (await stock()) as number;
  const customers = await t.rows('SELECT * FROM bfrdCustomer');
  // The customers are emptied at the company too, so a download that took more than its group
  // would lose them on the device; only the 100 added to item 1011 may arrive.
  t.company.change((data) => {
    data.set('bfrdCustomer', []);
    for (const row of data.get('bfrdOwnerItemQty') as { ItemID: number; OwnerItemQty: number }[])
      if (row.ItemID === 1011) row.OwnerItemQty += 100;
  });
  expect(await fetchStock()).toEqual({ ok: true });
  expect(await stock()).toBe(before + 100);
  expect(await t.rows('SELECT * FROM bfrdCustomer')).toEqual(customers);
  expect(await t.company.uploaded('bfruHHUserLog')).not.toEqual([]);
});

test('new stock follows a sale that the company had refused', async () => {
  const before = (await stock()) as number;
  t.company.refuse('1011', 'Busy');
  const sale = { ItemID: 1011, ItemStatusID: 0, Qty: -3 };
  await t.run(() =>
    t.app.data.transaction((tx) => t.app.tolka.moveVanStock(tx, { VouTypeID: 4, VouNumber: 'INV1' }, [sale])),
  );
  expect(await fetchStock()).toEqual({ ok: true });
  expect(await stock()).toBe(before - 3);
});

test('what is sold while new stock is on its way leaves it, although somebody sends the work at once', async () => {
  const before = (await stock()) as number;
  const { platform, sync, tolka } = t.app;
  const { fetch } = platform;
  let sent: Promise<unknown> | undefined;
  // The company answers first and the sale follows, so the stock in this answer still contains the
  // 3 that are gone by the time the app reads it.
  platform.fetch = async (input, init) => {
    const response = await fetch(input, init);
    if (!String(input).endsWith('GetPartialDownloadData')) return response;
    const sale = { ItemID: 1011, ItemStatusID: 0, Qty: -3 };
    await t.app.data.transaction((tx) => tolka.moveVanStock(tx, { VouTypeID: 4, VouNumber: 'INV1' }, [sale]));
    // Awaited only after the download has ended, so that this answer is not held back until the
    // upload is through.
    sent = sync.fullUpload();
    await quiet();
    return response;
  };
  const fetching = await t.run(() => sync.startPartialDownload({ SynchBatchID: VAN_STOCK }));
  await t.wait(5000);
  expect(fetching.answer).toEqual({ ok: true });
  expect(await sent).toEqual({ ok: true });
  expect(await stock()).toBe(before - 3);
});

test.each([
  ['StartPartialDownload', 'drop', 'InvalidConnection'],
  ['StartPartialDownload', 'refuse:Closed', 'Closed'],
  ['GetPartialDownloadData', 'cut', 'InvalidConnection'],
  ['GetPartialDownloadData', 'garbage', 'InvalidConnection'],
] as const)('%s that fails by %s changes nothing', async (operation, fault, message) => {
  const before = await stock();
  t.company.fail(operation, fault);
  expect(await fetchStock()).toEqual({ ok: false, message });
  expect(await stock()).toBe(before);
});

/**
 * The tables are JSON text inside a JSON reply, and the whole is gzipped. A response can be read
 * only once, so each call makes a new one.
 */
const partOf = (tables: object) =>
  new Response(gzipSync(strToU8(JSON.stringify({ m_StringValue: JSON.stringify(tables) }))));

test.each([
  ['a table of the device', 'bfruHHUserLog', ['HHLogSerial']],
  ['a column that is no name', 'bfrdCurrency', ['CurrencyID) SELECT 1 --']],
  ['a column that the table lacks', 'bfrdCurrency', ['Secret']],
])('%s in the answer changes nothing', async (_, table, fields) => {
  const { fetch } = t.app.platform;
  // An empty stock table stands beside the bad one, so stock that still reads as before shows that
  // no part of the answer was kept.
  const content = { bfrdOwnerItemQty: { fields: ['ItemID'], data: [] }, [table]: { fields, data: [[1]] } };
  t.app.platform.fetch = (input, init) =>
    String(input).endsWith('GetPartialDownloadData') ? Promise.resolve(partOf(content)) : fetch(input, init);
  const before = await stock();
  expect(await fetchStock()).toEqual({ ok: false, message: 'InvalidDownload' });
  expect(await stock()).toBe(before);
});

// In the first case Connect and the part agree on 4711, so their agreement alone must not let the
// part in; in the second Connect says 1 and the part brings 4711.
test.each([
  ['the device has been given to another company', { given: 4711, brought: 4711 }],
  ['the part comes from another company', { given: 1, brought: 4711 }],
])('where %s, the data in use stay as they are', async (_, { given, brought }) => {
  const { fetch } = t.app.platform;
  const content = {
    bfrdOwnerItemQty: { fields: ['ItemID'], data: [] },
    bfrdCompany: { fields: ['CompanyID'], data: [[brought]] },
  };
  t.app.platform.fetch = async (input, init) => {
    const operation = String(input).split('/').at(-1);
    if (operation === 'GetPartialDownloadData') return partOf(content);
    const response = await fetch(input, init);
    return operation === 'Connect'
      ? Response.json({ ...(await response.json()), companyId: given })
      : response;
  };
  const before = await stock();
  expect(await fetchStock()).toEqual({ ok: false, message: 'foreignPackage' });
  expect(await stock()).toBe(before);
});
