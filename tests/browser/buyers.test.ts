/*
 * Walks one sales invoice from its buyers to the details of a promotion, in a single browser whose
 * state carries over from step to step. Some screens are reached by taps, others through `t.run`,
 * which hands the running app to a callback. Each wait for a key or text stands before the steps
 * that need that screen.
 */
import { test } from 'vitest';
import type { InvoiceController } from '../../src/sales/voucher/InvoiceController.ts';
import { openBrowser } from './browser.ts';

test('who buys at a counter, what he has written, and which promotion he gets, everybody can enter', async () => {
  const t = await openBrowser();
  // Set before the first download; the invoice below is opened for the same customer, 101.
  t.company.setSetting('POSCustomerID', 101);
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.tap('tolka-startjourney');
  await t.type('StartJourneyCode', '1234');
  await t.tap('ok');
  await t.sees('On the road');
  await t.run((app) => void app.core.run(() => app.core.addPanel('sales-invoice', { CustomerID: 101 })));
  await t.key('item').waitFor();

  await t.run((app) =>
    (app.core.getViewController('sales-invoice') as InvoiceController).show('endCustomers'),
  );
  await t.tap('Search');
  await t.key('Record').waitFor();
  await t.isAccessible();
  await t.tap('CustomerInfo');
  await t.isAccessible();
  await t.tap('Edit');
  await t.isAccessible();
  await t.tap('Save');

  await t.key('item').waitFor();
  await t.run((app) => {
    const { voucher } = app.core.getViewController('sales-invoice') as InvoiceController;
    // The twelve go straight into the voucher, past the screen's own input, so the redraw has to
    // be asked for.
    voucher.enter(voucher.line(5011)!, 'Invoice', { ItemQty: 12 });
    app.core.redraw();
  });
  await t.tap('Next');
  await t.tap('Radio_12');
  await t.isAccessible();
  await t.tap('promotionDetails_12');
  await t.isAccessible();

  await t.run((app) => void app.core.run(() => app.core.addPanelModal('sales-ocrfile', {})));
  await t.key('file-upload').waitFor();
  await t.isAccessible();
});
