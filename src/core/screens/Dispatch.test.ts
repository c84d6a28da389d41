import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

test('scans: the company may map them, and one that follows at once is the same', async () => {
  const t = await startTestApp({ user: 'sami', settings: { barcodeMapping: '{"-":"","X":"0"}' } });
  const { core } = t.app;
  const scans: string[] = [];
  core.activePanel!.readBarcode = (text) => scans.push(text);
  await t.scan(' 1-2-3XX ');
  await t.wait(400);
  core.readBarcode('too soon');
  await t.wait(200);
  core.readBarcode('600 ms');
  t.setClock(new Date(Date.now() - 3_600_000));
  core.readBarcode('after the clock went back');
  expect(scans).toEqual(['12-30X', '600 ms', 'after the clock went back']);
});

test('a scan closes a notice and goes to the screen below it', async () => {
  const t = await startTestApp({ user: 'sami' });
  const { core } = t.app;
  const scans: string[] = [];
  core.activePanel!.readBarcode = (text) => scans.push(text);
  await t.run(() => core.showMessage('CheckData'));
  await t.scan('628');
  expect([t.message(), scans]).toEqual([undefined, ['628']]);
});

test('a push that opens a screen reaches home, and is refused where it would lie on other work', async () => {
  const t = await startTestApp({ user: 'sami' });
  const { core } = t.app;
  const pushes: unknown[] = [];
  core.activePanel!.pushNotification = (message) => pushes.push(message);
  core.pushNotification({ NotificationType: '3' });
  expect(pushes).toHaveLength(1);

  await core.addPanel('tolka-customerlist');
  core.pushNotification({ NotificationType: 3 });
  await t.wait(0);
  expect(t.message()).toBe('closeOpenPanel');
  expect(pushes).toHaveLength(1);
});
