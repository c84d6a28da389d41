/*
 * Opens the invoice screen with a feature in its panel code, declines to send the order back, and
 * delivers it instead. It ends when one document waits to be sent.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('an order can be delivered by everybody', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel("sales-invoice.{featureCode:'Y'}"));
  await t.isAccessible();
  await t.tap('sendBackOrder');
  await t.isAccessible();
  await t.tap('no');
  await t.tap('OrderGiftDeliveryItem');
  await t.isAccessible();
  await t.tap('Next');
  await t.isAccessible();
  await t.tap('Next');
  await t.tap('yes');
  await t.sees('Documents to send: 1');
});
