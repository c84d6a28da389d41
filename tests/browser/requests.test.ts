/*
 * Opens sales-invoice for customers on today's route under several feature codes, and checks that
 * requests and a quotation can be handled by everybody. A helper called openAt is left in the page
 * once, and sees calls it for each case.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('everybody can take in what customers have asked for, and what they were offered', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run(async (app) => {
    const text = 'SELECT CustomerID FROM bfrdCustomer WHERE InTodayRoute = 1 ORDER BY CustomerSequence';
    const route = await app.data.transaction((tx) => tx.getData<{ CustomerID: number }, []>({ text }));
    const openAt = async (place: number, featureCode?: string) => {
      // An invoice panel from the case before is removed first, so they do not pile up.
      if (app.core.getViewController('sales-invoice')) await app.core.removePanel();
      // Places count from 1, so place 3 is route[2].
      app.core.addPanel('sales-invoice', { CustomerID: route[place - 1]!.CustomerID, featureCode });
    };
    // Later calls reach the page as text and cannot see this closure, so the helper is made
    // global.
    Object.assign(globalThis, { openAt });
  });
  /** By the customer's place on today's route. */
  const sees = async (place: number, featureCode: string, key: string) => {
    await t.settled();
    await t.page.evaluate(`void openAt(${place}, '${featureCode}')`);
    await t.key(key).waitFor();
    await t.isAccessible();
  };

  await sees(3, 'I', 'SelectAll');
  await sees(8, 'R', 'SelectAll');
  await sees(5, 'R', 'RejectReturnRequest');
  await t.tap('request');
  await t.key('item').waitFor();
  await t.isAccessible();
  await sees(1, 'QTO', 'quotation');
  await t.tap('quotation');
  await t.tap('Next');
  await t.sees('Promotions');
  await t.tap('Next');
  await t.tap('more');
  await t.key('savePriceQuotation').waitFor();
  await t.isAccessible();
});
