/*
 * Walks one device from its first download through sign-in, settings, targets, cash, journey and
 * refused documents, and runs the accessibility checks at its stops. The steps share one page, so
 * a step begins on whatever the step before it left open, and their order matters. One check goes
 * through three languages at two window sizes and then puts both back.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('screens, dialogs and menus can be used by everybody', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  await t.isAccessible();
  await t.firstDownload();
  await t.isAccessible();
  await t.tap('userName');
  await t.isAccessible();
  await t.tap('close');
  // No name or password is given yet, so "ok" has to close what this brings before the real
  // sign-in.
  await t.tap('login');
  await t.isAccessible();
  await t.tap('ok');
  await t.signIn();
  await t.isAccessible();
  await t.tap('options');
  await t.isAccessible();
  await t.tap('setting');
  await t.tap('aboutButton');
  await t.isAccessible();
  await t.tap('backButton');
  await t.run((app) => void app.core.addPanel('core-setting'));
  await t.isAccessible();
  await t.tap('backButton');
  await t.run((app) => void app.core.addPanel('sales-yearlytargetplan'));
  await t.key('RefreshTargetPlan').waitFor();
  await t.isAccessible();
  await t.tap('backButton');
  await t.run((app) => void app.core.addPanel('tolka-salestarget'));
  await t.key('ItemTarget').waitFor();
  await t.tap('Expand', 'Details');
  await t.isAccessible();
  await t.tap('backButton');
  // The function travels to the page as text, so it can use nothing from the test around it, and
  // the rows are made inside.
  await t.run(async ({ data, tolka }) => {
    const cash = { VoucherType: 3, VoucherNumber: 'REC1', PaymentType: 1, PaymentNumber: '1', CurrencyID: 1 };
    const paid = { PaymentDate: '20260302080000000', TotalPaymentValue: 5, TotalCurrencyValue: 5 };
    await data.transaction((tx) => tx.insertData({ bfrdCashSettlementVouchers: [{ ...cash, ...paid }] }));
    void tolka.showCashInHandDetails();
  });
  await t.tap('payment');
  await t.isAccessible();
  await t.tap('ok');
  await t.tap('tolka-startjourney');
  await t.isAccessible();
  await t.run((app) => void app.core.addPanel('tolka-customerlist'));
  await t.run((app) => void app.core.removePanelModal());
  await t.isAccessible();
  await t.tap('titlebarSearch');
  await t.type('searchField', 'market');
  await t.isAccessible();

  // The promise is answered when the dialog closes; waiting for it here would hang the walk.
  await t.run((app) => void app.core.addPanelModal('tolka-accesscard', { ACTransCode: 'BRKGPS' }));
  await t.isAccessible();
  await t.tap('request');
  await t.isAccessible();
  await t.tap('cancel');

  // Has to come before the upload, and with the number of the receipt below.
  t.company.refuse('REC00018', 'CustomerClosed');
  await t.run(async ({ core, data, sync }) => {
    const receipt = { ReceiptType: 3, ReceiptNumber: 'REC00018', ReceiptTotalVal: 38.5 };
    await data.transaction((tx) => tx.insertData({ bfruReceiptHeader: [receipt] }));
    await sync.fullUpload();
    await core.addPanel('core-refuseddocuments');
  });
  await t.sees('CustomerClosed');
  await t.isAccessible();
});
