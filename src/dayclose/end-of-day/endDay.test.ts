/*
 * Runs the closing of a day through a whole test app and judges it by the message shown, the
 * approvals asked for, the rows in the device's database and the requests that go out. Each case
 * sets the company up first, because the checks of `endDay` depend on its settings, then opens the
 * panel `tolka-EODSynch`. The checks run as delivery notes, stocktaking, e-invoices, so approvals
 * have to be given in that order. Where a synchronisation is to break off, `GetSyncStream` is made
 * to fail before the attempt.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { rows } from '../../../sandbox/data.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { bfrdZatcaSetting, type ZatcaSetting } from '../../data/tables/einvoice.ts';
import { TestTerminals } from '../../platform/device/standIns.ts';

const close = (t: TestApp) => t.run(() => t.app.core.addPanelModal('tolka-EODSynch'));
/**
 * Wraps the platform's `fetch` and notes the last part of each address before passing the call on.
 * The returned array goes on filling, so call this before the requests that matter and read it
 * afterwards.
 */
const operations = (t: TestApp): string[] => {
  const seen: string[] = [];
  const { fetch } = t.app.platform;
  t.app.platform.fetch = (input, init) => {
    seen.push(String(input).split('/').at(-1)!);
    return fetch(input, init);
  };
  return seen;
};

// Policy 4 is in both lists of `endDay.ts`: it wants a stocktaking and leaves the pictures for
// later.
test('a day without stocktaking ends with an approval, which is asked and saved once, and without pictures', async () => {
  const t = await startTestApp({ user: 'sami', settings: { HHEndOfDayPolicy: 4 } });
  t.app.core.setSetting('DateIsChanged', 1);
  const requests = operations(t);
  t.company.fail('GetSyncStream', 'cut');
  await t.tap('tolka-EODSynch');
  await t.approve('BRKENDDAYSTOCK');
  expect(t.message()).toBe('InvalidConnection');
  await t.tap('ok');
  // The transaction with the log step and the approval is over before the synchronisation starts.
  // Its failure therefore leaves `DateIsChanged` at 0, while the day does not count as closed.
  expect([t.app.core.getSetting('DateIsChanged'), t.app.core.getSetting('LastEODSync')]).toEqual([
    '0',
    undefined,
  ]);

  // No approval is given here: the one saved in the first attempt still holds for the same owner
  // and day. Were it asked for again, `finishSync` would not appear.
  await close(t);
  expect(t.message()).toBe('finishSync');
  expect(t.app.core.getSetting('LastEODSync')).toBeDefined();
  expect(requests.filter((request) => request.startsWith('GetMedia'))).toEqual([]);
  await t.tap('ok');
  expect(await t.rows('SELECT Id FROM bfruACReason')).toHaveLength(1);
  // Both attempts log their step, though the approval above was saved once.
  expect(await t.rows('SELECT Id FROM bfruHHUserLog WHERE HHActionID = 313')).toHaveLength(2);
});

test('card terminals sum up their day before he reads that it is closed', async () => {
  const terminals = new TestTerminals();
  const t = await startTestApp({ user: 'sami', device: { cardTerminals: terminals } });
  const { core } = t.app;
  core.setSetting('geideaStartReconciliation', 1);
  core.setSetting('nearpaySessionID', 'session');
  await close(t);
  expect(t.message()).toBe('finishSync');
  expect(terminals.commands.map(([command]) => command)).toEqual(['reconciliation', 'nearpayReconciliation']);
});

// The first closing moves `LastEODSync` past the stocktaking, and `isStockTaken` looks only at log
// rows later than that. The second closing therefore asks for the approval.
test('a stocktaking counts for the day that it was done in', async () => {
  const t = await startTestApp({ user: 'sami', settings: { HHEndOfDayPolicy: 2 } });
  const takeStock = () =>
    t.run(() => t.app.data.transaction((tx) => t.app.action.onConfirmStocktaking(tx, 1, 'S1', null)));
  await takeStock();
  await close(t);
  expect(t.message()).toBe('finishSync');
  await t.tap('ok');
  await close(t);
  await t.approve('BRKENDDAYSTOCK');
});

/**
 * One document serves two checks: header A is a delivery note that has not been uploaded, and
 * voucher A is its e-invoice, not completed. The setting has to be in the company's data before
 * the app starts; `setting` may replace the start date given here.
 */
async function withEInvoices(
  setting: Partial<ZatcaSetting>,
  others: Record<string, number> = {},
): Promise<TestApp> {
  const company = createCompany();
  const settings = rows(bfrdZatcaSetting, [{ ZatcaStartDate: '20260101000000000', ...setting }]);
  company.change((data) => void data.set(settings.table.name, settings.rows));
  const t = await startTestApp({ user: 'sami', company, settings: others });
  await t.run(() =>
    t.app.data.transaction((tx) =>
      tx.insertData({
        bfruInvoiceHeader: [
          { InvoiceType: 4, InvoiceNumber: 'A', CustomerID: 101, InvoiceStatusID: 'A', IsDeliveryNote: 1 },
        ],
        bfruZatcaVoucher: [{ VoucherType: 4, VoucherNumber: 'A', CustomerID: 101, IsCompleted: 0 }],
      }),
    ),
  );
  return t;
}

test.each([
  ['delivery notes keep the day open', { ZatcaEODDeliveryNoteClearModeID: 2 }, 'EODNotAllowedDN'],
  ['rejected e-invoices keep the day open', { ZatcaEODValidationModeID: 1 }, 'EODWithRejectedZATCAVouchers'],
  ['neither is looked at before it is wanted', {}, 'finishSync'],
  [
    'nor are e-invoices before their time',
    { ZatcaEODValidationModeID: 1, ZatcaStartDate: '20270101000000000' },
    'finishSync',
  ],
])('%s', async (_, setting, message) => {
  const t = await withEInvoices(setting);
  await close(t);
  expect(t.message()).toBe(message);
});

test('what the salesman did who had the device before neither keeps the day open nor closes it', async () => {
  const t = await withEInvoices({ ZatcaEODDeliveryNoteClearModeID: 2 }, { HHEndOfDayPolicy: 2 });
  await t.run(() => t.app.data.transaction((tx) => t.app.action.onConfirmStocktaking(tx, 1, 'S1', null)));
  // Both checks filter by owner. With 999 the note no longer counts, so mode 2 does not refuse,
  // and the stocktaking no longer counts, so its approval is wanted.
  for (const table of ['bfruInvoiceHeader', 'bfruHHUserLog'])
    await t.rows(`UPDATE ${table} SET _OwnerID = 999`);
  await close(t);
  await t.approve('BRKENDDAYSTOCK');
});

test('a supervisor who allows it sees how much there is', async () => {
  const t = await withEInvoices({ ZatcaEODDeliveryNoteClearModeID: 3, ZatcaEODValidationModeID: 2 });
  await close(t);
  const asked = () =>
    t.app.core.getActiveModal()?.config as { ACCustomField4: number; ACCustomField9: string };
  expect(asked()).toMatchObject({
    ACCustomField4: 1,
    ACCustomField9: '{"invoiceDNCount":1,"returnDNCount":0}',
  });
  // The e-invoices are looked at after the notes have been allowed, so `asked()` now reads a
  // second question with counts of its own.
  await t.approve('EODWITHDNVOU');
  expect(JSON.parse(asked().ACCustomField9)).toEqual({
    PendingRejectedInvoicesCount: 1,
    PendingRejectedReturnsCount: 0,
  });
  await t.approve('EODWTHREJVOU');
  expect(t.message()).toBe('finishSync');
});

test('delivery notes that were allowed are not asked about again on the same day, more of them are', async () => {
  const t = await withEInvoices({ ZatcaEODDeliveryNoteClearModeID: 3 });
  // The attempt has to fail: a day that closes successfully forgets its approvals.
  const closeInVain = async () => {
    t.company.fail('GetSyncStream', 'cut');
    await close(t);
  };
  await closeInVain();
  await t.approve('EODWITHDNVOU');
  await t.tap('ok');
  await closeInVain();
  expect(t.message()).toBe('InvalidConnection');
  await t.tap('ok');
  const note = {
    InvoiceType: 4,
    InvoiceNumber: 'B',
    CustomerID: 101,
    InvoiceStatusID: 'A',
    IsDeliveryNote: 1,
  };
  // The approval covered one note. Note B makes it two, which is more than was allowed, so the
  // question returns.
  await t.run(() => t.app.data.transaction((tx) => tx.insertData({ bfruInvoiceHeader: [note] })));
  await closeInVain();
  await t.approve('EODWITHDNVOU');
});
