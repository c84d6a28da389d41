/*
 * Checks both halves of giving promised gifts. First, goods for sale are turned into gifts: the
 * conversion is worked out, then taken, and the voucher's stock must show both what left and what
 * came in. Second, the worth of the gifts is spread over the lines of the invoice that paid for
 * them, where roundings must neither lose nor add a cent, even with several tax rates.
 */
import { expect, test } from 'vitest';
import { round } from '../../../core/utils/numbers.ts';
import type { SellingMapping } from '../../../data/tables/deliveries.ts';
import { startVoucher } from '../testVoucher.ts';
import { goodsForGifts, type PaidLine, relatedInvoice, takeConversion } from './giftDelivery.ts';

/**
 * Items of a test voucher are numbered by their place in the list given to startVoucher, so the
 * gift must stay first and the sugar second.
 */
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

/**
 * At 2 for 3, 4 gifts would need 3 packs, which make 4.5; so 4 packs are taken and make 6. With 3
 * packs in the first state the same need fails, though 12 are there in all, because each state
 * must make whole gifts by itself.
 */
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

  const conversion = goodsForGifts(voucher, mapping, missing, '0');
  // Without a conversion this is undefined, which matches a case that leaves out what is taken.
  expect(conversion?.parts.map(({ sellingQty }) => sellingQty)).toEqual(taken);
  if (!conversion || !taken) return;
  takeConversion(voucher, conversion);
  // States that were not reached have no entry and keep all they had.
  const left = stock.map((quantity, index) => quantity - (taken[index] ?? 0));
  expect(voucher.line(SUGAR)!.Invoice.places.map(({ ExistQty }) => ExistQty)).toEqual(left);
  const made = voucher.line(GIFT)!;
  // Gifts made from several states may lie in several places, so they are added up. The van had
  // none before, so both figures equal what was made.
  const inPlaces = made.Invoice.places.reduce((sum, { ExistQty }) => sum + ExistQty, 0);
  expect([made.VanQty, inPlaces]).toEqual([gifts, gifts]);
});

const money = (value: number) => round(value, 2);

const line = (InvoiceItemTotalVal: number, more: Partial<PaidLine> = {}): PaidLine => ({
  ItemID: 1,
  InvoiceNumber: 'INV1',
  ZatcaStatusID: null,
  InvoiceItemQty: 1,
  InvoiceItemPrice: 0,
  InvoiceItemTotalVal,
  InvoiceItemTaxPer: 0,
  InvoiceItemDiscountPer: 0,
  ...more,
});

// Thirds of 10 round to 3.33 and leave 0.01, which goes to the smallest line. Six shares of 1
// round to 0.17, 0.02 too much, which the first line bears. For 0.04, six times 0.01 is 0.02 too
// much; no line goes below zero, so two lines give 0.01 each.
test.each([
  ['in halves', [50, 50], 10, [5, 5]],
  ['in thirds, to the cent', [20, 20, 20], 10, [3.33, 3.33, 3.34]],
  ['too much of each', [30, 30, 30, 30, 30, 30], 1, [0.15, 0.17, 0.17, 0.17, 0.17, 0.17]],
  ['whatever their order', [10, 90], 50, [45, 5]],
  ['which has more lines than that has cents', Array(6).fill(30), 0.04, [0, 0, 0.01, 0.01, 0.01, 0.01]],
])('gifts take their part of an invoice %s', (_, totals, gifts, expected) => {
  const { InvoiceDetails } = relatedInvoice(
    totals.map((total) => line(total)),
    gifts,
    money,
  );
  // The shares come back with the largest first, before the rest is settled, and not in the order
  // of the invoice.
  const shares = InvoiceDetails.map(({ InvoiceItemTotalVal }) => InvoiceItemTotalVal);
  expect(shares).toEqual(expected);
  expect(money(shares.reduce((sum, share) => sum + share, 0))).toBe(gifts);
});

// 103.5 with a tax of 0.15 is 90 before it; without the discount of 0.1 that was 100, or 25 for
// each of the 4.
test('with tax and discount, as the tax authority reads it', () => {
  const sold = line(230, { InvoiceItemQty: 4, InvoiceItemTaxPer: 0.15, InvoiceItemDiscountPer: 0.1 });
  expect(relatedInvoice([sold], 103.5, money)).toMatchObject({
    InvoiceDetails: [
      {
        InvoiceItemBeforeTaxVal: 90,
        InvoiceItemQtyPriceVal: 100,
        InvoiceItemDiscountVal: 10,
        InvoiceItemTaxVal: 13.5,
        InvoiceItemPrice: 25,
      },
    ],
    TotalVoucherVal: 230,
    TotalVoucherValue: 100,
  });
});

test('goods of several rates come to what the gifts are worth, each rate taxed at once', () => {
  for (let cents = 1; cents < 3_000; cents++) {
    const sold = [
      line(20, { InvoiceItemTaxPer: 0.15 }),
      line(7, { InvoiceItemTaxPer: 0.15 }),
      line(13, { InvoiceItemTaxPer: 0.05 }),
      line(9),
    ];
    // Tax is worked out once on the sum of a rate, since rounding it line by line could come to
    // another total.
    const net = new Map<number, number>();
    for (const { InvoiceItemBeforeTaxVal, InvoiceItemTaxPer: rate } of relatedInvoice(
      sold,
      cents / 100,
      money,
    ).InvoiceDetails)
      net.set(rate, money((net.get(rate) ?? 0) + InvoiceItemBeforeTaxVal));
    const total = [...net].reduce((sum, [rate, value]) => sum + value + money(value * rate), 0);
    expect(money(total), `${cents} cents`).toBe(cents / 100);
  }
});
