/*
 * Hands the same goods to the same colleague over two different panels, one after the other in a
 * single session. Both ways share the steps that choose the item and its quantity, and differ in
 * how they begin and in what the user sees after sending.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('everybody can hand goods to a colleague, from phone to phone and through the company', async () => {
  const t = await openBrowser();
  // Stops with the Send key in view and leaves the tap to its caller, because the second way asks
  // for a yes after it and the first does not.
  const enter = async () => {
    await t.type('searchtext', 'Still water 600');
    await t.tap('item', 'Still water 600 ml');
    await t.tap('unit1');
    await t.tap('6');
    await t.tap('ok');
    await t.isAccessible();
    await t.tap('Next');
    await t.key('Send').waitFor();
    await t.isAccessible();
  };
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('store-itemexchange'));
  await t.tap('Radio', 'Omar Khalil');
  await t.isAccessible();
  await t.tap('GoodsIssuing');
  await enter();
  await t.tap('Send');
  await t.sees('Waiting for Omar to accept');
  await t.isAccessible();

  await t.run((app) => void app.core.addPanel('store-itemexchangev2'));
  await t.tap('AddExchange');
  await t.tap('Radio', 'Omar Khalil');
  await t.tap('Next');
  await enter();
  await t.tap('Send');
  await t.tap('yes');
  await t.sees('waits for an answer');
  await t.isAccessible();
  await t.tap('exchange');
  await t.key('WithDraw').waitFor();
  await t.isAccessible();
});
