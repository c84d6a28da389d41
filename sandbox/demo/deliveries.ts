/**
 * The orders that wait in the van for customers of today's route: one as plain as can be, one with everything that goods may
 * need when they are delivered, one that the van was loaded too little for, and gifts.
 */
import {
  bfrdDeliveryDetail,
  bfrdDeliveryHeader,
  bfrdDeliveryPromotionDefinition,
  bfrdDeliveryPromotionOutput,
  bfrdDeliveryPromotionPointOutput,
  bfrdItemSellingMapping,
  DeliveryState,
} from '../../src/data/tables/deliveries.ts';
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import { rows, setting } from '../data.ts';
import { items } from './catalogue.ts';
import { customerOnRoute } from './customers.ts';
import { demo } from './demo.ts';
import { PROGRAMMES } from './loyaltyProgrammes.ts';
import { owners } from './owners.ts';
import { promotionRow } from './promotions.ts';

/**
 * Turns a short list of orders into the rows of five delivery tables. Each order is built once, as
 * a header with its lines, promotions, free pieces and points, and each table then gathers its own
 * part from all orders. Prices come from the catalogue and the identifiers and texts of promotions
 * from the promotions' own rows, so an order names only numbers and quantities. The exchange of
 * goods for gifts and the settings for changing an order go along.
 */
const ORDER = 1;
export const GIFT_ORDER = 41;
const TAX = 0.15;

interface DemoOrder {
  /** Of the customer on the route: see `onTheRoute`. */
  place: number;
  /** How many pieces of each item. */
  goods: Record<number, number>;
  /** Free pieces that the salesman has promised. */
  bonus?: Record<number, number>;
  /** Promotions, with the free pieces or the points that they give. */
  promised?: { ProID: number; ItemID: number; TotalBonusQty: number }[];
  /**
   * Points reach only the promotion tables. Free pieces under `promised` also raise the bonus
   * total on the line of their item.
   */
  points?: { ProID: number; PointQty: number }[];
  isGift?: true;
  isOnCredit?: true;
}

const STILL_WATER = 1_013;
const ORANGE_JUICE = 1_032;
const MILK = 2_013;
const BUTTER = 2_112;
const TUNA = 4_011;
const COFFEE = 6_041;
const SUGAR = 6_071;
const DISPENSER = 12_011;
const UPSTAIRS = 12_041;
const MUG = 13_021;
const GLASS = 13_041;

/**
 * The position decides the number: the first order is ORD30001, the fourth, a gift, GFT30004. A
 * new order belongs at the end, or the later ones get other numbers. Place 2 is named three times,
 * so one customer has several orders waiting.
 */
const orders: DemoOrder[] = [
  { place: 2, goods: { [STILL_WATER]: 24, [SUGAR]: 10 } },
  {
    place: 2,
    goods: { [ORANGE_JUICE]: 12, [MILK]: 10, [DISPENSER]: 2, [UPSTAIRS]: 2 },
    bonus: { [MILK]: 1 },
    promised: [{ ProID: 1, ItemID: ORANGE_JUICE, TotalBonusQty: 2 }],
  },
  { place: 2, goods: { [TUNA]: 48, [STILL_WATER]: 12 } },
  { place: 7, goods: { [MUG]: 2, [GLASS]: 9 }, isGift: true },
  {
    place: 11,
    goods: { [BUTTER]: 10, [ORANGE_JUICE]: 6, [COFFEE]: 6 },
    points: [
      { ProID: 4, PointQty: 10 },
      { ProID: 5, PointQty: 50 },
    ],
    isOnCredit: true,
  },
];

const FIRST_ID = 30_001;
/**
 * Takes text because Object.entries hands out the numeric keys of `goods` as strings. The item has
 * to be in the catalogue: the exclamation mark only satisfies the type checker, and reading the
 * price of an absent one throws.
 */
const itemOf = (id: string) => items.find(({ ItemID }) => ItemID === Number(id))!;
const money = (value: number) => Math.round(value * 100) / 100;

export default demo(({ days }) => {
  const made = orders.map(
    ({ place, goods, bonus = {}, promised = [], points = [], isGift, isOnCredit }, index) => {
      const OrderID = FIRST_ID + index;
      // What the header and its lines have in common. OrderID is added to the header only, so a
      // line finds its order by OrderNumber.
      const order = {
        OrderNumber: `${isGift ? 'GFT' : 'ORD'}${OrderID}`,
        OrderType: isGift ? GIFT_ORDER : ORDER,
        CustomerID: customerOnRoute(days, place),
        OrderStatusID: DeliveryState.waiting,
      };
      // Only ordered goods count; bonus and promised pieces add nothing to the value. It is
      // rounded once, in the header and after tax: goods of 10.33 make 11.8795 and are stored as
      // 11.88.
      const value = Object.entries(goods).reduce(
        (sum, [id, quantity]) => sum + quantity * itemOf(id).price,
        0,
      );
      // Promised pieces of one item, 0 if there are none. In the second order orange juice gets 2
      // from here, while milk gets 0 and has its total of 1 from the salesman's bonus.
      const freeOf = (ItemID: number) =>
        promised.reduce((sum, one) => sum + (one.ItemID === ItemID ? one.TotalBonusQty : 0), 0);
      return {
        header: {
          OrderID,
          ...order,
          OrderDate: days.at(-2, 9 + index),
          OrderTotalVal: money(value * (1 + TAX)),
          IsCashOnDelivery: isOnCredit ? (0 as const) : (1 as const),
          OrderModeID: 1,
          OrderOwnerID: owners.salesman.OwnerID,
          CurrentLiableOwnerID: owners.salesman.OwnerID,
        },
        lines: Object.entries(goods).map(([id, OrderItemQty]) => {
          // ItemID is a number again, where `id` is text. Integer keys are walked in ascending
          // order, however they were written, so the lines of the last order begin with orange
          // juice (1032) and not with butter (2112).
          const { ItemID, price } = itemOf(id);
          return {
            ...order,
            ItemID,
            OrderItemQty,
            OrderItemCWQty: 0,
            OrderItemBonusCustomQty: bonus[ItemID] ?? 0,
            OrderItemBonusCustomCWQty: 0,
            OrderItemBonusTotalQty: (bonus[ItemID] ?? 0) + freeOf(ItemID),
            OrderItemPrice: price,
            OrderItemExtraChargePer: 0,
            OrderItemDiscountPer: 0,
            OrderItemTaxPer: TAX,
          };
        }),
        definitions: [...promised, ...points].map(({ ProID }) => {
          // A promotion may lack some descriptions. The defaults turn those into null, so that
          // each definition has the same columns.
          const { ProGuid, ProTemplateID, ProJsonData, ...names } = promotionRow(ProID, days);
          const { ProDescLan1 = null, ProDescLan2 = null, ProDescLan3 = null, ProDescLan4 = null } = names;
          return {
            OrderID,
            ProGuid,
            ProID,
            ProTemplateID,
            ProJsonData,
            ProDescLan1,
            ProDescLan2,
            ProDescLan3,
            ProDescLan4,
          };
        }),
        outputs: promised.map((output) => ({
          OrderID,
          ProGuid: promotionRow(output.ProID, days).ProGuid,
          BatchID: 0,
          TotalDiscountVal: 0,
          ...output,
        })),
        points: points.map((output) => {
          // As with the descriptions, an absent period becomes null. Spreading `output` adds ProID
          // and PointQty.
          const { AccumulatedPeriodID = null, ProGuid } = promotionRow(output.ProID, days);
          return {
            OrderID,
            ProGuid,
            AccumulatedPeriodID,
            LoyaltyProgramID: PROGRAMMES.palm,
            ...output,
          };
        }),
      };
    },
  );
  return [
    rows(
      bfrdDeliveryHeader,
      made.map(({ header }) => header),
    ),
    rows(
      bfrdDeliveryDetail,
      made.flatMap(({ lines }) => lines),
    ),
    rows(
      bfrdDeliveryPromotionDefinition,
      made.flatMap(({ definitions }) => definitions),
    ),
    rows(
      bfrdDeliveryPromotionOutput,
      made.flatMap(({ outputs }) => outputs),
    ),
    rows(
      bfrdDeliveryPromotionPointOutput,
      made.flatMap(({ points }) => points),
    ),
    // Two packs of sugar make a gift, where none is left.
    rows(
      bfrdItemSellingMapping,
      [MUG, GLASS].map((GiftItemID) => ({
        SellingItemID: SUGAR,
        SellingItemQty: 2,
        SellingItemUnitListID: 2,
        GiftItemID,
        GiftItemQty: 1,
        GiftItemUnitListID: itemOf(String(GiftItemID)).units.length,
      })),
    ),
    // Orders may be delivered in part; who changes one otherwise asks a supervisor.
    rows(bfrdSetting, [
      setting('AllowCancelChangeDeliveredOrders', 3),
      setting('AllowConvertSalesToGiftItem', 2),
      setting('DeliveryRestriction', 1),
    ]),
  ];
});
