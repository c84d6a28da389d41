/*
 * Checks the shelves as a merchandiser sees them before a visit, on arrival, and after she has
 * recorded goods in the shop.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';

test('a merchandiser sees where she is needed most, and how full the shelves there are: after the last visit, then today', async () => {
  const t = await startTestApp({ user: 'maya' });
  expect(t.shown()).toContain('Shops to visit today 14 Emptiest shelves ahead last visit Museum Café 69 %');
  await t.visitCustomer('Museum Café');
  expect(t.shown()).toContain('Shelves filled at the last visit 69 % 27 of 39 places Not checked today');

  await t.open('sales-invoice', { featureCode: 'D' });
  await t.tap('item', 'Still water 600 ml');
  // Enters a quantity for the one item and takes the document through to its confirmation.
  for (const key of ['6', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'g' }));
  // 1 of 39 places is 2.56 %, shown as 2, so the percentage is cut and not rounded.
  expect(t.shown()).toContain('Shelves filled 2 % 1 of 39 places Last visit 69 %');
});
