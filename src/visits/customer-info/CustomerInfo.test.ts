/*
 * Opens the customer card in a started test app and compares its fields and its visible text with
 * what the database holds. The tests cover the account of a customer on credit, the authors of the
 * last documents, customers who are inactive or unknown, and the card of a merchandiser. Each one
 * starts its own app, so sales and changed rows do not carry over to the next.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { CustomerInfoController } from './CustomerInfoController.ts';

/**
 * A balance above zero gives an account to show, and being in the route of today lets the test
 * visit him.
 */
const ON_CREDIT = 'SELECT * FROM bfrdCustomer WHERE CustomerBalance > 0 AND InTodayRoute = 1 LIMIT 1';

test('the card of a customer tells what he owes and may still buy, the same before and after the company knows of a sale', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.startJourney();
  const [customer] = await t.rows<Customer>(ON_CREDIT);
  const { CustomerBalance: before, CustomerCreditLimit: limit, CustomerDescLan1, CustomerID } = customer!;
  await t.visitCustomer(CustomerDescLan1!);
  await t.open('sales-invoice');
  await t.tap('ok', 'Without a request');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['2', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
  // Only this one sale is expected in the table; the default merely satisfies the destructuring if
  // there is no row.
  const [{ sold } = { sold: 0 }] = await t.rows<{ sold: number }>(
    'SELECT InvoiceTotalVal AS sold FROM bfruInvoiceHeader',
  );
  // Each call opens the card anew, so the three values are read afresh after every step: balance,
  // the part not sent yet, and credit left.
  const card = async () => {
    await t.open('tolka-customerinfo', { CustomerID });
    const { CustomerInProcessBalance, creditLeft, customerData } = t.app.core
      .activePanel as CustomerInfoController;
    return [customerData.CustomerBalance, CustomerInProcessBalance, creditLeft];
  };
  // With a balance of 100, a limit of 500 and a sale of 20, the card must give 120, 20 and 380.
  // After the upload only the middle value drops to 0, and the full synchronisation must not count
  // the sale a second time.
  const owed = t.app.utils.toMoney(before + sold);
  expect(await card()).toEqual([owed, sold, limit - owed]);
  await t.run(() => t.app.sync.fullUpload());
  expect(await card()).toEqual([owed, 0, limit - owed]);
  await t.run(() => t.app.sync.fullSync());
  expect(await card()).toEqual([owed, 0, limit - owed]);
});

test('it tells what was last done with him, and by whom', async () => {
  const t = await startTestApp({ user: 'sami' });
  const [{ CustomerID } = { CustomerID: 0 }] = await t.rows<Customer>(ON_CREDIT);
  // The invoice gets an owner other than the user, so the card must give the stored name instead
  // of "you"; the visit keeps its owner and still says "you". The type `Float` is written with a
  // capital, and the value must come out as a number all the same.
  await t.app.data.transaction((tx) =>
    tx.updateData({
      bfrdDashboard: [
        { pk: { CustomerID, DashboardKey: 'LastInvoiceOwner' }, dt: { DashboardValue: '999' } },
        { pk: { CustomerID, DashboardKey: 'LastInvoiceValue' }, dt: { DashboardValueType: 'Float' } },
      ],
    }),
  );
  await t.open('tolka-customerinfo', { CustomerID });
  const card = t.app.core.activePanel as CustomerInfoController;
  expect(card.documents[0]).toMatchObject({ kind: 'Invoice', value: expect.any(Number), by: 'Sami Haddad' });
  expect(t.shown()).toMatch(/Visit .*? · you/);
});

test('of a customer out of use there is less to tell, of an unknown one nothing', async () => {
  const t = await startTestApp({ user: 'sami' });
  const [inactive] = await t.rows<{ CustomerID: number }>('SELECT CustomerID FROM bfrdCustomerInactive');
  await t.open('tolka-customerinfo', inactive!);
  expect(t.shown()).toContain('Last time');
  expect(t.shown()).not.toContain('Balance');
  await t.tap('backButton');
  // Without a configured or a visited customer the id falls back to 0, for which no record is
  // found.
  await t.open('tolka-customerinfo');
  expect(t.message()).toBe('customerNotHere');
});

test('merchandisers see their own documents, of the visited customer unless said otherwise', async () => {
  const t = await startTestApp({ user: 'maya' });
  await t.visitCustomer();
  await t.open('tolka-customerinfo');
  const card = t.app.core.activePanel as CustomerInfoController;
  // The kinds follow the ascending numbers of the voucher types, 1, 16 and 18, not the order in
  // which the table of kinds is written. Vouchers without a total have `undefined` as their value.
  expect(card.documents.map(({ kind, value }) => [kind, typeof value])).toEqual([
    ['Order', 'number'],
    ['Distribution', 'undefined'],
    ['Pricing', 'undefined'],
  ]);
  expect(t.shown()).not.toContain('Balance');
  expect(card.customerData.CustomerID).toBe(t.app.core.getIntSetting('VisitCustomerID'));
});
