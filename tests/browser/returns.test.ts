/*
 * Opens sales-invoice under two feature codes for the same customer, one that lists invoices and
 * one that lists items, and checks accessibility in both. The first is left with the back button
 * before the second opens.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('everybody can say from which invoice goods come back', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-invoice', { featureCode: 'F', CustomerID: 101 }));
  await t.key('invoice').waitFor();
  await t.isAccessible();
  await t.tap('backButton');

  await t.run((app) => void app.core.addPanel('sales-invoice', { featureCode: 'MULR', CustomerID: 101 }));
  await t.tap('item');
  await t.tap('ReturnMIItemQtyAdd');
  await t.isAccessible();
});
