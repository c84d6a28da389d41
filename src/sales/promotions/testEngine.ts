/** A company with a few promotions, calculated by the programs of the practice company, for tests of the engine. */
import discount from '../../../sandbox/templates/discount.js?raw';
import freeGoods from '../../../sandbox/templates/freeGoods.js?raw';
import points from '../../../sandbox/templates/points.js?raw';
import { settings, startRules } from '../../core/product/testRules.ts';
import type { SaveObject } from '../../data/database/Transaction.ts';
import type { PromotionRow } from '../../data/tables/promotions.ts';
import type { BasketItem } from './engine/promotion.ts';
import { PromotionController } from './PromotionController.ts';

/**
 * The customer whom `startPromotions` puts into the test database and whose promotions it then
 * loads. Each test promotion becomes a row through `promotionRow`, and its program a template
 * whose number both functions work out from the same positions.
 */
export const CUSTOMER = 7;
/**
 * The order of the keys sets the template numbers: `freeGoods` is 1, `discount` 2, `points` 3. The
 * same order is used for the rows and for the promotions that refer to them.
 */
const TEMPLATES = { freeGoods, discount, points };

/**
 * Any column given here replaces the default in `promotionRow`, even `ProID` or `ProTemplateID`.
 */
export interface TestPromotion extends Partial<PromotionRow> {
  template?: keyof typeof TEMPLATES;
  /**
   * Replaces the default parameters as a whole. Another template without parameters of its own
   * still gets those of the free goods.
   */
  parameters?: object;
  /** A program of its own: what it does with the `basket` until it calls `answer`. */
  program?: string;
}

/**
 * Keeps the numbers of own programs clear of the shared templates: the promotion at index 2 has
 * `ProID` 3 and, with a program, template 102.
 */
const OWN_PROGRAMS = 100;
/**
 * The parentheses make the text an expression that yields the class. `setParameter` does nothing,
 * so a program of its own does not see `parameters`.
 */
const programOf = (body: string) => `(class { setParameter() {} calculate(basket, answer) { ${body} } })`;

/** Unless said otherwise: for every 10 of item 1, 2 of item 2. */
export const promotionRow = (
  { template = 'freeGoods', parameters, program, ...fields }: TestPromotion,
  index: number,
) => ({
  ProID: index + 1,
  ProGuid: `guid ${index + 1}`,
  ProTemplateID: program ? OWN_PROGRAMS + index : Object.keys(TEMPLATES).indexOf(template) + 1,
  ProJsonData: JSON.stringify({
    ParametersList: Object.entries(
      parameters ?? { BuyItems: [1], BuyQuantity: 10, FreeItems: [2], FreeQuantity: 2 },
    ).map(([Name, ValueJsonData]) => ({ Name, ValueJsonData })),
  }),
  ProDescLan1: `Promotion ${index + 1}`,
  ProIsActive: 1,
  ProActiveFromDate: '20000101000000000',
  ProActiveToDate: '29991231000000000',
  ProApplyExecutionLimit: 0,
  ProExecutionLimitPerCustomer: 0,
  ProApplyInOrder: 1,
  ProApplyDeliveryDateInOrder: 0,
  OrderDeliveryDateDaysTolerance: 0,
  ProApplyInInvoice: 1,
  ProApplyInCashInvoice: 1,
  ProApplyInCreditInvoice: 1,
  ProApplyInReturn: 1,
  ProIsApplicableByDefault: 1,
  ProAllowDecreaseOutput: 1,
  ProAllowDisablePromotion: 1,
  ProApplyDiscountAsCreditNote: 0,
  MaxBonusQty: -1,
  MaxValue: -1,
  MaxBonusAndValue: -1,
  RestrictionPeriod: 0,
  AccumulatedPeriodID: null,
  ProIsForAllCustomers: 1,
  ...fields,
});

/**
 * `rows` is spread last and replaces whole tables: passing `bfrdPromotion` drops the rows made
 * from `promotions`. Items 1, 2 and 3 are listed at 5, 10 and 15, whereas `basket` counts 5 for
 * every item.
 */
export async function startPromotions(promotions: TestPromotion[], rows: SaveObject = {}) {
  const app = await startRules({
    bfrdSetting: settings({ MoneyRound: 2 }),
    bfrdCustomer: [{ CustomerID: CUSTOMER, ClassID: 1 }],
    bfrdPriceList: [1, 2, 3].map((ItemID) => ({
      ItemID,
      ClassID: 1,
      PriceClassID: 1,
      PListSellPrice1: 5 * ItemID,
    })),
    bfrdProTemplate: [
      ...Object.values(TEMPLATES).map((text, index) => [index + 1, text] as const),
      ...promotions.flatMap(({ program }, index) =>
        program ? [[OWN_PROGRAMS + index, programOf(program)] as const] : [],
      ),
    ].map(([ProTemplateID, ProJSTemplate]) => ({ ProTemplateID, ProTemplateDesc: '', ProJSTemplate })),
    bfrdPromotion: promotions.map(promotionRow),
    ...rows,
  });
  return { app, promotions: await new PromotionController(app).initPromotion(CUSTOMER) };
}

/** Items 1, 2 … with these quantities, at 5 each. */
export const basket = (...quantities: number[]) => ({
  ItemList: quantities.map(
    (ItemQty, index) =>
      ({ ItemId: index + 1, ItemQty, ItemQtyPriceVal: 5 * ItemQty, ItemDiscountVal: 0 }) as BasketItem,
  ),
});
