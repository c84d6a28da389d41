/*
 * Follows one item from the keypad to its confirmation in a sales invoice and listens for the
 * total.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

test('who cannot see the total hears it when an item is confirmed, and not while its keypad is open', async () => {
  const t = await startTestApp({ user: 'sami' });
  // Each SpokenTotal appends a region of its own to the body, so the newest is the last.
  const said = () => [...document.querySelectorAll('body > .spoken')].at(-1)?.textContent;
  await t.open('sales-invoice', { CustomerID: 102 });
  await t.tap('item');
  await t.tap('1');
  expect(said()).toBe('');
  await t.tap('ok');
  expect(said()).toMatch(/^1 item, with tax \d+\.\d\d SAR$/);
});
