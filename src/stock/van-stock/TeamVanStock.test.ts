/*
 * Walks a supervisor from the list of salesmen into the van of one of them, then through a state
 * chip, a refresh and the print. The refresh is tried offline and online, since this stock comes
 * from the company by request.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { MyStockController } from './MyStockController.ts';

test('a supervisor sees what lies in the van of a salesman, and prints it without having a van', async () => {
  const t = await startTestApp({ user: 'huda' });
  await t.open('store-teamvanstock');
  await t.tap('salesman', 'Sami Haddad');
  const screen = t.app.core.activePanel as MyStockController;
  expect(screen.store.rows.find(({ ItemID }) => ItemID === 1013)?.VanQty).toBe(38);
  await t.tap('Status_2');
  expect(screen.store.rows.every(({ ItemStatusID }) => ItemStatusID === 2)).toBe(true);
  // Offline the refresh ends in a message, and the rows read before must survive it.
  t.isOnline = false;
  await t.run(() => screen.onTitlebarButtonTap('refresh'));
  await t.tap('ok');
  expect(screen.store.rows).not.toEqual([]);
  t.isOnline = true;
  await t.run(() => screen.onTitlebarButtonTap('refresh'));
  expect(screen.store.rows.find(({ ItemID }) => ItemID === 1013)?.VanQty).toBe(38);
  await t.tap('Print');
  expect(t.shown()).toContain('Sami Haddad');
});
