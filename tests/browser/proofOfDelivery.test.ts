/*
 * Walks through two screens for delivered goods, the details of an order and the delivery of an
 * invoice, and checks accessibility at each stage. The second part ends with a shortage and its
 * reason.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('everybody can say what was delivered, and why not all of it', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run(async (app) => {
    const text = "SELECT CustomerID FROM bfrdDeliveryHeader WHERE OrderNumber = 'ORD30001'";
    const [first] = await app.data.transaction((tx) => tx.getData<{ CustomerID: number }, []>({ text }));
    // The customer is looked up by his order and set as the one being visited before the panel
    // opens.
    app.core.setSetting('VisitCustomerID', first!.CustomerID);
    void app.core.addPanel('sales-orderdeliverydetails');
  });
  await t.tap('order');
  await t.isAccessible();
  await t.tap('byItem');
  await t.isAccessible();

  await t.run((app) => void app.core.addPanel('sales-invoicedelivery'));
  await t.key('invoice').waitFor();
  await t.isAccessible();
  await t.tap('invoice');
  await t.key('AllDelivered').waitFor();
  await t.isAccessible();
  await t.tap('AllDelivered');
  // One less than everything makes a shortage, and the button for a reason is awaited after it.
  await t.tap('DeliveredQtyMinus');
  await t.key('AddReason').waitFor();
  await t.isAccessible();
  await t.tap('AddReason');
  await t.pick();
  await t.tap('Next');
  await t.key('Confirm').waitFor();
  await t.isAccessible();
});
