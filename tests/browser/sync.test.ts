/*
 * Stores a receipt and a photo on the device, sends both, and checks what the screen says on the
 * way and what the company has received at the end.
 */
import { expect, test } from 'vitest';
import { openBrowser } from './browser.ts';

test('a day’s work goes out as a package, with its photos, and the screen tells how far it is', async () => {
  const t = await openBrowser();
  t.company.setSetting('MobileSynchMechanism', 1);
  await t.firstDownload();
  await t.signIn();
  await t.run(async ({ core, data, platform }) => {
    const receipt = { ReceiptType: 3, ReceiptNumber: 'REC00018', ReceiptTotalVal: 38.5 };
    await data.transaction((tx) => tx.insertData({ bfruReceiptHeader: [receipt] }));
    await platform.storage.files.write('images/photo', new Uint8Array(3_000_000));
    core.images.addImage('photo', 1);
  });
  await t.tap('core-synchronization');
  await t.sees('Your company is waiting for 1 of your documents');
  await t.isAccessible();
  // The delay holds the pictures step open, so that its 100% can be seen and checked before the
  // company is started below.
  t.company.fail('SyncUploadPicture', 'delay:3600000');
  await t.tap('sync');
  // All of it has gone, and the company takes its time.
  await t.sees('Sending your pictures: 100%');
  await t.isAccessible();
  t.company.start();
  await t.sees('Everything is up to date');
  expect(await t.company.uploaded('bfruReceiptHeader')).toMatchObject([{ ReceiptTotalVal: 38.5 }]);
  const photo = async () => (await t.company.records).file('picture-photo-1')?.length;
  // The picture is polled for, and must have as many bytes as were written above.
  await expect.poll(photo).toBe(3_000_000);
});
