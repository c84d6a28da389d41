import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

test('the route list tells what waits for a customer, order by order or item by item', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.startJourney();
  await t.open('tolka-customerlist');
  await t.tap('customer', 'Saj Corner Bakery');
  await t.tap('more');
  await t.tap('PendingOrders');
  expect(t.shown()).toMatch(/Saj Corner Bakery .* ORD30001 28\/02\/2026 .* ORD30003/);
  expect(t.shown()).not.toContain('Still water');
  await t.tap('order', 'ORD30001');
  expect(t.shown()).toMatch(/ORD30001 .* Still water 600 ml 2 pk .* Sugar 1 kg 1 ct/);
  await t.tap('byItem');
  expect(t.shown()).toMatch(/Still water 600 ml 3 pk/);
});
