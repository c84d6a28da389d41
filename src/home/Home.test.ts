import { expect, test } from 'vitest';
import { startTestApp } from '../../tests/app.ts';
import { readCounters } from '../core/product/dayCounters.ts';
import { TestBrowserUpdates } from '../platform/device/standIns.ts';

test('home names the next step of the level and what the company does not have yet', async () => {
  const t = await startTestApp({ user: 'sami' });
  const { data, menu, sync } = t.app;
  expect(t.shown()).toContain('No documents to send');
  await t.run(() => sync.fullUpload());
  await t.wait(60_000);
  expect(t.shown()).toContain('Everything is sent');
  expect(t.shown()).toMatch(/Start the journey$/);

  await data.transaction((tx) =>
    tx.executeSql("INSERT INTO bfruReceiptHeader (ReceiptType, ReceiptNumber) VALUES (1, 'R1')"),
  );
  await menu.setMenu(2);
  await t.wait(0);
  expect(t.shown()).toContain('Documents to send: 1 Last');
  expect(t.shown()).toMatch(/Route list$/);
});

test('without a network home and a failed request say so, and that nothing is lost', async () => {
  const t = await startTestApp({ user: 'sami' });
  t.isOnline = false;
  await t.wait(60_000);
  expect(t.shown()).toContain('No network. You can go on working.');
  await t.run(async () => {
    const outcome = await t.app.sync.request('GetOwnerHHUsers');
    if (!outcome.ok) await t.app.core.showMessage(outcome.message);
  });
  expect(t.shown()).toMatch(/cannot be reached This device has no network. Your work is safe/);
});

test('home says when the app could not be opened without a network, and fetches what it lacks', async () => {
  let isStored = false;
  const updates = new TestBrowserUpdates();
  const t = await startTestApp({ user: 'sami', device: { updates, opensOffline: async () => isStored } });
  expect(t.shown()).toContain('App incomplete Opens only online');
  updates.found = 'no network';
  await t.tap('complete');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  t.isOnline = false;
  await t.wait(60_000);
  expect(t.shown()).toContain('Do not close it without a network');
  t.isOnline = true;
  await t.wait(60_000);
  updates.found = 'none';
  isStored = true;
  await t.tap('complete');
  expect(t.shown()).not.toContain('incomplete');
});

test('more operations than two rows of tiles hold are in the menu', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.app.data.transaction(async (tx) => {
    await tx.executeSql('UPDATE bfrdHHUserMenu SET ParentMenuId = 0 WHERE MenuLevel = 1');
    await t.app.menu.refreshMenu(tx);
  });
  await t.tap('allEntries');
  expect(t.shown()).toContain('Close the day');
});

test('a folder among the tiles opens in the menu', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.tap('stock');
  expect(t.shown()).toContain('My stock');
});

test('whose menu has nothing for the open journey of a colleague is told so, and sees no steps of his own', async () => {
  const t = await startTestApp({ user: 'walid' });
  expect(t.shown()).not.toMatch(/On the road|Visited/);
  await t.app.menu.setMenu(2);
  await t.wait(0);
  expect(t.shown()).toContain('Nothing to do for you here');
});

test('a push message leads a supervisor to what her salesmen ask', async () => {
  const t = await startTestApp({ hhType: 'KySupervisor', role: 'supervisor', user: 'huda' });
  await t.run(() => t.app.core.pushNotification({ NotificationType: '1' }));
  await t.wait();
  expect(t.shown()).toContain('Waiting 14');
});

test('a sale shows in what the customer owes and in the figures of the day, before and after a download', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.startJourney();
  const onCredit =
    'SELECT CustomerDescLan1 AS name FROM bfrdCustomer WHERE InTodayRoute = 1 AND CustomerBalance > 0';
  await t.visitCustomer((await t.rows<{ name: string }>(onCredit))[0]!.name);
  const owed = t.app.menu.CustomerRecord!.CustomerBalance;
  await t.open('sales-invoice');
  await t.tap('ok', 'Without a request');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['2', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);

  const [invoice] = await t.rows<{ total: number }>('SELECT InvoiceTotalVal AS total FROM bfruInvoiceHeader');
  const balance = `Balance ${t.app.utils.moneyText(owed + invoice!.total)} SAR`;
  expect(t.shown()).toContain(balance);
  const sales = () => t.app.data.transaction((tx) => readCounters(tx, ['TodaySales', 'NumberOfSalesTrans']));
  expect(await sales()).toEqual({ TodaySales: invoice!.total, NumberOfSalesTrans: 1 });

  await t.run(() => t.app.sync.fullSync());
  await t.wait(60_000);
  expect(t.shown()).toContain(balance);
  expect(await sales()).toEqual({ TodaySales: invoice!.total, NumberOfSalesTrans: 1 });
});
