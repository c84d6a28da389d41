/*
 * Checks that goods from an invoice can come back in parts without a cent lost or gained. Small
 * builders fill invoice lines and returns with zeros, so that a test names just the fields that
 * matter to it. The tests with random sales run in a loop: the lines that are left tell what may
 * still come back, a return is made of some of it, and withoutReturned yields the lines for the
 * next round, until nothing is returnable. Where a voucher takes part, the amounts come from its
 * calculation and not from the test.
 */
import { expect, test } from 'vitest';
import { Random } from '../../../../tests/faults/random.ts';
import { type ReturnedGoods, withoutReturned } from '../../../core/product/returnedBefore.ts';
import { round } from '../../../core/utils/numbers.ts';
import type { EarlierLine } from '../../../data/tables/earlierInvoices.ts';
import { startVoucher, testVoucher } from '../testVoucher.ts';
import { returnableQty, soldLines } from './soldBefore.ts';

const money = (value: number) => round(value, 2);

/**
 * The price of 1 is a default like the zeros: it does not follow from the quantity or the value,
 * so a test that needs them to agree has to set them all.
 */
const sold = (line: Partial<EarlierLine>) =>
  ({
    ItemID: 1,
    IsNetPrice: 1,
    InvoiceItemQty: 0,
    InvoiceItemCWQty: 0,
    InvoiceItemPrice: 1,
    InvoiceItemBonusCustomQty: 0,
    InvoiceItemBonusProQty: 0,
    InvoiceItemBonusTotalQty: 0,
    InvoiceItemQtyPriceVal: 0,
    InvoiceItemDiscountVal: 0,
    InvoiceItemLoyaltyDiscountVal: 0,
    InvoiceItemPromotionDiscountVal: 0,
    InvoiceDiscountVal: 0,
    InvoiceCashDiscountVal: 0,
    InvoiceItemTotalDiscountVal: 0,
    InvoiceItemTaxPer: 0,
    InvoiceItemTaxVal: 0,
    InvoiceItemTotalVal: 0,
    ...line,
  }) as EarlierLine;

/** What the invoice says of its only item. */
const soldLine = (InvoiceDetail: EarlierLine[]) =>
  soldLines({
    InvoiceHeader: { InvoiceType: 4, IsNetPrice: InvoiceDetail[0]!.IsNetPrice },
    InvoiceDetail,
  }).get(1)!;

/**
 * Tax and total stay undefined unless a test gives them, which is not the same as a return that
 * paid back 0.
 */
const back = (goods: Partial<ReturnedGoods>) =>
  ({
    ItemID: 1,
    ReturnItemQty: 0,
    ReturnItemBonusCustomQty: 0,
    ReturnItemBonusProQty: 0,
    ReturnItemCWQty: 0,
    ...goods,
  }) as ReturnedGoods;

/**
 * Twelve pieces share the price: ten paid, one custom and one promoted. With a total of 24 each is
 * worth 2, so after 11 have come back, one free piece worth 2 is left.
 */
const spread = { IsNetPrice: 0, InvoiceItemQty: 10, InvoiceItemBonusCustomQty: 1, InvoiceItemBonusProQty: 1 };

// Each row gives the lines sold, one return, and the fields expected of the lines that are left.
// In the first, a return of 5 empties the line of 4 and takes the last piece from the line of 6,
// which keeps 5.
test.each<[string, Partial<EarlierLine>[], Partial<ReturnedGoods>, object[]]>([
  [
    'an item on two lines',
    [{ InvoiceItemQty: 4 }, { InvoiceItemQty: 6 }],
    { ReturnItemQty: 5 },
    [{ InvoiceItemQty: 0 }, { InvoiceItemQty: 5 }],
  ],
  [
    'free goods beside paid ones',
    [{ InvoiceItemQty: 10, InvoiceItemBonusCustomQty: 2, InvoiceItemBonusTotalQty: 2 }],
    { ReturnItemQty: 3, ReturnItemBonusCustomQty: 1 },
    [{ InvoiceItemQty: 7, InvoiceItemBonusCustomQty: 1, InvoiceItemBonusTotalQty: 1 }],
  ],
  [
    'free goods that come back as paid ones, since the price was spread over them',
    [{ ...spread, InvoiceItemBonusTotalQty: 2, InvoiceItemTotalVal: 24 }],
    { ReturnItemQty: 11 },
    [{ InvoiceItemQty: 0, InvoiceItemBonusTotalQty: 1, InvoiceItemTotalVal: 2 }],
  ],
  ['another item', [{ InvoiceItemQty: 4 }], { ItemID: 2, ReturnItemQty: 4 }, [{ InvoiceItemQty: 4 }]],
])('less what has come back: %s', (_, lines, goods, left) => {
  expect(withoutReturned(lines.map(sold), [back(goods)], money)).toMatchObject(left);
});

// Dividing a value by its pieces rarely gives whole cents: three pieces for 10.00 at 3.33 each
// would leave a cent behind. The sold line keeps its default price of 1 whatever its value, so the
// total can only fit if soldLine derives the price from the value that is left.
test('in however many parts goods come back, they are worth what was paid, to the cent', () => {
  for (let seed = 1; seed <= 300; seed++) {
    const random = new Random(seed);
    const value = random.below(10_000) / 100;
    let lines = [sold({ InvoiceItemQty: 1 + random.below(30), InvoiceItemQtyPriceVal: value })];
    let total = 0;
    // The price is read anew in each round, after the earlier returns are taken off. Keeping the
    // first one would let the rounding differences add up.
    for (;;) {
      const line = soldLine(lines);
      if (returnableQty(line) === 0) break;
      const ReturnItemQty = 1 + random.below(returnableQty(line));
      total += money(line.InvoiceItemPrice * ReturnItemQty);
      lines = withoutReturned(lines, [back({ ReturnItemQty })], money);
    }
    // Six decimals forgive the floating-point error of the sum, but not a missing cent. The seed
    // tells which sale failed.
    expect(total, `seed ${seed}`).toBeCloseTo(value, 6);
  }
});

/** Shares of the price that were taken off, the excise of a piece, and free goods with the tax of each: the price is spread over them. */
type Sale = Partial<Record<'item' | 'cash' | 'points' | 'excise' | 'free' | 'freeTax', number>>;

/**
 * Amounts are rounded one by one, and the totals are built from the rounded ones. With 10 pieces
 * at 2.00 and the rates 0.05, 0.02 and 0.17, the discounts are 1.00, 0.40 and 3.40. That leaves
 * 15.20 net, 2.28 tax and a total of 17.48.
 */
function soldAtRandom(random: Random, sale: Sale) {
  const { item = 0, cash = 0, points = 0, excise = 0, free = 0, freeTax = 0 } = sale;
  const InvoiceItemQty = 1 + random.below(30);
  const InvoiceItemPrice = random.below(300) / 100;
  const value = money(InvoiceItemPrice * InvoiceItemQty);
  const discounts = [item, cash, points].map((rate) => money(value * rate)) as [number, number, number];
  const off = money(discounts[0] + discounts[1] + discounts[2]);
  const taxed = [money(excise * InvoiceItemQty), money(excise * free)] as const;
  const net = money(value - off + taxed[0] + taxed[1]);
  const InvoiceItemTaxBonusVal = money(free * freeTax);
  // The tax of the free goods is added after the rate is applied, so it is not taxed itself.
  const InvoiceItemTaxVal = money(net * 0.15 + InvoiceItemTaxBonusVal);
  return sold({
    IsNetPrice: free ? 0 : 1,
    InvoiceItemQty,
    InvoiceItemPrice,
    InvoiceItemQtyPriceVal: value,
    InvoicePriceDistributed: null,
    InvoiceItemBonusCustomQty: free,
    InvoiceItemBonusTotalQty: free,
    InvoiceItemDiscountVal: discounts[0],
    InvoiceCashDiscountVal: discounts[1],
    InvoiceItemLoyaltyDiscountVal: discounts[2],
    InvoiceItemTotalDiscountVal: off,
    InvoiceItemTaxExciseItemVal: taxed[0],
    InvoiceItemTaxExciseBonusVal: taxed[1],
    InvoiceItemTaxBonusVal,
    InvoiceItemStampVal: 0,
    InvoiceItemTaxPer: 0.15,
    InvoiceItemTaxVal,
    InvoiceItemTotalVal: money(net + InvoiceItemTaxVal),
  });
}

test.each<[string, Sale]>([
  ['taxes', {}],
  ['excise, whatever it is today', { excise: 0.13 }],
  ['discounts and points', { item: 0.05, cash: 0.02, points: 0.17 }],
  ['a price that is spread over free goods', { free: 3, freeTax: 0.4, excise: 0.13, item: 0.1 }],
])('in however many parts goods come back, they bring what was paid, to the cent: %s', async (_, sale) => {
  const { app } = await startVoucher([], { settings: { MoneyRound: 2 } });
  // Today's excise of 0.4 differs from the 0.13 or nothing in the sales. If a return used it, the
  // total would miss what was paid.
  const today = { ItemTaxExciseVal: 0.4, ItemTaxExciseUnitID: 1 };
  for (let seed = 1; seed <= 300; seed++) {
    const random = new Random(seed);
    let left = [soldAtRandom(random, sale)];
    // Kept before the loop, since left is replaced after each return.
    const paid = left[0]!.InvoiceItemTotalVal;
    let total = 0;
    for (;;) {
      const rfi = soldLine(left);
      if (returnableQty(rfi) === 0) break;
      // A new voucher for each part, as if the customer came back on another occasion: what links
      // the rounds is the line that is left.
      const { lines, voucher } = testVoucher(app, [{ rfi, ...today }], { featureCode: 'F' });
      const ReturnItemQty = 1 + random.below(returnableQty(rfi));
      voucher.enter(lines[0]!, 'Return', { ItemQty: ReturnItemQty });
      // Read after the quantity is entered, as these are the amounts calculated for it. They also
      // go into withoutReturned, so the next round starts from what was really paid back.
      const { ItemTaxBonusVal, ItemTaxVal, ItemTotalVal } = lines[0]!.Return;
      total += ItemTotalVal;
      const taxes = { ReturnItemTaxBonusVal: ItemTaxBonusVal, ReturnItemTaxVal: ItemTaxVal };
      left = withoutReturned(
        left,
        [back({ ReturnItemQty, ...taxes, ReturnItemTotalVal: ItemTotalVal })],
        money,
      );
    }
    expect(total, `seed ${seed}`).toBeCloseTo(paid, 6);
  }
});

// The tax of one piece is 0.1875, so rounding matters in most quantities. The part returned is
// priced from the invoice and the part sold anew by the voucher, and both must round alike.
test('who exchanges goods for the same neither pays nor gets a cent', async () => {
  const { app } = await startVoucher([], { settings: { MoneyRound: 2 } });
  for (let InvoiceItemQty = 1; InvoiceItemQty <= 12; InvoiceItemQty++) {
    const InvoiceItemQtyPriceVal = money(1.25 * InvoiceItemQty);
    const InvoiceItemTaxVal = money(InvoiceItemQtyPriceVal * 0.15);
    const InvoiceItemTotalVal = money(InvoiceItemQtyPriceVal + InvoiceItemTaxVal);
    const values = { InvoiceItemQtyPriceVal, InvoiceItemTaxVal, InvoiceItemTotalVal };
    const line = sold({ InvoiceItemQty, InvoiceItemPrice: 1.25, InvoiceItemTaxPer: 0.15, ...values });
    for (let ItemQty = 1; ItemQty <= InvoiceItemQty; ItemQty++) {
      const { lines, voucher } = testVoucher(app, [{ rfi: soldLine([line]) }], { featureCode: 'IF' });
      voucher.enter(lines[0]!, 'Return', { ItemQty });
      voucher.enter(lines[0]!, 'Invoice', { ItemQty });
      // Exactly 0 is asked for here, not a close value.
      expect(voucher.totals.TotaLValue, `${ItemQty} of ${InvoiceItemQty}`).toBe(0);
    }
  }
});

// The taxed item costs (10 - 5) × 1.15 = 5.75 and the other 10, together 15.75. Returning the
// other one brings 4.25, because the discount of 5 is paid back with its tax of 0.75. What remains
// is 11.50, the full price of the first item with tax, and its discount is gone.
test('what goods with another tax have paid back of a discount is off the others no more', () => {
  const values = { InvoiceItemQty: 1, InvoiceItemQtyPriceVal: 10 };
  const off = { InvoiceItemPromotionDiscountVal: 5, InvoiceItemTotalDiscountVal: 5 };
  const taxed = { InvoiceItemTaxPer: 0.15, InvoiceItemTaxVal: 0.75, InvoiceItemTotalVal: 5.75 };
  const invoice = [
    sold({ ...values, ...off, ...taxed }),
    sold({ ...values, ItemID: 2, InvoiceItemTotalVal: 10 }),
  ];
  const returned = {
    ItemID: 2,
    ReturnItemQty: 1,
    ReturnItemPromotionDiscountVal: 5.75,
    ReturnItemTotalVal: 4.25,
  };
  const [left] = withoutReturned(invoice, [back(returned)], money);
  expect(left).toMatchObject({ InvoiceItemPromotionDiscountVal: 0, InvoiceItemTotalVal: 11.5 });
});
