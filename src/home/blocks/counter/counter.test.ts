/*
 * One cashier signs in, opens his working day and tries the keys of the counter block. Then a
 * setting marks his counter customer as changed, after which selling is locked and only the way to
 * synchronise is tried.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';

test('a cashier has the keys of his counter; when the company has changed its customer, he reads why he sells nothing more', async () => {
  const t = await startTestApp({ role: 'cashier' });
  await t.tap('userName');
  await t.pick('Carla');
  await t.type('password', '5555');
  await t.tap('login');
  for (const key of ['sales-openworkingday', 'Start', 'yes']) await t.tap(key);
  // The invoice lies under the thumb already.
  expect(t.shown()).toMatch(
    /Order Return from an invoice Open invoices .* My stock .* Hand over money .* Invoice/,
  );
  // Once only: a tile is left out where home offers the same panel as an entry already.
  expect(t.shown().match(/Saved documents/g)).toHaveLength(1);
  expect(t.shown()).toContain('Net sales today 0.00 SAR');
  await t.run(() => t.app.core.screens.titlebar.onBackButtonTap());
  expect(t.message()).toBeUndefined();
  await t.tap('VanStock');
  expect(t.app.core.activePanel!.panelCode).toBe('store-mystock');
  await t.run(() => t.app.core.removePanel());
  // Goods that come back late need an approval here too.
  await t.tap('ReturnFromInvoice');
  // The return opens the counter's own panel instead of the usual invoice, as `open` decides when
  // returns have a limit in days.
  expect(t.app.core.activePanel!.panelCode).toBe('sales-posinvoice.{featureCode:"F"}');
  await t.run(() => t.app.core.removePanel());

  t.app.core.setSetting('ChangedPosCustomerID', 1);
  await t.wait(60_000);
  expect(t.shown()).toContain('Your company has changed the counter customer');
  expect(t.shown()).toMatch(/Synchronise For the new counter customer$/);
  // The tile is still drawn but disabled, so the tap itself fails.
  await expect(t.tap('NewSalesOrder')).rejects.toThrow();
  await t.tap('DataSync');
  expect(t.app.core.getActiveModal()?.type).toBe('synchronization');
});
