/*
 * Drives the app by taps against a simulated company and tax authority and checks what becomes of
 * rejected e-invoices. The start function prepares the company, begins a visit and makes sales
 * that are rejected; the tests then work the list and read the phone's own table, the messages and
 * what the company has received. A rejection is ordered before the sale or reissue that it shall
 * hit; without an order the authority clears what it gets.
 */
import { expect, test } from 'vitest';
import { type Company, createCompany } from '../../../sandbox/company.ts';
import { tableOf } from '../../../sandbox/data.ts';
import { eInvoicing } from '../../../sandbox/eInvoicing.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { ZatcaVoucher } from '../../data/tables/einvoice.ts';
import { unpack } from '../packed.ts';

/**
 * Changes the company's records, not the phone's. Reissuing takes seller and buyer from the
 * company's answer, so a correction has to be there to count.
 */
const correct = (company: Company, changes: Partial<Customer>) =>
  company.change((data) => {
    for (const customer of tableOf<Customer>(data, 'bfrdCustomer')) Object.assign(customer, changes);
  });

/** All customers have tax numbers, and what they get is rejected as often as it is said. */
async function start(rejected = 0, mode = 1): Promise<TestApp> {
  const company = createCompany();
  company.change(eInvoicing(mode));
  correct(company, { CustomerVatNumber: '300000000000003', Street: 'Nowhere' });
  const t = await startTestApp({ user: 'sami', company });
  await t.visitCustomer();
  for (let count = 0; count < rejected; count++) {
    // One order for each sale, so none is left over when the test itself issues something.
    company.taxAuthority.order({ kind: 'reject', message: 'No such street' });
    await sell(t);
  }
  return t;
}

async function sell(t: TestApp): Promise<void> {
  await t.open('sales-invoice');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
  await t.tap('ok');
}

/**
 * Sorted by Id, so the rejected e-invoices come first and those issued again follow. The tests
 * rely on these positions.
 */
const records = (t: TestApp) => t.rows<ZatcaVoucher>('SELECT * FROM bfruZatcaVoucher ORDER BY Id');

test('a rejected e-invoice says why, is issued again with what was corrected, and is cleared', async () => {
  const t = await start(2);
  await t.open('sales-zatcarejectvoucher');
  expect(t.shown()).toMatch(/Rejected \(2\).*INV00007.*No such street.*INV00008/);
  // Nothing is ticked yet, so the controller stops before it asks for confirmation.
  await t.tap('Reissue');
  expect(t.message()).toBe('PleaseSelectZatcaVoucher');
  await t.tap('ok');

  correct(t.company, { Street: 'King Street' });
  await t.tap('SelectAll');
  await t.tap('Reissue');
  await t.tap('yes');
  expect(t.app.core.messages.told?.text).toBe('2 e-invoices are cleared');
  expect(t.shown()).toContain('Nothing is rejected');
  const all = await records(t);
  // Both vouchers keep their numbers, but the old e-invoices stay as completed rows with status 3,
  // and the new ones take the next counters: 1 and 2 were used, so 3 and 4 follow.
  expect(all).toMatchObject([
    { VoucherNumber: 'INV00007', VoucherCounter: 1, ZatcaStatusID: 3, IsCompleted: 1 },
    { VoucherNumber: 'INV00008', VoucherCounter: 2, ZatcaStatusID: 3, IsCompleted: 1 },
    { VoucherNumber: 'INV00007', VoucherCounter: 3, ZatcaStatusID: 2, IsCompleted: 1 },
    { VoucherNumber: 'INV00008', VoucherCounter: 4, ZatcaStatusID: 2 },
  ]);
  expect(new Set(all.map(({ VoucherGuid }) => VoucherGuid)).size).toBe(4);
  // The third row is the new e-invoice of INV00007. The sale was made with the street Nowhere, so
  // King Street can come from the company's answer alone.
  expect(unpack(all[2]!.PreVoucherXml!)).toContain('>King Street<');
  await t.tap('Processed');
  expect(t.shown()).toMatch(/INV00007.*Cleared/);
});

// As the gateway does not repeat the reason, it has to be kept on first hearing. Both the row and
// the stored response must show it.
test('the reason is also known where a gateway signs, which tells it only once', async () => {
  const t = await start(1, 2);
  await t.open('sales-zatcarejectvoucher');
  expect(t.shown()).toMatch(/INV00007.*No such street/);
  await t.tap('Response');
  expect(t.shown()).toMatch(/has rejected INV00007.*No such street/);
});

test('where a gateway signs, it is issued again without a certificate', async () => {
  const t = await start(1, 2);
  // Where the phone signs, a missing certificate would end the reissue with OwnerNotCertified.
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdOwner SET CertificateID = NULL'));
  await reissueAll(t);
  expect(t.app.core.messages.told?.text).toBe('1 e-invoice is cleared');
});

test('the salesman corrects the record of the customer from the list', async () => {
  const t = await start(1);
  await t.open('sales-zatcarejectvoucher');
  await t.tap('Customer');
  await t.type('City', 'Jeddah');
  // The city is corrected on the phone this time. It gets into the new e-invoice because the
  // controller uploads waiting work before it asks the company for the voucher's data.
  for (const key of ['ok', 'backButton', 'SelectAll', 'Reissue', 'yes']) await t.tap(key);
  const [, corrected] = await records(t);
  expect(unpack(corrected!.PreVoucherXml!)).toContain('>Jeddah<');
});

async function reissueAll(t: TestApp): Promise<void> {
  await t.open('sales-zatcarejectvoucher');
  for (const key of ['SelectAll', 'Reissue', 'yes']) await t.tap(key);
}

test('while the authority is silent the new e-invoice waits, and it is issued once, whenever the app is killed', async () => {
  const t = await start(1);
  // Just the first request is lost, so the later resend gets through.
  t.company.fail('PostInvoiceXml', 'lose', { times: 1 });
  await reissueAll(t);
  expect(t.message()).toBe('invalidZatcaRequestAndRetry');
  // The app is stopped while the question is still open. The new e-invoice was saved before it was
  // sent, so it must survive this.
  await t.restart();
  await t.signIn('sami');
  await t.open('sales-zatcarejectvoucher');
  expect(t.shown()).toContain('Nothing is rejected');
  await t.tap('Processed');
  expect(t.shown()).toMatch(/INV00007.*not cleared yet/);
  await t.run(() => t.app.einvoice.resendPendingZatcaInvoices());
  // The array has to match in length too: a third row would mean that the voucher was issued
  // twice.
  expect(await records(t)).toMatchObject([
    { ZatcaStatusID: 3, IsCompleted: 1 },
    { VoucherCounter: 2, ZatcaStatusID: 2 },
  ]);
  expect(await t.company.uploaded('TaxInvoice')).toMatchObject([{ StatusID: 3 }, { StatusID: 2 }]);
});

test('what was issued again holds, also where the clock was set back since', async () => {
  const t = await start(1);
  const [rejected] = await records(t);
  // The rejected e-invoice is dated one hour ahead, 3,600,000 ms, as if the clock had been set
  // back after it. The reissue then dates the new one a millisecond after the old, so that it
  // counts as the newest.
  const later = { CreationDate: toTolkaString(new Date(Date.now() + 3_600_000)) };
  await t.app.data.transaction((tx) => tx.updateData({ bfruZatcaVoucher: [{ pk: {}, dt: later }] }));
  await reissueAll(t);
  const { VoucherNumber: VouNumber, VoucherType: VouTypeID } = rejected!;
  const isUncleared = await t.app.data.transaction((tx) =>
    t.app.einvoice.isUncleared(tx, { VouNumber, VouTypeID }),
  );
  expect(isUncleared).toBe(false);
});

test('what the company was asked to cancel is not issued again before it has answered', async () => {
  const t = await start(1);
  const [{ VoucherNumber: VouNumber, VoucherType: VouTypeID }] = (await records(t)) as [ZatcaVoucher];
  await t.run(() => t.app.sync.fullUpload());
  t.company.fail('CanclelVoucher', 'drop');
  await t.run(() => t.app.sales.cancelVoucher({ VouTypeID, VouNumber }));
  await t.tap('ok');
  await reissueAll(t);
  expect(t.message()).toBe('CancellationUnanswered');
  await t.tap('ok');
  await t.run(() => t.app.sync.fullSync());
  // A single row shows that the refusal came before a new e-invoice was stored.
  expect(await records(t)).toMatchObject([{ ZatcaStatusID: 3 }]);
  expect(await t.rows('SELECT InvoiceStatusID FROM bfruInvoiceHeader')).toEqual([{ InvoiceStatusID: 'C' }]);
});

test('what is rejected again stays in the list with its new reason', async () => {
  const t = await start(1);
  // Ordered after the sale, so it hits the reissue.
  t.company.taxAuthority.order({ kind: 'reject', message: 'No such city' });
  await reissueAll(t);
  expect(t.app.core.messages.told?.text).toBe('Rejected again: 1, cleared: 0');
  expect(t.shown()).toMatch(/INV00007.*No such city/);
  await t.tap('Response');
  expect(t.shown()).toMatch(/has rejected INV00007.*No such city/);
});

test('two phones issue it once', async () => {
  const t = await start(1);
  await t.run(() => t.app.sync.fullUpload());
  const other = await startTestApp({ user: 'sami', company: t.company, device: { identifier: 'other' } });
  await other.open('sales-zatcarejectvoucher');
  // The other phone ticks the voucher while it is still rejected, so its list is out of date once
  // the first phone has issued it again. It asks the company anew before issuing and finds nothing
  // left.
  await other.tap('SelectAll');
  await reissueAll(t);
  await other.tap('Reissue');
  await other.tap('yes');
  expect(other.app.core.messages.told?.text).toBe('INV00007: not rejected any more');
  // The rejected e-invoice and one new one; a second reissue would make three.
  expect(await t.company.uploaded('TaxInvoice')).toHaveLength(2);
});

test('only the company knows the list; a voucher that was cancelled is not issued again', async () => {
  const t = await start(1);
  t.isOnline = false;
  await t.open('sales-zatcarejectvoucher');
  // The screen refuses to open when the list cannot be fetched, so there is no controller.
  expect([t.message(), t.app.core.getViewController('sales-zatcarejectvoucher')]).toEqual([
    'InvalidConnection',
    undefined,
  ]);
  await t.tap('ok');
  t.isOnline = true;
  await t.app.data.transaction((tx) => tx.executeSql("UPDATE bfruInvoiceHeader SET InvoiceStatusID = 'C'"));
  await t.open('sales-zatcarejectvoucher');
  await t.tap('Processed');
  expect(t.shown()).toMatch(/INV00007.*Cancelled/);
});
