/*
 * Checks the day's block through the app itself: a sale is made by taps, then the shown text is
 * compared after the clock or the stored counters have been changed. A minute is let pass after
 * such a change, without any tap, before the text is looked at.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../../tests/app.ts';

/**
 * Ends by leaving the customer, so that the home screen with the day's figures is shown again.
 */
async function sell(t: TestApp) {
  await t.visitCustomer();
  await t.open('sales-invoice');
  await t.enter('Still water 600 ml', 24);
  for (const key of ['Next', 'Next', 'yes']) await t.tap(key);
  await t.run(() => t.app.customer.exitCustomer());
}

test('the figures of a day end with it, also before the first tap of the next one', async () => {
  const t = await startTestApp({ user: 'sami' });
  await sell(t);
  expect(t.shown()).toMatch(/Sales today 27.05 SAR Visited 1 of 14 Collected 27.05 SAR .* Time worked/);
  // Months count from 0, so this is 3 March, eight in the morning.
  t.setClock(new Date(2026, 2, 3, 8));
  await t.wait(60_000);
  expect(t.shown()).toMatch(/Sales today 0.00 SAR Visited 0 of 14 Collected 0.00 SAR/);
  expect(t.shown()).not.toContain('Time worked');
});

test('what is sold on a day without a route is shown as well', async () => {
  const t = await startTestApp({ user: 'sami' });
  await sell(t);
  // With a plan of 0 the text must read "Visited 1", without "of 0".
  await t.rows("UPDATE bfrdDashboard SET DashboardValue = '0' WHERE DashboardKey = 'InRouteCustomersPerDay'");
  await t.wait(60_000);
  expect(t.shown()).toMatch(/Sales today 27.05 SAR Visited 1 Collected 27.05 SAR/);
});
