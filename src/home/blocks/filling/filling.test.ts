/*
 * One test converts and sorts plain rows through countFilled without an app. The other walks
 * through the started app, from the block at a customer to the page of the month and back.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import { countFilled } from './topFilling.ts';

// A box holds 10 pieces. Counted in pieces the rows stay 40, 25 and 10. Counted in shelf units, 40
// pieces are 4 boxes and 25 are 3, while the row tracked in pieces keeps its 10 and so moves to
// the front.
test.each([
  [false, [40, 25, 10]],
  [true, [10, 4, 3]],
])('what was filled most comes first; in units of the shelves: %s', (isTracked, counted) => {
  const inBoxes = { NumberOfUnits: 2, ItemUnitID1: 1, ItemUnitID2: 2, ItemPackSize12: 10 };
  const items = [
    { ...inBoxes, FilledQty: 40, ItemDefaultLocationTrackingUnitID: 2 },
    { ...inBoxes, FilledQty: 10, ItemDefaultLocationTrackingUnitID: 1 },
    { ...inBoxes, FilledQty: 25, ItemDefaultLocationTrackingUnitID: 2 },
  ];
  expect(countFilled(items, isTracked).map(({ FilledQty }) => FilledQty)).toEqual(counted);
});

test('the items of the month are searched on a page of their own, from which the back key leads home, and only then out of the shop', async () => {
  const t = await startTestApp({ user: 'maya' });
  await t.visitCustomer('Museum Café');
  expect(t.shown()).toContain('Filled most here Piece Chicken nuggets 750 g');
  await t.tap('FillingItemsMTD');
  await t.tap('titlebarSearch');
  await t.type('searchField', 'molokh');
  expect(t.shown()).toMatch(/Frozen food Molokhia 900 g \d+ Piece \d+$/);
  await t.tap('searchCancelButton');
  // The page outlives a minute of home.
  await t.wait(60_000);
  expect(t.shown()).toMatch(/^Filled this month Museum Café/);
  // The first back key closes only the inner page; the second one asks whether to leave the shop.
  await t.tap('backButton');
  expect(t.shown()).toMatch(/^Museum Café 1 min in the shop/);
  await t.tap('backButton');
  expect(t.message()).toBe('ExitCustomer');
});
