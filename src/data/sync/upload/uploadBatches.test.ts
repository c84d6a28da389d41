/*
 * Drives the upload of one device against a sandbox company and compares what the company has with
 * the flags and rows left on the device. Most tests save documents, make the company fail, refuse
 * or answer late, upload again and look at the final state. The variable device is shared by the
 * helpers and set anew before each test; tests of a restart, a kill or a reinstallation put
 * another device in its place. Calling getUploadData before a change matters in many of them, as
 * it puts the work into a batch without sending it.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { createCompany } from '../../../../sandbox/company.ts';
import { MemoryDisk } from '../../../platform/storage/memoryStorage.ts';
import type { SqlValue } from '../../sql.ts';
import { positions, TestDevice } from '../testDevice.ts';

/**
 * The helpers read this variable when they are called, so after a test has assigned a new device
 * they work on that one.
 */
let device: TestDevice;
beforeEach(async () => {
  device = await TestDevice.start();
  // It knows whose it is before anybody can work on it.
  await device.app.sync.connect();
});

const upload = () => device.app.sync.fullUpload();
const done = { ok: true };
/**
 * One flag for each row in the order of Id, where 1 means that the row counts as uploaded.
 */
const flags = async (table = 'bfruGpsLog') =>
  (await device.rows(`SELECT _IsUploaded FROM ${table} ORDER BY Id`)).map((row) => row._IsUploaded);
/**
 * Empties the whole list of requests and returns the uploads among them. A call whose result is
 * ignored therefore sets the count back to zero.
 */
const sent = () => device.requests.splice(0).filter((request) => request.endsWith('InsertUploadRecords'));

// An invoice is a header with its total, and a line for each item with its quantity.
const CASH = 4;
const named = (InvoiceNumber: string) => ({ InvoiceType: CASH, InvoiceNumber });
/**
 * Object keys are strings, so ItemID is turned back into a number: { 1: 10, 2: 20 } gives two
 * lines, for items 1 and 2.
 */
const lines = (number: string, items: Record<number, number>, ItemBatch = '') =>
  Object.entries(items).map(([ItemID, InvoiceItemQty]) => ({
    ...named(number),
    ItemID: Number(ItemID),
    ItemBatch,
    InvoiceItemQty,
  }));
const sum = (items: Record<number, number>) => Object.values(items).reduce((total, one) => total + one, 0);

/**
 * Keeps the total equal to the sum of the quantities: { 1: 10, 2: 20 } is saved with 30. The
 * serial is made of the digits of the number.
 */
const save = (number: string, items: Record<number, number>, itemBatch?: string) =>
  device.save({
    bfruInvoiceHeader: [
      {
        ...named(number),
        InvoiceSerial: Number(number.replace(/\D/g, '')),
        InvoiceStatusID: 'A',
        InvoiceTotalVal: sum(items),
      },
    ],
    bfruInvoiceDetail: lines(number, items, itemBatch),
  });
/** As the screen of an invoice does that is edited: its lines are made anew. */
const edit = (number: string, items: Record<number, number>) =>
  device.app.data.transaction(async (tx) => {
    // Removing all lines first means that an item left out of items is gone afterwards. The three
    // steps share one transaction, so no batch can be made from an invoice without its lines.
    await tx.deleteData({ bfruInvoiceDetail: named(number) });
    await tx.insertData({ bfruInvoiceDetail: lines(number, items) });
    await tx.updateData({
      bfruInvoiceHeader: [{ pk: named(number), dt: { InvoiceTotalVal: sum(items) } }],
    });
  });

/** What the company has of an invoice: its total, and the quantities of its items. */
async function atCompany(number: string) {
  // Filters by number, because the company may hold other invoices as well.
  const ofInvoice = async (table: string) =>
    (await device.company.uploaded(table)).filter(({ InvoiceNumber }) => InvoiceNumber === number);
  // A second header under the same number would be a duplicate, so this helper fails the test at
  // once.
  const [header, ...others] = await ofInvoice('bfruInvoiceHeader');
  expect(others).toEqual([]);
  const details = await ofInvoice('bfruInvoiceDetail');
  // Gives undefined when the company has no header of that number, which tests use to show that
  // nothing arrived.
  return (
    header && [
      header.InvoiceTotalVal,
      Object.fromEntries(details.map((row) => [row.ItemID, row.InvoiceItemQty])),
    ]
  );
}

describe('a changed document', () => {
  test('goes out again by itself; a note for the device alone does not', async () => {
    const change = (dt: Record<string, SqlValue>) =>
      device.app.data.transaction((tx) =>
        tx.updateData({ bfruInvoiceHeader: [{ pk: named('INV00007'), dt }] }),
      );
    await save('INV00007', { 1: 10 });
    await upload();
    await change({ InvoiceTotalVal: 12 });
    await upload();
    // Only the header was changed, so the line still has 10 while the total is 12.
    expect(await atCompany('INV00007')).toEqual([12, { 1: 10 }]);

    // A column for the device alone leaves the flag at 1, so there is nothing to send.
    await change({ _InsertDate: 20260101 });
    // Here a real value changes too, but the flag is set in the same update and stays as given.
    await change({ InvoiceTotalVal: 13, _IsUploaded: 1 });
    expect(await flags('bfruInvoiceHeader')).toEqual([1]);
  });

  test('leaves nothing at the company of a line that was removed', async () => {
    await save('INV00007', { 1: 10, 2: 20 });
    // Item 1 is now in a batch that has not left the device, so its removal can still take it out
    // without a trace.
    await device.app.sync.getUploadData();
    await edit('INV00007', { 2: 20 });
    await upload();
    expect(await atCompany('INV00007')).toEqual([20, { 2: 20 }]);

    // From here on the company has it: a line can only be sent without its effect.
    await edit('INV00007', { 2: 25, 3: 30 });
    await upload();
    // Two edits between uploads: item 3 is removed and made again each time, and only its last
    // quantity, 32, may arrive.
    await edit('INV00007', { 3: 31 });
    await edit('INV00007', { 3: 32 });
    await upload();
    expect(await atCompany('INV00007')).toEqual([32, { 2: 0, 3: 32 }]);
    // Item 2 was sent with 0 before. Made again, it must replace that zero, while item 3 now gets
    // one.
    await edit('INV00007', { 2: 5 });
    await upload();
    expect(await atCompany('INV00007')).toEqual([5, { 2: 5, 3: 0 }]);
    // Once the removals are delivered, the device keeps no note of them.
    expect(await device.rows('SELECT * FROM DeletedRow')).toEqual([]);
  });

  test('a line that is removed while it is on its way goes as well', async () => {
    await save('INV00007', { 1: 10, 2: 20 });
    // The company stores the batch but its answer does not come through, so the device cannot yet
    // know that both lines are there.
    device.company.fail('InsertUploadRecords', 'lose');
    await upload();
    await device.app.data.transaction(async (tx) => {
      // The key names no item, so both lines get 3. Item 1 is then deleted and ends as 0, and the
      // total stays 30 because the header is untouched.
      await tx.updateData({ bfruInvoiceDetail: [{ pk: named('INV00007'), dt: { InvoiceItemQty: 3 } }] });
      await tx.deleteData({ bfruInvoiceDetail: { ...named('INV00007'), ItemID: 1 } });
    });
    await upload();
    expect(await atCompany('INV00007')).toEqual([30, { 1: 0, 2: 3 }]);
  });

  test('a deleted one is cancelled at the company, when the company has it', async () => {
    await save('INV00007', { 1: 10 });
    await upload();
    await save('INV00008', { 1: 10 });
    // INV00008 is in a batch but unsent when it is deleted, whereas the company already has
    // INV00007. So only the latter needs a cancellation.
    await device.app.sync.getUploadData();
    for (const number of ['INV00007', 'INV00008'])
      await device.app.data.transaction((tx) =>
        tx.deleteData({ bfruInvoiceDetail: named(number), bfruInvoiceHeader: named(number) }),
      );
    await upload();
    expect(await atCompany('INV00007')).toEqual([0, { 1: 0 }]);
    expect(await atCompany('INV00008')).toBeUndefined();
    expect(await device.company.uploaded('bfruInvoiceHeader')).toMatchObject([{ InvoiceStatusID: 'C' }]);
  });
});

describe('a document that the company refuses', () => {
  beforeEach(async () => {
    await device.app.sync.firstDownload();
    // Each invoice has two lines and a total of its serial plus one, so INV00003 stands at 4.
    for (let serial = 1; serial <= 5; serial++) await save(`INV0000${serial}`, { 1: serial, 2: 1 });
    device.company.refuse('INV00003', 'CustomerClosed');
  });

  test('holds up neither the others nor the download, and is told with its reason', async () => {
    // Changed after the first download, so the new value on the device proves that the sync went
    // on to download after the refusal.
    device.company.setSetting('MoneyRound', 1);
    expect(await device.app.sync.fullSync({ syncDownloadGuid: 'second' })).toEqual(done);
    expect(device.app.tolka.getSetting('MoneyRound', 0)).toBe(1);
    const taken = await device.company.uploaded('bfruInvoiceHeader');
    expect(taken.map((row) => row.InvoiceNumber).sort()).toEqual([
      'INV00001',
      'INV00002',
      'INV00004',
      'INV00005',
    ]);
    expect(await device.app.sync.refusedDocuments()).toMatchObject([
      { reason: 'CustomerClosed', table: 'bfruInvoiceHeader', row: { InvoiceNumber: 'INV00003' } },
    ]);
    // It waits for the user: later uploads leave it alone.
    sent();
    await save('INV00006', { 1: 6 });
    expect(await upload()).toEqual(done);
    // The single request carries INV00006; offering INV00003 again would have taken another.
    expect(sent()).toHaveLength(1);
  });

  test('goes out whole when it is tried again, or changed', async () => {
    expect(await upload()).toEqual({ ok: false, message: 'missingSyncData' });
    expect(await device.app.sync.retryRefused()).toEqual({ ok: false, message: 'missingSyncData' });
    device.company.refuse('INV00003');
    device.company.refuse('INV00005', 'CustomerClosed');
    // The company has INV00005 from the first upload with { 1: 5, 2: 1 }. This change makes it go
    // out again and meet the new refusal.
    await edit('INV00005', { 1: 9 });
    expect(await device.app.sync.retryRefused()).toEqual({ ok: false, message: 'missingSyncData' });
    // Both lines arrive with the header, although nothing in the document was changed since it was
    // refused.
    expect(await atCompany('INV00003')).toEqual([4, { 1: 3, 2: 1 }]);

    device.company.refuse('INV00005');
    // Changes only the header, to 8, while the lines still add up to 9. The earlier edit of the
    // lines must travel along, with 0 for the removed item 2.
    await device.app.data.transaction((tx) =>
      tx.updateData({ bfruInvoiceHeader: [{ pk: named('INV00005'), dt: { InvoiceTotalVal: 8 } }] }),
    );
    expect(await upload()).toEqual(done);
    expect(await atCompany('INV00005')).toEqual([8, { 1: 9, 2: 0 }]);
    expect(await device.app.sync.refusedDocuments()).toEqual([]);
  });

  test('goes out again without a picture that was taken off, which comes to life nowhere', async () => {
    const picture = { VoucherTypeID: CASH, VoucherNumber: 'INV00003', PictureID: 'a picture' };
    const taken = { HHUserID: 1, CustomerID: 1, PictureTakeTime: '20260302080000000', IsAttachment: 0 };
    await device.save({ bfruVoucherPicturesData: [{ ...picture, ...taken }] });
    await upload();
    device.company.refuse('INV00003');
    // Taking off the picture is itself a change to the document, so a plain upload offers it again
    // without retryRefused.
    await device.app.data.transaction((tx) => tx.deleteData({ bfruVoucherPicturesData: picture }));
    expect(await upload()).toEqual(done);
    expect(await atCompany('INV00003')).toEqual([4, { 1: 3, 2: 1 }]);
    expect(await device.company.uploaded('bfruVoucherPicturesData')).toEqual([]);
    // The company never had the picture, so its removal needs no message and leaves no note.
    expect(await device.rows('SELECT * FROM DeletedRow')).toEqual([]);
  });

  test('is not to blame when the company takes nothing at all', async () => {
    // Two refusals are needed: send() gives uploadNotTaken only when a batch with empty content is
    // refused as well, which shows that no document is the cause.
    device.company.fail('InsertUploadRecords', 'refuse:Busy', { times: 2 });
    expect(await upload()).toEqual({ ok: false, message: 'uploadNotTaken' });
    expect(await device.app.sync.refusedDocuments()).toEqual([]);
    device.company.refuse('INV00003');
    // None of the five was marked as refused, so a plain upload delivers them without a retry.
    expect(await upload()).toEqual(done);
    expect(await device.company.uploaded('bfruInvoiceHeader')).toHaveLength(5);
  });
});

describe('the newest state wins', () => {
  test('when the company stores an older one late, after an error page', async () => {
    // Each round lets the older batch arrive one request later, so that it falls between different
    // steps of the uploads that follow. Round 10 uses INV000010, which is longer but still unique.
    for (let requests = 0; requests < 12; requests++) {
      const number = `INV0000${requests}`;
      await save(number, { 1: 1 });
      // Fixes quantity 1 in a batch before the edit to 2, so that an older state exists which can
      // arrive late.
      await device.app.sync.getUploadData();
      await edit(number, { 1: 2 });
      device.company.fail('InsertUploadRecords', `late:${requests}`);
      await upload();
      await edit(number, { 1: 3 });
      await upload();
      // Makes as many further requests as the delay asks for, so that a late batch has been stored
      // before the company is looked at.
      for (let i = 0; i < requests; i++) await device.app.sync.connect();
      expect(await atCompany(number)).toEqual([3, { 1: 3 }]);
    }
  });

  test('when two rows of the device have one key', async () => {
    // The same arguments give both rows the same key. Making a batch after each one puts them into
    // different batches, and the newer must arrive last.
    for (const text of ['older', 'newer']) {
      await device.save(positions(1, 0, text));
      await device.app.sync.getUploadData();
    }
    device.company.fail('InsertUploadRecords', 'drop', { after: 1 });
    for (let i = 0; i < 4; i++) await upload();
    expect(await device.company.uploaded('bfruGpsLog')).toMatchObject([{ GpsFullInfo: 'newer' }]);
    // The company keeps one row, but both rows of the device count as delivered; otherwise the
    // older could go out again.
    expect(await flags()).toEqual([1, 1]);
  });

  test('when the app is killed while it finishes a batch, and downloads before it uploads again', async () => {
    await device.app.sync.firstDownload();
    await save('INV00007', { 1: 1 });
    // Recording starts after the invoice is saved, so each moment lies within the upload and
    // already holds the invoice.
    const moments = device.recordMoments();
    await upload();
    const { company } = device;
    for (const [index, { disk }] of moments.entries()) {
      // Starts at 2 and grows with each round, so a state from the first upload or an earlier
      // round cannot pass for the new one.
      const quantity = index + 2;
      device = await TestDevice.start({ company, disk });
      await device.app.sync.connect();
      // The download comes before the next upload on purpose: it must not make the device lose
      // track of what the company already has.
      expect(await device.app.sync.download({ syncDownloadGuid: crypto.randomUUID() })).toEqual(done);
      await edit('INV00007', { 1: quantity });
      await device.app.sync.getUploadData();
      await upload();
      expect(await atCompany('INV00007')).toEqual([quantity, { 1: quantity }]);
      expect(await flags('bfruInvoiceHeader')).toEqual([1]);
    }
  });
});

test('the work of a salesman goes out under his name after the device was given to another', async () => {
  const { company } = device;
  await device.app.sync.connect();
  await save('INV00007', { 1: 1 });
  // INV00007 is already in a batch when the device changes hands and INV00008 is not. Both must
  // keep the name of the salesman who made them.
  await device.app.sync.getUploadData();
  await save('INV00008', { 1: 1 });
  company.assign('device-1', 'merchandiser');
  await upload();
  expect(await company.uploaded('bfruInvoiceHeader', 'salesman')).toHaveLength(2);
  expect(await company.uploaded('bfruInvoiceHeader', 'merchandiser')).toEqual([]);

  // An edit after the change does not move the document to the new owner; only the new INV00009 is
  // his.
  await edit('INV00007', { 1: 2 });
  await save('INV00009', { 1: 1 });
  await upload();
  expect(await company.uploaded('bfruInvoiceHeader', 'salesman')).toMatchObject([{ InvoiceTotalVal: 2 }, {}]);
  expect(await company.uploaded('bfruInvoiceHeader', 'merchandiser')).toMatchObject([
    { InvoiceNumber: 'INV00009' },
  ]);
});

test('a batch has room for 500,000 characters, and no document is cut in two', async () => {
  // Each invoice has 700 lines with 200 characters of batch text, at least 140,000 characters.
  // Five of them exceed 700,000 and cannot fit into one batch.
  const manyItems = Object.fromEntries(Array.from({ length: 700 }, (_, item) => [item + 1, 1]));
  for (const number of ['INV00001', 'INV00002', 'INV00003', 'INV00004', 'INV00005'])
    await save(number, manyItems, 'x'.repeat(200));
  await device.app.sync.getUploadData();
  const batches = await device.rows<{ SyncUpdateData: string }>('SELECT SyncUpdateData FROM sysSyncUpdate');
  expect(batches.length).toBeGreaterThan(1);
  const found = batches.flatMap(({ SyncUpdateData }) => {
    // The bound lies above 500,000, which leaves room for a batch that ends with a whole document.
    expect(SyncUpdateData.length).toBeLessThan(700_000);
    const { bfruInvoiceHeader: headers, bfruInvoiceDetail: details } = JSON.parse(SyncUpdateData);
    // Wherever a header lies, its 700 lines lie in the same batch.
    expect(details.d).toHaveLength(700 * headers.d.length);
    expect(headers.f).not.toContain('_IsUploaded');
    return headers.d;
  });
  expect(found).toHaveLength(5);
  await device.app.sync.getUploadData();
  // Asking again without new work makes no further batches.
  expect(await device.rows('SELECT Id FROM sysSyncUpdate')).toHaveLength(batches.length);
});

describe('after a lost database', () => {
  // Carries over only the records, so the new device starts without the database but with whatever
  // was kept beside it.
  const reinstall = async () => {
    const disk = new MemoryDisk();
    for (const key of await device.disk.records.keys())
      await disk.records.set(key, (await device.disk.records.get(key))!);
    device = await TestDevice.start({ company: device.company, disk });
  };
  // Gives false when no number could be had, which fails a comparison with the expected one.
  const nextNumber = () =>
    device.app.data.transaction(async (tx) => {
      const numbered = await device.app.tolka.getOwnerVou(tx, 'CASHINV');
      return numbered.ok && numbered.vou.VouNumber;
    });

  beforeEach(async () => {
    await device.app.sync.firstDownload();
    await save('INV00007', { 1: 1 });
    await save('INV00008', { 1: 2 });
    await device.app.sync.getUploadData();
    await reinstall();
  });

  test('the earlier work is sent before the first download, and its numbers are taken', async () => {
    device.company.fail('InsertUploadRecords', 'drop');
    // The first download stops when the earlier work cannot be sent. Going on could give out
    // INV00007 and INV00008 a second time.
    expect(await device.app.sync.firstDownload()).toEqual({ ok: false, message: 'ServerNotAvailable' });
    expect(await device.app.sync.firstDownload()).toEqual(done);
    expect(await atCompany('INV00008')).toEqual([2, { 1: 2 }]);
    expect(await nextNumber()).toBe('INV00009');
  });

  test('a refused document is still there, and its number is not given out again', async () => {
    device.company.refuse('INV00008', 'CustomerClosed');
    // A refusal, unlike a lost connection, does not hold up the first download.
    expect(await device.app.sync.firstDownload()).toEqual(done);
    expect(await nextNumber()).toBe('INV00009');
    await upload();
    expect(await device.app.sync.refusedDocuments()).toMatchObject([{ row: { InvoiceNumber: 'INV00008' } }]);
    // The refused document has to outlive a second loss of the database, since the company still
    // does not have it.
    await reinstall();
    device.company.refuse('INV00008');
    await device.app.sync.firstDownload();
    expect(await atCompany('INV00008')).toEqual([2, { 1: 2 }]);
  });
});

describe('an upload that is interrupted', () => {
  test('the service stops in the middle: the rest goes out later, and nothing twice', async () => {
    // Each text alone fills the room of a batch, so the five rows make five batches, and the
    // differing index gives each its own key.
    for (let i = 0; i < 5; i++) await device.save(positions(1, i, 'x'.repeat(500_000)));
    device.company.fail('InsertUploadRecords', 'stop', { after: 2 });
    expect(await upload()).toEqual({ ok: false, message: 'ServerNotAvailable' });
    device.company.start();
    await device.restart();
    sent();
    expect(await upload()).toEqual(done);
    // Two of the five were taken before the service stopped, so three remain.
    expect(sent()).toHaveLength(3);
    expect(await device.company.uploaded('bfruGpsLog')).toHaveLength(5);
    expect(await flags()).toEqual([1, 1, 1, 1, 1]);
    // When everything is delivered, the copy kept outside the database is removed too.
    expect(await device.app.data.objects.get('SyncUpload', 'SYNCREC')).toBeUndefined();
  });

  test('a batch whose answer was lost is not sent again', async () => {
    await device.save(positions(1));
    device.company.fail('InsertUploadRecords', 'lose');
    expect((await upload()).ok).toBe(false);
    sent();
    expect(await upload()).toEqual(done);
    // The device asks which batches have arrived and finds this one confirmed, so it is finished
    // without another InsertUploadRecords.
    expect(sent()).toEqual([]);
    expect(await flags()).toEqual([1]);
  });

  test('killed at any moment, the device has every row, and the next upload delivers all', async () => {
    await device.save(positions(3));
    const moments = device.recordMoments();
    await upload();
    // Guards against a loop that would pass because hardly any moments were recorded.
    expect(moments.length).toBeGreaterThan(5);
    for (const { disk, received } of moments) {
      const company = createCompany();
      // Replays to a new company the requests received up to that moment, so that both sides stand
      // where they stood when the app was killed.
      for (const request of received) await company.fetch(...request);
      device = await TestDevice.start({ company, disk });
      expect(await upload()).toEqual(done);
      expect(await company.uploaded('bfruGpsLog')).toHaveLength(3);
      expect(await flags()).toEqual([1, 1, 1]);
    }
  });

  test('work goes out although the device has no place for second copies', async () => {
    await device.save(positions(1));
    // Reading the copies now fails, but the batches in the database are enough to go on.
    device.app.data.objects.get = () => Promise.reject(new Error('The store cannot be opened'));
    expect(await upload()).toEqual(done);
    expect(await flags()).toEqual([1]);
  });

  test('a run that the user stops ends after the step at hand, and says nothing', async () => {
    await device.save(positions(1));
    const { platform, core } = device.app;
    const { fetch } = platform;
    platform.fetch = (input, init) => {
      // Stops the run just as a request goes out. The request is still made, and the run ends
      // after it.
      core.messages.mask?.abort?.();
      return fetch(input, init);
    };
    // There is no message in the outcome, since a stop by the user is not an error to report.
    expect(await upload()).toEqual({ ok: false });
    expect(core.messages.mask).toBeUndefined();
  });

  test('a batch has time for a slow line', async () => {
    const timeout = vi.spyOn(AbortSignal, 'timeout');
    await device.save(positions(1, 0, 'x'.repeat(400_000)));
    await upload();
    // The longest timeout is taken because other requests set shorter ones. For 400,000 characters
    // it must exceed 200,000 milliseconds, so it has to grow with the size of the batch.
    expect(Math.max(...timeout.mock.calls.map(([time]) => time))).toBeGreaterThan(200_000);
    timeout.mockRestore();
  });
});

test('what waits is told as its users know it: a document with all its rows, and nothing that the app has noted by itself', async () => {
  const request = { ReturnRequestType: 71, ReturnRequestNumber: 'R1' };
  const tracking = { LocationTrackTypeID: 1003, LocationTrackNumber: 'T1' };
  // The request has a header and a line under one number, and the two tracking rows differ only in
  // LocationID. Seven rows are saved in all, which is also the sum of the two figures expected
  // below.
  await device.save({
    bfruReturnRequestHeaderV2: [request],
    bfruReturnRequestDetailV2: [{ ...request, ItemID: 1 }],
    bfruLocationTrackHeader: [1, 2].map((LocationID) => ({ ...tracking, LocationID })),
    bfruNote: [{ NoteGuid: 'n1' }, { NoteGuid: 'n2' }],
    bfruHHUserLog: [{ HHLogSerial: 1 }],
  });
  expect(await device.app.sync.waitingWork()).toEqual({ documents: 4, others: 3 });
});
