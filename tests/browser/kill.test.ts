/*
 * Ends the app abruptly, once during its first download and then at several moments of a sign-in,
 * and checks that it recovers with consistent data.
 */
import { expect, test } from 'vitest';
import { openBrowser } from './browser.ts';

test('killed in the middle of its first download, the app begins it again', async () => {
  const t = await openBrowser();
  t.company.fail('GetSyncStream', 'delay:60000');
  // The wait is set up before the tap, so the request cannot slip by unseen.
  const asked = t.page.waitForRequest(/GetSyncStream/);
  await t.tap('start');
  await asked;
  await t.kill();
  await t.firstDownload();
  await t.signIn();
});

test('killed while it saves, the app has written whole entries or none, and their numbers go on', async () => {
  const t = await openBrowser();
  await t.firstDownload();
  for (const moment of [0, 60, 120, 180]) {
    await t.tap('userName');
    await t.tap('1');
    await t.type('password', '1111');
    // Signing in writes into the activity log.
    await t.tap('login');
    await t.page.waitForTimeout(moment);
    await t.kill();
  }
  await t.tap('Refresh');
  await expect.poll(() => t.company.uploaded('bfruHHUserLog')).not.toHaveLength(0);
  const serials = (await t.company.uploaded('bfruHHUserLog')).map(({ HHLogSerial }) => Number(HHLogSerial));
  // Serials must follow each other without gap or repetition: if the first is 5, the next are 6
  // and 7.
  expect(serials).toEqual(serials.map((_, index) => serials[0]! + index));
});
