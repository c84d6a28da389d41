/*
 * Looks at the promotions panel, then sells a customer four of one item and chooses what comes
 * free with it. Accessibility is checked after the steps that bring up something new. The quantity
 * has to be confirmed before Next, which leads to the choice.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('what a customer gets free can be chosen by everybody', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-invoicepromotion'));
  await t.isAccessible();
  await t.tap('ListVeiw');
  await t.isAccessible();
  await t.tap('backButton');

  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 101 }));
  await t.type('searchtext', 'tomato paste 70');
  await t.tap('item');
  for (const key of ['4', 'ok', 'Next']) await t.tap(key);
  await t.isAccessible();
  await t.tap('choose');
  await t.isAccessible();
  await t.tap('EditItemQty');
  await t.isAccessible();
  for (const key of ['rest', 'ok', 'confirm']) await t.tap(key);
  await t.tap('less');
  await t.isAccessible();
});
