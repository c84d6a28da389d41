/*
 * Checks how one payment is spread over open invoices, along with the discount for paying early
 * and what the salesman lets off. A table of worked cases comes first. Then random invoices are
 * held against rules that must be true of any result, and against a second calculation in whole
 * cents that shares no code with `settleInvoices`. The random numbers start from fixed seeds, and
 * a failure prints its input, so a failing case can be run again.
 */
import { expect, test } from 'vitest';
import { Random } from '../../../tests/faults/random.ts';
import { sumOf } from '../../base/arrays.ts';
import { round } from '../../core/utils/numbers.ts';
import { type InvoiceToSettle, netValue, paymentFor, settleInvoices } from './settleInvoices.ts';

const toMoney = (value: number) => round(value, 2);
const open = (RemainingVal: number, disc = 0, promotionDiscount = 0): InvoiceToSettle => ({
  RemainingVal,
  disc,
  promotionDiscount,
});
const two = [open(865), open(2310.75, 0.02)];

test.each<[string, InvoiceToSettle[], paid: number, custom: number, total: number, shares: number[][]]>([
  [
    'all of it',
    two,
    3129.53,
    0,
    3175.75,
    [
      [865, 0, 0, 865],
      [2264.53, 46.22, 0, 2310.75],
    ],
  ],
  [
    'a part',
    two,
    1865,
    0,
    1885,
    [
      [865, 0, 0, 865],
      [1000, 20, 0, 1020],
    ],
  ],
  [
    'one only',
    two,
    500,
    0,
    500,
    [
      [500, 0, 0, 500],
      [0, 0, 0, 0],
    ],
  ],
  ['with a coin that a promotion leaves', [open(100, 0.05, 100)], 0, 0, 0, [[0, 0, 0, 0]]],
  [
    'what the salesman lets him off',
    [open(60), open(40)],
    90,
    10,
    100,
    [
      [54, 0, 6, 60],
      [36, 0, 4, 40],
    ],
  ],
  [
    'all that is left by an allowance',
    [open(10), open(10), open(10)],
    20,
    10,
    30,
    [
      [6.67, 0, 3.33, 10],
      [6.67, 0, 3.33, 10],
      [6.66, 0, 3.34, 10],
    ],
  ],
])('%s is spread over the invoices', (_, invoices, paid, InvoiceCustomAllowance, total, shares) => {
  const settled = settleInvoices(invoices, { paid, InvoiceCustomAllowance, toMoney });
  expect(settled.ReceiptTotalVal).toBe(total);
  expect(
    settled.invoices.map((one) => [
      one.InvoicePaidVal,
      one.InvoicePaymentAllowance,
      one.InvoiceCustomAllowance,
      one.InvoiceTotalPaidVal,
    ]),
  ).toEqual(shares);
});

test('every coin stands on one invoice, whatever is paid; a total that is typed comes out again', () => {
  const random = new Random(7);
  const cents = (most: number) => random.below(most * 100) / 100;
  // This `round` hides the imported function inside the loop. `toMoney` still rounds, because it
  // was defined outside.
  for (let round = 0; round < 3000; round++) {
    const invoices = Array.from({ length: 1 + random.below(4) }, () => {
      // The added cent keeps an invoice from being open for nothing.
      const RemainingVal = cents(900) + 0.01;
      return open(
        RemainingVal,
        random.pick([0, 0, 0.02, 0.015, 0.1]),
        random.pick([0, 0, toMoney(RemainingVal / 3)]),
      );
    });
    const due = netValue(invoices, toMoney);
    const InvoiceCustomAllowance = random.pick([0, 0, toMoney(due * random.pick([0.01, 0.3, 1]))]);
    // Either exactly what is due after the allowance, or any amount, which may be too little or
    // leave an excess.
    const paid = random.pick([toMoney(due - InvoiceCustomAllowance), cents(2000)]);
    const settled = settleInvoices(invoices, { paid, InvoiceCustomAllowance, toMoney });
    const story = JSON.stringify({ invoices, paid, InvoiceCustomAllowance });
    const sum = (field: 'InvoicePaidVal' | 'InvoicePaymentAllowance' | 'InvoiceTotalPaidVal') =>
      toMoney(sumOf(settled.invoices, (one) => one[field]));
    // Money that finds no invoice must turn up in `excess`, or the receipt would not add up.
    expect(toMoney(sum('InvoiceTotalPaidVal') + settled.excess), story).toBe(settled.ReceiptTotalVal);
    expect(sum('InvoicePaymentAllowance'), story).toBe(settled.SystemAllowance);
    for (const one of settled.invoices) {
      expect(Math.min(one.InvoicePaidVal, one.InvoiceCustomAllowance), story).toBeGreaterThanOrEqual(0);
      expect(one.InvoiceTotalPaidVal, story).toBeLessThanOrEqual(
        toMoney(one.RemainingVal - one.promotionDiscount),
      );
      const parts = one.InvoicePaidVal + one.InvoicePaymentAllowance + one.InvoiceCustomAllowance;
      expect(toMoney(parts), story).toBe(one.InvoiceTotalPaidVal);
    }
    // Goes the other way: from the receipt's total back to the money that makes it. Rounding may
    // cost one cent, and the bound lets that through but not two.
    const again = paymentFor(settled.ReceiptTotalVal, invoices, { InvoiceCustomAllowance, toMoney });
    const found = settleInvoices(invoices, { paid: again, InvoiceCustomAllowance, toMoney });
    expect(Math.abs(found.ReceiptTotalVal - settled.ReceiptTotalVal), story).toBeLessThan(0.0151);
  }
});

/**
 * The same in whole cents, by the rules as a bookkeeper has them: promotions come off first, then the rate counts on what is left; money and
 * allowance go to the oldest invoice until they are used up, and the last one earns the rate on what reaches it.
 */
function bookkeeper(invoices: readonly Cents[], paid: number, letOff: number) {
  // Rounds half a cent up without fractions: 231075 cents at 20 per mille give (4621500 + 500) /
  // 1000 = 4622.
  const rated = (cents: number, permille: number) => Math.floor((cents * permille + 500) / 1000);
  let money = paid + letOff;
  let early = 0;
  for (const { left, off, permille } of invoices) {
    if (money <= 0) break;
    const open = left - off;
    const wanted = open - rated(open, permille);
    // Money that covers the net price earns the rate on the whole open amount; less earns it on
    // the money itself. With 186500 cents for invoices of 86500 and 231075, the second gets
    // 100000, which is below its 226453, and earns 2000.
    early += rated(money >= wanted ? open : money, permille);
    money = Math.max(0, money - wanted);
  }
  // The discount is known only after the first pass, so the shares need a second one. Here 188500
  // goes out as 86500 and 102000. `rest` shrinks from one invoice to the next, so their order
  // matters, and what is left at the end is the excess.
  const receipt = paid + letOff + early;
  let rest = receipt;
  const shares = invoices.map(({ left, off }) => {
    const share = Math.min(rest, left - off);
    rest -= share;
    return share;
  });
  return { receipt, early, shares, excess: rest };
}
interface Cents {
  left: number;
  /** What promotions take off it. */
  off: number;
  permille: number;
}

test('what promotions take off changes receipts as a bookkeeper expects it', () => {
  const random = new Random(104);
  for (let round = 0; round < 5000; round++) {
    const invoices = Array.from({ length: 1 + random.below(4) }, () => {
      const left = 1 + random.below(90_000);
      // Covers no promotion, a part, the whole invoice, and a fixed amount of at most 25.00 that
      // cannot exceed what is open.
      const off = random.pick([0, random.below(left), left, Math.min(left, 2500)]);
      return { left, off, permille: random.pick([0, 0, 15, 20, 100]) };
    });
    // From cents and per mille to the amounts and fractions that `settleInvoices` takes: 20
    // becomes 0.02.
    const asked = invoices.map(({ left, off, permille }) => open(left / 100, permille / 1000, off / 100));
    const due = Math.round(netValue(asked, toMoney) * 100);
    const letOff = random.pick([0, 0, random.below(due + 1)]);
    // Exactly what is due, at most that, or up to about twice as much, so that an excess occurs
    // too.
    const paid = random.pick([due - letOff, random.below(due + 1), random.below(2 * due + 1)]);
    const expected = bookkeeper(invoices, paid, letOff);
    const money = { paid: paid / 100, InvoiceCustomAllowance: letOff / 100, toMoney };
    const settled = settleInvoices(asked, money);
    const found = {
      receipt: settled.ReceiptTotalVal,
      early: settled.SystemAllowance,
      shares: settled.invoices.map((one) => one.InvoiceTotalPaidVal),
      excess: settled.excess,
    };
    // The reviver reaches every number, however deeply nested, and turns it into whole cents.
    // Without the rounding, 1.1 * 100 would miss 110 by a tiny fraction and `toEqual` would fail.
    const cents = (value: unknown) =>
      JSON.parse(JSON.stringify(value), (_, one) => (typeof one === 'number' ? Math.round(one * 100) : one));
    expect(cents(found), JSON.stringify({ invoices, paid, letOff })).toEqual(expected);
  }
});
