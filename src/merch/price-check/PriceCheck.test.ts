/*
 * Holds the rules of a price check to plain rows, without a screen or a database. Items become
 * rows through categoryRows or itemRow, PriceCheck changes those same rows in place, and the tests
 * read the outcome from them.
 */
import { expect, test } from 'vitest';
import type { Category } from '../../ui/item-category/itemCategories.ts';
import { PriceCheck, pricesOf } from './PriceCheck.ts';
import { categoryRows, itemRow, type OfferedItem } from './priceRows.ts';

const [PIECE, BOX, PACK, CARTON] = [1, 2, 3, 4];

/** An item of the category 7, with these units; ten of one make the next one. */
const item = (ItemID: number, ...[ItemUnitID1, ItemUnitID2, ItemUnitID3]: (number | undefined)[]) =>
  ({
    ItemID,
    CategoryID: 7,
    ItemUnitID1,
    ItemUnitID2,
    ItemUnitID3,
    NumberOfUnits: 3,
    ItemPackSize12: 10,
    ItemPackSize23: 10,
    isTied: true,
  }) as OfferedItem;

const categories = [
  { CategoryID: 1, CategoryLevelNo: 1, CategoryParentID: 0 },
  { CategoryID: 7, CategoryLevelNo: 2, CategoryParentID: 1 },
] as Category[];

test('a category has the units that all its items have at the same place, and its prices are saved there', () => {
  const [row] = categoryRows([item(1, PIECE, BOX, CARTON), item(2, PIECE, PACK, CARTON)], categories, 1);
  // Both items have PIECE first and CARTON third, but differ in the second place, so two units
  // remain and a carton holds 10 × 10 = 100 pieces.
  expect(row).toMatchObject({ CategoryID: 1, NumberOfUnits: 2, ItemUnitID2: CARTON, ItemPackSize12: 100 });
  const check = new PriceCheck([row!]);
  check.enter(row!, [2, 190]);
  // The row's second price returns to the third place, where its items have the carton.
  expect(pricesOf(row!)).toEqual([2, null, 190, null]);
});

test('a category without a common unit is never asked for, nor missed', () => {
  const [row] = categoryRows([item(1, PIECE, BOX), item(2, BOX, PIECE)], categories, 2);
  const check = new PriceCheck([row!]);
  // Without places the tick returns at once, so the row stays untouched.
  check.tick(row!);
  expect(check.checked).toEqual([]);
  expect(check.isMissing(row!)).toBe(false);
});

test('a row without a price tag forgets the price that it had', () => {
  const row = itemRow(item(1, PIECE));
  const check = new PriceCheck([row]);
  check.enter(row, [5]);
  check.tick(row);
  expect(row.checkBehave).toBe(2);
  // The tick before set the prices to 0, so there is no 5 left to come back.
  check.tick(row);
  expect(row.checkBehave).toBe(1);
  expect(check.isUnpriced(row)).toBe(true);
});
