/*
 * Runs two devices against one sandbox company and checks which invoices the company ends up with
 * when both have given out the same number. The helpers save or change documents on a device;
 * taken and refusedOn read back what the company holds and what a phone reports as refused. They
 * share the variable company, so it must be set before a device starts or taken is called. The
 * suite repeats its tests for three ways of sending, and the last test moves stored records to a
 * new installation.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { type Company, createCompany } from '../../../../sandbox/company.ts';
import { MemoryDisk } from '../../../platform/storage/memoryStorage.ts';
import { Scope } from '../../tables/sync.ts';
import { positions, TestDevice } from '../testDevice.ts';

const done = { ok: true };
const CASH = 4;
const named = (InvoiceNumber: string) => ({ InvoiceType: CASH, InvoiceNumber });

/**
 * The serial is what follows the three letters: 'INV00007' gives 7. The quantity of the one line
 * equals the total, so header and line agree.
 */
const sell = (device: TestDevice, number: string, InvoiceTotalVal: number) =>
  device.save({
    bfruInvoiceHeader: [
      { ...named(number), InvoiceSerial: Number(number.slice(3)), InvoiceStatusID: 'A', InvoiceTotalVal },
    ],
    bfruInvoiceDetail: [{ ...named(number), ItemID: 1, InvoiceItemQty: InvoiceTotalVal }],
  });
const RECEIPT = 3;
/**
 * The amount comes from the number of the invoice it pays, so 'INV00008' is paid with 8. The
 * second row ties the receipt to that invoice.
 */
const pay = (number: string, invoice: string) => ({
  bfruReceiptHeader: [
    {
      ReceiptType: RECEIPT,
      ReceiptNumber: number,
      ReceiptSerial: Number(number.slice(3)),
      ReceiptStatusID: 'A',
      ReceiptTotalVal: Number(invoice.slice(3)),
    },
  ],
  bfruReceiptInvoice: [{ ReceiptType: RECEIPT, ReceiptNumber: number, ...named(invoice) }],
});
/**
 * Touches the header alone; the line keeps its old quantity.
 */
const edit = ({ app }: TestDevice, number: string, InvoiceTotalVal: number) =>
  app.data.transaction((tx) =>
    tx.updateData({ bfruInvoiceHeader: [{ pk: named(number), dt: { InvoiceTotalVal } }] }),
  );

let company: Company;
/** What the company has: the total of each invoice, by its number. */
const taken = async () =>
  Object.fromEntries(
    (await company.uploaded('bfruInvoiceHeader')).map((row) => [row.InvoiceNumber, row.InvoiceTotalVal]),
  );
const refusedOn = async ({ app }: TestDevice) =>
  (await app.sync.refusedDocuments()).map(({ reason, row }) => [row.InvoiceNumber, reason]);

// The second and third row use the same mechanism and differ only in whether the device has files.
describe.each([
  ['in batches', 2, true],
  ['as a package', 1, true],
  ['as text', 1, false],
])('two phones of one salesman, whose work goes out %s', (_, mechanism, hasFiles) => {
  // The default disk is made anew at each call, so two devices share nothing unless a test hands
  // one over.
  const start = async (identifier: string, disk = new MemoryDisk()) => {
    const device = await TestDevice.start({ company, hasFiles, identifier, disk });
    expect(await device.app.sync.firstDownload()).toEqual(done);
    return device;
  };
  beforeEach(() => {
    company = createCompany();
    // Has to come before start(), because settings reach a device with its download.
    company.setSetting('MobileSynchMechanism', mechanism);
  });

  test('one number, two invoices: the company keeps the first that comes, and its phone may change it', async () => {
    const broken = await start('broken');
    await sell(broken, 'INV00007', 10);
    await sell(broken, 'INV00006', 6);
    await broken.save(positions(1));
    const next = await start('next');
    await sell(next, 'INV00007', 99);
    expect(await next.app.sync.fullUpload()).toEqual(done);

    // The upload counts as failed because of INV00007, yet the rest of the work has arrived, as
    // the next lines show.
    expect(await broken.app.sync.fullUpload()).toEqual({ ok: false, message: 'missingSyncData' });
    expect(await taken()).toEqual({ INV00006: 6, INV00007: 99 });
    // One line belongs to INV00006 and one to the INV00007 of the other phone. Since taken() is
    // keyed by number, it could not show a second header.
    expect(await company.uploaded('bfruInvoiceDetail')).toHaveLength(2);
    expect(await company.uploaded('bfruGpsLog')).toHaveLength(1);
    expect(await refusedOn(broken)).toEqual([['INV00007', 'numberTaken']]);
    // It stands in the way of nothing, and waits on the phone, however often it is sent.
    expect(await broken.app.sync.fullSync()).toEqual(done);
    await edit(broken, 'INV00006', 5);
    expect(await broken.app.sync.fullUpload()).toEqual(done);
    // This phone was the first to deliver INV00007, so its change from 99 to 98 is accepted.
    await edit(next, 'INV00007', 98);
    expect(await next.app.sync.fullUpload()).toEqual(done);
    expect(await taken()).toEqual({ INV00006: 5, INV00007: 98 });
    expect(await refusedOn(broken)).toEqual([['INV00007', 'numberTaken']]);
  });

  test('a sale whose receipt has a number that is taken does not arrive without its money', async () => {
    const [first, second] = [await start('first'), await start('second')];
    await first.save(pay('REC00001', 'OLD00001'));
    await first.app.sync.fullUpload();
    // Receipt, invoice and stock move are saved in one go. Only the receipt number clashes, but
    // the sale must not reach the company unpaid.
    await second.save({
      ...pay('REC00001', 'INV00008'),
      bfruInvoiceHeader: [{ ...named('INV00008'), InvoiceSerial: 8, InvoiceTotalVal: 5 }],
      bfruVanStockMove: [{ MoveID: 'a move', ItemID: 1, MoveQty: -5 }],
      bfruHHUserLog: [{ HHLogSerial: 1, HHLogTransType: CASH, HHLogTransNumber: 'INV00008' }],
    });
    await sell(second, 'INV00009', 9);
    // The receipt and its invoice count as one refusal each. INV00009 was saved separately and
    // goes through.
    expect(await second.app.sync.runScope(Scope.Upload)).toEqual({ ok: true, refused: 2 });

    expect(await taken()).toEqual({ INV00009: 9 });
    // The move carries no invoice number and still stays behind with the sale it was saved with.
    expect(await company.uploaded('bfruVanStockMove')).toEqual([]);
    // The log entry names INV00008 but does not wait for it.
    expect(await company.uploaded('bfruHHUserLog')).toHaveLength(1);
    const refused = (await second.app.sync.refusedDocuments()).map(({ reason, row }) => [
      row.ReceiptNumber ?? row.InvoiceNumber,
      reason,
    ]);
    expect(refused).toEqual([
      ['REC00001', 'numberTaken'],
      ['INV00008', 'waitsForRefused'],
    ]);
  });

  test.each(['before', 'after'])(
    'money for a refused invoice waits with it when it is collected %s the upload, and pays no other one',
    async (moment) => {
      const [first, second] = [await start('first'), await start('second')];
      await sell(first, 'INV00007', 10);
      await first.app.sync.fullUpload();
      await sell(second, 'INV00007', 99);
      // In this case the invoice is already refused when its receipt is made, so the receipt has
      // to find that out from an earlier upload.
      if (moment === 'after') await second.app.sync.fullUpload();
      await second.save(pay('REC00001', 'INV00007'));
      await second.save(pay('REC00002', 'INV00006'));
      expect(await second.app.sync.fullUpload()).toEqual({ ok: false, message: 'missingSyncData' });
      const paid = async () =>
        (await company.uploaded('bfruReceiptInvoice')).map(({ InvoiceNumber }) => InvoiceNumber);
      // Had REC00001 gone out, it would have paid the INV00007 of the first phone, which is a
      // different sale.
      expect(await paid()).toEqual(['INV00006']);
      expect((await second.app.sync.refusedDocuments()).map(({ reason }) => reason)).toEqual([
        'numberTaken',
        'waitsForRefused',
      ]);
      // Nothing has changed for it.
      expect(await second.app.sync.fullUpload()).toEqual(done);
      expect(await second.app.sync.fullSync()).toEqual(done);
      expect(await paid()).toEqual(['INV00006']);
    },
  );

  test('two salesmen exchange their phones: who has made a refused document hears of it, wherever it lies', async () => {
    const [first, second] = [await start('first'), await start('second')];
    const synchronise = async () => {
      // The first phone runs again at the end, so that it can hear of what the second one has sent
      // in between.
      for (const { app } of [first, second, first]) expect(await app.sync.fullSync()).toEqual(done);
    };
    const told = async ({ app }: TestDevice) =>
      (await app.sync.refusedDocuments()).map(({ place, reason, row }) => [
        row.InvoiceNumber ?? row.VouNumber,
        reason,
        place,
      ]);
    company.assign('second', 'colleague');
    await synchronise();
    await sell(second, 'INV00007', 7);
    await sell(second, 'INV00008', 8);
    company.assign('first', 'colleague');
    await first.app.sync.fullSync();
    // Reaches the company before the INV00007 of the second phone, which has not synchronised
    // since its sale. So the later sale gets the number.
    await sell(first, 'INV00007', 99);
    await first.app.sync.fullSync();

    company.refuse('INV00008', 'CustomerClosed');
    company.assign('second', 'salesman');
    await synchronise();
    const refused = [
      ['INV00007', 'numberTaken'],
      ['INV00008', 'CustomerClosed'],
    ];
    // The second phone holds the documents but now belongs to someone else; the first belongs to
    // their salesman but does not hold them.
    expect(await told(second)).toEqual(refused.map((one) => [...one, 'ofColleague']));
    expect(await told(first)).toEqual(refused.map((one) => [...one, 'elsewhere']));
    // Without a reason the refusal is lifted, so INV00008 goes out from the second phone and drops
    // off the list.
    company.refuse('INV00008');
    await synchronise();
    expect(await told(first)).toEqual([['INV00007', 'numberTaken', 'elsewhere']]);
  });

  test('a phone that was set up from a copy of the first goes on with its invoices', async () => {
    const first = await start('first');
    await sell(first, 'INV00006', 6);
    await first.app.sync.fullUpload();
    await sell(first, 'INV00007', 7);
    // The copied disk brings INV00006, already uploaded, and INV00007, still waiting. No first
    // download is needed.
    const copy = await TestDevice.start({
      company,
      hasFiles,
      identifier: 'copy',
      disk: new MemoryDisk(first.disk),
    });
    await edit(copy, 'INV00006', 5);
    await sell(copy, 'INV00008', 8);
    expect(await copy.app.sync.fullUpload()).toEqual(done);
    expect(await taken()).toEqual({ INV00006: 5, INV00007: 7, INV00008: 8 });
    // What both have is one invoice.
    await sell(first, 'INV00008', 80);
    // Only INV00008 clashes, since it was made separately on both. INV00007 comes from the shared
    // past and is not refused.
    expect(await first.app.sync.fullUpload()).toEqual({ ok: false, message: 'missingSyncData' });
    expect(await refusedOn(first)).toEqual([['INV00008', 'numberTaken']]);
  });
});

test('after a reinstallation the last state of an invoice wins, although the browser has got another name', async () => {
  company = createCompany();
  const before = await TestDevice.start({ company, identifier: '' });
  await before.app.sync.firstDownload();
  await sell(before, 'INV00007', 1);
  await before.app.sync.fullUpload();
  await edit(before, 'INV00007', 2);
  // Puts the change to 2 into a batch without sending it, so that it exists only on the device.
  await before.app.sync.getUploadData();
  const disk = new MemoryDisk();
  // Only the records move to the new disk; the database is left behind.
  for (const key of await before.disk.records.keys())
    await disk.records.set(key, (await before.disk.records.get(key))!);
  const after = await TestDevice.start({ company, identifier: '', disk });
  // The batch may carry the DeviceID it was made under, and send() prefers that to the present
  // one.
  expect(after.app.device.getDeviceId()).not.toBe(before.app.device.getDeviceId());
  expect(await after.app.sync.firstDownload()).toEqual(done);
  expect(await taken()).toEqual({ INV00007: 2 });
});
