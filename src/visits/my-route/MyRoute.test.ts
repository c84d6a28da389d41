/*
 * Walks through the groups of the route screen to show that a search and a scan look only at the
 * customers of the chosen group.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { ListedCustomer } from '../lists/queries.ts';

test('customers in groups, each searched and scanned for itself', async () => {
  const t = await startTestApp({ user: 'sami' });
  // One visit splits the 14 on the route into 1 visited and 13 to do, the counts expected below.
  await t.visitCustomer();
  await t.open('tolka-myroute');
  const screen = t.app.core.getViewController('tolka-myroute') as unknown as Screens['tolka-myroute'];
  const { customerStore } = screen;
  const onRoute = customerStore.rows;
  expect(onRoute).toHaveLength(14);

  await t.tap('customerVisitedButton');
  const [visited] = customerStore.rows as [ListedCustomer];
  expect(customerStore.rows).toHaveLength(1);
  await t.type('customerSearch', 'nobody');
  expect(customerStore.count).toBe(0);
  await t.type('customerSearch', visited.CustomerRefNo!);
  expect(customerStore.rows).toEqual([visited]);

  await t.tap('customerUnvisitedButton');
  // Changing the group also empties the search, or the number typed above would still narrow the
  // rows.
  expect([customerStore.count, screen.CustomerListSearchValue]).toEqual([13, '']);
  // The visited customer is not among those to do, so his barcode counts as unknown here.
  await t.scan(`C${visited.CustomerBarcode}`);
  expect(t.message()).toBe('InvalidBarcode');
  await t.tap('ok');
  const next = customerStore.rows[3]!;
  await t.scan(`C${next.CustomerBarcode}`);
  expect([screen.customerData, t.message()]).toEqual([next, undefined]);
});
