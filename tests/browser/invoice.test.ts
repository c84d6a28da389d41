/*
 * Makes a cash sale from search to saved document on a phone, and checks each screen on the way
 * for accessibility.
 */
import { expect, test } from 'vitest';
import { openBrowser } from './browser.ts';

test('a sale for cash can be made by everybody', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
  await t.isAccessible();
  await t.type('searchtext', 'still');
  await t.tap('item', 'Still water 600 ml');
  await t.isAccessible();
  await t.tap('1');
  await t.tap('ok');
  await t.isAccessible();
  // Whoever ends the search sees the list, and no keyboard over it.
  await t.touch(t.page.locator('.foot .entry .tool').first());
  // This item does not match the typed word, so it shows up only when the search has really ended.
  await t.key('item', 'juice').waitFor();
  await t.settled();
  // A field that kept the focus would keep the phone's keyboard open over the list.
  expect(await t.page.evaluate(() => document.activeElement?.tagName)).not.toBe('INPUT');
  await t.tap('Next');
  await t.isAccessible();
  await t.tap('Next');
  await t.isAccessible();
  await t.tap('yes');
  await t.sees('Documents to send: 1');
});
