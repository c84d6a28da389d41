/*
 * Works the credit aging screen by taps and typing in a test app, and compares what its stores
 * hold with figures read straight from the database. One test walks from the customers to the
 * invoices of one of them and back, the other opens the screen during a visit. Each starts an app
 * of its own and reaches the screen through `openAging`.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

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
  // Works out independently what the first interval should hold. Customers are counted once each,
  // since the list has one row per customer however many invoices he has.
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
  // In lower case and without its first character, so the search has to ignore case and to match
  // within the number.
  await t.type('searchField', invoice!.InvoiceNumber.toLowerCase().slice(1));
  expect(selectedInvoiceInterval.store.rows).toEqual([invoice]);
  await t.tap('searchCancelButton');
  await t.tap('backButton');
  // More than one customer shows that the search for a single number no longer applies after going
  // back.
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

  // Emptied after the first half has used the invoices; the screen is then opened anew and has
  // nothing to show.
  await t.rows('DELETE FROM bfrdInvoiceAging');
  await openAging(t);
  expect(t.shown()).toContain('No open invoices here');
});
