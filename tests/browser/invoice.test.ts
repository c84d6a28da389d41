import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('a sale for cash can be made by everybody', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
  await t.isAccessible();
  await t.tap('item');
  await t.isAccessible();
  await t.tap('1');
  await t.tap('ok');
  await t.isAccessible();
  await t.tap('Next');
  await t.isAccessible();
  await t.tap('Next');
  await t.isAccessible();
  await t.tap('yes');
  await t.sees('Documents to send: 2');
});
