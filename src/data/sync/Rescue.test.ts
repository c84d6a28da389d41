/*
 * Deletes the browser's stored data under a running app and follows the rescue from the first
 * warning to the restart. Both tests cut the network first, so that a look fails, and then restore
 * it. Waits of 60,000 ms match the interval between two looks, so each wait brings the next
 * attempt.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { saveReceipt } from '../../core/product/testRules.ts';

test('when the data are deleted in the browser, all work is sent before the app begins anew', async () => {
  let restarts = 0;
  const restart = () => {
    restarts++;
  };
  const t = await startTestApp({ user: 'sami', device: { restart, identifier: undefined } });
  const receipts = () => t.company.uploaded('bfruReceiptHeader');
  await t.wait(60_000);
  t.isOnline = false;
  t.disk.isDeleted = true;
  // Saving a document triggers a look by itself, so the warning below needs no further wait.
  await t.run(() => t.app.tolka.saveDocument((_, save) => saveReceipt(save)));
  const outbox = await t.app.conversations.outbox();
  const letter = outbox.of({ NotificationSession: 'new', people: [503] });
  outbox.write(letter, { MessageText: 'On my way' });
  outbox.post(letter, 1);
  expect(t.message()).toBe('dataDeleted');
  // Whenever he closes it, the next start is known to the company.
  expect(await t.app.data.objects.get('DeviceName', 'deviceId')).toMatchObject({
    id: t.app.core.getSetting('deviceId'),
  });
  await t.tap('ok');
  await t.wait(60_000);
  // This look fails offline too, but the warning is given only once.
  expect(t.message()).toBeUndefined();

  // What he is entering comes first.
  await t.open('core-setting');
  t.isOnline = true;
  await t.wait(60_000);
  expect(await receipts()).toHaveLength(1);
  expect(await t.company.uploaded('Message')).toHaveLength(1);
  expect(t.message()).toBeUndefined();
  await t.run(() => t.app.core.removePanel());
  await t.wait(60_000);
  // The restart comes after the awaited message, so the count stays 0 until he taps.
  expect([t.message(), restarts]).toEqual(['beginsAnew', 0]);
  await t.tap('ok');
  expect(restarts).toBe(1);
});

test('pictures that are still there are sent, and who loses something hears what', async () => {
  const t = await startTestApp({ user: 'sami' });
  const { core, platform } = t.app;
  // Only "since" gets a file below; "before" is ready to send without one, which makes the loss 1
  // picture.
  for (const id of ['before', 'since']) core.images.addImage(id, 4);
  await platform.storage.files.write('images/since', 'a picture');
  t.disk.isDeleted = true;
  t.isOnline = false;
  await t.wait(60_000);
  await t.tap('ok');
  t.isOnline = true;
  await t.wait(60_000);
  expect((await t.company.records).files()).toEqual(['picture-since-4']);
  expect(t.message()).toBe('beginsAnewWithLoss');
  expect(t.shown()).toContain('This was lost: 1 picture.');
});
