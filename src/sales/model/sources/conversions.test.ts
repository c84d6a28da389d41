import { expect, test } from 'vitest';
import type { SellingMapping } from '../../../data/tables/deliveries.ts';
import { startVoucher } from '../testVoucher.ts';
import { convert, takeConversion } from './giftDelivery.ts';

const GIFT = 1;
const SUGAR = 2;

interface Case {
  /** So many packs of sugar make so many gifts. */
  rate: [sugar: number, gifts: number];
  missing: number;
  /** The sugar that the van has, state by state. */
  stock: number[];
  /** How much of each state is taken, and how many gifts there are then; nothing when it does not come out even. */
  taken?: number[];
  gifts?: number;
}

const cases: Record<string, Case> = {
  'one for one': { rate: [1, 1], missing: 5, stock: [9], taken: [5], gifts: 5 },
  'no fewer than make whole gifts': { rate: [2, 3], missing: 4, stock: [4], taken: [4], gifts: 6 },
  'no whole gifts of what a state has': { rate: [2, 3], missing: 4, stock: [3, 9] },
  'from several states': { rate: [2, 1], missing: 3, stock: [4, 9], taken: [4, 2], gifts: 3 },
  'too little': { rate: [2, 1], missing: 3, stock: [4] },
};

test.each(Object.entries(cases))('gifts are made of other goods: %s', async (_, of) => {
  const { rate, missing, stock, taken, gifts } = of;
  const sugar = stock.reduce((sum, quantity) => sum + quantity, 0);
  const { voucher } = await startVoucher([
    { VanQty: 0, places: [] },
    { VanQty: sugar, places: stock.map((ExistQty) => ({ ExistQty })) },
  ]);
  const [SellingItemQty, GiftItemQty] = rate;
  const mapping = { SellingItemID: SUGAR, SellingItemQty, GiftItemID: GIFT, GiftItemQty } as SellingMapping;

  const conversion = convert(voucher, mapping, missing, '0');
  expect(conversion?.parts.map(({ sellingQty }) => sellingQty)).toEqual(taken);
  if (!conversion || !taken) return;
  takeConversion(voucher, conversion);
  const left = stock.map((quantity, index) => quantity - (taken[index] ?? 0));
  expect(voucher.line(SUGAR)!.Invoice.places.map(({ ExistQty }) => ExistQty)).toEqual(left);
  const made = voucher.line(GIFT)!;
  const inPlaces = made.Invoice.places.reduce((sum, { ExistQty }) => sum + ExistQty, 0);
  expect([made.VanQty, inPlaces]).toEqual([gifts, gifts]);
});
