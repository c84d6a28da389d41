/*
 * Walks through an order and then a water delivery, checking their screens for accessibility.
 * Neither is sent; the second panel opens while the order is still unfinished.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('orders and water deliveries can be taken by everybody', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-order', { CustomerID: 101 }));
  await t.tap('item');
  for (const key of ['2', 'ItemPage']) await t.tap(key);
  await t.isAccessible();
  await t.tap('backButton');
  await t.tap('more');
  await t.tap('ItemListType');
  await t.isAccessible();
  await t.tap('basket');
  await t.isAccessible();
  await t.tap('Next');
  // The note's field marks the last page of the order, so the check does not run on the page
  // before.
  await t.key('OrderNote').waitFor();
  await t.isAccessible();
  await t.run((app) => void app.core.addPanel('sales-waterdelivery'));
  await t.type('CouponSerial', '5001');
  await t.tap('Scan');
  await t.isAccessible();
});
