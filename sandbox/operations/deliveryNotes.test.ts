/*
 * Follows two delivered sales through the company and back: they are uploaded as notes, one is
 * converted to an invoice, and the device then syncs and sends its e-invoice. The steps share one
 * app and one company, so their order matters: the numbers expected at the end are the sum of all
 * that went before. Answers are checked beside the company's records and the device's own number
 * series.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../tests/app.ts';
import { createCompany } from '../company.ts';
import { eInvoicing } from '../eInvoicing.ts';
import type { Uploaded } from '../records.ts';

/**
 * The customer visit has to be under way before anything can be sold, and the VAT number is
 * written to the device's own database, not to the company.
 */
async function start(): Promise<TestApp> {
  const company = createCompany();
  company.change(eInvoicing(1, { ZatcaGenerateModeID: 2 }));
  const t = await startTestApp({ user: 'sami', company });
  await t.visitCustomer();
  await t.app.data.transaction((tx) =>
    tx.executeSql("UPDATE bfrdCustomer SET CustomerVatNumber = '300000000000003'"),
  );
  return t;
}

/**
 * Each call leaves one document. Two calls give DLV00001 and DLV00002.
 */
async function sell(t: TestApp): Promise<void> {
  await t.open('sales-invoice');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
}

/**
 * Gives undefined when no good answer came, which is how the refused second conversion shows
 * below.
 */
async function ask(t: TestApp, operation: string, fields: Record<string, string | number> = {}) {
  const { answer } = await t.run(() =>
    t.app.sync.request<Record<'data' | 'data1' | 'data2', Uploaded[]>>(operation, fields),
  );
  return answer?.ok ? answer.reply : undefined;
}

test('a delivery note becomes an invoice with the next number, whose e-invoice the device makes', async () => {
  const t = await start();
  await sell(t);
  await sell(t);
  await t.run(() => t.app.sync.fullUpload());
  const { data: notes } = (await ask(t, 'GetDeliveryNotes', { CustomerID: 0 }))!;
  expect(notes).toMatchObject([
    { DeliveryNoteNumber: 'DLV00001', DeliveryNoteType: 119, VoucherType: 4 },
    { DeliveryNoteNumber: 'DLV00002' },
  ]);

  const note = { DeliveryNoteNumber: 'DLV00001', DeliveryNoteType: 119, VoucherTypeID: 4 };
  // The note's guid was read before this, and the invoice must keep it although its number
  // changes.
  const converted = await ask(t, 'ConvertSelectedDeliveryNote', note);
  const { VoucherGuid } = notes[0]!;
  const made = {
    InvoiceNumber: 'INV00007',
    VoucherSerial: 7,
    VouTypeCode: 'CASHINV',
    InvoiceGuid: VoucherGuid,
  };
  expect(converted!.data).toMatchObject([made]);
  expect(await ask(t, 'ConvertSelectedDeliveryNote', note)).toBeUndefined();
  expect((await ask(t, 'GetDeliveryNotes'))!.data).toMatchObject([{ DeliveryNoteNumber: 'DLV00002' }]);
  const headers = () => t.company.uploaded('bfruInvoiceHeader');
  // A device that has not heard of it may tell of the note once more.
  await t.app.data.transaction((tx) =>
    tx.updateData({
      bfruInvoiceHeader: [{ pk: { InvoiceType: 4, InvoiceNumber: 'DLV00001' }, dt: { InvoiceNote: 'Ring' } }],
    }),
  );
  // The change was written under DLV00001, yet it has to land on INV00007 and not bring the note
  // back as a third header.
  await t.run(() => t.app.sync.fullSync());
  expect((await headers()).map((one) => [one.InvoiceNumber, one.IsDeliveryNote, one.InvoiceNote])).toEqual([
    ['INV00007', 0, 'Ring'],
    ['DLV00002', 1, null],
  ]);

  // The e-invoice is made by the device after the sync, under the note's guid, and is the first
  // one counted.
  await t.run(() => t.app.einvoice.resendPendingZatcaInvoices({}));
  expect(await t.company.uploaded('TaxInvoice')).toMatchObject([
    { InvoiceNumber: 'INV00007', InvoiceGuid: VoucherGuid, Counter: 1, StatusID: 2 },
  ]);
  const printed = await ask(t, 'GetInvoiceForPrint', { VoucherNumber: 'INV00007', VoucherType: 4 });
  expect([printed?.data, printed?.data1]).toMatchObject([
    [{ InvoiceNumber: 'INV00007', CustomerDescLan1: expect.any(String) }],
    [{ ItemNameLan1: 'Still water 600 ml' }],
  ]);
  const series =
    "SELECT CurrentSerial FROM bfrdOwnerVou WHERE VouTypeCode IN ('CASHINV', 'DELIVERYNOTE') ORDER BY VouTypeID";
  // The invoice series stood at 7 and has moved to 8 by the conversion; two notes have moved
  // theirs to 3.
  expect(await t.rows(series)).toEqual([{ CurrentSerial: 8 }, { CurrentSerial: 3 }]);
});
