/** Orders that were taken earlier and are now to be delivered from the van. */
import { bit, dateTime, decimal, index, int, type Row, table, text } from './table.ts';

const order = {
  OrderNumber: text,
  /** The type of its voucher: an order, a gift order or a customer's stock request. */
  OrderType: int,
  CustomerID: int,
  /** "A" until it is delivered; "W" sent back, "U" rejected. */
  OrderStatusID: text,
};

export const bfrdDeliveryHeader = table('bfrdDeliveryHeader', {
  OrderID: int,
  ...order,
  OrderDate: dateTime,
  OrderTotalVal: decimal,
  IsCashOnDelivery: bit,
  OrderModeID: int,
  /** Who took it. */
  OrderOwnerID: int,
});
export type Delivery = Row<typeof bfrdDeliveryHeader>;

export const bfrdDeliveryDetail = table('bfrdDeliveryDetail', {
  ...order,
  ItemID: int,
  OrderItemQty: int,
  OrderItemCWQty: int,
  OrderItemBonusCustomQty: int,
  OrderItemBonusTotalQty: int,
  OrderItemPrice: decimal,
  OrderItemExtraChargePer: decimal,
  OrderItemDiscountPer: decimal,
  OrderItemTaxPer: decimal,
});
export type DeliveryLine = Row<typeof bfrdDeliveryDetail>;

/** So many of an item for sale may be made into so many gifts, where the van has none. */
export const bfrdItemSellingMapping = table('bfrdItemSellingMapping', {
  SellingItemID: int,
  SellingItemQty: int,
  SellingItemUnitListID: int,
  GiftItemID: int,
  GiftItemQty: int,
  GiftItemUnitListID: int,
});
export type SellingMapping = Row<typeof bfrdItemSellingMapping>;

export const indexes = [index(bfrdDeliveryHeader, 'CustomerID'), index(bfrdDeliveryDetail, 'OrderNumber')];
