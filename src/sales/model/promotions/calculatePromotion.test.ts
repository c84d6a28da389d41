/*
 * Checks what promotions a voucher earns, what they put on its lines, and how the promotions of an
 * earlier invoice are taken back with returned goods. Apart from the last test, which works on the
 * tables directly, the tests build a voucher with makeVoucher, mostly run calculate on it, and
 * then read the voucher's promotions, lines and totals. That voucher is shared and changes: what
 * is entered or set as its earlier invoice has to be there before the result is read. Many figures
 * rest on one sum: 10 of item 1 cost 12.50 before 15% tax.
 */
import { describe, expect, test } from 'vitest';
import { settings } from '../../../core/product/testRules.ts';
import type { EarlierLine } from '../../../data/tables/earlierInvoices.ts';
import {
  completionOf,
  type EarnedPromotion,
  type PromotionOutput,
} from '../../promotions/engine/EarnedPromotion.ts';
import type { StoredOutput } from '../../promotions/engine/promotion.ts';
import { PromotionController } from '../../promotions/PromotionController.ts';
import { CUSTOMER, startPromotions, type TestPromotion } from '../../promotions/testEngine.ts';
import { earned } from '../../promotions/testPromotions.ts';
import type { Header } from '../header.ts';
import type { ReferencedInvoice } from '../returns/soldBefore.ts';
import { countPromotions } from '../save/commit/customerHistory.ts';
import type { Draft } from '../save/draft.ts';
import { type TestItem, testVoucher } from '../testVoucher.ts';
import type { Part } from '../voucherKinds.ts';
import { type Calculation, calculatePromotion } from './calculatePromotion.ts';
import { calculateInvoicePromotion } from './netPrices.ts';

/**
 * What a case changes from the usual voucher. Fields that makeVoucher does not pick out by name,
 * such as isAtCounter, are handed on to testVoucher as they are.
 */
interface Made {
  featureCode?: string;
  isReturnRequest?: boolean;
  isAtCounter?: boolean;
  promotions?: TestPromotion[];
  items?: TestItem[];
  header?: Partial<Header>;
  /**
   * Server settings, spread over MoneyRound 2, so a case can add to that rounding or replace it.
   */
  server?: Record<string, number>;
  /** So many of the first item in each part. */
  entered?: Partial<Record<Exclude<Part, 'Distribution'>, number>>;
}

/**
 * The program answers without looking at the basket, so the discount is earned whatever is bought.
 * That lets a test take something off an item that nobody has entered.
 */
const takesOff = (item: number, Discount: number): TestPromotion => ({
  program: `answer({ proOutput: [{ Items: [${item}], Discount: ${Discount} }] });`,
});

/** Unless said otherwise: an invoice over 10 of item 1, which earn 2 of item 2. */
async function makeVoucher({ promotions = [{}], items = [{}, {}, {}], server = {}, ...made }: Made = {}) {
  // A given `entered` replaces the default as a whole: { Return: 10 } leaves no 10 in Invoice, and
  // {} gives a voucher on which nothing is entered yet.
  const { featureCode = 'I', header = {}, entered = { Invoice: 10 }, ...kind } = made;
  const started = await startPromotions(promotions, {
    bfrdSetting: settings({ MoneyRound: 2, ...server }),
    bfrdLoyaltyProgramCustomer: [
      { CustomerID: CUSTOMER, LoyaltyProgramID: 3, LoyaltyProgramCustomerIsActive: 1 },
    ],
  });
  const { voucher, lines } = testVoucher(started.app, items, { featureCode, ...kind });
  voucher.change(header);
  // Quantities go to the first line alone; a test that needs more lines enters them itself. A part
  // that is left out, or is 0, is skipped.
  for (const part of ['Invoice', 'Return', 'Order'] as const) {
    if (entered[part]) voucher.enter(lines[0]!, part, { ItemQty: entered[part] });
  }
  // Bound to this one voucher, so a test can change it and calculate again, with other options if
  // need be.
  const calculate = (options?: Calculation) =>
    calculatePromotion(started.app, voucher, started.promotions, options);
  return { ...started, voucher, lines, calculate };
}

/**
 * Switched off for orders and for credit invoices, so whether an order earns it shows by which
 * rules the order was judged.
 */
const cashOnly = { ProApplyInOrder: 0, ProApplyInCreditInvoice: 0 } as const;
const asInvoices = { ApplyPromotionsOnSalesOrder: 2 };

// The expected object tells two outcomes apart. {} means that no part has a result at all, while {
// Order: 0 } means that the part was calculated and nothing free came of it. The quantities follow
// from 2 free for 10 bought: 20 that come back give 4.
test.each<[string, Made, object]>([
  ['an invoice', {}, { Invoice: 2 }],
  ['a free invoice', { header: { invoiceType: 'freeInvoice' } }, {}],
  [
    'what is sold and what comes back',
    { featureCode: 'IR', entered: { Invoice: 10, Return: 20 } },
    { Invoice: 2, Return: 4 },
  ],
  ['an order', { featureCode: 'O', entered: { Order: 10 } }, { Order: 2 }],
  ['a free order', { featureCode: 'O', entered: { Order: 10 }, header: { orderType: 'freeOrder' } }, {}],
  ['a request for stock', { featureCode: 'CO', entered: { Order: 10 } }, {}],
  [
    'an order that is paid on delivery, by the rules of cash invoices',
    {
      featureCode: 'O',
      entered: { Order: 10 },
      header: { isCashOnDelivery: true },
      server: asInvoices,
      promotions: [cashOnly],
    },
    { Order: 2 },
  ],
  [
    'an order that is paid later, by those of credit invoices',
    { featureCode: 'O', entered: { Order: 10 }, server: asInvoices, promotions: [cashOnly] },
    { Order: 0 },
  ],
  [
    'a return at net prices',
    { featureCode: 'MULR', entered: { Return: 10 }, server: { ReturnFromInvoicePricingMode: 2 } },
    {},
  ],
  [
    'goods that the customer asks to give back, whatever they will cost',
    {
      featureCode: 'R',
      isReturnRequest: true,
      entered: { Return: 10 },
      server: { ReturnFromInvoicePricingMode: 2, returnFromInvoiceReference: 2 },
    },
    { Return: 2 },
  ],
  ...([1, 2, 3] as const).map((returnFromInvoiceReference): [string, Made, object] => [
    `what comes back over a counter, with ${returnFromInvoiceReference} for its invoice`,
    {
      featureCode: 'R',
      isAtCounter: true,
      entered: { Return: 10 },
      server: { ReturnFromInvoicePricingMode: 2, returnFromInvoiceReference },
    },
    returnFromInvoiceReference === 2 ? {} : { Return: 2 },
  ]),
  ['goods from an invoice without promotions', { featureCode: 'F', entered: { Return: 10 } }, {}],
])('%s earns its promotions', async (_, made, expected) => {
  const { calculate, voucher, lines } = await makeVoucher(made);
  expect(await calculate()).toMatchObject({ ok: true });
  // The keys are taken from voucher.promotions and not from the expected object, so a part that
  // was calculated without need makes the test fail. The free goods are read from the second line,
  // as item 2 is the gift.
  const free = Object.keys(voucher.promotions!).map((part) => [part, lines[1]![part as 'Invoice'].ProQty]);
  expect(Object.fromEntries(free)).toEqual(expected);
});

test.each([
  [false, 1],
  [true, 0],
])('nobody collects points at a counter (%s)', async (isAtCounter, count) => {
  // The 10 pieces cost 12.50 and so reach the BuyValue of 10, and makeVoucher enrols the customer
  // in programme 3. The counter is thus the one difference between the two runs.
  const parameters = {
    OutputLoyaltyProgramID: 3,
    ProOutType: 'LoyaltyPoint',
    BuyItems: [1],
    BuyValue: 10,
    Points: 4,
  };
  const { calculate, voucher } = await makeVoucher({
    isAtCounter,
    promotions: [{ template: 'points', parameters }],
  });
  expect(await calculate()).toMatchObject({ ok: true });
  expect(voucher.promotions!.Invoice).toHaveLength(count);
});

test('what a promotion gives at a counter is of good stock, without a question', async () => {
  // Either place could hold both free pieces. Finding them in the first as [2, 0] shows that the
  // place was filled in by the calculation, since the test chooses nothing.
  const places = [{ ExistQty: 10 }, { ExistQty: 10 }];
  const { calculate, lines } = await makeVoucher({ isAtCounter: true, items: [{}, { places }, {}] });
  await calculate();
  expect(lines[1]!.Invoice.places.map(({ ProQty }) => ProQty)).toEqual([2, 0]);
});

test('what is entered while promotions are calculated earns them as well', async () => {
  const { calculate, lines, voucher } = await makeVoucher();
  // Not awaited on purpose: the quantity has to change while the calculation is still under way.
  // Entering 30 replaces the 10, so 6 are free; a result from the old quantity would be 2.
  const calculated = calculate();
  voucher.enter(lines[0]!, 'Invoice', { ItemQty: 30 });
  await calculated;
  expect(lines[1]!.Invoice.ProQty).toBe(6);
});

/**
 * Shared by the unit case below, by the choice of 10 free items and by the stored definition of
 * the earlier document. Changing a number here shifts the expected values in those tests too.
 */
const parameters = { BuyItems: [1], BuyQuantity: 10, FreeItems: [2], FreeQuantity: 2 };

// Two kinds of failure with their messages: the gift is not among the voucher's items, or it is
// there but cannot be given in that way. For a choice the first applies when none of its items is
// left, as with 8 and 9 here.
test.each<[string, Made, string]>([
  ['an item that is not on offer', { items: [{}] }, 'PromotionItemNotDefined'],
  [
    'a choice of which nothing is on offer',
    { promotions: [{ parameters: { BuyItems: [1], BuyQuantity: 10, FreeItems: [8, 9], FreeQuantity: 2 } }] },
    'PromotionItemNotDefined',
  ],
  ['what is sold by weight', { items: [{}, { IsCWItem: 1 }] }, 'ProbleminPromotionDefinition'],
  [
    'a discount on an item that is not bought',
    { promotions: [takesOff(2, 1)] },
    'ProbleminPromotionDefinition',
  ],
  [
    'a unit that the item does not have',
    { promotions: [{ parameters: { ...parameters, OutputPackingUnit: 3 } }] },
    'ProbleminPromotionDefinition',
  ],
])('%s cannot be given, and nothing else is', async (_, made, message) => {
  // A second promotion that could be given is added behind the failing one. Without it the test
  // could not show that one failure holds back the others as well.
  const { calculate, voucher } = await makeVoucher({
    ...made,
    promotions: [...(made.promotions ?? [{}]), {}],
  });
  // The parameter is the description of the promotion that failed, which is the first, so the
  // message can name it.
  expect(await calculate()).toEqual({ ok: false, message, params: ['Promotion 1'] });
  // Undefined, and not an empty result, is what a failed calculation leaves on the voucher.
  expect([voucher.promotions, voucher.totals.InvoiceProQty]).toEqual([undefined, 0]);
});

test('where orders earn what an invoice would, discounts by credit note do not stop them', async () => {
  // Not for orders by its own flag, but judged as for an invoice under this setting. As its
  // discount is paid by credit note it is left out, and the second promotion, with ProID 2,
  // remains alone.
  const credited = { ...takesOff(1, 1), ProApplyDiscountAsCreditNote: 1, ProApplyInOrder: 0 } as const;
  const made = { featureCode: 'O', entered: { Order: 10 }, server: asInvoices };
  const { calculate, voucher } = await makeVoucher({ ...made, promotions: [credited, {}] });
  await calculate();
  expect(voucher.promotions!.Order!.map(({ proData }) => proData.ProID)).toEqual([2]);
});

test('together promotions take off no more than an item costs', async () => {
  // Item 1 costs 12.50. The first promotion takes its full 8 and the second gets the 4.50 that is
  // left, so the line comes to 0 with no tax on it. The 4 pieces of item 2, 5.00 and 5.75 with
  // tax, show that the excess does not spill over to another line.
  const { calculate, voucher, lines } = await makeVoucher({ promotions: [takesOff(1, 8), takesOff(1, 8)] });
  voucher.enter(lines[1]!, 'Invoice', { ItemQty: 4 });
  await calculate();
  const given = voucher.promotions!.Invoice!.map(({ ProDiscount }) => ProDiscount);
  expect([given, lines.map(({ InvoiceItemTotalVal }) => InvoiceItemTotalVal)]).toEqual([
    [8, 4.5],
    [0, 5.75, 0],
  ]);
});

test('also those that the salesman switches on leave something to be paid', async () => {
  const offered = { ProIsApplicableByDefault: 0 } as const;
  const promotions = [{ ...takesOff(1, 8), ...offered }, { ...takesOff(1, 8), ...offered }, takesOff(1, 2)];
  const { calculate, voucher, lines } = await makeVoucher({ promotions });
  await calculate();
  // Only the promotion of 2 is on at first: 12.50 less 2 is 10.50, and with 15% tax 12.075,
  // rounded to 12.08.
  expect(lines[0]!.InvoiceItemTotalVal).toBe(12.08);
  for (const { ProOutputList } of voucher.promotions!.Invoice!) {
    voucher.choose(ProOutputList[0]!, { ProChecked: true });
  }
  // Switched on together they would take off 18 from 12.50. The line stops at 0 instead of going
  // negative, so the limit holds for later choices and not just for the calculation.
  expect(lines[0]!.InvoiceItemTotalVal).toBe(0);
});

test('a discount that is switched off leaves its room to the others, also after a restart', async () => {
  // This flag is what allows the discounts to be switched off; the three then compete for the same
  // 12.50.
  const optional = { ProAllowDisablePromotion: 1 } as const;
  const promotions = [8, 8, 12.5].map((discount) => ({ ...takesOff(1, discount), ...optional }));
  const { calculate, voucher } = await makeVoucher({ promotions });
  await calculate();
  // A function, because the amounts are worked out afresh after each turn and have to be read
  // again.
  const discounts = () => voucher.promotions!.Invoice!.map(({ ProDiscount }) => ProDiscount);
  const turn = (index: number, ProChecked: boolean) =>
    voucher.choose(voucher.promotions!.Invoice![index]!.ProOutputList[0]!, { ProChecked });
  expect([discounts(), voucher.totals.InvoiceProDiscount]).toEqual([[8, 4.5, 0], 12.5]);
  // A discount with no room left keeps its item, though it is worth 0 for now. If the item were
  // dropped, the promotion could not take up the room that the others free later.
  expect(voucher.promotions!.Invoice![2]!.ProOutputList[0]!.promotionItemList).toMatchObject([{ ItemID: 1 }]);
  turn(0, false);
  expect([discounts(), voucher.totals.InvoiceProDiscount]).toEqual([[0, 8, 4.5], 12.5]);
  turn(1, false);
  expect([discounts(), voucher.totals.InvoiceProDiscount]).toEqual([[0, 0, 12.5], 12.5]);

  // Restoring from a copy of what is kept stands for the restart. The calculation that follows
  // must find the earlier choices again, or the first two discounts would come back on.
  voucher.restore(structuredClone(voucher.kept));
  await calculate();
  expect([discounts(), voucher.totals.InvoiceProDiscount]).toEqual([[0, 0, 12.5], 12.5]);
  turn(2, false);
  turn(0, true);
  // A discount that is off shows what it could still take: beside the 8 there is room for 4.50,
  // and both others show it. They are not added up, so the total is 8.
  expect([discounts(), voucher.totals.InvoiceProDiscount]).toEqual([[8, 4.5, 4.5], 8]);
});

test('10 free among two items: some of each, and less of them when the salesman asks for less', async () => {
  // Item 99 is not on the voucher and falls out of the choice. Two items are left, which is why
  // `choose` is called with two quantities.
  const promotions = [{ parameters: { ...parameters, FreeItems: [2, 3, 99], FreeQuantity: 10 } }];
  const { calculate, voucher, lines } = await makeVoucher({ promotions });
  await calculate();
  const [promotion] = voucher.promotions!.Invoice as [EarnedPromotion];
  const [output] = promotion.ProOutputList as [PromotionOutput];
  // Quantities are matched to the items by position, and the items are copied, so the output
  // changes through voucher.choose alone.
  const choose = (...quantities: number[]) =>
    voucher.choose(output, {
      promotionItemList: output.promotionItemList.map((item, index) => ({
        ...item,
        ItemQty: quantities[index]!,
      })),
    });
  const completion = () => completionOf(voucher.promotions!.Invoice!);

  choose(4, 0);
  // 4 of 10 leaves the promotion unfilled, and so do 9 of 10 below. Lowering RequiredProQty to 9
  // fills it, yet it does not count as complete, because less is taken than was earned.
  expect(completion()).toEqual({ unfilled: promotion, isComplete: false });
  choose(4, 5);
  expect([completion().unfilled, promotion.EnteredProQty]).toEqual([promotion, 9]);
  voucher.choose(output, { RequiredProQty: 9 });
  expect(completion()).toEqual({ unfilled: undefined, isComplete: false });
  expect(lines.map(({ InvoiceProQty }) => InvoiceProQty)).toEqual([0, 4, 5]);

  // Declining the promotion takes its goods off the lines and leaves nothing open, so it counts as
  // complete.
  voucher.choose(output, { ProChecked: false });
  expect([completion(), voucher.totals.InvoiceProQty]).toEqual([
    { unfilled: undefined, isComplete: true },
    0,
  ]);
});

describe('promotions of an earlier document', () => {
  // The definition as an earlier document stores it, with its parameters as JSON text inside
  // ProJsonData. It gives 2 free for 10 bought, to be chosen from items 2 and 3.
  const definition = {
    ProID: 1,
    ProGuid: '',
    ProTemplateID: 1,
    ProDescLan1: 'Then',
    ProDescLan2: null,
    ProDescLan3: null,
    ProDescLan4: null,
    ProAllowDisablePromotion: 0,
    ProJsonData: JSON.stringify({
      ParametersList: Object.entries({ ...parameters, FreeItems: [2, 3] }).map(([Name, ValueJsonData]) => ({
        Name,
        ValueJsonData,
      })),
    }),
  } as const;
  // One row of what was really given under that promotion: so many free pieces of an item, and so
  // much money off it.
  const stored = (ItemID: number, TotalBonusQty: number, TotalDiscountVal = 0) => ({
    ProID: 1,
    ItemID,
    TotalBonusQty,
    TotalDiscountVal,
  });

  // No promotion holds today, and 10 of item 1 would earn 2 by the old definition. The 5 pieces of
  // item 3 must therefore come from the promise, and as the item is settled too, nothing is left
  // to choose.
  test('are given as they were promised, whatever holds today', async () => {
    const { calculate, voucher, lines } = await makeVoucher({ featureCode: 'Y', promotions: [] });
    await calculate({ promised: { definitions: [definition], outputs: [stored(3, 5)] } });
    expect(lines.map(({ InvoiceProQty }) => InvoiceProQty)).toEqual([0, 0, 5]);
    expect(completionOf(voucher.promotions!.Invoice!).unfilled).toBeUndefined();
    // The customer had taken nothing of it.
    expect(await calculate({ promised: { definitions: [definition], outputs: [] } })).toMatchObject({
      ok: true,
    });
  });

  /** Of an invoice over 30 of item 1 with 6 free, so many come back. */
  const invoice: ReferencedInvoice = {
    InvoiceHeader: { IsNetPrice: 1 } as ReferencedInvoice['InvoiceHeader'],
    InvoiceDetail: [
      {
        ItemID: 1,
        InvoiceItemQty: 30,
        InvoiceItemQtyPriceVal: 37.5,
        InvoiceCashDiscountVal: 0,
        InvoiceItemDiscountVal: 0,
      } as EarlierLine,
    ],
    InvoiceSerialDetail: [],
    InvoiceBatchDetail: [],
    InvoicePromotionDefinition: [definition],
    InvoiceLoyaltyPointPromotionOutput: [{ ProID: 1, LoyaltyProgramID: 3, PointQty: 50 }],
  };

  // What was given, less what the goods that are kept still earn, has to come back. Returning 10
  // of 30 keeps 20, which earn 4, so 2 of the 6 are due; returning 5 keeps 25, which still earn 4.
  // Where both items were given and only a part is due, the lines stay at 0 while 2 are required,
  // until someone chooses.
  test.each<[string, number, StoredOutput[], number[], number, object?]>([
    ['what the rest does not earn any more', 10, [stored(2, 6)], [0, 2, 0], 2],
    ['all of it, when nothing is left', 30, [stored(2, 4, 1.5), stored(3, 2)], [0, 4, 2], 6],
    ['nothing while the rest earns it', 5, [stored(2, 4)], [0, 0, 0], 0],
    ['a choice of what was given', 10, [stored(2, 4), stored(3, 2)], [0, 0, 0], 2],
    [
      'no discount that was paid back by a credit note',
      30,
      [stored(2, 0, 4)],
      [0, 0, 0],
      0,
      { InvoicePromotionDefinition: [{ ...definition, ProApplyDiscountAsCreditNote: 1 }] },
    ],
  ])('are taken back, with their points: %s', async (...row) => {
    const [, ItemQty, InvoicePromotionOutput, expected, required, differences] = row;
    const { calculate, voucher, lines } = await makeVoucher({
      featureCode: 'F',
      entered: { Return: ItemQty },
    });
    // The differences are spread last, so a row can replace a field of the shared invoice, as the
    // credit note case does with the definitions.
    voucher.rfi = { ...invoice, InvoicePromotionOutput, ...differences };
    await calculate();
    expect(lines.map(({ ReturnProQty }) => ReturnProQty)).toEqual(expected);
    // Adds up what is required and not what is entered, so that an open choice counts as well.
    // Points are kept apart from goods by their ProType; the 50 are due in each row, even where no
    // goods are.
    const sum = (isPoints: boolean) =>
      voucher
        .promotions!.Return!.flatMap(({ ProOutputList }) => ProOutputList)
        .filter(({ ProType }) => (ProType === 3) === isPoints)
        .reduce((total, { RequiredProQty }) => total + RequiredProQty, 0);
    expect([sum(false), sum(true)]).toEqual([required, 50]);
  });
});

test('goods that are kept keep no more of a discount than they cost', async () => {
  // Nothing is entered at first, because the returned line needs the price it was sold at.
  const { calculate, promotions, voucher, lines } = await makeVoucher({
    featureCode: 'F',
    promotions: [takesOff(2, 9)],
    entered: {},
  });
  // Four pieces for 5.00, all of it taken off.
  const sold = { ItemID: 2, InvoiceItemQty: 4, InvoiceItemQtyPriceVal: 5 };
  voucher.rfi = {
    InvoiceHeader: { IsNetPrice: 1 },
    InvoiceDetail: [{ ...sold, InvoiceCashDiscountVal: 0, InvoiceItemDiscountVal: 0 }],
    InvoicePromotionDefinition: promotions.promotionList,
    InvoicePromotionOutput: [{ ProID: 1, ItemID: 2, TotalBonusQty: 0, TotalDiscountVal: 5 }],
  } as object as ReferencedInvoice;
  // 3 of the 4 pieces come back and one is kept. It costs 1.25, so it can keep no more than 1.25
  // of the discount of 5. The other 3.75 is lost, just the price of the returned pieces, and
  // nothing is paid back.
  voucher.enter(lines[1]!, 'Return', { ItemQty: 3, ItemPriceUnit1: 1.25 });
  await calculate();
  expect(lines[1]!.Return).toMatchObject({ ProDiscount: 3.75, ItemTotalVal: 0 });
});

test('a discount off either item stays while the goods that are kept still earn it', async () => {
  // The discount may lie on either item. The invoice recorded it on item 1, which is kept, while
  // item 2 is returned.
  const program = 'answer({ proOutput: [{ Items: [1, 2], Discount: 3 }] });';
  const { calculate, promotions, voucher, lines } = await makeVoucher({
    featureCode: 'F',
    promotions: [{ program }],
    entered: {},
  });
  const line = { InvoiceCashDiscountVal: 0, InvoiceItemDiscountVal: 0, InvoiceItemTaxPer: 0.15 };
  voucher.rfi = {
    InvoiceHeader: { IsNetPrice: 1 },
    InvoiceDetail: [
      { ...line, ItemID: 1, InvoiceItemQty: 10, InvoiceItemQtyPriceVal: 100 },
      { ...line, ItemID: 2, InvoiceItemQty: 1, InvoiceItemQtyPriceVal: 10 },
    ],
    InvoicePromotionDefinition: promotions.promotionList,
    InvoicePromotionOutput: [{ ProID: 1, ItemID: 1, TotalBonusQty: 0, TotalDiscountVal: 3 }],
  } as object as ReferencedInvoice;
  voucher.enter(lines[1]!, 'Return', { ItemQty: 1, ItemPriceUnit1: 10 });
  await calculate();
  // The kept goods still earn the 3, so nothing is lost and the full price is paid back: 10 and
  // 15% tax make 11.50.
  expect(lines[1]!.Return).toMatchObject({ ProDiscount: 0, ItemTotalVal: 11.5 });
});

test('a lost discount comes off other goods with the tax that was saved on it', async () => {
  const { calculate, promotions, voucher, lines } = await makeVoucher({
    featureCode: 'F',
    promotions: [{ program: 'answer({ proOutput: [] });' }],
    items: [{}, { ItemTax1: 0 }],
    entered: {},
  });
  const sold = {
    InvoiceItemQty: 1,
    InvoiceItemQtyPriceVal: 10,
    InvoiceCashDiscountVal: 0,
    InvoiceItemDiscountVal: 0,
  };
  // Item 1 cost 10 less 5, with 0.75 tax on the remaining 5. Without the discount the tax would
  // have been 1.50.
  const off = { InvoiceItemPromotionDiscountVal: 5, InvoiceItemTotalDiscountVal: 5 };
  const InvoiceDetail = [
    {
      ...sold,
      ...off,
      ItemID: 1,
      InvoiceItemTaxPer: 0.15,
      InvoiceItemTaxVal: 0.75,
      InvoiceItemTotalVal: 5.75,
    },
    { ...sold, ItemID: 2, InvoiceItemTaxPer: 0, InvoiceItemTaxVal: 0, InvoiceItemTotalVal: 10 },
  ] as EarlierLine[];
  voucher.rfi = {
    InvoiceHeader: { IsNetPrice: 1 },
    InvoiceDetail,
    InvoicePromotionDefinition: promotions.promotionList,
    InvoicePromotionOutput: [{ ProID: 1, ItemID: 1, TotalBonusQty: 0, TotalDiscountVal: 5 }],
  } as object as ReferencedInvoice;
  voucher.enter(lines[1]!, 'Return', { ItemQty: 1, ItemPriceUnit1: 10, ItemTaxPer: 0 });
  await calculate();
  // The returned item bears no tax, so the lost discount is taken with its tax: 5 and 0.75 make
  // 5.75, which leaves 4.25 of 10. Taking off 5 alone would pay back 0.75 too much.
  expect(lines[1]!.Return).toMatchObject({ ProDiscount: 5.75, ItemTotalVal: 4.25 });
});

test('what goods without an invoice have to bear of a discount comes off all of them', async () => {
  const { calculate, voucher, lines } = await makeVoucher({
    featureCode: 'R',
    promotions: [takesOff(1, 5)],
    entered: {},
  });
  voucher.enter(lines[0]!, 'Return', { ItemQty: 1, ItemPriceUnit1: 3 });
  voucher.enter(lines[1]!, 'Return', { ItemQty: 1, ItemPriceUnit1: 10 });
  await calculate();
  // The discount of 5 belongs to item 1, but its returned line is worth 3. The other 2 come off
  // item 2, which has room for them, and a line without goods bears nothing.
  expect(lines.map(({ Return }) => Return.ProDiscount)).toEqual([3, 2, 0]);
});

test('what was free is spread over the prices of the goods that it came with', async () => {
  const items = [{ prices: { PListSellPrice1: 10 } }, { prices: { PListSellPrice1: 20 } }];
  const { app, voucher, lines } = await makeVoucher({ items });
  // The 5 free pieces are worth 50. They are shared out by value with the free pieces counted in:
  // 150 for item 1 and 200 for item 2, so 50 × 150 / 350 gives 21.43 and 50 × 200 / 350 gives
  // 28.57.
  voucher.enter(lines[0]!, 'Invoice', { ItemQty: 10, BonusQty: 5 });
  voucher.enter(lines[1]!, 'Invoice', { ItemQty: 10 });
  const prices = () => lines.map((line) => calculateInvoicePromotion(app, voucher).get(line)!);
  expect(prices().map(({ ManualBonusDiscount }) => ManualBonusDiscount.toFixed(2))).toEqual([
    '21.43',
    '28.57',
  ]);

  // Clears the quantities and the free pieces of the first half, which would otherwise take part
  // in the shares below.
  voucher.clear();
  voucher.enter(lines[1]!, 'Invoice', { ItemQty: 10 });
  const promotion = earned([{ Items: [1], Quantity: 2 }]);
  // The input names the goods that earned the promotion. It ties the gift of item 1 to item 2, so
  // that the two share its value between them.
  Object.assign(promotion.ProOutputList[0]!, { input: [{ ItemId: 2 }] });
  voucher.earn({ Invoice: [promotion] });
  // 20 are given with goods of 220: a share of 1/11 for each.
  expect(prices().map(({ returnNetPrice }) => returnNetPrice)).toEqual([9.090909, 18.181818]);
});

test('an order that comes from a quotation gives what was promised there, not the same again', async () => {
  const { app } = await startPromotions([{}]);
  const given = {
    DocumentTypeID: 50,
    DocumentNumber: 'Q1',
    DocumentStatusID: 'A',
    DocumentDate: '20260302000000000',
  };
  const output = {
    ...given,
    CustomerID: 7,
    ProID: 1,
    ItemID: 2,
    TotalBonusQty: 4,
    TotalDiscountVal: 0,
    ItemPrice: 5,
  };
  // The order points to the quotation by document type 50 and number Q1, the same values as in
  // `given`. That pair is how the promised bonus is found.
  const rows = { bfruOrderHeader: [{ DocumentType: 50, DocumentNumber: 'Q1', OrderNumber: 'O1' }] };
  const draft = { app, rows, stamp: { numbers: {} }, voucher: {} } as unknown as Draft;
  Object.assign(app, { promotion: new PromotionController(app) });
  const total = () =>
    app.data.transaction((tx) =>
      tx.getData({ text: 'SELECT TotalBonusQty FROM bfrdProCustomerIssuedBonus' }),
    );

  // First the quotation is counted by itself, so that there is a total of 4 to be taken back.
  await app.data.transaction(async (tx) => {
    await tx.insertData({ bfruProOutput: [{ ...output, IsIssued: 1 }] });
    await app.promotion.countPromotions(tx, 50, 'Q1');
  });
  expect(await total()).toEqual([{ TotalBonusQty: 4 }]);
  // Saving the order takes the quotation's 4 back out of the total, as otherwise the same gift
  // would count twice for the customer. The draft's voucher is empty and adds nothing of its own,
  // so 0 remains.
  await app.data.transaction((tx) => countPromotions(tx, {} as never, draft));
  expect(await total()).toEqual([{ TotalBonusQty: 0 }]);
});
