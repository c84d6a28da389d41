/*
 * Checks what an entry on an order line comes to in money and which objections it meets on the
 * way. The sums and unit counts write straight to the voucher with `voucher.enter`, past the order
 * screen's checks. The table of entries goes through the take functions instead, with an asker
 * that notes each objection and answers it. Each case opens an order of its own, so the amounts
 * expected can be worked out from that case's item, settings and entry.
 */
import { expect, test } from 'vitest';
import type { Objection } from '../../ui/asking/agree.ts';
import type { PartEntries } from '../model/lines.ts';
import { startVoucher, type TestItem } from '../model/testVoucher.ts';
import { unitQuantities } from './BasketPage.ts';
import { takeAmount, takePrices, takeQuantity, takeRate } from './orderFields.ts';

const openOrder = async (item: TestItem = {}, settings: Record<string, number> = {}) => {
  const { app, lines, voucher } = await startVoucher([item], { featureCode: 'QO', settings });
  const [line] = lines;
  return { app, voucher, line: line! };
};

/** Ten pieces at 10, taxed with 15 %. */
const item = { prices: { PListSellPrice1: 10 } };
/**
 * The case with these values expects the same 15 and 115 as plain goods, so excise must stay out
 * of an order's sums.
 */
const charged = { ItemTaxExciseVal: 2, ItemTaxExcisePer: 0.5 };

/**
 * The order has to match the array that the test builds from the line, since the sums are compared
 * by position.
 */
type Sums = [discount: number, cashDiscount: number, charge: number, tax: number, total: number];

// Ten pieces at 10 make 100. Both discounts are taken of that 100, not one after the other: 100 -
// 5 - 3 = 92, the tax is 13.8 and the total 105.8. The extra charge is added before the tax: 100 +
// 10 - 5 = 105, taxed with 15.75, makes 120.75.
test.each<[string, TestItem, Partial<PartEntries>, Record<string, number>, Sums]>([
  [
    'both discounts are taken of the goods',
    {},
    { ItemDiscountPer: 0.05, CashDiscountPer: 0.03 },
    {},
    [5, 3, 0, 13.8, 105.8],
  ],
  [
    'nothing is paid for a bonus, nor any tax',
    {},
    { BonusQty: 6 },
    { TaxBonusApplicable: 1 },
    [0, 0, 0, 15, 115],
  ],
  ['there is no excise', charged, {}, {}, [0, 0, 0, 15, 115]],
  [
    'an extra charge on broken packs is taxed',
    { prices: { PListSellPrice1: 10, PListSmallSellingUnit: 2 } },
    { ExtrachargePer: 0.1, ItemDiscountPer: 0.05 },
    {},
    [5, 0, 10, 15.75, 120.75],
  ],
  ['a bonus alone', {}, { ItemQty: 0, BonusQty: 6 }, {}, [0, 0, 0, 0, 0]],
])('the sums of a line: %s', async (_, own, entries, settings, sums) => {
  // A case's own `prices` replace the whole object of `item`, which is why the case with broken
  // packs repeats the price of 10.
  const { line, voucher } = await openOrder({ ...item, ...own }, settings);
  // The entries come last, so a case can override the ten pieces, as the bonus alone does with 0.
  voucher.enter(line, 'Order', { ItemQty: 10, ...entries });
  const { CashDiscountVal, ExtrachargeVal, ItemDiscountVal, ItemTaxVal, ItemTotalVal } = line.Order;
  expect([ItemDiscountVal, CashDiscountVal, ExtrachargeVal, ItemTaxVal, ItemTotalVal]).toEqual(sums);
  // With one line the voucher's total is that line's total. A line with only a bonus still counts
  // as one, though it costs nothing.
  expect(voucher.totals).toMatchObject({ OrderCount: 1, OrderItemTotalVal: sums[4] });
});

test('quantities are counted unit by unit, whatever the items', async () => {
  const three = { NumberOfUnits: 3, ItemUnitID3: 3, ItemPackSize12: 12, ItemPackSize23: 10 };
  const { lines, voucher } = await startVoucher([three, {}, {}], { featureCode: 'QO' });
  // A function, because the filled lines have to be read anew after each entry.
  const counted = () => unitQuantities(voucher.filled);
  expect(counted()).toEqual({ TotalItemUnitQty: '0', TotalBonusUnitQty: '0', TotalProUnitQty: '0' });
  voucher.enter(lines[0]!, 'Order', { ItemQty: 125 });
  // The largest unit holds 12 × 10 = 120 pieces, so 125 are one of it, no middle unit and 5
  // pieces. A zero between two units is kept.
  expect(counted().TotalItemUnitQty).toBe('1:0:5');
  voucher.enter(lines[1]!, 'Order', { ItemQty: 25, BonusQty: 7 });
  voucher.enter(lines[2]!, 'Order', { ItemQty: 11 });
  // The other items have packs of 12: 25 pieces are 2:1 and 11 are 0:11. Added to 1:0:5 that gives
  // 1:2:17. The 17 pieces are not carried over into a pack, as packs of different items differ in
  // size.
  expect(counted()).toMatchObject({ TotalItemUnitQty: '1:2:17', TotalBonusUnitQty: '7' });
});

// What may be entered -------------------------------------------------------------------------------------------------

type Enter = typeof entering;
/**
 * Each function takes the value first and the open order later, because the table of cases is
 * written before any order exists.
 */
const entering = {
  quantity: (value: number) => (of: Of) => takeQuantity('ItemQty', { ...of, value }, of.asker),
  bonus: (value: number) => (of: Of) => takeQuantity('BonusQty', { ...of, value }, of.asker),
  price: (piece: number, carton: number) => (of: Of) =>
    takePrices({ ...of, value: [piece, carton] }, of.asker),
  discount: (value: number) => (of: Of) => takeRate('ItemDiscountPer', { ...of, value }, of.asker),
  discountOf: (value: number) => (of: Of) => takeAmount('ItemDiscountVal', { ...of, value }, of.asker),
  cashDiscount: (value: number) => (of: Of) => takeRate('CashDiscountPer', { ...of, value }, of.asker),
  tax: (value: number) => (of: Of) => takeRate('ItemTaxPer', { ...of, value }, of.asker),
  taxOf: (value: number) => (of: Of) => takeAmount('ItemTaxVal', { ...of, value }, of.asker),
  charge: (value: number) => (of: Of) => takeRate('ExtrachargePer', { ...of, value }, of.asker),
} satisfies Record<string, (...values: never[]) => (of: Of) => unknown>;
type Of = Awaited<ReturnType<typeof openOrder>> & {
  asker: { settle(objection: Objection): Promise<boolean> };
};

const { quantity, bonus, price, discount, discountOf, cashDiscount, tax, taxOf, charge }: Enter = entering;
/**
 * Quota and warehouse differ so that each limit can be hit by itself: 8 passes both, 9 is over the
 * quota only, 11 is over both.
 */
const ten = { ...item, WHQty: 10, QuotaQty: 8 };
const own = { ...item, AllowChangePrice: 1, AllowChangeDiscount: 1, AllowChangeExtraCharge: 1 } as const;
/**
 * A setting is only half of the permission for a price, a discount or an extra charge: the item
 * must allow it too, as `own` does. The tax depends on its setting alone.
 */
const leftToHim = {
  EnableUserDefineItemPrice: 1,
  EnableUserDefineClassDiscount: 1,
  EnableUserDefineBonus: 1,
  EnableUserDefineExtraCharge: 1,
  EnableUserDefineItemTax: 1,
};
/**
 * The bounds hold for a piece, and a carton is measured by its price for each piece. With 12 in a
 * carton, 11 comes to about 0.92, below 1, and 25 to about 2.08, above 2.
 */
const separate = {
  PListSellPrice1: 1,
  PListSellPrice2: 12,
  PLModeID: 2,
  PListMinSellPrice1: 1,
  PListMaxSellPrice1: 2,
};

// `asked` lists the objections in the order they come up, and `taken` what the line holds
// afterwards. A refusal ends the checks: in mode 2, 11 pieces never reach the quota. In mode 3 the
// supervisor is asked about the warehouse first, then about the quota.
test.each<
  [
    string,
    TestItem,
    Record<string, number>,
    (of: Of) => unknown,
    asked: string[],
    taken: Partial<PartEntries>,
  ]
>([
  ['as much as the quota allows', ten, {}, quantity(8), [], { ItemQty: 8 }],
  ['what is only given', { ItemKindID: 2 }, {}, quantity(1), ['CantSellPromotedItem'], { ItemQty: 0 }],
  ['more than the quota', ten, {}, quantity(9), ['EXDQUOTAQTY'], { ItemQty: 9 }],
  [
    'more than the warehouse has',
    ten,
    { SalesOrderWHStockValidationMode: 2 },
    quantity(11),
    ['ExceedWHQty'],
    { ItemQty: 0 },
  ],
  [
    'the same, where a supervisor may allow it',
    ten,
    { SalesOrderWHStockValidationMode: 3 },
    quantity(11),
    ['EXDWHQTY', 'EXDQUOTAQTY'],
    { ItemQty: 11 },
  ],
  [
    'the same, where nobody minds',
    { ...ten, QuotaQty: 99 },
    { SalesOrderWHStockValidationMode: 1 },
    quantity(11),
    [],
    { ItemQty: 11 },
  ],
  ['a bonus', item, {}, bonus(2), ['BONUSQTY'], { BonusQty: 2 }],
  ['a bonus that is left to him', item, leftToHim, bonus(2), [], { BonusQty: 2 }],
  ['a price', item, leftToHim, price(9, 108), ['CHNGITMPRICE'], { ItemPriceUnit1: 9 }],
  ['a price that is left to him', own, leftToHim, price(9, 108), [], { ItemPriceUnit1: 9 }],
  [
    'a carton below the lowest price',
    { ...own, prices: separate },
    leftToHim,
    price(1, 11),
    ['PriceLessThanMin'],
    { ItemPriceUnit2: 12 },
  ],
  [
    'a carton above the highest price',
    { ...own, prices: separate },
    leftToHim,
    price(1, 25),
    ['PriceOverThanMax'],
    { ItemPriceUnit2: 12 },
  ],
  ['a discount', item, {}, discount(0.1), ['CHNGITMDISCOUNT'], { ItemDiscountPer: 0.1 }],
  ['a discount as an amount, of nothing', own, leftToHim, discountOf(5), [], { ItemDiscountPer: 0 }],
  [
    'more than everything',
    { prices: { PListCashDiscountPer: 0.5 } },
    leftToHim,
    discount(0.6),
    ['DiscPerOver100'],
    { ItemDiscountPer: 0 },
  ],
  ['a cash discount', item, {}, cashDiscount(0.1), ['CHNGCSHDISCOUNT'], { CashDiscountPer: 0.1 }],
  ['a tax', own, {}, tax(0.05), ['CHNITMTAX'], { ItemTaxPer: 0.05 }],
  ['a tax that is left to him', item, leftToHim, tax(0.05), [], { ItemTaxPer: 0.05 }],
  ['a tax as an amount, of nothing', item, leftToHim, taxOf(3), [], { ItemTaxPer: 0 }],
  ['an extra charge', item, leftToHim, charge(0.1), ['CHNITMCHARGE'], { ExtrachargePer: 0.1 }],
])('%s', async (_, offered, settings, enter, asked, taken) => {
  const of = await openOrder(offered, settings);
  const messages: string[] = [];
  // Grants whatever a supervisor may approve and refuses the rest. So a case that names an
  // approval ends with the new value, and one that names a plain message keeps the old one.
  const settle = async ({ approval, message }: Objection) => {
    messages.push(approval ?? message);
    return approval !== undefined;
  };
  await enter({ ...of, asker: { settle } });
  expect(messages).toEqual(asked);
  expect(of.line.Order).toMatchObject(taken);
});

test('an amount becomes a rate of what it is taken of', async () => {
  const { app, line, voucher } = await openOrder(own, leftToHim);
  // Refuses everything, so the tax gets onto the line only if no check objects to it.
  const asker = { settle: async () => false };
  voucher.enter(line, 'Order', { ItemQty: 10, CashDiscountPer: 0.1 });
  await takeAmount('ItemTaxVal', { app, voucher, line, value: 15 }, asker);
  // The tax is a part of what is left after the discount: 100 - 10 = 90, and 15 / 90 is about
  // 0.1667. That fraction has no exact binary form, hence the tolerance, while the amount worked
  // out from it must be 15 again.
  expect(line.Order.ItemTaxPer).toBeCloseTo(15 / 90, 12);
  expect(line.Order.ItemTaxVal).toBe(15);
});
