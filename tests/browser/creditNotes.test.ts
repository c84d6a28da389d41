/*
 * Asks for a credit note on an invoice of a customer from today's route, as far as the
 * confirmation, and then opens the tracking of vouchers down to the details of one. The
 * accessibility check is repeated on each of these screens.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('everybody can ask for a credit note, and sees what becomes of it', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run(async (app) => {
    const text = 'SELECT CustomerID FROM bfrdCustomer WHERE InTodayRoute = 1 ORDER BY CustomerSequence';
    // The customer is read from the app's own data, so this works only after the download. With
    // nobody on today's route `first` is undefined and the next line throws.
    const [first] = await app.data.transaction((tx) => tx.getData<{ CustomerID: number }, []>({ text }));
    app.core.setSetting('VisitCustomerID', first!.CustomerID);
    void app.core.addPanel('sales-creditnoterequest');
  });
  await t.key('invoice').waitFor();
  await t.isAccessible();
  await t.tap('OnlineSearch');
  await t.key('Search').waitFor();
  await t.isAccessible();
  await t.tap('backButton');
  await t.tap('invoice');
  await t.tap('Checked');
  await t.isAccessible();
  await t.tap('CNPer');
  await t.isAccessible();
  await t.tap('cancel');
  await t.tap('Next');
  await t.key('Confirm').waitFor();
  await t.isAccessible();

  await t.run((app) => void app.core.addPanel('sales-vouchertracking'));
  await t.key('voucher').waitFor();
  await t.isAccessible();
  await t.tap('voucher');
  await t.key('OrderBy').waitFor();
  await t.isAccessible();
  await t.tap('MoreDetails');
  await t.isAccessible();
});
