/*
 * Drives the promotion engine from a voucher to what it has earned, then puts its program
 * interpreter under strain on its own. In the first part each test starts from its own promotions
 * and table rows, asks for a calculation, and boils the answer down to a few numbers or ids.
 * Promotions carry ids by their place in the list, beginning with 1. The later tests put a made-up
 * clock in place of `performance.now`, which the interpreter reads for its time limit, so each of
 * them must put the real one back when it is done.
 */
import { afterEach, beforeEach, describe, expect, type MockInstance, onTestFinished, test, vi } from 'vitest';
import type { SaveObject } from '../../data/database/Transaction.ts';
import type { PromotionConfig } from './CustomerPromotions.ts';
import type { EarnedPromotion } from './engine/EarnedPromotion.ts';
import { ProgramError, Programs } from './engine/Programs.ts';
import { periodOf } from './issuedBonus.ts';
import { basket, CUSTOMER, startPromotions, type TestPromotion } from './testEngine.ts';

interface Case {
  promotions: TestPromotion[];
  rows?: SaveObject;
  /**
   * Laid over `ask`, so a case names only what differs from a cash invoice with `basket(10)`.
   */
  config?: Partial<PromotionConfig>;
  /** The promotions that are earned, each with the quantity of each output. */
  earned: Record<number, number[]>;
}

const order = { VouType: 'ORDER' } as const;
/**
 * The programme has the number that `collecting` gives points in. With 0 the customer is still
 * listed but has left, which must earn as little as having no row at all.
 */
const programme = (isActive: 0 | 1) => ({
  bfrdLoyaltyProgramCustomer: [
    { CustomerID: CUSTOMER, LoyaltyProgramID: 3, LoyaltyProgramCustomerIsActive: isActive },
  ],
});
/**
 * Counts for promotion 1 only. Against the limit of `thrice`, 2 leaves room for one more time and
 * 3 leaves none.
 */
const had = (ProExecutionCount: number) => ({
  bfrdPromotionExecutionCount: [{ CustomerID: CUSTOMER, ProID: 1, ProExecutionCount }],
});
const collecting: TestPromotion = {
  template: 'points',
  parameters: {
    OutputLoyaltyProgramID: 3,
    ProOutType: 'LoyaltyPoint',
    BuyItems: [1],
    BuyValue: 10,
    Points: 4,
  },
};
const thrice = { ProApplyExecutionLimit: 1, ProExecutionLimitPerCustomer: 3 } as const;
/**
 * The offer ends on 10 March and allows 2 days more, so at the same hour a delivery on the 12th
 * still earns and one on the 13th does not.
 */
const byDelivery = {
  ProActiveFromDate: '20260301080000000',
  ProActiveToDate: '20260310080000000',
  ProApplyDeliveryDateInOrder: 1,
  OrderDeliveryDateDaysTolerance: 2,
} as const;

/**
 * The order of the rows matters: with `[1, 1, 2], [1, 1, 1]` promotion 2 stands first in group 1
 * and wins over promotion 1. In mode 1 only the first earned promotion of a group stays; in mode 2
 * all stay, for the salesman to pick.
 */
const groups = (...rows: [GroupID: number, mode: number, ProID: number][]) => ({
  bfrdPromotionGroup: rows.map(([GroupID, PromotionGroupModeID, ProID]) => ({
    GroupID,
    PromotionGroupModeID,
    ProID,
  })),
});
const always = '20000101000000000';
/**
 * Six pieces have already gone out in a period without end. The usual 2 pieces make it 8, so a
 * limit of 7 refuses the promotion and a limit of 8 still lets it through.
 */
const given = { FromDate: always, ToDate: null, TotalBonusQty: 6, TotalValue: 0, TotalBonusAndValue: 60 };
/**
 * -1 means no limit. A case overrides only the field it is about, so no other limit can be the
 * reason for its result.
 */
const noLimits = { MaxBonusQty: -1, MaxValue: -1, MaxBonusAndValue: -1 };
/**
 * Without `isGiven` there is no row of what he has had, so the limit is held against this voucher
 * alone.
 */
const toCustomer = (limits: object, isGiven = true) => ({
  bfrdPromotionCustomer: [{ ProID: 1, CustomerID: CUSTOMER, ...noLimits, ...limits }],
  bfrdProCustomerIssuedBonus: isGiven ? [{ ProID: 1, CustomerID: CUSTOMER, ...given }] : [],
});

/**
 * Where a case says nothing else, 10 are bought and 2 earned; 25 earn 4 and 9 earn nothing. Two
 * cases watch the rounding of fractions. 1.1 + 2.2 is slightly over 3.3 in floating point and must
 * still fit a limit of 3.3; its quantity is 0, as only a discount is given. 0.29 * 100 comes out
 * just below 29 and must count as 29, whereas 3.5 is cut to 3 and 0.7 to nothing, so the fourth
 * promotion is absent.
 */
const cases: Record<string, Case> = {
  'as often as it was bought': { promotions: [{}], config: basket(25), earned: { 1: [4] } },
  'too little was bought': { promotions: [{}], config: basket(9), earned: {} },

  // For whom and when
  'it is switched off': { promotions: [{ ProIsActive: 0 }], earned: {} },
  'it is over': { promotions: [{ ProActiveToDate: '20260101000000000' }], earned: {} },
  'it is for credit invoices': { promotions: [{ ProApplyInCashInvoice: 0 }], earned: {} },
  'nothing comes with what is free': { promotions: [{}], config: { InvoiceType: 'freeInvoice' }, earned: {} },
  'it is not for orders': { promotions: [{ ProApplyInOrder: 0 }, {}], config: order, earned: { 2: [2] } },
  'an order is delivered within the days of grace': {
    promotions: [byDelivery],
    config: { ...order, OrderDeliveryDate: '20260312080000000' },
    earned: { 1: [2] },
  },
  'an order is delivered after them': {
    promotions: [byDelivery],
    config: { ...order, OrderDeliveryDate: '20260313080000000' },
    earned: {},
  },
  'others get it': { promotions: [{ ProIsForAllCustomers: 0 }], earned: {} },
  'he has had it twice of three times': { promotions: [thrice], rows: had(2), earned: { 1: [2] } },
  'he has had it three times': { promotions: [thrice], rows: had(3), earned: {} },
  'nobody may have it': { promotions: [{ ProApplyExecutionLimit: 1 }], earned: {} },
  'he collects points': { promotions: [collecting], rows: programme(1), earned: { 1: [20] } },
  'he has left the programme': { promotions: [collecting], rows: programme(0), earned: {} },
  'he was never in it': { promotions: [collecting], earned: {} },
  'nobody collects at the counter': {
    promotions: [collecting, {}],
    rows: programme(1),
    config: { isPointOfSale: true, ignoreValidation: true },
    earned: { 2: [2] },
  },
  'it was promised before': {
    promotions: [{ ProIsActive: 0, MaxBonusQty: 1 }],
    config: { ignoreValidation: true },
    earned: { 1: [2] },
  },

  // Which of several
  'the first of a group': {
    promotions: [{}, {}, {}],
    rows: groups([1, 1, 2], [1, 1, 1]),
    earned: { 2: [2], 3: [2] },
  },
  'the first of a group that is earned': {
    promotions: [{ ProIsActive: 0 }, {}],
    rows: groups([1, 1, 1], [1, 1, 2]),
    earned: { 2: [2] },
  },
  'all of them, for the salesman to pick': {
    promotions: [{}, {}],
    rows: groups([1, 2, 1], [1, 2, 2]),
    earned: { 1: [2], 2: [2] },
  },
  'the group that he has picked, and what is in none': {
    promotions: [{}, {}, {}, {}],
    rows: groups([1, 2, 1], [2, 1, 2], [3, 1, 3]),
    config: { proSelectedGroupID: 1 },
    earned: { 1: [2], 4: [2] },
  },
  'what he has picked, not what he refuses': {
    promotions: [{}, {}, {}],
    config: { selectedManualPromotion: [{ ProID: 2 }], ignoredManualPromotion: [{ ProID: 2 }, { ProID: 3 }] },
    earned: { 1: [2], 2: [2] },
  },
  'all, while he has picked nothing': {
    promotions: [{}],
    config: { ignoredManualPromotion: [{ ProID: 1 }] },
    earned: { 1: [2] },
  },

  // No more than there is to give: 2 pieces at 10 each
  'as much as one voucher may have': {
    promotions: [{ MaxBonusQty: 2, MaxBonusAndValue: 20 }],
    earned: { 1: [2] },
  },
  'discounts that come to the limit': {
    promotions: [
      {
        MaxValue: 3.3,
        program: 'answer({ proOutput: [1.1, 2.2].map((Discount) => ({ Items: [1], Discount })) });',
      },
    ],
    earned: { 1: [0] },
  },
  'a share of what was bought, in whole pieces': {
    promotions: ['0.07 * 100', '0.29 * 100', '0.07 * 50', '0.07 * 10'].map((share) => ({
      program: `answer({ proOutput: [{ Items: [1], Quantity: ${share} }] });`,
    })),
    earned: { 1: [7], 2: [29], 3: [3] },
  },
  'more goods than that': { promotions: [{ MaxBonusQty: 1 }], earned: {} },
  'goods of more value than that': { promotions: [{ MaxBonusAndValue: 19 }], earned: {} },
  'together with what the salesman has given': {
    promotions: [{ MaxBonusQty: 7 }, { MaxBonusQty: 7 }],
    rows: { bfrdProOwnerIssuedBonus: [{ ProID: 1, ...given }] },
    earned: { 2: [2] },
  },
  'he gave it in an earlier period': {
    promotions: [{ MaxBonusQty: 7 }],
    rows: { bfrdProOwnerIssuedBonus: [{ ProID: 1, ...given, ToDate: '20260101000000000' }] },
    earned: { 1: [2] },
  },
  'the customer has had enough': { promotions: [{}], rows: toCustomer({ MaxBonusQty: 7 }), earned: {} },
  'he may have any value': { promotions: [{}], rows: toCustomer({ MaxBonusQty: 8 }), earned: { 1: [2] } },
  'too much for him at once': { promotions: [{}], rows: toCustomer({ MaxBonusQty: 1 }, false), earned: {} },
  'what is returned has no limit': {
    promotions: [{ MaxBonusQty: 1 }],
    config: { VouType: 'RETURN' },
    earned: { 1: [2] },
  },
};

const ask = { VouType: 'INVOICE', InvoiceType: 'cashInvoice', ...basket(10) } as const;

test.each(Object.entries(cases))('%s', async (_, { promotions, rows, config, earned }) => {
  const started = await startPromotions(promotions, rows);
  const answer = await started.promotions.execPromotion({ ...ask, ...config });
  // One number per output, not per answered entry: fixed goods and discounts of one answer are
  // gathered into a single output.
  const quantities = ({ proData, ProOutputList }: EarnedPromotion) => [
    proData.ProID,
    ProOutputList.map(({ ProQty }) => ProQty),
  ];
  // A failed calculation yields `false` here, which does not equal `{}`, so a case that expects
  // nothing cannot pass because of an error.
  expect(answer.ok && Object.fromEntries(answer.promotions.map(quantities))).toEqual(earned);
});

test('the order screen gives whatever is on offer, but no points', async () => {
  // Promotion 1 is over its quantity limit and used up by this customer, yet it is offered.
  // Promotion 2 is not for orders, 3 gives points, and 4 loses to 5, which stands first in their
  // group.
  const { promotions } = await startPromotions(
    [{ MaxBonusQty: 1, ...thrice }, { ProApplyInOrder: 0 }, collecting, {}, {}],
    { ...had(3), ...programme(1), ...groups([1, 1, 5], [1, 1, 4]) },
  );
  const answer = await promotions.execPromotionOld({ VouType: 'ORDER', ...basket(10) });
  expect(answer.ok && answer.promotions.map(({ proData }) => proData.ProID)).toEqual([1, 5]);
});

test('an output over its limit goes alone', async () => {
  // The first output is fixed, the second a choice between two items. The 9 are over the limit of
  // 5 and drop out; the 4 stay, and count as entered at once because a fixed output begins with
  // its full share.
  const program = 'answer({ proOutput: [{ Items: [1], Quantity: 4 }, { Items: [2, 3], Quantity: 9 }] });';
  const { promotions } = await startPromotions([{ MaxBonusQty: 5, program }]);
  const answer = await promotions.execPromotion(ask);
  expect(answer.ok && answer.promotions.map(({ ProQty, EnteredProQty }) => [ProQty, EnteredProQty])).toEqual([
    [4, 4],
  ]);
});

test('a program knows who buys and when the goods arrive, and may change its basket: others do not see it', async () => {
  // A program can only speak through its answer, so it reports what it has seen as quantities. It
  // also sorts the list, marks a line and empties the basket, which would show in the second
  // promotion if both worked on the same copy.
  const program = `
    const { CustomerID, ItemList, OrderDeliveryDate } = basket;
    const [dearest] = ItemList.sort((a, b) => b.ItemQtyPriceVal - a.ItemQtyPriceVal);
    dearest.marks = (dearest.marks ?? 0) + 1;
    basket.ItemList = [];
    const facts = [CustomerID, dearest.ItemId, dearest.marks, OrderDeliveryDate.getDate(), OrderDeliveryDate.getHours()];
    answer({ proOutput: facts.map((Quantity) => ({ Items: [1], Quantity })) });`;
  // The second has the same program, and so the same interpreter.
  const { promotions } = await startPromotions([{ program }, { ProTemplateID: 100 }]);
  const answer = await promotions.execPromotion({
    ...order,
    ...basket(1, 5),
    OrderDeliveryDate: '20260312080000000',
  });
  // The customer, item 2 as the dearest, its first mark, and day 12 at 8 o'clock. A shared line
  // would give the second promotion a mark of 2.
  const facts = [CUSTOMER, 2, 1, 12, 8];
  expect(
    answer.ok &&
      answer.promotions.map(({ ProOutputList }) =>
        ProOutputList.flatMap(({ output }) => output.map(({ Quantity }) => Quantity)),
      ),
  ).toEqual([facts, facts]);
});

// The last column is the reason in the log. An endless loop is "interrupted" because it runs out
// of steps: the clock stands still, so it cannot be called too slow instead.
test.each([
  ['is missing', { ProTemplateID: 99 }, 'no program'],
  ['cannot read its parameters', { ProJsonData: 'none' }, "unexpected token: 'none'"],
  ['never ends', { program: 'for (;;);' }, 'interrupted'],
  [
    'wants all memory',
    { program: 'const all = []; for (;;) all.push(new Array(10_000).fill(all));' },
    'out of memory',
  ],
  ['calls itself without end', { program: 'const again = () => again() + 1; again();' }, 'stack overflow'],
  ['looks for the network', { program: 'fetch("http://elsewhere.example");' }, "'fetch' is not defined"],
  ['says nothing', { program: 'basket;' }, 'no answer'],
  [
    'gives less than nothing',
    { program: 'answer({ proOutput: [{ Items: [1], Quantity: -1 }] });' },
    'no answer',
  ],
])('a program that %s ends the calculation, and the company hears why', async (_, promotion, reason) => {
  // However slow this machine is.
  const clock = vi.spyOn(performance, 'now').mockReturnValue(0);
  // Registered before anything can fail, so the clock is put back even when an expectation is not
  // met.
  onTestFinished(() => clock.mockRestore());
  const { app, promotions } = await startPromotions([promotion]);
  // The user is told only which promotion it was; the reason itself goes to the log.
  expect(await promotions.execPromotion(ask)).toEqual({
    ok: false,
    message: 'ProbleminPromotionDefinition',
    params: ['Promotion 1'],
  });
  const told = await app.data.transaction((tx) => tx.getData({ text: 'SELECT * FROM bfruhhExceptionLog' }));
  expect(told).toMatchObject([{ HHExceptionTrack: `Promotion 1: ${reason}` }]);
});

test('between the programs of a long calculation the user is answered', async () => {
  let time = 0;
  // Each look at the clock moves it on by 10 ms, so the calculation seems long while the test
  // stays quick.
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => (time += 10));
  const asked = vi.spyOn(Programs.prototype, 'calculate');
  onTestFinished(() => [clock, asked].forEach((spy) => void spy.mockRestore()));
  const { promotions } = await startPromotions([{}, {}, {}, {}]);
  // Not awaited yet: the timer below has to be set while the calculation is under way. Were all
  // four programs run in one go, it would find 4 calls instead of fewer than 2.
  const earned = promotions.execPromotion(ask);
  const askedBefore = await new Promise((resolve) => setTimeout(() => resolve(asked.mock.calls.length)));
  await earned;
  expect(askedBefore).toBeLessThan(2);
  expect(asked).toHaveBeenCalledTimes(4);
});

describe('a program that takes its time between few steps', () => {
  // Copying a long list is much work without a jump, so the steps hardly count it and the time has
  // to stop it.
  const slow = 'const long = Array.from({ length: 1000 }, (_, i) => i); for (;;) long.slice();';
  let clock: MockInstance<() => number>;
  beforeEach(() => {
    let time = 0;
    // With 500 ms a look, a question begun at 500 may last until 3500. The seventh step reads 4000
    // and ends it, long before the 200 steps are used up.
    clock = vi.spyOn(performance, 'now').mockImplementation(() => (time += 500));
  });
  afterEach(() => clock.mockRestore());

  test('is stopped, and the user hears that it is too slow', async () => {
    const { promotions } = await startPromotions([{ program: slow }]);
    expect(await promotions.execPromotion(ask)).toEqual({
      ok: false,
      message: 'PromotionTooSlow',
      params: ['Promotion 1'],
    });
  });

  test('is not asked for the items of each promotion', async () => {
    const programs = await Programs.load();
    const program = `(class { setParameter() { ${slow} } })`;
    expect(() => programs.concernOf(program, '1')).toThrow('too slow');
    // Forgets the calls so far but keeps the made-up clock running.
    clock.mockClear();
    // Other parameters make this a new question, so no remembered answer helps. It is refused by
    // the program's text before the interpreter starts, which is why the clock is not read.
    expect(() => programs.concernOf(program, '2')).toThrow('too slow');
    expect(clock).not.toHaveBeenCalled();
  });
});

test.each([
  ['no class', 'none('],
  ['one that wants all memory', '(class { setParameter() { for (const all = []; ; ) all.push([all]); } })'],
])('however often a program is %s, others are asked', async (_, broken) => {
  const programs = await Programs.load();
  const good = '(class { setParameter() {} getItems() { return 1; } })';
  for (let round = 0; round < 1_000; round++) {
    // Renewing does something only after the memory was used up. The greedy program thus really
    // runs once in a hundred rounds and is refused at once in between. The unreadable one runs in
    // each round, and its context has to be freed each time, or a thousand of them would pile up.
    if (round % 100 === 0) await programs.renew();
    expect(() => programs.concernOf(broken, '{}')).toThrow(ProgramError);
  }
  await programs.renew();
  // A single item becomes a list, and without `getItemsMode` the mode is 1: these items.
  expect(programs.concernOf(good, '{}')).toEqual({ items: [1], mode: 1 });
});

test('a program is asked once for the items of a promotion, however many vouchers are opened', async () => {
  const programs = await Programs.load();
  // The counter stands outside the class, so it outlives the new object made for each question and
  // tells how often the program was really asked.
  const counting = 'let asked = 0; (class { setParameter() {} getItems() { return ++asked; } })';
  const asked = ['{}', '{}', '{"Items":[]}', '{}'].map((parameters) =>
    programs.concernOf(counting, parameters),
  );
  // The second and fourth questions repeat the first and get its remembered 1; only the other
  // parameters reach the program again.
  expect(asked.map(({ items: [count] }) => count)).toEqual([1, 1, 2, 1]);
});

test('the items of a promotion are those of its program, or all others', async () => {
  const { promotions } = await startPromotions([
    {},
    { template: 'discount', parameters: { BuyValue: 1, DiscountPer: 0.1 } },
  ]);
  // The second promotion names no items to buy, so it is found for item 5 as well as for item 1.
  expect([1, 5].map((item) => promotions.promotionsOn(item).map(({ ProID }) => ProID))).toEqual([
    [1, 2],
    [2],
  ]);
});

// Periods of 7 days are counted from the start of the promotion: 1, 8, 15 and 22 March. The end is
// the start of the next period, so the last millisecond of 7 March still belongs to the first. A
// length of 0 gives one period that never ends.
test.each([
  ['of its first week', 7, '20260307235959999', ['20260301000000000', '20260308000000000']],
  ['of its third week', 7, '20260316120000000', ['20260315000000000', '20260322000000000']],
  ['without end', 0, '20260316120000000', ['20260301000000000', null]],
])('a document counts in the period %s', (_, RestrictionPeriod, date, [FromDate, ToDate]) => {
  const promotion = { ProActiveFromDate: '20260301000000000', RestrictionPeriod };
  expect(periodOf(promotion, date)).toEqual({ FromDate, ToDate });
});
