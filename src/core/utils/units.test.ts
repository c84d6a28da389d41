/*
 * Checks the arithmetic between an item's smallest unit and its larger ones: rounding to whole
 * units, converting back, and writing quantities unit by unit. Juice has three normal units, water
 * has one, and cheese adds catch-weight units to those of juice.
 */
import { describe, expect, test } from 'vitest';
import * as units from './units.ts';

/** Pieces, boxes of 12, cartons of 10 boxes. */
const juice: units.UnitItem = {
  NumberOfUnits: 3,
  ItemUnitID1: 11,
  ItemUnitID2: 12,
  ItemUnitID3: 13,
  ItemUnitID4: null,
  ItemPackSize12: 12,
  ItemPackSize23: 10,
  ItemPackSize34: null,
  DefaultSalesUnit: 12,
  DefaultLoadUnitID: 13,
  ItemUnit3Prefix: 'Ctn',
};
/**
 * The sales unit is not among its ids, but with a single unit the pack is 1, so 7 stays 7.
 */
const water: units.UnitItem = { NumberOfUnits: 1, ItemUnitID1: 11, DefaultSalesUnit: 12 };
const cheese: units.UnitItem = {
  ...juice,
  IsCWItem: 1,
  CWNumberOfUnits: 2,
  ItemCWUnitID1: 21,
  ItemCWUnitID2: 22,
  ItemCWPackSize12: 10,
  ItemCWDefaultSellUnitID: 22,
  ItemCWNominalQty: 1.15,
};

// 18 pieces are one box and 6/12, which rounds up to 2; -18 leaves -0.5, which is below the
// threshold, and stays -1. An unknown unit keeps the quantity, a pack size of 0 gives 0.
describe('totals in sales units', () => {
  test.each([
    [juice, 5, 0],
    [juice, 6, 1],
    [juice, 17, 1],
    [juice, 18, 2],
    [juice, -18, -1],
    [water, 7, 7],
    [cheese, 15, 2],
    [{ ...juice, DefaultSalesUnit: 99 }, 7, 7],
    [{ ...juice, DefaultSalesUnit: null }, 7, 7],
    [{ ...juice, ItemPackSize12: 0 }, 7, 0],
  ])('%#: %j', (item, quantity, total) => {
    expect(units.totalSellQtyCalculation(item, quantity)).toBe(total);
  });

  test('with fractions, a catch-weight item counts in its normal units', () => {
    expect(units.totalSellQtyCalculationWithFractions(juice, 7)).toBe(0.58);
    expect(units.totalSellQtyCalculationWithFractions(cheese, 18)).toBe(1.5);
  });
});

test('in the units by which goods are followed in a shop', () => {
  const followed = { ...juice, ItemDefaultLocationTrackingUnitID: 12 };
  expect([units.totalTrackingUnit(followed, 30), units.totalSmallestUnit(followed, 30)]).toEqual([3, 30]);
});

// The product is passed through exact before its fraction is cut: 0.29 * 100 falls just below 29
// in floating point and would otherwise become 28.
test('to smallest units', () => {
  expect(units.convertToSmallestUnit(juice, 3, 13)).toBe(360);
  expect(units.convertToSmallestUnit({ ...juice, ItemPackSize12: 100 }, 0.29, 12)).toBe(29);
  expect(units.convertToSmallestUnit(cheese, 1.55, 22)).toBe(15);
  expect(units.NominalQtyCalculation(cheese)).toBe(11);
  expect(units.NominalQtyCalculation({ ...cheese, ItemCWPackSize12: 100 })).toBe(115);
  expect(units.NominalQtyCalculation(juice)).toBe(0);
});

// -133 is split as 133, into 120, 12 and 1, with one sign in front.
test.each([
  [juice, 53, '0/4/5'],
  [juice, -133, '-1/1/1'],
  [juice, 2.3, '0/0/2.3'],
  [juice, 24.3, '0/2/0.3'],
  [water, 7, '7'],
])('%#: unit by unit', (item, quantity, text) => {
  expect(units.unitQtyText(units.normalUnits(item), quantity, '/')).toBe(text);
});

// Each line is split by itself: 8 and 8 stay 16 pieces, and 253 adds 2 cartons, 1 box and 1 piece.
test('totals of a document keep units apart', () => {
  const line = { ...juice, Qty: 8 };
  const totals: units.UnitTotals = [0, 0, 0, 0];
  units.addItemUnitQty(line, totals, 'Qty');
  units.addItemUnitQty(line, totals, 'Qty');
  units.addItemUnitQty({ ...line, Qty: 253 }, totals, 'Qty');
  expect(totals).toEqual([17, 1, 2, 0]);
  const weighed: units.UnitTotals = [0, 0, 0, 0];
  units.addCWItemUnitQty({ ...cheese, Qty: 23 }, weighed, 'Qty');
  expect(weighed).toEqual([3, 2, 0, 0]);
});

// The largest unit that is not zero sets the sign, so 5 pieces beside -2 boxes are marked +5.
test.each<[units.UnitTotals, string, number?]>([
  [[5, 0, 2, 0], '2/0/5'],
  [[5, 0, 0, 0], '5'],
  [[0, 3, 0, 0], '3/0'],
  [[0, 0, 0, 1], '1/0/0/0'],
  [[0, 0, 0, 0], '0'],
  [[5, 0, 0, 0], '0/0/5', 3],
  [[0, -2, 0, 0], '-2/0'],
  [[-5, -2, 0, 0], '-2/5'],
  [[5, -2, 0, 0], '-2/+5'],
  [[-5, 2, 0, 0], '2/-5'],
])('totals %j are %s', (totals, text, unitCount) => {
  expect(units.unitTotalsText(totals, '/', unitCount)).toBe(text);
});

test('the largest unit names the quantity', () => {
  expect(units.itemMaxUnitPrefix(juice)).toBe('Ctn');
  expect(units.itemCWMaxUnitPrefix(juice)).toBe('');
});
