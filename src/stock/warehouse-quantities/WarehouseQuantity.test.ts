/*
 * Runs the stock screen in a started test app against a company whose replies can be made to fail.
 * Keys are tapped as a user would tap them, and the outcome is read from the controller's own
 * store, the drawn text and the printed paper. The first test follows the quantities from the last
 * download to the company's answer, the second narrows the list by warehouse, by what is sold out
 * and by search.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { paperOf } from '../../printing/testPaper.ts';
import type { WarehouseQuantityController } from './WarehouseQuantityController.ts';

test('what the last download has brought is there until the company answers', async () => {
  const t = await startTestApp({ user: 'sami' });
  // Has to come before the screen opens, because `initPanel` asks the company by itself as soon as
  // the downloaded rows are listed.
  t.company.fail('GetWHQty', 'drop');
  await t.open('store-warehousequantity');
  const screen = t.app.core.activePanel as WarehouseQuantityController;
  const [item] = await t.rows<{ ItemID: number; quantity: number }>(
    'SELECT ItemID, sum(StoreItemQty) AS quantity FROM bfrdStoreItemQty GROUP BY ItemID ORDER BY quantity DESC LIMIT 1',
  );
  const shownOf = (id: number) => screen.store.rows.find(({ ItemID }) => ItemID === id)?.StoreItemQty;
  // The list starts with most first over all warehouses, so its first row carries the largest sum
  // that the query finds.
  expect([screen.store.rows[0]!.StoreItemQty, shownOf(item!.ItemID)]).toEqual([
    item!.quantity,
    item!.quantity,
  ]);
  expect(t.shown()).toContain('From the last synchronisation');

  // The request made on opening was silent. This one comes from a key, so its failure is told, and
  // the next request is answered again.
  t.company.fail('GetWHQty', 'drop');
  await t.tap('RefreshWHStock');
  expect(t.message()).toBe('OutdatedQtys');
  await t.tap('ok');
  await t.tap('RefreshWHStock');
  expect(shownOf(item!.ItemID)).toBeLessThan(item!.quantity);
  expect(t.shown()).toContain('Updated: Just now');
});

test('one warehouse lists what it has, and on demand what it lacks', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('store-warehousequantity');
  const screen = t.app.core.activePanel as WarehouseQuantityController;
  await t.tap('MainWH');
  await t.tap('3', 'East warehouse');
  const inStock = screen.store.count;
  expect(screen.store.rows.every(({ StoreItemQty }) => StoreItemQty > 0)).toBe(true);
  await t.tap('zeroQty');
  expect(screen.store.count).toBeGreaterThan(inStock);
  // The search narrows the list within the chosen warehouse, and the paper then gets just the rows
  // that are left.
  screen.geTitlebarSearchData('green 400');
  expect(screen.store.rows.map(({ ItemNameLan1 }) => ItemNameLan1)).toEqual(['Green peas 400 g']);

  const paper = await paperOf(t, () => screen.printWHQty());
  expect(paper?.printData).toMatchObject({
    WarehouseQtyHeader: [{ SourceName: 'East warehouse' }],
    WarehouseQtyDetail: [{ ItemName: 'Green peas 400 g', ItemQtyInt: screen.store.rows[0]!.StoreItemQty }],
  });
});
