/*
 * Drives the list of inactive customers through a running test app, by taps and typing as a user
 * would. The tests share `openList`, which opens the screen and hands back its controller, so that
 * the order of the rows can be read from the store. They cover the refusal of an empty list,
 * sorting and searching, a visit begun from the map, and the data handed to printing.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { InactiveCustomersController } from './tolka-inactivecustomers.ts';

async function openList(isTravelling = false) {
  const t = await startTestApp({ user: 'sami' });
  if (isTravelling) await t.startJourney();
  await t.open('tolka-inactivecustomers');
  const screen = t.app.core.getViewController('tolka-inactivecustomers') as InactiveCustomersController;
  return { t, screen };
}

test('a list without customers does not open', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.app.data.transaction((tx) => tx.deleteData({ bfrdCustomerInactive: {} }));
  await t.open('tolka-inactivecustomers');
  // Only the panel that was there before is left, so the refused screen added none.
  expect([t.message(), t.app.core.panels.length]).toEqual(['noCustomer', 1]);
});

test('customers out of use are found, ordered and looked at', async () => {
  const { t, screen } = await openList();
  const names = () => screen.customerStore.rows.map(({ CustomerDescLan1 }) => CustomerDescLan1);
  expect(names()).toEqual(['Abu Saad Grocery', 'Corner Seat Café']);
  await t.tap('OrderBy');
  await t.pick('Customer number');
  expect(names()).toEqual(['Corner Seat Café', 'Abu Saad Grocery']);
  await t.tap('titlebarSearch');
  // Typed without the accent, this still has to find "Café".
  await t.type('searchField', 'cafe');
  await t.tap('customer');
  expect(t.app.core.activePanel?.panelCode).toBe('tolka-customerinfo');
});

test('they can be visited from the map', async () => {
  const { t } = await openList(true);
  await t.tap('CustomerListButton');
  await t.tap('titlebarSearch');
  await t.type('searchField', 'cafe');
  await t.tap('marker');
  await t.tap('VisitCustomer');
  expect(t.app.core.panels.map(({ panelCode }) => panelCode)).toEqual(['tolka-home']);
  expect(t.shown()).toContain('Corner Seat Café');
});

test('prints them all', async () => {
  const { t } = await openList();
  const opened = vi.spyOn(t.app.core, 'addPanel').mockResolvedValue(undefined);
  await t.tap('Print');
  // Arrays must agree in length here, so the bare `{}` asks for a second customer without saying
  // which.
  expect(opened.mock.lastCall).toMatchObject([
    'core-print',
    { LayoutDocID: 39, printData: { CustomerInactive: [{ CustomerDescLan1: 'Abu Saad Grocery' }, {}] } },
  ]);
});
