/** What salesmen may grant beyond the price list: better variants of two promotions, discounts on some items, and a budget. */
import {
  bfrdCustomerSpecialDiscount,
  bfrdSpecialDiscountInvoiceBudgetDef,
  bfrdSpecialDiscountItem,
  bfrdSpecialDiscountPromotion,
  bfrdSpecialDiscountPromotionItem,
} from '../../src/data/tables/specialDiscounts.ts';
import { inLan, rows } from '../data.ts';
import { everyCustomer } from './customers.ts';
import { demo } from './demo.ts';

/**
 * `free` is one of the `items` that count as bought, so the gift is 1032 whichever of the three
 * juices is on the order.
 */
const ORANGE_JUICE = { promotion: 1, items: [1031, 1032, 1033], free: 1032 };
/**
 * Needs the same fields as `ORANGE_JUICE`, since `variant` takes its parameter type from that one.
 */
const BASMATI_RICE = { promotion: 10, items: [3011, 3012], free: 3011 };

/**
 * Goes with the bought and free goods that `variant` lists as parameters.
 */
const FREE_GOODS = 1;

/**
 * The quantity to buy is fixed at 12, so variants of a promotion differ in what is given: 101
 * gives 3 of item 1032 and 102 gives 4. The names passed in repeat these numbers and have to
 * change with them. Padding the id to twelve digits keeps the last group of the GUID at its full
 * length, so 101 ends in 000000000101.
 */
const variant = (
  id: number,
  { promotion, items, free }: typeof ORANGE_JUICE,
  quantity: number,
  name: Parameters<typeof inLan>[1],
) => ({
  SpecialDiscountPromotionID: id,
  PromotionID: promotion,
  ProGuid: `00000000-0000-4000-8100-${String(id).padStart(12, '0')}`,
  ProTemplateID: FREE_GOODS,
  ...inLan('ProDesc', name),
  ProJsonData: JSON.stringify({
    ParametersList: Object.entries({
      BuyItems: items,
      BuyQuantity: 12,
      FreeItems: [free],
      FreeQuantity: quantity,
    }).map(([Name, ValueJsonData]) => ({ Name, ValueJsonData })),
  }),
});

/**
 * The budget has 1,000 - 780 = 220 left and runs from 30 days ago to 30 days ahead, so it is open
 * whenever the demo starts. Item 6041 stands under both promotions with different shares, 0.15 and
 * 0.1. `Object.entries` turns item numbers into text, which is why they go through `Number` again.
 */
export default demo(({ days }) => [
  rows(
    bfrdCustomerSpecialDiscount,
    everyCustomer.map((CustomerID) => ({
      CustomerID,
      SpecialDiscountInvoiceDiscountPer: 0.1,
      SpecialDiscountInvoiceDiscountVal: 150,
      SpecialDiscountItemDiscountPer: 0.05,
    })),
  ),
  rows(bfrdSpecialDiscountInvoiceBudgetDef, [
    {
      SpecialDiscountInvoiceBudgetID: 1,
      ...inLan('SpecialDiscountInvoiceBudgetDesc', [
        'Spring budget',
        'ميزانية الربيع',
        'Budget de printemps',
      ]),
      FromDate: days.at(-30),
      ToDate: days.at(30),
      DiscountBudget: 1_000,
      IssuedDiscount: 780,
    },
  ]),
  rows(bfrdSpecialDiscountPromotion, [
    variant(101, ORANGE_JUICE, 3, ['Orange juice: 12 + 3', 'عصير برتقال: 12 + 3', "Jus d'orange : 12 + 3"]),
    variant(102, ORANGE_JUICE, 4, ['Orange juice: 12 + 4', 'عصير برتقال: 12 + 4', "Jus d'orange : 12 + 4"]),
    variant(103, BASMATI_RICE, 2, ['Basmati rice: 12 + 2', 'أرز بسمتي: 12 + 2', 'Riz basmati : 12 + 2']),
  ]),
  rows(
    bfrdSpecialDiscountPromotionItem,
    [
      [ORANGE_JUICE.promotion, 6011, 0.1],
      [ORANGE_JUICE.promotion, 6041, 0.15],
      [BASMATI_RICE.promotion, 6041, 0.1],
      [BASMATI_RICE.promotion, 5011, 0.08],
    ].map(([PromotionID, ItemID, PromotionCostCoveredPer]) => ({
      PromotionID: PromotionID!,
      ItemID: ItemID!,
      PromotionCostCoveredPer: PromotionCostCoveredPer!,
    })),
  ),
  rows(
    bfrdSpecialDiscountItem,
    Object.entries({ 4011: 0.05, 4042: 0.08, 5011: 0.03, 6011: 0.04, 6041: 0.06 }).map(
      ([id, ItemDiscounPer]) => ({
        ItemID: Number(id),
        ItemDiscounPer,
      }),
    ),
  ),
]);
