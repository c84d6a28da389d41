import { beforeEach, expect, test, vi } from 'vitest';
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
const received = async () => (await device.company.records).files().reverse();

test('pictures go out one by one; the one that a broken connection has stopped goes out next time', async () => {
  const shown = vi.spyOn(device.app.core, 'setMask');
  device.company.fail('SyncUploadPicture', 'drop', { after: 1 });
  const { sync } = device.app;
  expect(await sync.fullUpload({ uploadImage: 1 })).toEqual({ ok: false, message: 'InvalidConnection' });
  expect(waiting()).toEqual(['two', 'three']);
  expect(await sync.fullUpload({ uploadImage: 1 })).toEqual({ ok: true });
  expect(await received()).toEqual(['picture-one-4', 'picture-two-4', 'picture-three-4']);
  const percentages = shown.mock.calls.filter(([key]) => key === 'syncUploadImage').map(([, of]) => of);
  expect(percentages).toEqual([[0], [0], [33], [0], [0], [50]]);
});

test('one whose file is gone, or that the company does not take, holds up nothing', async () => {
  const { core, platform, sync } = device.app;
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

test('who asks for one picture learns whether it has arrived', async () => {
  const { sync } = device.app;
  device.company.fail('SyncUploadPicture', 'refuse:TooLarge');
  expect(await sync.fullUpload({ imageId: 'two' })).toEqual({ ok: false, message: 'uploadNotTaken' });
  expect(await sync.fullUpload({ imageId: 'two' })).toEqual({ ok: true });
  expect(await received()).toEqual(['picture-two-4']);
});
