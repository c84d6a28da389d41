/*
 * Counts one item in a van under a given reason and name, and follows the count to the amount that
 * has to be paid. The mode is set at the company before the first download and sign-in.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('everybody can count a van, and sees what it will cost', async () => {
  const t = await openBrowser();
  t.company.setSetting('VanStocktakingMode', 7);
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('store-stocktaking'));
  await t.key('SelectReason').waitFor();
  await t.isAccessible();
  await t.tap('SelectReason');
  await t.pick();
  await t.type('CardName', 'Huda Nasser');
  await t.tap('Next');
  await t.type('searchtext', 'Orange juice 1 L');
  await t.tap('item', 'Orange juice 1 L');
  await t.key('entry').waitFor();
  await t.isAccessible();
  await t.tap('9');
  await t.tap('ok');
  await t.isAccessible();
  // The count of 9 has been confirmed by now; yes then answers the question that Next brings up.
  await t.tap('Next');
  await t.tap('yes');
  await t.sees('You pay');
  await t.isAccessible();
});
