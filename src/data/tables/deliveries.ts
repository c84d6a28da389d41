/** Orders that were taken earlier and are now to be delivered from the van, and what has become of them. */
import { bit, dateTime, decimal, guid, index, inLanguages, int, type Row, table, text } from './table.ts';

/** The state of an order, by its `OrderStatusID`. */
export const DeliveryState = { waiting: 'A', delivered: 'D', sentBack: 'W', rejected: 'U' } as const;

const order = {
  OrderNumber: text,
  /** The type of its voucher: an order, a gift order or a customer's stock request. */
  OrderType: int,
  CustomerID: int,
  /** See `DeliveryState`. */
  OrderStatusID: text,
};

export const bfrdDeliveryHeader = table('bfrdDeliveryHeader', {
  OrderID: int,
  ...order,
  OrderDate: dateTime,
  OrderTotalVal: decimal,
  IsCashOnDelivery: bit,
  OrderModeID: int,
  /** Who took it, and who has it now. */
  OrderOwnerID: int,
  CurrentLiableOwnerID: int.null,
  ...inLanguages('OrderOwnerDesc'),
});
export type Delivery = Row<typeof bfrdDeliveryHeader>;

export const bfrdDeliveryDetail = table('bfrdDeliveryDetail', {
  ...order,
  ItemID: int,
  OrderItemQty: int,
  OrderItemCWQty: int,
  OrderItemBonusCustomQty: int,
  OrderItemBonusCustomCWQty: int,
  OrderItemBonusTotalQty: int,
  OrderItemPrice: decimal,
  OrderItemExtraChargePer: decimal,
  OrderItemDiscountPer: decimal,
  OrderItemTaxPer: decimal,
});
export type DeliveryLine = Row<typeof bfrdDeliveryDetail>;

/** What the device tells the company of an order: an invoice has delivered it, or it was sent back or rejected. */
export const bfruDeliveryStatus = table(
  'bfruDeliveryStatus',
  {
    YearID: int,
    OrderType: int,
    OrderNumber: text,
    OrderStatusID: text,
    InvoiceType: int.null,
    InvoiceNumber: text.null,
  },
  ['OrderType', 'OrderNumber'],
  // It reaches the company with the invoice, or neither does.
  { document: ['InvoiceType', 'InvoiceNumber'] },
);
export type DeliveryStatus = Row<typeof bfruDeliveryStatus>;

// The promotions that an order was promised, by its id.

const promotion = { OrderID: int, ProGuid: guid, ProID: int };

export const bfrdDeliveryPromotionDefinition = table('bfrdDeliveryPromotionDefinition', {
  ...promotion,
  ProTemplateID: int,
  ProJsonData: text,
  ...inLanguages('ProDesc'),
});
export type DeliveryPromotion = Row<typeof bfrdDeliveryPromotionDefinition>;

export const bfrdDeliveryPromotionOutput = table('bfrdDeliveryPromotionOutput', {
  ...promotion,
  ItemID: int,
  BatchID: int,
  TotalBonusQty: int,
  TotalDiscountVal: decimal,
});
export type DeliveryPromotionOutput = Row<typeof bfrdDeliveryPromotionOutput>;

export const bfrdDeliveryPromotionPointOutput = table('bfrdDeliveryPromotionPointOutput', {
  ...promotion,
  LoyaltyProgramID: int,
  PointQty: decimal,
  /** The period of gifts that are only given so many times in it. */
  AccumulatedPeriodID: int.null,
});

/** Which items for sale may be made into gifts where the van has none, and how many into how many. */
export const bfrdItemSellingMapping = table('bfrdItemSellingMapping', {
  SellingItemID: int,
  SellingItemQty: int,
  SellingItemUnitListID: int,
  GiftItemID: int,
  GiftItemQty: int,
  GiftItemUnitListID: int,
});
export type SellingMapping = Row<typeof bfrdItemSellingMapping>;

export const indexes = [
  index(bfrdDeliveryHeader, 'CustomerID'),
  index(bfrdDeliveryDetail, 'OrderNumber'),
  index(bfrdDeliveryPromotionDefinition, 'OrderID'),
  index(bfrdDeliveryPromotionOutput, 'OrderID'),
  index(bfrdDeliveryPromotionPointOutput, 'OrderID'),
];
