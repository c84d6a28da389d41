/*
 * Runs the supervisor's home in a test app and checks, by the text on the screen, how her blocks
 * of figures behave: they keep an answer while offline, follow a colleague's sale, narrow to some
 * salesmen and count fewer requests after one is answered. Amounts are compared with those read
 * earlier in the same test. Where two people take part, both apps must be given the same company,
 * or the sale of one could not reach the figures of the other.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../../sandbox/company.ts';
import { startTestApp } from '../../../../tests/app.ts';

const start = (company = createCompany()) =>
  startTestApp({
    user: 'huda',
    company,
    device: { identifier: 'her-device' },
  });

test('her home tells how the day of her team goes. Without a network its figures stay with their age, and she reads why', async () => {
  const t = await start();
  // The day may be any single word, such as Today or Yesterday, so the amount is found whatever
  // the label says.
  const team = () => /Team sales · \S+ ([\d,.]+) SAR/.exec(t.shown())?.[1];
  const before = team();
  expect(before).toBeDefined();
  expect(t.shown()).toMatch(/Sami Haddad .* Omar Khalil .* of 13 visited .* Youssef Amer .* Tariq Salem/);
  expect(t.shown()).toMatch(/Approval requests 14 requests are waiting$/);
  await t.tap('Salesman_106');
  expect(t.shown()).toMatch(/Omar Khalil .* Sales [\d,.]+ Returns [\d,.]+ Return rate .* Bought \d+/);

  await t.wait(3 * 60_000);
  t.isOnline = false;
  await t.run(() => t.app.core.activePanel!.onTitlebarButtonTap?.('refresh'));
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  expect(team()).toBe(before);
  // The time is that of the first answer: the refresh that failed three minutes later did not
  // touch it.
  expect(t.shown()).toMatch(/Team sales · Today [\d,.]+ SAR Today 8:00 AM/);

  await t.wait(24 * 3_600_000);
  expect(t.shown()).toContain('Team sales · Yesterday');
  t.isOnline = true;
  // No tap is needed here. An answer told on an earlier day counts as old, so home asks again by
  // itself.
  await t.wait(60_000);
  expect(t.shown()).toContain('Team sales · Today');
});

test('what a salesman sells on credit she sees when she refreshes', async () => {
  const company = createCompany();
  const huda = await start(company);
  const sami = await startTestApp({ user: 'sami', company });
  const seen = () => {
    const [, sales, invoices] = /Net sales · Today ([\d,.]+) SAR (\d+) invoices/.exec(huda.shown())!;
    return [Number(sales!.replace(',', '')), Number(invoices)];
  };
  const owed = () => Number(/Customers owe ([\d,.]+)/.exec(huda.shown())![1]!.replace(',', ''));
  const [sales, invoices, debts] = [...seen(), owed()];

  await sami.visitCustomer();
  await sami.open('sales-invoice');
  await sami.enter('Still water 600 ml', 24);
  await sami.tap('SaleType');
  await sami.tap('2');
  for (const key of ['Next', 'Next', 'yes']) await sami.tap(key);
  // Her figures come from the company, which learns of the invoice through this upload, so it has
  // to come before her refresh.
  await sami.run(() => sami.app.sync.fullUpload());
  await huda.run(() => huda.app.core.activePanel!.onTitlebarButtonTap?.('refresh'));
  // The debts rise by more than the net sales: 23.52 × 1.15 = 27.048, which closeTo accepts as
  // 27.05.
  expect([...seen(), owed()]).toEqual([
    expect.closeTo(sales! + 23.52),
    invoices! + 1,
    expect.closeTo(debts! + 27.05),
  ]);
});

test('she narrows what is owed and the sales of the year to some of her salesmen', async () => {
  const t = await start();
  const figure = (name: string) =>
    Number(new RegExp(`${name} ([\\d,.]+) SAR`).exec(t.shown())![1]!.replace(',', ''));
  const [owed, sold] = [figure('Customers owe'), figure('Sales 2026')];
  await t.tap('Expand', 'Customers owe');
  await t.tap('filterCollectionPlan');
  await t.tap('row', 'Sami Haddad');
  await t.tap('ApplyFilter');
  // Everybody is his customer. His colleagues have some of them as well.
  expect(figure('Customers owe')).toBeLessThan(owed);
  expect(t.shown()).toContain('overdue Filtered');
  await t.tap('Refresh', 'Today');
  // The refresh drops the filter, so the figure is exactly that of the start again.
  expect(figure('Customers owe')).toBe(owed);
  expect(t.shown()).not.toContain('Filtered');
  await t.tap('Expand', 'Customers owe');

  await t.tap('Expand', 'Sales 2026');
  await t.tap('FilterYTD');
  await t.tap('row', 'Sami Haddad');
  await t.tap('ApplyFilter');
  // The tap on his row took Sami out instead of picking him alone, so three others remain.
  expect(t.shown()).toContain('3 salesmen');
  expect(figure('Sales 2026')).toBeLessThan(sold);
  await t.tap('NetSales');
  expect(t.shown()).toMatch(/January [\d,.]+ SAR February/);
});

test('who has got an answer waits no more', async () => {
  const t = await start();
  await t.tap('supervisor-accesscardrequest');
  await t.tap('request', 'Omar Khalil');
  await t.tap('reject');
  await t.tap('yes');
  await t.tap('backButton');
  expect(t.shown()).toMatch(/Approval requests 13 requests are waiting$/);
});
