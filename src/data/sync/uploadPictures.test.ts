/*
 * Runs picture uploads from a test device against a simulated company that can be made to stop,
 * refuse or drop a request. Before each test a fresh device makes its first download and gets
 * three waiting pictures, each with a file and an entry in the image list. The tests then compare
 * three things: what the sync answers, what still waits on the device, and what the company has
 * received.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { Scope } from '../tables/sync.ts';
import { TestDevice } from './testDevice.ts';

let device: TestDevice;
beforeEach(async () => {
  device = await TestDevice.start();
  await device.app.sync.firstDownload();
  for (const id of ['one', 'two', 'three']) {
    await device.app.platform.storage.files.write(`images/${id}`, id);
    device.app.core.images.addImage(id, 4);
  }
});

const waiting = () => device.app.core.images.waiting;
/**
 * The reversal puts the files in the order of sending, which the expectations rely on.
 */
const received = async () => (await device.company.records).files().reverse();

test('pictures go out one by one; the one that a broken connection has stopped goes out next time', async () => {
  const shown = vi.spyOn(device.app.core, 'setMask');
  device.company.fail('SyncUploadPicture', 'stop', { after: 1 });
  const { sync } = device.app;
  expect(await sync.fullUpload({ uploadImage: 1 })).toEqual({ ok: false, message: 'InvalidConnection' });
  expect(waiting()).toEqual(['two', 'three']);
  device.company.start();
  expect(await sync.fullUpload({ uploadImage: 1 })).toEqual({ ok: true });
  expect(await received()).toEqual(['picture-one-4', 'picture-two-4', 'picture-three-4']);
  // Each run shows 0 when the step opens, then a share as each picture begins: the second of three
  // gives 33, and in the next run the second of two gives 50.
  const percentages = shown.mock.calls.filter(([key]) => key === 'syncUploadImage').map(([, of]) => of);
  expect(percentages).toEqual([[0], [0], [33], [0], [0], [50]]);
});

test('one whose file is gone, or that the company does not take, holds up nothing', async () => {
  const { core, platform, sync } = device.app;
  // Only the file goes; the entry stays, so the picture is still tried. It fails before any
  // request is made, which is why the refusal below falls on 'two'.
  await platform.storage.files.delete('images/one');
  device.company.fail('SyncUploadPicture', 'refuse:TooLarge');
  device.company.setSetting('MoneyRound', 1);
  expect(await sync.fullSync({ uploadImage: 1 })).toEqual({ ok: true });
  expect(device.app.tolka.getSetting('MoneyRound', 0)).toBe(1);
  expect(await received()).toEqual(['picture-three-4']);
  expect([core.images.getImageStatus('one'), waiting()]).toEqual([undefined, ['two']]);
  const log = await device.rows('SELECT HHExceptionTrack FROM bfruhhExceptionLog');
  expect(log.map(({ HHExceptionTrack }) => HHExceptionTrack)).toEqual([
    'one: The file is gone',
    'two: TooLarge',
  ]);
});

test('one that the web server cuts off holds up neither the others nor the download, and its user finds it', async () => {
  const { core, sync } = device.app;
  for (const isFirst of [true, false]) {
    // In the second round 'four' takes the request that passes, and 'one' is cut off again.
    device.company.fail('SyncUploadPicture', 'drop', { after: isFirst ? 0 : 1 });
    // The value differs in each round, so the second cannot pass on what the first downloaded.
    device.company.setSetting('MoneyRound', isFirst ? 1 : 3);
    if (!isFirst) core.images.addImage('four', 4);
    await device.app.platform.storage.files.write('images/four', 'four');
    const ended = await sync.runScope(Scope.Sync, { uploadImage: 1 });
    // He is told of it once.
    expect(ended).toEqual({ ok: true, refused: isFirst ? 1 : 0 });
    expect(device.app.tolka.getSetting('MoneyRound', 0)).toBe(isFirst ? 1 : 3);
    expect([waiting(), await sync.countRefused()]).toEqual([['one'], 1]);
  }
  expect(await sync.retryRefused({ uploadImage: 1 })).toEqual({ ok: true });
  expect(await sync.countRefused()).toBe(0);
});

test('who asks for one picture learns whether it has arrived', async () => {
  const { sync } = device.app;
  device.company.fail('SyncUploadPicture', 'refuse:TooLarge');
  expect(await sync.fullUpload({ imageId: 'two' })).toEqual({ ok: false, message: 'uploadNotTaken' });
  // Asking by id does not go through the list of pictures ready to send, so the earlier refusal
  // does not keep this one back.
  expect(await sync.fullUpload({ imageId: 'two' })).toEqual({ ok: true });
  expect(await received()).toEqual(['picture-two-4']);
});
