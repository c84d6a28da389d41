/*
 * Checks the sums, the order of lines, the choice of stock places and the promotions of a voucher,
 * working on one that `startVoucher` builds from short descriptions of items and terms. Most of
 * the money rules stand in a table of cases that one common test runs; rules that need several
 * steps have tests of their own. Those follow one pattern: enter quantities on lines, perhaps
 * change the header or earn a promotion, then read the totals or the lines again. The later tests
 * also cover restoring a voucher and trying out a quantity without entering it.
 */
import { describe, expect, test, vi } from 'vitest';
import type { EarnedPromotion, OutputItem, PromotionOutput } from '../promotions/engine/EarnedPromotion.ts';
import { earned as earnedPromotion } from '../promotions/testPromotions.ts';
import type { Header } from './header.ts';
import type { PartEntries } from './lines.ts';
import { startVoucher, type TestItem, type TestTerms } from './testVoucher.ts';
import { kindOf } from './voucherKinds.ts';

/**
 * One row of the table. What it inherits from `TestTerms` is passed on to `startVoucher`.
 */
interface Case extends TestTerms {
  /** Without prices and discounts of its own an item costs 1.25, taxed with 15 %. */
  items?: TestItem[];
  /**
   * The first entry goes to the first line, the second to the second, and so on, each in the
   * `Invoice` part.
   */
  entered: Partial<PartEntries>[];
  promotions?: EarnedPromotion[];
  header?: Partial<Header>;
  /**
   * Expected totals, named without their `Invoice` prefix. Totals that are not listed are not
   * checked.
   */
  values: Record<string, number>;
}

/**
 * In the first case 28 pieces at 1.25 make 35. Both discounts are taken from that sum, 1.75 and
 * 3.5, together 5.25. The tax on the remaining 29.75 is 4.4625, rounded to 4.463, which makes
 * 34.213. In the second, 7 pieces are a carton of 6 for 7 and a single one for 1.25, so 8.25.
 */
const cases: Record<string, Case> = {
  'discounts, then tax': {
    entered: [{ ItemQty: 28, CashDiscountPer: 0.05, ItemDiscountPer: 0.1 }],
    values: { ItemQtyPriceVal: 35, TotalDiscountVal: 5.25, ItemTaxVal: 4.463, ItemTotalVal: 34.213 },
  },
  'every unit by its own price': {
    items: [{ ItemPackSize12: 6, prices: { PLModeID: 2, PListSellPrice2: 7 } }],
    entered: [{ ItemQty: 7 }],
    values: { ItemQtyPriceVal: 8.25 },
  },
  'a carton without a price of its own costs what its pieces cost': {
    items: [{ prices: { PLModeID: 2 } }],
    entered: [{ ItemQty: 24 }],
    values: { ItemQtyPriceVal: 30 },
  },
  'two discounts that are rounded up cost the customer nothing at least': {
    items: [{ prices: { PListSellPrice1: 0.005 } }],
    entered: [{ ItemQty: 1, CashDiscountPer: 0.5, ItemDiscountPer: 0.5 }],
    values: { TotalDiscountVal: 0.005, ItemTotalVal: 0 },
  },
  'what is given away costs nothing but takes its place': {
    entered: [{ ItemQty: 10, BonusQty: 2 }],
    promotions: [earnedPromotion([{ Items: [1], Quantity: 1 }])],
    values: { ItemQtyPriceVal: 12.5, BonusQtyPriceVal: 3.75, TotalQty: 13, ItemTotalVal: 14.375 },
  },
  'what is given away and has no price is worth nothing': {
    items: [{}, { prices: null }],
    entered: [{ ItemQty: 10 }],
    promotions: [earnedPromotion([{ Items: [2], Quantity: 3 }])],
    values: { ItemQtyPriceVal: 12.5, BonusQtyPriceVal: 0, TotalQty: 13, ItemTotalVal: 14.375 },
  },
  'a promotion lowers the price, or is paid back by a credit note with its tax': {
    entered: [{ ItemQty: 80 }],
    promotions: [
      earnedPromotion([{ Items: [1], Discount: 10 }]),
      earnedPromotion([{ Items: [1], Discount: 4 }], { ProApplyDiscountAsCreditNote: 1 }),
    ],
    values: { TotalDiscountVal: 10, ItemTotalVal: 103.5, CNDiscount: 4, CNDiscountTax: 0.6 },
  },
  'points take off what other discounts leave, where these may be changed': {
    items: [{ AllowChangeDiscount: 1 }, { AllowChangeDiscount: 1 }, { AllowChangeDiscount: 0 }],
    entered: [{ ItemQty: 10, ItemDiscountPer: 0.2 }, { ItemQty: 20 }, { ItemQty: 10 }],
    header: { InvoiceLoyaltyDiscountVal: 7 },
    values: { LoyaltyDiscountVal: 7, TotalDiscountVal: 9.5, ItemTotalVal: 46.575 },
  },
  'points pay for no more than the goods': {
    items: [{ AllowChangeDiscount: 1 }],
    entered: [{ ItemQty: 10 }],
    header: { InvoiceLoyaltyDiscountVal: 99 },
    values: { LoyaltyDiscountVal: 12.5, ItemTotalVal: 0 },
  },
  'a bonus that the customer is taxed for': {
    terms: { isTaxBonusApplicable: true },
    entered: [{ ItemQty: 10, BonusQty: 4 }],
    values: { ItemTaxVal: 2.625, ItemTotalVal: 15.125 },
  },
  'excise by the carton and by value, on what is sold and what is given': {
    items: [{ ItemTaxExciseUnitID: 2, ItemTaxExciseVal: 3, ItemTaxExcisePer: 0.1 }],
    terms: { isTaxExciseBonusPaidByCustomer: true },
    entered: [{ ItemQty: 24, BonusQty: 12 }],
    values: { TaxExciseItemVal: 9, TaxExciseBonusVal: 4.5, ItemTaxVal: 6.525, ItemTotalVal: 50.025 },
  },
  'an extra charge below the pack': {
    items: [
      { prices: { PListExtrachargePer: 0.2, PListSmallSellingUnit: 2 } },
      { prices: { PListExtrachargePer: 0.2, PListSmallSellingUnit: 2 } },
    ],
    entered: [{ ItemQty: 4 }, { ItemQty: 12 }],
    values: { ExtrachargeVal: 1 },
  },
  'a stamp tax to the last cent': {
    items: [
      { prices: { PListSellPrice1: 1 } },
      { prices: { PListSellPrice1: 1 } },
      { prices: { PListSellPrice1: 1 } },
    ],
    terms: { stampTaxValue: 1, taxes: [0, 0, 0] },
    entered: [{ ItemQty: 1 }, { ItemQty: 1 }, { ItemQty: 1 }],
    values: { ItemStampTaxVal: 1, ItemTotalVal: 4 },
  },
  'a discount on the whole invoice in place of those of its lines': {
    items: [
      { prices: { PListSellPrice1: 60, PListOtherDiscountPer: 0.5 } },
      { prices: { PListSellPrice1: 40 } },
    ],
    header: { InvoiceDiscountVal: 10 },
    entered: [{ ItemQty: 1 }, { ItemQty: 1 }],
    values: { ItemDiscountVal: 10, ItemTotalVal: 103.5 },
  },
  'a free invoice': {
    header: { invoiceType: 'freeInvoice' },
    entered: [{ ItemQty: 8, CashDiscountPer: 0.05 }],
    values: { ItemQtyPriceVal: 10, TotalDiscountVal: 10, ItemTaxVal: 0, ItemTotalVal: 0 },
  },
  'a free invoice of which the customer pays the tax': {
    header: { invoiceType: 'freeInvoice' },
    terms: { isTaxFreeInvoiceApplicable: true, isTaxFreeInvoicePaidByCustomer: true },
    entered: [{ ItemQty: 8 }],
    values: { ItemTaxVal: 1.5, ItemTotalVal: 1.5 },
  },
  'the tax line by line': {
    items: [{ prices: { PListSellPrice1: 0.01 } }, { prices: { PListSellPrice1: 0.01 } }],
    entered: [{ ItemQty: 1 }, { ItemQty: 1 }],
    values: { ItemTaxVal: 0.004, ItemTotalVal: 0.024 },
  },
};

test.each(Object.entries(cases))(
  '%s',
  async (_, { items, entered, promotions = [], header = {}, values, ...options }) => {
    // Whatever is not named in the parameters above ends up in `options`.
    const { voucher, lines } = await startVoucher(items, options);
    voucher.change(header);
    for (const [index, entries] of entered.entries()) voucher.enter(lines[index]!, 'Invoice', entries);
    // Promotions come last, because a quantity that is entered afterwards takes them off again.
    voucher.earn({ Invoice: promotions });
    // The cast allows reading a total by a name that is put together at run time.
    const totals = voucher.totals as unknown as Record<string, number>;
    // A misspelt name reads as undefined and fails against its expected number.
    expect(Object.fromEntries(Object.keys(values).map((name) => [name, totals[`Invoice${name}`]]))).toEqual(
      values,
    );
  },
);

// Two lines of 0.01 are taxed as one sum: 15 % of 0.02 is 0.003. Line by line each 0.0015 would be
// rounded up to 0.002 and make 0.004, as the last case of the table expects.
test('the tax authority adds up before it taxes', async () => {
  const items = [{ prices: { PListSellPrice1: 0.01 } }, { prices: { PListSellPrice1: 0.01 } }];
  const { app, voucher, lines } = await startVoucher(items);
  Object.assign(app.tolka, { zatcaSetting: { ZatcaStartDate: '20200101000000000' } });
  for (const line of lines) voucher.enter(line, 'Invoice', { ItemQty: 1 });
  expect(voucher.totals).toMatchObject({ InvoiceItemTaxVal: 0.003, InvoiceItemTotalVal: 0.023 });
});

// 10 % of 100 leaves 90, and with 15 % tax that is 103.5.
test('an order bears its own discount and then a share of that on the whole', async () => {
  const { voucher, lines } = await startVoucher([{ prices: { PListSellPrice1: 100 } }], { featureCode: 'O' });
  voucher.enter(lines[0]!, 'Order', { ItemQty: 1 });
  voucher.change({ OrderDiscountPer: 0.1 });
  expect(voucher.totals).toMatchObject({ OrderHeaderDiscountVal: 10, OrderItemTotalVal: 103.5 });
});

// 14 pieces at 23.06 cost 322.84, and each half is 161.42. The two halves must add up to the
// whole, so the second is also taken from the full value and not from what the first leaves.
test('an order of which everything is taken off is worth nothing, to the cent', async () => {
  const options = { featureCode: 'O', settings: { MoneyRound: 2 } };
  const { voucher, lines } = await startVoucher([{ prices: { PListSellPrice1: 23.06 } }], options);
  voucher.enter(lines[0]!, 'Order', { ItemQty: 14, CashDiscountPer: 0.5 });
  voucher.change({ OrderDiscountPer: 0.5 });
  expect(voucher.totals).toMatchObject({ OrderTotalDiscountVal: 322.84, OrderItemTotalVal: 0 });
});

test('a small line bears no more of a discount than it is worth', async () => {
  // Sixty lines worth 1 and a last one worth 0.01, so 60.01 in all, with money rounded to two
  // decimals.
  const prices = [...Array(60).fill(1), 0.01].map((PListSellPrice1) => ({ prices: { PListSellPrice1 } }));
  const { voucher, lines } = await startVoucher(prices, { settings: { MoneyRound: 2 } });
  for (const line of lines) voucher.enter(line, 'Invoice', { ItemQty: 1 });
  // The two amounts go wrong in opposite ways if each share is simply rounded. Of 0.25 a line of 1
  // bears about 0.004, which becomes 0, so nothing would be taken off. Of 0.4 it bears about
  // 0.007, which becomes 0.01, and sixty of those are 0.6.
  for (const InvoiceDiscountVal of [0.25, 0.4]) {
    voucher.change({ InvoiceDiscountVal });
    const shares = lines.map((line) => line.InvoiceItemDiscountVal);
    // A smallest share of exactly 0 means that no line has a negative one, and the last line bears
    // at most its own 0.01.
    expect([Math.min(...shares), shares.at(-1)! <= 0.01]).toEqual([0, true]);
    // Whatever rounding does to the shares, their sum has to be the discount itself.
    expect(voucher.totals.InvoiceItemDiscountVal).toBe(InvoiceDiscountVal);
  }
});

test('what was sold less what comes back', async () => {
  // Without tax the sums stay plain: 80 pieces sold make 100, and the 30 that come back make 30,
  // which leaves 70.
  const { voucher, lines } = await startVoucher([{}, {}], { featureCode: 'IR', terms: { taxes: [0, 0, 0] } });
  voucher.enter(lines[0]!, 'Invoice', { ItemQty: 80 });
  voucher.enter(lines[1]!, 'Return', { ItemQty: 30 });
  expect(voucher.totals).toMatchObject({ TotaLValue: 70, NumberOfItems: 2 });
  // The line that only comes back adds nothing to the invoice side.
  expect([
    lines[0]!.InvoiceItemTotalVal,
    lines[1]!.ReturnItemTotalVal,
    lines[1]!.InvoiceItemTotalVal,
  ]).toEqual([100, 30, 0]);
});

describe('a line', () => {
  test('costs what the price list says until somebody changes it, and again when it is cleared', async () => {
    const { voucher, lines } = await startVoucher([{}, { prices: null }]);
    const [water, blocked] = lines;
    voucher.enter(water!, 'Invoice', { ItemPriceUnit1: 2 });
    // A price alone does not fill a line, so `filled` stays empty. An item without prices reads
    // -1, which tells it from one that costs 0.
    expect([water!.InvoiceItemPriceUnit1, blocked!.InvoiceItemPriceUnit1, voucher.filled]).toEqual([
      2,
      -1,
      [],
    ]);
    // Clearing drops the entered price, and the one from the price list shows again.
    voucher.clear(water);
    expect(water!.InvoiceItemPriceUnit1).toBe(1.25);
  });

  test('stands where it got its first quantity, and last when it comes back', async () => {
    const { voucher, lines } = await startVoucher([{}, {}, {}]);
    const [one, two, three] = lines as [(typeof lines)[0], (typeof lines)[0], (typeof lines)[0]];
    for (const line of [three, one, two]) voucher.enter(line, 'Invoice', { ItemQty: 1 });
    // A new quantity on a line that has one already leaves it in its place.
    voucher.enter(three, 'Invoice', { ItemQty: 5 });
    expect(voucher.filled).toEqual([three, one, two]);
    // Once the quantity is 0 the line loses its place, and the next quantity puts it at the end.
    // `EnteredLines.set` does this by deleting an unfilled line before it adds it, as a Map lists
    // its keys in the order of insertion.
    voucher.enter(three, 'Invoice', { ItemQty: 0 });
    voucher.enter(three, 'Invoice', { ItemQty: 2 });
    expect(voucher.filled).toEqual([one, two, three]);
  });

  test('is the same one in every search', async () => {
    const { voucher, lines } = await startVoucher([{}]);
    voucher.enter(lines[0]!, 'Invoice', { ItemQty: 3 });
    // A copy with the same ID is offered, and the line known already must come back, not the copy.
    // Entries are kept in a Map by the line object, so another object would find none of them.
    const [again] = voucher.offer([{ ...lines[0]! }]);
    expect(again).toBe(lines[0]);
  });
});

describe('goods are taken', () => {
  // The quantity taken from each place, in the order of the places.
  const taken = ({ invoiceItemStatus }: { invoiceItemStatus: readonly object[] }) =>
    invoiceItemStatus.map((place) => (place as { InvoiceTotalQty: number }).InvoiceTotalQty);

  // Each row has a title, the tracking mode, the stock and what is expected of the 12 pieces, 10
  // sold and 2 as a bonus. In the third row there are only 9 in stock: the first place gives its
  // 5, and the last one takes the other 7 although it holds 4. In the fourth nothing is taken
  // until somebody chooses.
  test.each([
    ['from the only place', 1, [{ ExistQty: 30 }], [12]],
    ['from the batches as they expire', 3, [{ ExistQty: 5 }, { ExistQty: 20 }], [5, 7]],
    ['beyond the stock from the last one', 3, [{ ExistQty: 5 }, { ExistQty: 4 }], [5, 7]],
    ['where somebody chooses', 2, [{ ExistQty: 5 }, { ExistQty: 20 }], [0, 0]],
  ])('%s', async (_, BatchTrackingModeID, places, expected) => {
    const { voucher, lines } = await startVoucher([{ BatchTrackingModeID, places }]);
    voucher.enter(lines[0]!, 'Invoice', { ItemQty: 10, BonusQty: 2 });
    expect(taken(lines[0]!)).toEqual(expected);
  });

  test('as chosen, until the quantity is entered anew', async () => {
    const { voucher, lines } = await startVoucher([{ places: [{ ExistQty: 6 }, { ExistQty: 8 }] }]);
    const line = lines[0]!;
    voucher.enter(line, 'Invoice', { ItemQty: 10, BonusQty: 1 });
    const [first, second] = line.Invoice.places;
    // The 10 sold pieces are split into 6 and 4, and the bonus piece comes from the second place,
    // which makes 11.
    voucher.take(line, 'Invoice', first!, { ItemQty: 6 });
    voucher.take(line, 'Invoice', second!, { ItemQty: 4, BonusQty: 1 });
    expect([line.InvoiceSelectedItemQty, line.InvoiceSelectedTotalQty]).toEqual([10, 11]);
    // Only the sold quantity is entered anew, so only its places are forgotten. The choice for the
    // bonus piece stays.
    voucher.enter(line, 'Invoice', { ItemQty: 12 });
    expect([line.InvoiceSelectedItemQty, line.InvoiceSelectedBonusQty]).toEqual([0, 1]);
  });
});

describe('what promotions give', () => {
  test('follows what the salesman decides', async () => {
    const { voucher, lines } = await startVoucher([{}, {}, {}]);
    // The first output is fixed, 3 of the second item. The other offers 10 to be chosen from the
    // second and third.
    const promotion = earnedPromotion([
      { Items: [2], Quantity: 3 },
      { Items: [2, 3], Quantity: 10 },
    ]);
    const [fixed, choice] = promotion.ProOutputList as [PromotionOutput, PromotionOutput];
    voucher.enter(lines[0]!, 'Invoice', { ItemQty: 24 });
    voucher.earn({ Invoice: [promotion] });
    // A function, because the quantities have to be read again after each step.
    const free = () => lines.map(({ InvoiceProQty }) => InvoiceProQty);
    // The fixed goods are given at once, the others not before somebody chooses. The second line
    // counts as filled although nothing was entered on it.
    expect([free(), voucher.filled]).toEqual([[0, 3, 0], lines.slice(0, 2)]);

    const [one, other] = choice.promotionItemList as [OutputItem, OutputItem];
    voucher.choose(choice, {
      promotionItemList: [
        { ...one, ItemQty: 4 },
        { ...other, ItemQty: 5 },
      ],
    });
    // The second line now gets 3 fixed and 4 chosen pieces, so 7.
    expect(free()).toEqual([0, 7, 5]);
    voucher.choose(fixed, { ProChecked: false });
    // Unticking the fixed output takes its 3 pieces off the line, while `EnteredProQty` is still
    // 12, which is 3 + 4 + 5.
    expect([free(), promotion.EnteredProQty]).toEqual([[0, 4, 5], 12]);

    // A note has no bearing on what was earned, so the promotions stay. A new quantity, as in the
    // next step, removes them all.
    voucher.change({ Notes: 'at the back door' });
    expect(free()).toEqual([0, 4, 5]);
    voucher.enter(lines[0]!, 'Invoice', { ItemQty: 12 });
    expect([free(), voucher.promotions]).toEqual([[0, 0, 0], undefined]);
  });

  // 8 pieces are sold and 2 are free, the free ones promised from batch 9. In the first row batch
  // 8 gives its 4, and batch 9 gives the other 4 and the 2 free ones, so 6. In the second only the
  // promised 2 are taken, and the 8 sold wait for a choice.
  test.each([
    ['before the others, where the app chooses', 3, [4, 6]],
    ['at once, where the salesman chooses the rest', 2, [0, 2]],
  ])('comes from the promised batch: %s', async (_, BatchTrackingModeID, expected) => {
    const places = [
      { BatchID: 8, ExistQty: 4 },
      { BatchID: 9, ExistQty: 20 },
    ];
    const { voucher, lines } = await startVoucher([{ BatchTrackingModeID, places }]);
    voucher.enter(lines[0]!, 'Invoice', { ItemQty: 8 });
    voucher.earn({ Invoice: [earnedPromotion([{ Items: [1], Batchs: [9], Quantity: 2 }])] });
    expect(lines[0]!.Invoice.places.map(({ TotalQty }) => TotalQty)).toEqual(expected);
  });
});

test('what was entered outlives the app, on the items that are still there', async () => {
  const before = await startVoucher([{}, {}]);
  for (const line of before.lines) before.voucher.enter(line, 'Invoice', { ItemQty: 4 });
  before.voucher.change({ Notes: 'at the back door' });
  // The detour through JSON makes sure that what is kept survives being written down: it may not
  // depend on object identity or on Maps.
  const kept = JSON.parse(JSON.stringify(before.voucher.kept));

  // The new voucher offers one item of the two. The entry of the other is dropped, and 4 pieces at
  // 1.25 make the expected 5.
  const { voucher, lines } = await startVoucher([{}]);
  voucher.restore(kept);
  expect([voucher.filled, voucher.totals.InvoiceItemQtyPriceVal, voucher.header.Notes]).toEqual([
    lines,
    5,
    'at the back door',
  ]);
});

test('the kind is asked for abilities', () => {
  // A kind can be an invoice and take goods back from an invoice without being a return.
  expect(kindOf('IF')).toMatchObject({
    isInvoice: true,
    isReturnFromInvoice: true,
    isReturn: false,
    hasMaxDiscount: false,
  });
  // Every plain object inherits a `constructor`, so a careless lookup by code would find that. An
  // unknown code has to fall back to `I`, just like a missing one.
  expect([kindOf(undefined), kindOf('constructor')].map(({ featureCode }) => featureCode)).toEqual([
    'I',
    'I',
  ]);
});

test('a digit costs the line that it is typed on, and comes to what is entered then', async () => {
  // Prices that differ and do not come out even, so that a mix-up of lines or a rounding slip
  // shows in the totals.
  const items = Array.from({ length: 50 }, (_, index) => ({ prices: { PListSellPrice1: 1 + index / 7 } }));
  const { lines, voucher } = await startVoucher(items);
  for (const line of lines.slice(1)) voucher.enter(line, 'Invoice', { ItemQty: 3, ItemDiscountPer: 0.1 });
  const [line] = lines as [(typeof lines)[0]];
  voucher.enter(line, 'Invoice', { ItemQty: 5 });
  // The totals are read before the spy is set, so that working them out does not count among its
  // calls.
  const { totals } = voucher;
  const price = vi.spyOn(voucher.terms, 'priceOf');
  const typed = voucher.totalsWith(line, 'Invoice', { ItemQty: 7 });
  // Of fifty filled lines only the one being typed on is priced again.
  expect(price).toHaveBeenCalledTimes(1);
  // The very same object: trying out a quantity has not touched the voucher's own totals.
  expect(voucher.totals).toBe(totals);
  voucher.enter(line, 'Invoice', { ItemQty: 7 });
  expect(voucher.totals).toEqual(typed);
  // Two in all, so entering the quantity has priced one line once more.
  expect(price).toHaveBeenCalledTimes(2);

  // A discount on the whole invoice is shared out among the lines, so here one quantity bears on
  // the others as well. The trial must still match what is entered.
  voucher.change({ InvoiceDiscountPer: 0.2 });
  const discounted = voucher.totalsWith(line, 'Invoice', { ItemQty: 2 });
  voucher.enter(line, 'Invoice', { ItemQty: 2 });
  expect(voucher.totals).toEqual(discounted);
  expect(discounted.InvoiceItemTotalVal).toBeLessThan(typed.InvoiceItemTotalVal);
});

test('goods that have moved meanwhile are found, whichever line is entered next', async () => {
  const { lines, voucher } = await startVoucher([{}, {}]);
  const [water, juice] = lines as [(typeof lines)[0], (typeof lines)[0]];
  voucher.enter(water, 'Invoice', { ItemQty: 3 });
  expect(water.Invoice.SelectedItemQty).toBe(3);
  // The map is replaced by a new one in which the first item has no places left.
  voucher.places.Invoice = new Map([...voucher.places.Invoice, [water.ItemID, []]]);
  voucher.enter(juice, 'Invoice', { ItemQty: 1 });
  // The first line was not entered again, yet its 3 chosen pieces are gone, because entering the
  // second made it look at the places anew.
  expect(water.Invoice.SelectedItemQty).toBe(0);
});

test('what one more would cost is known before it is entered, whatever stands beside it', async () => {
  const { lines, voucher } = await startVoucher([
    { prices: { PListOtherDiscountPer: 0.1 } },
    {},
    { prices: null },
  ]);
  const [water, milk, blocked] = lines;
  voucher.enter(milk!, 'Invoice', { ItemQty: 3 });
  // Asked while the line is still empty and another one is filled. The discount of the price list
  // must be part of the answer.
  const cost = voucher.costOf(water!, 'Invoice', 12);
  // Without a price there is no cost to tell, which is not the same as 0.
  expect(voucher.costOf(blocked!, 'Invoice', 1)).toBeUndefined();
  // Asking has entered nothing.
  expect(water!.InvoiceItemTotalVal).toBe(0);
  voucher.enter(water!, 'Invoice', { ItemQty: 12 });
  expect(water!.InvoiceItemTotalVal).toBe(cost);
});
