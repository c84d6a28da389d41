/*
 * Covers the first start of the app in three settings: a phone that loses its network, a desktop
 * in Arabic, and a browser without private file storage. Each test downloads first and later
 * starts the app again, to see what was kept.
 */
import { expect, test } from 'vitest';
import { openBrowser } from './browser.ts';

test('a new phone fetches its data, refuses wrong sign-ins, and works without a network', async () => {
  const t = await openBrowser();
  await t.firstDownload();
  await t.tap('login');
  await t.sees('Choose your name');
  await t.tap('ok');
  await t.tap('userName');
  await t.tap('1');
  await t.tap('login');
  await t.sees('password');
  await t.tap('ok');
  await t.type('password', 'wrong');
  await t.tap('login');
  await t.tap('ok');
  await t.type('password', '1111');
  await t.tap('login');
  await t.sees('Start the journey');
  await t.settled();
  // A caret that the password's field has left behind would slow down each layout of the page.
  expect(await t.page.evaluate(() => getSelection()?.type)).toBe('None');

  await t.installed();
  // Only after the installation is complete may the network go; the reload then has to do with
  // what is on the phone.
  await t.offline();
  await t.page.reload();
  await t.signIn();
  await t.sees('Start the journey');
  // The company's programs run here before any voucher was made with a network.
  await t.run((app) => app.promotion.initPromotion(101));
});

test('a desktop speaks Arabic from right to left, also after a restart', async () => {
  const t = await openBrowser({ size: 'desktop' });
  await t.firstDownload();
  await t.tap('arabic');
  await t.signIn();
  await t.page.reload();
  await t.key('login').waitFor();
  // The name stands on the sign-in screen, so language and direction come back before anybody has
  // signed in.
  await t.sees('سامي حداد');
  expect(await t.page.getAttribute('html', 'dir')).toBe('rtl');
});

test('a browser without private file storage takes the text streams and keeps its data', async () => {
  const t = await openBrowser({ hasFiles: false });
  const asked: string[] = [];
  // Listening starts before the download, or its requests would be missed. Only the last part of
  // each address is kept, to compare by name.
  t.context.on('request', (request) => asked.push(request.url().split('/').at(-1)!));
  await t.firstDownload();
  expect(asked).toContain('FullDownloadJS');
  expect(asked).not.toContain('SyncDownload');
  await t.kill();
  await t.signIn();
  await t.sees('Start the journey');
});
