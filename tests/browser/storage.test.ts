import { expect, test } from 'vitest';
import type { App } from '../../src/app.ts';
import { openBrowser } from './browser.ts';

// The browser may count the room that the app gives up as taken for a long time. Then the app says that the device is full, and
// the user deletes something.
test('a full device still starts, signs in and sends what waits', async () => {
  const t = await openBrowser();
  await t.firstDownload();
  await t.signIn();
  const hasReserve = () =>
    t.page.evaluate(async () => {
      const root = await navigator.storage.getDirectory();
      const files = await root.getDirectoryHandle('files');
      const reserve = await files.getFileHandle('reserve').catch(() => undefined);
      return reserve !== undefined;
    });
  await expect.poll(hasReserve).toBe(true);
  // The files of the app take room as well, and are stored beside the work.
  await t.installed();

  const other = await t.context.newPage();
  await t.page.close();
  const devtools = await t.context.newCDPSession(other);
  const { origin } = new URL(t.address);
  const { usage } = await devtools.send('Storage.getUsageAndQuota', { origin });
  const setQuota = (quotaSize: number) =>
    devtools.send('Storage.overrideQuotaForOrigin', { origin, quotaSize });
  await setQuota(usage);
  await t.open();
  const hasSent = async () => (await t.company.uploaded('bfruHHUserLog')).length > 0;
  const tryAgain = async () => {
    await t.settled();
    if (await t.page.getByText('This device is full').isVisible()) {
      await setQuota(usage + (8 << 20));
      await t.tap('ok');
    } else if (!(await hasSent())) await t.tap('Refresh');
    return hasSent();
  };
  await expect.poll(tryAgain, { interval: 1000 }).toBe(true);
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

test.each([
  ['private files', true],
  ['records', false],
])('when %s are deleted while the app is open, it sends its work and begins anew', async (_, hasFiles) => {
  const t = await openBrowser({ hasFiles });
  await t.firstDownload();
  await t.signIn();
  const name = () =>
    t.page.evaluate(() =>
      (document.querySelector('#app') as Element & { app: App }).app.device.getDeviceId(),
    );
  const before = await name();
  const devtools = await t.context.newCDPSession(t.page);
  const { origin } = new URL(t.address);
  await devtools.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' });
  // Home reads what is kept beside the databases, and may be the first to do so.
  await t.run((app) => app.data.objects.get('KpiStore', 'SalesSummary'));
  await t.run((app) =>
    app.data.transaction((tx) =>
      tx.insertData({ bfruReceiptHeader: [{ ReceiptType: 1, ReceiptNumber: 'R1' }] }),
    ),
  );
  await t.run((app) => void app.sync.rescue.look());
  await t.sees('The app starts over');
  await t.tap('ok');
  await t.firstDownload();
  expect(await t.company.uploaded('bfruReceiptHeader')).toHaveLength(1);
  expect(await name()).toBe(before);
});
