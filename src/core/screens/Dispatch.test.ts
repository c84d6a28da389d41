/*
 * Drives a started test app with scans and push messages and checks which of them arrive. Each
 * test puts its own handler on the active panel and collects in an array what reaches it.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

// Each part is replaced once, so 1-2-3XX becomes 12-30X. The repeat after 400 ms is within the 500
// and is dropped, the one after 600 counts. With the clock an hour back the time since is
// negative, which counts too.
test('scans: the company may map them, and the same code that follows at once is the same scan', async () => {
  const t = await startTestApp({ user: 'sami', settings: { barcodeMapping: '{"-":"","X":"0"}' } });
  const { core } = t.app;
  const scans: string[] = [];
  core.activePanel!.readBarcode = (text) => scans.push(text);
  await t.scan(' 1-2-3XX ');
  await t.wait(400);
  core.readBarcode(' 1-2-3XX ');
  core.readBarcode('another');
  core.readBarcode('another');
  await t.wait(600);
  core.readBarcode('another');
  t.setClock(new Date(Date.now() - 3_600_000));
  core.readBarcode('another');
  expect(scans).toEqual(['12-30X', 'another', 'another', 'another']);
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

  // The refusal is not awaited where it is shown, hence the wait before the message is read.
  await core.addPanel('tolka-customerlist');
  core.pushNotification({ NotificationType: 3 });
  await t.wait(0);
  expect(t.message()).toBe('closeOpenPanel');
  expect(pushes).toHaveLength(1);
});
