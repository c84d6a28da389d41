import { test } from 'vitest';
import { eInvoicing } from '../../sandbox/eInvoicing.ts';
import { openBrowser } from './browser.ts';

test('an invoice is signed in the browser, and cleared through the gateway', async () => {
  const t = await openBrowser();
  t.company.change(eInvoicing(1, { ZatcaB2CDirectClearanceModeID: 2 }));
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
  for (const key of ['item', '1', 'ok', 'Next']) await t.tap(key);
  await t.sees('Summary');
  await t.tap('Next');
  await t.tap('yes');
  await t.sees('INV00007 is cleared by the tax authority');
});
