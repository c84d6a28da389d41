/*
 * Checks what a line starts with: the discount rates that its price list gives, and the prices,
 * names and quantity of its default units. Each case builds a voucher with `startVoucher` and
 * reads the first offered line, so the numbers rest on the made-up item and prices there.
 */
import { expect, test } from 'vitest';
import { startVoucher, type TestItem } from './testVoucher.ts';
import {
  getPListReturnUnitDesc,
  getPListReturnUnitPrice,
  getPListReturnUnitQty,
  getPListSellingUnitDesc,
  getPListSellingUnitPrice,
} from './unitPrices.ts';

/**
 * Twelve pieces to unit 2 and ten of those to unit 3 make 120 pieces.
 */
const units = { ItemUnitID1: 1, ItemUnitID2: 2, ItemUnitID3: 3, ItemPackSize12: 12, ItemPackSize23: 10 };
const names = { ItemUnit1DescLan1: 'Piece', ItemUnit3DescLan1: 'Carton' };

const onReturns = (cash: number, other: number) => ({
  ApplyCashDiscountInReturn: cash,
  ApplyClassDiscountInReturn: other,
});
// Each row expects the cash rate first, then the other. The sale keeps both with the settings at
// 0, since they bear on returns alone.
test.each([
  ['R', onReturns(0, 0), [0, 0]],
  ['R', onReturns(1, 2), [0.02, 0]],
  ['R', onReturns(0, 1), [0, 0.1]],
  ['I', onReturns(0, 0), [0.02, 0.1]],
])(
  'the price list lowers a %s at the counter as the company wants it: %o',
  async (featureCode, settings, rates) => {
    const prices = { PListCashDiscountPer: 0.02, PListOtherDiscountPer: 0.1 };
    const { lines } = await startVoucher([{ prices }], { isAtCounter: true, featureCode, settings });
    const { CashDiscountPer, ItemDiscountPer } = lines[0]![featureCode === 'R' ? 'Return' : 'Invoice'];
    expect([CashDiscountPer, ItemDiscountPer]).toEqual(rates);
  },
);

// The carton sells at 1.25 × 120 = 150 and comes back at 1 × 120. In the second case unit 3 is
// beyond the item's two units, so the smallest stands in, although unit 3 has a name.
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
