/*
 * Runs whole uploads from a test device to a test company and checks the requests made, the rows
 * the company then holds and the `_IsUploaded` states left on the device. The first group runs
 * each test twice, with and without file storage, because `uploadByProcedures` chooses its way of
 * sending by that. All tests share `device`, which each one gets anew, and the helpers read
 * whichever is current.
 */
import { unzipSync } from 'fflate';
import { beforeEach, describe, expect, test } from 'vitest';
import { positions, TestDevice } from '../testDevice.ts';

let device: TestDevice;
const upload = () => device.app.sync.fullUpload();
const done = { ok: true };
const states = async (table = 'bfruGpsLog') =>
  (await device.rows(`SELECT _IsUploaded FROM ${table} ORDER BY Id`)).map((row) => row._IsUploaded);
/**
 * Reading empties the list, so each call tells only what was requested since the last one;
 * `beforeEach` uses this to drop the requests of the first download.
 */
const requests = () => device.requests.splice(0).map((request) => request.replace('company ', ''));

/** A step of the activity log, which has a procedure of its own, and a position with the documents. */
const work = (serial: number) => ({
  ...positions(1, serial),
  bfruHHUserLog: [{ HHLogSerial: serial, HHLogDate: `202601010000${String(serial).padStart(5, '0')}` }],
});

describe.each([
  ['a package', true, ['SetSyncStream', 'SyncUpload']],
  ['text', false, ['FullUploadJS']],
])('work that goes out as %s', (_, hasFiles, ways) => {
  beforeEach(async () => {
    device = await TestDevice.start({ hasFiles });
    device.company.setSetting('MobileSynchMechanism', 1);
    await device.app.sync.firstDownload();
    requests();
  });

  test('is taken over by procedures; with nothing to send there is no request', async () => {
    expect(await upload()).toEqual(done);
    expect(requests()).toEqual([]);
    await device.save(work(1));
    expect(await upload()).toEqual(done);
    // One `SyncUploadFinish` per procedure: one takes the log, the other the positions. No parcel
    // had to wait for another, so there is no second round with its own `Connect`.
    expect(requests()).toEqual(['Connect', ...ways, 'SyncUploadFinish', 'SyncUploadFinish']);
    expect(await device.company.uploaded('bfruGpsLog')).toMatchObject([{ Latitude: 31.9, GpsFullInfo: 'x' }]);
    expect([...(await states()), ...(await states('bfruHHUserLog'))]).toEqual([1, 1]);
  });

  test('a procedure that fails leaves its tables waiting, and the rest is uploaded', async () => {
    await device.save(work(1));
    // Lets the first procedure through and drops the second. Each is settled in its own
    // transaction, so the log stays uploaded while the position waits.
    device.company.fail('SyncUploadFinish', 'drop', { after: 1 });
    expect(await upload()).toEqual({ ok: false, message: 'InvalidConnection' });
    expect(await states('bfruHHUserLog')).toEqual([1]);
    expect(await device.company.uploaded('bfruGpsLog')).toEqual([]);
    expect(await upload()).toEqual(done);
    expect(await states()).toEqual([1]);
  });

  test('what is added or changed meanwhile waits for the next upload', async () => {
    await device.save(work(1));
    const { platform } = device.app;
    const { fetch } = platform;
    let isChanged = false;
    platform.fetch = async (input, init) => {
      if (!isChanged && String(input).endsWith('SyncUploadFinish')) {
        // Set before the first `await`, so the change happens once, after packing and before the
        // first take-over.
        isChanged = true;
        await device.save(positions(1, 2));
        await device.app.data.transaction((tx) =>
          tx.updateData({ bfruGpsLog: [{ pk: { Id: 1 }, dt: { GpsFullInfo: 'y' } }] }),
        );
      }
      return fetch(input, init);
    };
    expect(await upload()).toEqual(done);
    // Row 1 was taken over as 'x' but has become 'y' since; row 2 was never packed.
    expect(await states()).toEqual([0, 0]);
    await upload();
    expect(await device.company.uploaded('bfruGpsLog')).toMatchObject([{ GpsFullInfo: 'y' }, {}]);
  });

  test('the character between the values may be in them', async () => {
    await device.save(positions(1, 0, 'a~b'));
    await upload();
    // In the text a `~` would split the value in two and shift all that follow, so `streamOf`
    // replaces it. Null travels as an empty field and arrives as null again.
    expect(await device.company.uploaded('bfruGpsLog')).toMatchObject([
      { GpsFullInfo: hasFiles ? 'a~b' : 'a∼b', Accuracy: null },
    ]);
  });

  test('the company may compare the activity log that it has', async () => {
    device.company.setSetting('CheckSyncData', 1);
    await device.app.sync.download();
    await device.save(work(1));
    // An answer that is no date fails `hasWholeLog`, which runs before the rows are settled.
    device.company.fail('GetLastDateAfterEachSync', 'garbage');
    expect(await upload()).toEqual({ ok: false, message: 'missingSyncData' });
    expect(await states('bfruHHUserLog')).not.toEqual([1]);
    expect(await upload()).toEqual(done);
  });
});

test('a company that wants a backup copy gets one before the upload, which does not wait for it in vain', async () => {
  device = await TestDevice.start();
  device.company.setSetting('ApplyBackupBeforeUpload', 2);
  await device.app.sync.firstDownload();
  const attempt = { PaymentUniqueID: '101_a1', _Confirmation: 'The code is 4711' };
  await device.save({ ...positions(1), bfruVoucherPaymentTransaction: [attempt] });
  device.company.fail('SyncBackup', 'refuse:Full');
  expect(await upload()).toEqual(done);
  const records = await device.company.records;
  expect(records.files()).toEqual([]);
  await upload();
  expect(records.files()).toHaveLength(1);
  const [content] = Object.values(unzipSync(records.file(records.files()[0]!)!));
  // Latin-1 gives every byte a character, so ASCII text can be found in binary content.
  const text = new TextDecoder('latin1').decode(content);
  expect([text.includes('101_a1'), text.includes('4711')]).toEqual([true, false]);
});
