import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { addDays, toTolkaString } from '../../base/dates.ts';
import { type AgingInterval, belongsTo, OVERDUE } from './AgingIntervals.ts';

const NOW = new Date(2026, 2, 2, 8, 0);
const intervals: AgingInterval[] = [
  { IntervalID: 0, FromDays: 61, ToDays: -1 },
  { IntervalID: 1, FromDays: 31, ToDays: 60 },
  { IntervalID: 2, FromDays: 0, ToDays: 30 },
  { IntervalID: OVERDUE, FromDays: -1, ToDays: null },
];

const HOUR = 1 / 24;
test.each([
  // By the days since the invoice, which is due after 30 of them.
  { calculation: 1, age: 45, within: [1, OVERDUE] },
  { calculation: 1, age: 30 + 5 * HOUR, within: [2, OVERDUE] },
  { calculation: 1, age: 31, within: [1, OVERDUE] },
  { calculation: 1, age: 400, within: [0, OVERDUE] },
  { calculation: 1, age: 0, within: [2] },
  // By the days until it is due.
  { calculation: 2, age: 30 - 10 * HOUR, within: [2] },
  { calculation: 2, age: 30 + HOUR, within: [OVERDUE] },
  { calculation: 2, age: -2, within: [1] },
])('an invoice of $age days belongs to the intervals $within', ({ age, calculation, within }) => {
  const date = new Date(NOW.getTime() - age * 86_400_000);
  const invoice = { InvoiceDate: toTolkaString(date), InvoiceDueDate: toTolkaString(addDays(date, 30)) };
  const found = intervals.filter((interval) => belongsTo(interval, calculation, NOW)(invoice));
  expect(found.map(({ IntervalID }) => IntervalID)).toEqual(within);
});

const openAging = async (t: TestApp) => {
  const [entry] = await t.rows<{ MenuCode: string }>(
    "SELECT MenuCode FROM bfrdHHUserMenu WHERE MenuCode LIKE 'sales-creditaging%'",
  );
  await t.open(entry!.MenuCode);
  return t.app.core.activePanel as unknown as Screens['sales-creditagingdetails'];
};

test('from the company to a customer, his invoices and back; searched on both pages', async () => {
  const t = await startTestApp({ user: 'sami' });
  const screen = await openAging(t);
  const [owed] = await t.rows<{ Value: number; Customers: number }>(`
    SELECT SUM(InvoiceTotalVal - InvoicePaidVal) AS Value, COUNT(DISTINCT CustomerID) AS Customers
    FROM bfrdInvoiceAging WHERE InvoiceDate < '20260131'`);
  const { selectedInterval, selectedInvoiceInterval } = screen;
  expect(selectedInterval.intervals[0]!.value).toBeCloseTo(owed!.Value);
  expect(selectedInterval.store.count).toBe(owed!.Customers);

  // What is searched for stays while he looks through the intervals.
  const { CustomerNumber } = selectedInterval.store.rows[1]!;
  await t.tap('titlebarSearch');
  await t.type('searchField', CustomerNumber);
  await t.tap('interval2');
  expect(selectedInterval.store.rows.map((one) => one.CustomerNumber)).toEqual([CustomerNumber]);

  const customer = selectedInterval.store.rows[0]!;
  await t.tap('customer');
  expect([screen.titlebar?.subtitle, selectedInvoiceInterval.intervalFilterID]).toEqual([
    customer.CustomerDescLan1,
    2,
  ]);
  const [invoice] = selectedInvoiceInterval.store.rows;
  await t.tap('titlebarSearch');
  await t.type('searchField', invoice!.InvoiceNumber.toLowerCase().slice(1));
  expect(selectedInvoiceInterval.store.rows).toEqual([invoice]);
  await t.tap('searchCancelButton');
  await t.tap('backButton');
  expect([screen.page?.name, selectedInterval.store.count > 1]).toEqual(['creditAgingContainer', true]);
});

test("at a customer's it shows his invoices, or that he owes nothing", async () => {
  const t = await startTestApp({ user: 'sami' });
  const [customer] = await t.rows<{ CustomerID: number; CustomerDescLan1: string }>(
    'SELECT * FROM bfrdCustomer WHERE InTodayRoute = 1 AND CustomerBalance > 0 LIMIT 1',
  );
  await t.visitCustomer(customer!.CustomerDescLan1);
  const screen = await openAging(t);
  const his = await t.rows('SELECT * FROM bfrdInvoiceAging WHERE CustomerID = ?', customer!.CustomerID);
  expect(screen.selectedInvoiceInterval.intervals.flatMap(({ rows }) => rows)).toHaveLength(his.length);
  await t.tap('backButton');

  await t.rows('DELETE FROM bfrdInvoiceAging');
  await openAging(t);
  expect(t.shown()).toContain('No open invoices here');
});
