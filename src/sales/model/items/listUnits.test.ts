/*
 * Starts vouchers with small test items and checks what the unit helpers read from the resulting
 * lines. The cases pair a default unit that the item has with one beyond its count, where the
 * helpers have to fall back to the smallest.
 */
import { expect, test } from 'vitest';
import { startVoucher, type TestItem } from '../testVoucher.ts';
import {
  calculatePListSellingUnitPrice,
  getDefaultSellCWUnitQty,
  getPListReturnUnitCode,
  getPListReturnUnitPrice,
  getPListReturnUnitQty,
  getPListSellingUnitPrice,
} from './listUnits.ts';

/**
 * A carton holds 10 dozens of 12, so 120 pieces: sold at 1.25 a piece it costs 150, returned at 1
 * it costs 120.
 */
const units = { ItemUnitID1: 1, ItemUnitID2: 2, ItemUnitID3: 3, ItemPackSize12: 12, ItemPackSize23: 10 };

test.each<[string, TestItem, (number | string)[]]>([
  [
    'a carton of ten dozens',
    { NumberOfUnits: 3, DefaultSalesUnit: 3, DefaultReturnUnit: 3 },
    [150, 120, 120],
  ],
  ['no unit of the item', { NumberOfUnits: 2, DefaultSalesUnit: 3, DefaultReturnUnit: 3 }, [1.25, 1, 1]],
])('%s', async (_, item, [selling, returning, quantity]) => {
  const { lines } = await startVoucher([{ ...units, ...item }]);
  const line = lines[0]!;
  expect(getPListSellingUnitPrice(line)).toBe(selling);
  expect(calculatePListSellingUnitPrice(line, 1.25)).toBe(selling);
  expect(getPListReturnUnitPrice(line)).toBe(returning);
  expect(getPListReturnUnitQty(line)).toBe(quantity);
});

test('a unit without a code is not the number that stands for an unknown one', async () => {
  const { lines } = await startVoucher([{ DefaultReturnUnit: 1 }, { DefaultReturnUnit: 9 }]);
  expect(lines.map(getPListReturnUnitCode)).toEqual([null, 1]);
});

test('pieces of what is sold by weight', async () => {
  const weights = { ItemCWUnitID1: 5, ItemCWUnitID2: 6, ItemCWPackSize12: 8, ItemCWDefaultSellUnitID: 6 };
  const { lines } = await startVoucher([
    { ...weights, CWNumberOfUnits: 2 },
    { ...weights, CWNumberOfUnits: 1 },
  ]);
  // Unit 6 is the second and holds 8. With a count of 1 it is out of reach, which leaves 1.
  expect(lines.map(getDefaultSellCWUnitQty)).toEqual([8, 1]);
});
