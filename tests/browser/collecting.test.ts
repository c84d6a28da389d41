/*
 * Takes money in three ways (for chosen invoices, in advance, and as a bank deposit) and then
 * opens the screens that tell what is owed. Both tests sign in first and open panels by their code
 * through `t.run`. The customer comes from the setting `VisitCustomerID` rather than from the
 * panel's arguments, so it is set before the panels that follow. A saved document is recognised by
 * its message, and the next panel is opened only after that.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('money for invoices, in advance and after all can be taken by everybody', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => app.core.setSetting('VisitCustomerID', 101));

  // `void` drops the promise, so the callback returns nothing; the wait for a key on the next line
  // tells when the screen is there.
  await t.run((app) => void app.core.addPanel('sales-collection'));
  await t.key('SelectAll').waitFor();
  await t.isAccessible();
  await t.tap('InvoiceInfo');
  await t.isAccessible();
  await t.tap('backButton');
  for (const key of ['SelectAll', 'Next']) await t.tap(key);
  await t.key('CheckedBonus').waitFor();
  await t.isAccessible();
  await t.tap('NetSalesDetails');
  await t.isAccessible();
  await t.tap('backButton');
  await t.tap('Details');
  // The second argument picks among several elements with the same key, here by the name of the
  // item.
  await t.tap('Select', 'Orange juice');
  await t.isAccessible();
  for (const key of ['Ok', 'Next', 'yes']) await t.tap(key);
  await t.key('PaymentType').waitFor();
  await t.tap('more');
  await t.isAccessible();
  await t.tap('TotalReciept');
  await t.isAccessible();
  await t.tap('cancel');
  await t.tap('PaymentType', 'Cheque');
  await t.isAccessible();
  await t.tap('OK');
  await t.tap('ok');
  // What is missing is marked.
  await t.isAccessible();
  await t.tap('backButton');
  for (const key of ['Confirm', 'yes']) await t.tap(key);
  await t.sees('Saved: Receipt');

  await t.run((app) => void app.core.addPanel('sales-advancedpayment'));
  await t.tap('PaymentType', 'Cash');
  // The amount is typed at once.
  for (const key of ['5', '0', 'ok', 'OK']) await t.tap(key);
  await t.isAccessible();
  for (const key of ['Confirm', 'yes']) await t.tap(key);
  await t.sees('Saved: Advance payment');

  await t.run((app) => void app.core.addPanel('sales-bankdeposit'));
  await t.tap('Deposited');
  await t.isAccessible();
  // The digits 5 and 0 make the amount of 50 that the last message has to name.
  for (const key of ['5', '0', 'ok', 'BankBranch']) await t.tap(key);
  await t.pick();
  await t.isAccessible();
  for (const key of ['Save', 'yes']) await t.tap(key);
  await t.sees('Deposited: 50');
});

test('everybody can read what is owed', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-outstandinginvoice'));
  await t.key('Print').waitFor();
  await t.isAccessible();
  await t.tap('backButton');

  await t.run(({ core, menu }) => {
    // The row is looked up by the beginning of its code, and the whole code is what gets opened.
    // The cast only satisfies the types. Without such a row the next line throws, and the test
    // fails there.
    const aging = menu.menuStore.allRows.find(({ MenuCode }) => MenuCode.startsWith('sales-creditaging'));
    void core.addPanel(aging!.MenuCode as 'sales-creditagingdetails');
  });
  await t.key('customer').waitFor();
  await t.isAccessible();
  await t.tap('customer');
  await t.isAccessible();
  // Two steps back: out of what the tap on the customer opened, then out of the list.
  for (const key of ['backButton', 'backButton']) await t.tap(key);

  // Set only now: the two screens before were opened without a customer chosen in this test.
  await t.run((app) => app.core.setSetting('VisitCustomerID', 101));
  await t.run((app) => void app.core.addPanel('sales-customercredittransaction'));
  await t.tap('FromDate');
  for (const key of ['Month_Down', 'd_1', 'Ok']) await t.tap(key);
  await t.sees('Balance before');
  await t.isAccessible();
  await t.tap('backButton');

  await t.run((app) => void app.core.addPanel('tolka-momkinregestration'));
  await t.key('Initialize').waitFor();
  await t.isAccessible();
  await t.tap('backButton');
  await t.run((app) => void app.core.addPanel('sales-spanmachinemanagementDesktop'));
  await t.key('addNew').waitFor();
  await t.isAccessible();
  await t.tap('addNew');
  await t.isAccessible();
});
