/*
 * Checks how Goods ties an item's quantity to its places, using items with one, several and no
 * places. Quantities are entered through the same calls a screen would make and then read back
 * from the lines, whose values are computed on reading.
 */
import { expect, test } from 'vitest';
import { Goods } from './Goods.ts';
import type { StockPlace } from './places.ts';

const place = (ItemStatusID: number, ExistQty: number, ItemBatch = '0'): StockPlace => ({
  ItemStatusID,
  ExistQty,
  ItemBatch,
  BatchID: 0,
  ExistCWQty: 0,
  ItemStatusDescLan1: null,
  ItemStatusDescLan2: null,
  ItemStatusDescLan3: null,
  ItemStatusDescLan4: null,
});
/**
 * Has no quantity fields: an own field would hide the getters that Goods puts behind the row.
 */
const item = (ItemID: number, more = {}) => ({
  ItemID,
  ItemTypeID: 1,
  BatchTrackingModeID: 1,
  IsCWItem: 0 as const,
  ItemCWNominalQty: null,
  ...more,
});

const places: Record<number, StockPlace[]> = {
  1: [place(0, 10)],
  2: [place(0, 120), place(2, 2)],
  3: [],
};
/**
 * Builds new rows on each call, because Goods changes the prototype of those it is given.
 */
const goodsOf = (more = {}) =>
  new Goods([item(1, more), item(2, more), item(3, more)], { placesOf: ({ ItemID }) => places[ItemID]! });

test('an item with one place lies there; where there are several somebody has to say so', () => {
  const goods = goodsOf();
  const [one, several, none] = goods.lines;
  for (const line of goods.lines) goods.enter(line, { ItemQty: 8 });
  expect(goods.lines.map((line) => [line.SelectedItemQty, goods.isPlaced(line)])).toEqual([
    [8, true],
    [0, false],
    [0, true],
  ]);
  expect(goods.firstUnplaced).toBe(several);

  // The quantity is settled: its places fill it up.
  goods.enterAt(several!, several!.places[0]!, { ItemQty: 6 }, { keepsTotal: true });
  expect([several!.ItemQty, several!.SelectedItemQty]).toEqual([8, 6]);
  goods.enterAt(several!, several!.places[1]!, { ItemQty: 2 }, { keepsTotal: true });
  expect(goods.firstUnplaced).toBeUndefined();

  // From then on the item follows its places, and another quantity has to find them anew.
  goods.enterAt(several!, several!.places[0]!, { ItemQty: 3 });
  // All 8 were placed, so the total now follows the places: 3 + 2 = 5.
  expect(several!.ItemQty).toBe(5);
  // Entering the whole item drops its places, even though the quantity is the same 5.
  goods.enter(several!, { ItemQty: 5 });
  expect(goods.firstUnplaced).toBe(several);

  goods.enter(one!, { ItemQty: 0 });
  expect(goods.entered).toEqual([several, none]);
});

test('pieces that come in are told one by one, and outlive a killed app', () => {
  const serials = { ItemTypeID: 6 };
  const goods = goodsOf(serials);
  const line = goods.line(3)!;
  goods.enter(line, { ItemQty: 2 });
  for (const serial of ['A', 'B', 'C']) goods.enterAt(line, place(0, 1, serial), { ItemQty: 1 });
  // A and B fill the 2 that were announced; C comes when all are placed, so it raises the total to
  // 3.
  expect([line.ItemQty, line.goodsItemSerial.length]).toEqual([3, 3]);
  goods.forgetPlace(line, line.places[1]!);

  const later = goodsOf(serials);
  // Item 3 has no places of its own here, so A and C can only come from what was kept.
  later.restore(JSON.parse(JSON.stringify(goods.kept)));
  const again = later.line(3)!;
  expect([again.ItemQty, again.places.map(({ ItemBatch }) => ItemBatch)]).toEqual([2, ['A', 'C']]);
});

test('what is sold by weight has its usual number of pieces until somebody counts them', () => {
  const goods = goodsOf({ IsCWItem: 1, ItemCWNominalQty: 4 });
  const line = goods.line(2)!;
  goods.enter(line, { ItemQty: 10 });
  // 10 / 4 is cut to 2 pieces.
  expect(line.ItemCWQty).toBe(2);
  goods.enterAt(line, line.places[0]!, { ItemQty: 9, ItemCWQty: 3 });
  goods.enterAt(line, line.places[1]!, { ItemQty: 1, ItemCWQty: 1 });
  // The counted 3 + 1 replace the estimate, while the weight stays 9 + 1 = 10.
  expect([line.ItemQty, line.ItemCWQty]).toEqual([10, 4]);
});
