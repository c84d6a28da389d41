/*
 * Checks how much of an item can be given in each state, and which entered quantities exceed what
 * the van holds in that state. `enter` builds the goods of one item from a fixed van, enters a
 * quantity at each place and hands back the line with its limits. The table compares those limits
 * under different terms, and the last test passes the same kind of line to `shortagesOf`.
 */
import { expect, test } from 'vitest';
import type { ItemStatus } from '../../data/tables/stock.ts';
import type { StockPlace } from '../../documents/places.ts';
import type { StockItem } from '../document/queries.ts';
import { AutoAdjustment, exchangedGoods, mostAt, shortagesOf } from './exchange.ts';

const state = (ItemStatusID: number) => ({ ItemStatusID }) as ItemStatus;
const held = (ItemStatusID: number, ExistQty: number) =>
  ({ ItemStatusID, ExistQty, ItemBatch: '0', BatchID: 0, ExistCWQty: 0 }) as StockPlace;
const [SOUND, SHORT_DATED, DAMAGED, EXPIRED] = [0, 1, 2, 3];

/**
 * Must count as tracked by state: `isPooled` is false for any other tracking, and no state could
 * then draw on the sound goods.
 */
const milk = { ItemID: 1, ItemTypeID: 1, BatchTrackingModeID: 1 } as StockItem;

/** The van has 10 sound ones and 20 that are expired. */
function enter(adjusts: number, quantities: Readonly<Record<number, number>>, accepted?: number) {
  const van = new Map([[1, [held(SOUND, 10), held(EXPIRED, 20)]]]);
  const states = [SOUND, SHORT_DATED, DAMAGED, EXPIRED].map(state);
  const terms = { van, states, adjusts, accepted, noBatch: '0' };
  const goods = exchangedGoods([{ ...milk }], terms, () => {});
  const line = goods.lines[0]!;
  for (const place of line.places)
    goods.enterAt(line, place, { ItemQty: quantities[place.ItemStatusID] ?? 0 });
  // Read only once all quantities are in, because `mostAt` subtracts what the other places take of
  // the sound goods.
  return { line, most: line.places.map((place) => [place.ItemStatusID, mostAt(line, place, terms)]) };
}

// In the fourth case 4 go as sound and 21 as expired, 1 more than the 20 held. Damaged can then
// have 10 - 4 - 1 = 5, and expired 20 + (10 - 4) = 26.
test.each([
  [
    'each state has its own',
    AutoAdjustment.never,
    {},
    undefined,
    [
      [SOUND, 10],
      [EXPIRED, 20],
    ],
  ],
  [
    'others may take from the sound ones',
    AutoAdjustment.always,
    {},
    undefined,
    [
      [SOUND, 10],
      [SHORT_DATED, 10],
      [DAMAGED, 10],
      [EXPIRED, 30],
    ],
  ],
  [
    'what one of them takes the others do not have',
    AutoAdjustment.always,
    { [DAMAGED]: 7 },
    undefined,
    [
      [SOUND, 3],
      [SHORT_DATED, 3],
      [DAMAGED, 10],
      [EXPIRED, 23],
    ],
  ],
  [
    'nor what goes as sound',
    AutoAdjustment.always,
    { [SOUND]: 4, [EXPIRED]: 21 },
    undefined,
    [
      [SOUND, 9],
      [SHORT_DATED, 5],
      [DAMAGED, 5],
      [EXPIRED, 26],
    ],
  ],
  ['a colleague takes one state only', AutoAdjustment.always, {}, DAMAGED, [[DAMAGED, 10]]],
])('%s', (_, adjusts, quantities, accepted, expected) => {
  expect(enter(adjusts, quantities, accepted).most).toEqual(expected);
});

test('only what the van lacks in a state is adjusted', () => {
  // No damaged ones are held, so all 3 lack; of the expired 22 - 20 = 2 do. Sound goods are never
  // a shortage here.
  const { line } = enter(AutoAdjustment.always, { [DAMAGED]: 3, [EXPIRED]: 22, [SOUND]: 5 });
  expect(shortagesOf([line]).map(({ lack, place }) => [place.ItemStatusID, lack])).toEqual([
    [DAMAGED, 3],
    [EXPIRED, 2],
  ]);
});
