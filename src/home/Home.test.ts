/*
 * Signs a user in, changes what the device or the company holds, and reads from the text of the
 * home screen what is to be done next. Many expectations end in $ because the next step is the
 * last thing shown, so anything drawn after it would break them. Home catches up with changed data
 * as time passes, which is why tests wait a minute of the test clock before they look. The later
 * tests follow whole workdays through sales, visits and synchronisation.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp } from '../../tests/app.ts';
import { readCounters } from '../core/product/dayCounters.ts';
import type { Customer } from '../data/tables/customers.ts';
import { bfrdSmartKpi, type SmartKpi, SmartKpiNumber } from '../data/tables/dashboard.ts';
import { TestBrowserUpdates } from '../platform/device/standIns.ts';
import { readCreditPlan } from './blocks/credit/creditPlan.ts';

test('home names the next step of the level and what the company does not have yet', async () => {
  const t = await startTestApp({ user: 'sami' });
  const { data, menu, sync } = t.app;
  expect(t.shown()).toContain('No documents to send');
  await t.run(() => sync.fullUpload());
  await t.wait(60_000);
  expect(t.shown()).toContain('Everything is sent');
  expect(t.shown()).toMatch(/Start the journey$/);

  // A bare header is enough to be counted as a document that waits to be sent.
  await data.transaction((tx) =>
    tx.executeSql("INSERT INTO bfruReceiptHeader (ReceiptType, ReceiptNumber) VALUES (1, 'R1')"),
  );
  await menu.setMenu(2);
  await t.wait(0);
  expect(t.shown()).toContain('Documents to send: 1 Last');
  expect(t.shown()).toMatch(/Route list Next: Siteen Street Grocery$/);
});

test('without a network home and a failed request say so, and that nothing is lost', async () => {
  const t = await startTestApp({ user: 'sami' });
  t.isOnline = false;
  await t.wait(60_000);
  expect(t.shown()).toContain('No network. You can go on working.');
  // The request gives its failure back as an outcome and doesn't throw. The message is shown here
  // by hand, as a screen would do it.
  await t.run(async () => {
    const outcome = await t.app.sync.request('GetOwnerHHUsers');
    if (!outcome.ok) await t.app.core.showMessage(outcome.message);
  });
  expect(t.shown()).toMatch(/cannot be reached This device has no network. Your work is safe/);
});

test('home says when the app could not be opened without a network, and fetches what it lacks', async () => {
  // Asked through a function, so that the test can change the answer while the app is running.
  let isStored = false;
  const updates = new TestBrowserUpdates();
  const t = await startTestApp({ user: 'sami', device: { updates, opensOffline: async () => isStored } });
  expect(t.shown()).toContain('App incomplete Opens only online');
  // The first attempt finds no network: the message comes, and the hint has to stay for another
  // try.
  updates.found = 'no network';
  await t.tap('complete');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  t.isOnline = false;
  await t.wait(60_000);
  expect(t.shown()).toContain('Do not close it without a network');
  t.isOnline = true;
  await t.wait(60_000);
  // Now the fetch goes through and the app is stored, so the hint has nothing left to say.
  updates.found = 'none';
  isStored = true;
  await t.tap('complete');
  expect(t.shown()).not.toContain('incomplete');
});

test('home says that the browser may delete the data, until the user has read what to do', async () => {
  const t = await startTestApp({ user: 'sami', device: { mayLoseData: () => true } });
  await t.tap('howToKeep');
  expect(t.message()).toBe('dataMayBeDeleted');
  await t.tap('ok');
  // The device still says that it may lose data. The hint stays away after a restart because it
  // was read, so that has to be remembered beyond the session.
  await t.restart();
  await t.signIn('sami');
  expect(t.shown()).not.toContain('Keep your data safe');
});

test('more operations than two rows of tiles hold are in the menu', async () => {
  const t = await startTestApp({ user: 'sami' });
  // Every entry of level 1 is moved to the top, which makes more tiles than fit. The menu is read
  // again in the same transaction and so sees the change.
  await t.app.data.transaction(async (tx) => {
    await tx.executeSql('UPDATE bfrdHHUserMenu SET ParentMenuId = 0 WHERE MenuLevel = 1');
    await t.app.menu.refreshMenu(tx);
  });
  await t.tap('allEntries');
  expect(t.shown()).toContain('End the day');
});

test('who has gone on while a silent company was asked is not held up by its silence', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.tap('Expand', 'Net sales this month');
  const silence = { ok: false, reason: 'noConnection', message: 'ServerNotAvailable' } as const;
  // The company answers after 30 seconds, and then only that it can't be reached.
  vi.spyOn(t.app.sync, 'request').mockImplementation(
    () => new Promise((answer) => setTimeout(() => answer(silence), 30_000)),
  );
  // In the first round the user stays on home and is told of the failure. In the second he opens
  // the customer list one second after asking, and the late failure must not interrupt him there.
  for (const isInSight of [true, false]) {
    document.querySelector<HTMLButtonElement>('[key=refreshSummary]')!.click();
    await t.wait(1_000);
    if (!isInSight) await t.open('tolka-customerlist');
    // Longer than the 30 seconds of silence, so the answer has arrived in both rounds before the
    // message is looked at.
    await t.wait(60_000);
    expect(t.message()).toBe(isInSight ? 'ServerNotAvailable' : undefined);
    if (isInSight) await t.tap('ok');
  }
});

test('however much there is to do in a shop, leaving it is at hand', async () => {
  const t = await startTestApp({ user: 'maya' });
  await t.visitCustomer();
  // The \S demands that something stands behind More: leaving comes first, and what else there is
  // to do follows it.
  expect(t.shown()).toMatch(/Leave the customer More \S/);
});

test('a folder among the tiles opens in the menu', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.tap('stock');
  expect(t.shown()).toContain('My stock');
});

test('whoever opens a block by the keyboard stays on its key, and so does who has its figures told anew', async () => {
  const t = await startTestApp({ user: 'sami' });
  // The first element with a key whose text contains the words. The element itself is given back,
  // so that it can be compared later.
  const keyOf = (text: string) =>
    [...document.querySelectorAll('[key]')].find((one) => one.textContent?.includes(text));
  const opens = keyOf('Net sales this month');
  await t.tap('Expand', 'Net sales this month');
  // It has to be the same element and not a new one that looks alike, as replacing it would take
  // the keyboard focus away.
  expect(keyOf('Net sales this month')).toBe(opens);
  expect(opens?.getAttribute('aria-expanded')).toBe('true');

  const refresh = document.querySelector<HTMLButtonElement>('[key=refreshSummary]')!;
  // The answer takes 5 seconds and the test looks after 1, in the middle of refreshing. The button
  // must still be in the page and not disabled, since a disabled button can't keep the focus. Its
  // text alone tells that work is going on.
  t.company.fail('GetMTDSalesSummaryKPI', 'delay:5000');
  refresh.click();
  await t.wait(1_000);
  expect([refresh.isConnected, refresh.disabled, refresh.textContent?.trim()]).toEqual([
    true,
    false,
    'Refreshing',
  ]);
});

test('the visits of the month say since when they have not been counted', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.wait(5 * 60_000);
  // Five minutes have passed, but the time shown is that of the last count, not of the last
  // drawing.
  expect(t.shown()).toMatch(/Visited this month 14 of 28 Today 8:00 AM/);
});

test('whose menu has nothing for the open journey of a colleague is told so, and sees no steps of his own', async () => {
  const t = await startTestApp({ user: 'walid', role: 'salesman' });
  // He sees nothing of the journey under way, and at level 2, where his menu is empty, he is told
  // that there is nothing for him.
  expect(t.shown()).not.toMatch(/On the road|Visited/);
  await t.app.menu.setMenu(2);
  await t.wait(0);
  expect(t.shown()).toContain('Nothing to do for you here');
});

test.each([
  ['KySupervisor', 1, '1', 'Waiting 14'],
  ['KySupervisor', 2, 1, undefined],
  ['KySupervisor', 2, 2, 'Loads of the team'],
  ['Tolka', 3, 3, 'Exceptions By customer'],
  ['TolkaPlus', 1, 3, undefined],
] as const)('%s at level %i: a push message of type %s leads to "%s"', async (hhType, level, type, place) => {
  const user = hhType === 'KySupervisor' ? 'huda' : 'sami';
  const t = await startTestApp({ hhType, role: user === 'huda' ? 'supervisor' : 'salesman', user });
  // The level is set before home is remembered, because the same type can lead somewhere at one
  // level and nowhere at another: type 1 opens what waits for a supervisor at level 1 and does
  // nothing at level 2.
  await t.run(() => t.app.menu.setMenu(level));
  const home = t.shown();
  await t.run(() => t.app.core.pushNotification({ NotificationType: type }));
  await t.wait();
  if (place) expect(t.shown()).toContain(place);
  else expect(t.shown()).toBe(home);
});

test('a code at the door begins the visit. After a sale for cash the customer is left, and one document waits, which a tap sends', async () => {
  const t = await startTestApp({ user: 'sami', settings: { StartJourneyBarcode: 'GO' } });
  // The first customer of today's route by sequence is the one that home should name as next.
  const [next] = await t.rows<Customer>(
    'SELECT * FROM bfrdCustomer WHERE InTodayRoute = 1 ORDER BY CustomerSequence',
  );
  await t.scan('elsewhere');
  expect(t.message()).toBe('InvalidBarcode');
  await t.scan('GO');
  await t.tap('ok');
  // The code at a shop's door is C and the customer's barcode. What the start of the visit has to
  // say is then confirmed until no message is left, as the number of messages is not what is
  // tested.
  await t.scan(`C${next!.CustomerBarcode}`);
  while (t.message()) await t.tap('ok');
  if (t.app.core.getActiveModal()?.type === 'newmessagebox') await t.tap('button1');
  await t.wait(12 * 60_000);
  expect(t.shown()).toContain(`${next!.CustomerDescLan1} 12 min in the shop`);

  await t.open('sales-invoice');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['2', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
  expect(t.shown()).toContain('Documents to send: 1');
  expect(t.shown()).toMatch(/Leave the customer$/);
  // The same code that began the visit now offers to end it, and asks first.
  await t.scan(`C${next!.CustomerBarcode}`);
  expect(t.message()).toBe('ExitCustomer');
  await t.tap('yes');
  // The customer has been visited, so another one has to be next.
  expect(t.shown()).not.toMatch(new RegExp(`Next: ${next!.CustomerDescLan1}`));

  await t.tap('synchronise');
  expect(t.app.core.getActiveModal()?.type).toBe('synchronization');
});

test('a counter is opened before anything is sold there, and closed nothing is left to do', async () => {
  const t = await startTestApp({ role: 'cashier' });
  await t.tap('userName');
  await t.pick('Carla');
  await t.type('password', '5555');
  await t.tap('login');
  expect(t.shown()).toMatch(/Open the working day$/);
  for (const key of ['sales-openworkingday', 'Start', 'yes']) await t.tap(key);
  expect(t.shown()).toMatch(/Counter sale$/);
  // The day is closed in the table itself. Home isn't told of it and finds out within the minute.
  await t.app.data.transaction((tx) =>
    tx.executeSql("UPDATE bfrdOwnerWorkingDay SET WorkingDayStatusID = 'C'"),
  );
  await t.wait(60_000);
  expect(t.shown()).toMatch(/The day is closed$/);
});

test('a supervisor sees what her company wants her to see, and goes on seeing it where the company cannot be asked', async () => {
  const t = await startTestApp({ user: 'huda' });
  expect(t.shown()).toContain('Exceptions');
  t.company.change((data) => {
    const indicators = data.get(bfrdSmartKpi.name) as SmartKpi[];
    // Copies are made and set in place of the old rows, so that Exceptions is hidden at the
    // company while the device still has what it was sent before.
    const hidden = indicators.map((one) => ({
      ...one,
      IsHidden: one.SmartKpiID === SmartKpiNumber.Exceptions ? 1 : one.IsHidden,
    }));
    data.set(bfrdSmartKpi.name, hidden);
  });
  t.isOnline = false;
  await t.tap('refresh');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  // One failed refresh gives one message, and no second one waits behind it.
  expect(t.message()).toBeUndefined();
  expect(t.shown()).toContain('Exceptions');
  t.isOnline = true;
  // With the network back, the refresh fetches the changed indicators, and only now does the block
  // disappear.
  await t.tap('refresh');
  expect(t.shown()).not.toContain('Exceptions');
});

test('what technicians wait for comes before all else', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  const [reward] = await t.company.loyalty.requests();
  // The pending request is kept as a setting, in the form of a JSON list. With it in place, coming
  // back to home raises the message, and confirming that opens the rewards.
  t.app.core.setSetting('pendingFoilRequest', JSON.stringify([reward]));
  await t.open('core-setting');
  await t.tap('backButton');
  expect(t.message()).toBe('havePendingRequest');
  await t.tap('ok');
  expect(t.shown()).toMatch(/^Rewards/);
  // The visit can't be ended either while the request is open.
  await t.run(() => t.app.menu.confirmExitCustomer());
  expect(t.message()).toBe('havePendingRequest');
});

test('a figure that cannot be read takes none of the others with it', async () => {
  const t = await startTestApp({ user: 'sami' });
  // Silenced, and counted at the end of the test.
  const error = vi.spyOn(console, 'error').mockReturnValue();
  vi.spyOn(t.app.tolka, 'getOwner').mockRejectedValue(new Error('no such column'));
  await t.wait(180_000);
  expect(t.message()).toBeUndefined();
  expect(t.shown()).not.toContain('Credit left');
  expect(t.shown()).toMatch(/Sales today .* Customers owe 67,717.50 SAR/);
  // Three minutes give home several occasions to read the figure again, yet the failure is
  // reported once and not with each attempt.
  expect(error).toHaveBeenCalledOnce();
});

test('a sale shows in what the customer owes and in the figures of the day, before and after a download', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.startJourney();
  const onCredit =
    'SELECT CustomerDescLan1 AS name FROM bfrdCustomer WHERE InTodayRoute = 1 AND CustomerBalance > 0';
  // A customer who owes something already, so that the sale has to be added to a balance and not
  // just replace a zero.
  await t.visitCustomer((await t.rows<{ name: string }>(onCredit))[0]!.name);
  const owed = t.app.menu.CustomerRecord!.CustomerBalance;
  const ofAll = async () => (await t.app.data.transaction((tx) => readCreditPlan(t.app, tx)))!.all.owed;
  const owedByAll = await ofAll();
  await t.open('sales-invoice');
  await t.tap('ok', 'Without a request');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['2', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);

  const [invoice] = await t.rows<{ total: number }>('SELECT InvoiceTotalVal AS total FROM bfruInvoiceHeader');
  const balance = `Owes ${t.app.utils.moneyText(owed + invoice!.total)} of`;
  expect(t.shown()).toContain(balance);
  const sales = () => t.app.data.transaction((tx) => readCounters(tx, ['TodaySales', 'NumberOfSalesTrans']));
  expect(await sales()).toEqual({ TodaySales: invoice!.total, NumberOfSalesTrans: 1 });
  // Compared loosely, because adding fractions can differ in the last digits. The sum over all
  // customers must grow by the same total as the balance of this one.
  expect(await ofAll()).toBeCloseTo(owedByAll + invoice!.total);

  // The synchronisation sends the invoice and brings new balances. If the sale were then counted
  // from both the device and the company, or from neither, the same three figures would no longer
  // hold.
  await t.run(() => t.app.sync.fullSync());
  await t.wait(60_000);
  expect(t.shown()).toContain(balance);
  expect(await sales()).toEqual({ TodaySales: invoice!.total, NumberOfSalesTrans: 1 });
  expect(await ofAll()).toBeCloseTo(owedByAll + invoice!.total);
});

test.each([
  ['come next in his shop', 1],
  ['are no step of a salesman who cannot fetch them', 0],
])('goods that the customer wants to give back %s', async (_, openReturnRequestAfterReturn) => {
  const t = await startTestApp({ user: 'sami', settings: { openReturnRequestAfterReturn } });
  // Shops that wait for an order or a gift to be delivered are left out, so the return is not
  // beside a delivery.
  const [shop] = await t.rows<{ id: number; name: string }>(
    `SELECT CustomerID AS id, CustomerDescLan1 AS name FROM bfrdCustomer
     WHERE InTodayRoute = 1 AND NOT IsOrderDelivery AND NOT IsGiftOrderDelivery`,
  );
  // Written before the visit begins, so that the visit already finds the waiting return.
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdCustomer SET PendingReturnRequestCount = 1 WHERE CustomerID = ?', [shop!.id]),
  );
  await t.visitCustomer(shop!.name);
  // Works both ways: with the setting at 1 the step has to be there, with 0 it has to be missing.
  expect(t.shown().includes('1 return is waiting')).toBe(openReturnRequestAfterReturn === 1);
});
