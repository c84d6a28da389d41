import { expect, test } from 'vitest';
import { startVoucher, type TestItem } from './testVoucher.ts';
import {
  getPListReturnUnitDesc,
  getPListReturnUnitPrice,
  getPListReturnUnitQty,
  getPListSellingUnitDesc,
  getPListSellingUnitPrice,
} from './unitPrices.ts';

const units = { ItemUnitID1: 1, ItemUnitID2: 2, ItemUnitID3: 3, ItemPackSize12: 12, ItemPackSize23: 10 };
const names = { ItemUnit1DescLan1: 'Piece', ItemUnit3DescLan1: 'Carton' };

test.each<[string, TestItem, (number | string)[]]>([
  [
    'a carton of ten dozens',
    { NumberOfUnits: 3, DefaultSalesUnit: 3, DefaultReturnUnit: 3 },
    [150, 120, 120, 'Carton'],
  ],
  [
    'no unit of the item',
    { NumberOfUnits: 2, DefaultSalesUnit: 3, DefaultReturnUnit: 3 },
    [1.25, 1, 1, 'Piece'],
  ],
])('%s', async (_, item, [selling, returning, quantity, SalesBonusUnitDescLan1]) => {
  const { lines } = await startVoucher([{ ...units, ...names, ...item }]);
  const line = lines[0]!;
  expect(getPListSellingUnitPrice(line)).toBe(selling);
  expect(getPListReturnUnitPrice(line)).toBe(returning);
  expect(getPListReturnUnitQty(line)).toBe(quantity);
  for (const namesOf of [getPListSellingUnitDesc, getPListReturnUnitDesc])
    expect(namesOf(line)).toMatchObject({ SalesBonusUnitDescLan1 });
});
