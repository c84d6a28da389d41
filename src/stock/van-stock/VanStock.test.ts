/*
 * Opens the stock of the salesman's own van and compares what it shows with the tables beneath it.
 * The first case goes through states, search, batches and order on one screen, so each step builds
 * on the filters left by the one before. The other two change one setting, which decides how many
 * numbered pieces are shown at a time.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { MyStockController } from './MyStockController.ts';

const PEAS = 'Green peas 400 g';

test('the goods of the van are seen as a whole, by their state, and batch by batch', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-mystock');
  const screen = t.app.core.activePanel as MyStockController;
  // An item may lie in several rows, one for each state, so items are counted once. Services are
  // left out, and so are rows with nothing in them.
  const held = await t.rows<{ items: number; apart: number }>(
    `SELECT count(DISTINCT q.ItemID) AS items, count(DISTINCT CASE q.ItemStatusID WHEN 2 THEN q.ItemID END) AS apart
     FROM bfrdOwnerItemQty q JOIN bfrdItem i ON i.ItemID = q.ItemID AND i.ItemIsService = 0 WHERE q.OwnerItemQty > 0`,
  );
  const items = screen.store.count;
  expect(items).toBe(held[0]!.items);
  // The least comes first, and what is not sound says so.
  const quantities = screen.store.rows.map(({ VanQty }) => VanQty);
  expect(quantities).toEqual(quantities.toSorted((a, b) => a - b));
  expect(t.shown()).toMatch(/Green peas 400 g 1 pk 1 pc \d+ 2 pc Damaged/);

  // The search works within the chosen state: of the peas only the 2 damaged ones remain, and the
  // dialog must not speak of good ones. `Clear` takes off the search but leaves the state.
  await t.tap('Status_2');
  expect(screen.store.count).toBe(held[0]!.apart);
  await t.tap('filter');
  await t.type('filterText', 'peas');
  expect(screen.store.rows.map(({ VanQty }) => VanQty)).toEqual([2]);
  await t.tap('VanQty', PEAS);
  expect(t.shown()).toMatch(/Damaged/);
  expect(t.shown()).not.toMatch(/Good/);
  await t.tap('ok');
  await t.tap('Clear');
  expect(screen.store.count).toBe(held[0]!.apart);

  // Choosing the favourites also leaves state 2: the filter is back at 'All'.
  await t.tap('OrderBy');
  await t.tap('4', 'Favourites');
  expect([screen.FilterID, screen.store.rows.every(({ FavoriteItem }) => FavoriteItem === 1)]).toEqual([
    'All',
    true,
  ]);
});

test('pieces are read page by page', async () => {
  const t = await startTestApp({ user: 'sami', settings: { NumberOfItemSerialsInMobileScreens: 2 } });
  await t.open('store-mystock');
  await t.tap('VanQty', 'Hot and cold dispenser');
  // Without a match this is undefined, not 0. With 2 on a page, a single piece on the third page
  // makes five in all.
  const pieces = () => t.shown().match(/WD-\d+/g)?.length;
  expect(pieces()).toBe(2);
  await t.tap('Next');
  await t.tap('Next');
  expect(pieces()).toBe(1);
  await t.tap('ok');
});

test('where there are too many pieces, none is read that nobody looks for', async () => {
  const t = await startTestApp({ user: 'sami', settings: { NumberOfItemSerialsInMobileScreens: 0 } });
  await t.open('store-mystock');
  await t.tap('VanQty', 'Hot and cold dispenser');
  expect(t.shown()).not.toContain('WD-');
  await t.type('Search', '4711');
  await t.tap('Find');
  // The lookahead makes sure that no other number follows the one searched for.
  expect(t.shown()).toMatch(/WD-4711(?!.*WD-)/);
});
