import { expect, test } from 'vitest';
import { openBrowser } from './browser.ts';

// Now and then the browser needs some seconds to see the room that the app has made. Until then the app says that the
// device is full, and asks to try again.
test('a full device still starts, signs in and sends what waits', { retry: 3 }, async () => {
  const t = await openBrowser();
  await t.firstDownload();
  await t.signIn();
  const patience = { timeout: 30_000 };
  t.context.setDefaultTimeout(patience.timeout);
  const hasReserve = () =>
    t.page.evaluate(async () => {
      const root = await navigator.storage.getDirectory();
      const files = await root.getDirectoryHandle('files');
      const reserve = await files.getFileHandle('reserve').catch(() => undefined);
      return reserve !== undefined;
    });
  await expect.poll(hasReserve).toBe(true);

  const other = await t.context.newPage();
  await t.page.close();
  const devtools = await t.context.newCDPSession(other);
  const { origin } = new URL(t.address);
  const { usage } = await devtools.send('Storage.getUsageAndQuota', { origin });
  await devtools.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: usage });
  await t.open();
  await t.tap('Refresh');
  await expect.poll(() => t.company.uploaded('bfruHHUserLog'), patience).not.toHaveLength(0);
  await t.signIn();
  await t.sees('Start the journey');
});

test('a first start that was broken off does not spoil the next one', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  const page = await t.context.newPage();
  await t.page.close();
  await page.goto(`${t.address}icon.svg`);
  // The files of the databases are made one after the other: here the app got no further than the first.
  const leaveOneFile = async () => {
    const root = await navigator.storage.getDirectory();
    await root.removeEntry('databases', { recursive: true });
    const databases = await root.getDirectoryHandle('databases', { create: true });
    const pool = await databases.getDirectoryHandle('.opaque', { create: true });
    await pool.getFileHandle('first', { create: true });
    return true;
  };
  // The closed window may hold them for another moment.
  await expect.poll(() => page.evaluate(leaveOneFile).catch(() => false)).toBe(true);
  await t.open();
  await t.firstDownload();
});
