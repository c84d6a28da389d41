/*
 * Checks how relatedInvoice spreads the value of gifts over the lines of the invoice that paid for
 * them. Each case builds lines with the helper below and compares the shares in line order. They
 * must also add up to the gifts to the cent.
 */
import { expect, test } from 'vitest';
import { round } from '../../../core/utils/numbers.ts';
import { type PaidLine, relatedInvoice } from './giftDelivery.ts';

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

// One share absorbs what rounding leaves: six equal lines share 1 as five times 0.17 and once
// 0.15.
test.each([
  ['in halves', [50, 50], 10, [5, 5]],
  ['in thirds, to the cent', [20, 20, 20], 10, [3.33, 3.33, 3.34]],
  ['too much of each', [30, 30, 30, 30, 30, 30], 1, [0.15, 0.17, 0.17, 0.17, 0.17, 0.17]],
  ['whatever their order', [10, 90], 50, [45, 5]],
])('gifts take their part of an invoice %s', (_, totals, gifts, expected) => {
  const { InvoiceDetails } = relatedInvoice(
    totals.map((total) => line(total)),
    gifts,
    money,
  );
  const shares = InvoiceDetails.map(({ InvoiceItemTotalVal }) => InvoiceItemTotalVal);
  expect(shares).toEqual(expected);
  expect(money(shares.reduce((sum, share) => sum + share, 0))).toBe(gifts);
});

test('with tax and discount, as the tax authority reads it', () => {
  // Worked back from the gifts: 103.5 / 1.15 = 90 before tax, 90 / 0.9 = 100 before discount, 100
  // / 4 = 25 a piece.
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
