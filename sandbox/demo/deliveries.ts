/** The orders that wait in the van for customers of today's route. */
import {
  bfrdDeliveryDetail,
  bfrdDeliveryHeader,
  bfrdItemSellingMapping,
} from '../../src/data/tables/deliveries.ts';
import { rows } from '../data.ts';
import { items } from './catalogue.ts';
import { customerOnRoute, onTheRoute } from './customers.ts';
import { demo } from './demo.ts';
import { owners } from './owners.ts';

const ORDER = 1;
const GIFT_ORDER = 1014;
const TAX = 0.15;

const gifts = items.filter(({ free }) => free === 'gift');
const goods = items.filter(({ packs }) => packs.length === 2);

export default demo(({ days }) => {
  const orders = Object.entries(onTheRoute).flatMap(
    ([place, { IsOrderDelivery, IsGiftOrderDelivery }], index) => {
      const isGift = Boolean(IsGiftOrderDelivery);
      if (!isGift && !IsOrderDelivery) return [];
      const lines = isGift ? gifts : goods.slice(index * 3, index * 3 + 3);
      const order = {
        OrderNumber: `${isGift ? 'GFT' : 'ORD'}${30_000 + index}`,
        OrderType: isGift ? GIFT_ORDER : ORDER,
        CustomerID: customerOnRoute(days, Number(place)),
        OrderStatusID: 'A',
      };
      return {
        header: {
          OrderID: 30_000 + index,
          ...order,
          OrderDate: days.at(-2, 11),
          OrderTotalVal: isGift
            ? 0
            : lines.reduce((sum, { price, packs }) => sum + 2 * price * packs[0]! * (1 + TAX), 0),
          IsCashOnDelivery: index % 2 === 0 ? (1 as const) : (0 as const),
          OrderModeID: 1,
          OrderOwnerID: owners.salesman.OwnerID,
        },
        lines: lines.map(({ ItemID, price, packs }) => ({
          ...order,
          ItemID,
          OrderItemQty: isGift ? 1 : 2 * packs[0]!,
          OrderItemCWQty: 0,
          OrderItemBonusCustomQty: 0,
          OrderItemBonusTotalQty: 0,
          OrderItemPrice: isGift ? 0 : price,
          OrderItemExtraChargePer: 0,
          OrderItemDiscountPer: 0,
          OrderItemTaxPer: TAX,
        })),
      };
    },
  );
  return [
    rows(
      bfrdDeliveryHeader,
      orders.map(({ header }) => header),
    ),
    rows(
      bfrdDeliveryDetail,
      orders.flatMap(({ lines }) => lines),
    ),
    // Two packs of sugar make a mug, where none is left.
    rows(
      bfrdItemSellingMapping,
      gifts.map(({ ItemID }) => ({
        SellingItemID: 6_071,
        SellingItemQty: 2,
        SellingItemUnitListID: 2,
        GiftItemID: ItemID,
        GiftItemQty: 1,
        GiftItemUnitListID: 2,
      })),
    ),
  ];
});
