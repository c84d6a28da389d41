/** The orders that wait in the van: what each of them says, and what becomes of it. */
import type { App } from '../../../app.ts';
import { messages } from '../../../base/translations.ts';
import { IS_GIFT, IS_SALE, IS_WAITING, markCustomer } from '../../../core/product/waitingOrders.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type {
  Delivery,
  DeliveryPromotion,
  DeliveryState,
  SellingMapping,
} from '../../../data/tables/deliveries.ts';
import type { StoredOutput, StoredPoints } from '../../promotions/engine/promotion.ts';
import { isCreditByItem } from '../saleTypes.ts';
import type { VoucherKind } from '../voucherKinds.ts';
import type { OrderDelivery, OrderedLine } from './orderDelivery.ts';

/** An order with its customer, since the van may hold orders of several. */
export type WaitingOrder = Delivery & { ItemCount: number } & Record<
    `CustomerDescLan${1 | 2 | 3 | 4}`,
    string | null
  >;

const waiting = (ofKind: string) => sql<WaitingOrder & { isCashOnly: 0 | 1 }, [customerId: number]>`
  SELECT h.*, c.CustomerDescLan1, c.CustomerDescLan2, c.CustomerDescLan3, c.CustomerDescLan4,
    (SELECT COUNT(DISTINCT d.ItemID) FROM bfrdDeliveryDetail d
      WHERE d.OrderType = h.OrderType AND d.OrderNumber = h.OrderNumber) AS ItemCount,
    EXISTS (SELECT 1 FROM bfrdDeliveryDetail d JOIN bfrdItem i ON i.ItemID = d.ItemID AND i.AllowCreditSales = 0
      WHERE d.OrderType = h.OrderType AND d.OrderNumber = h.OrderNumber) AS isCashOnly
  FROM bfrdDeliveryHeader h LEFT JOIN bfrdCustomer c ON c.CustomerID = h.CustomerID
  WHERE ${IS_WAITING} AND ?1 IN (0, h.CustomerID) AND ${ofKind}
  ORDER BY c.CustomerSequence, h.OrderDate, h.OrderNumber`;
const ORDERS = waiting(IS_SALE);
const GIFT_ORDERS = waiting(IS_GIFT);

/**
 * The orders that wait for one customer, or for all with 0. Goods that are only sold for cash make an order one that is paid when it is
 * delivered.
 */
export async function waitingOrders(
  app: App,
  tx: Transaction,
  { isGiftDelivery }: VoucherKind,
  customerId: number,
): Promise<WaitingOrder[]> {
  const orders = await tx.getData(isGiftDelivery ? GIFT_ORDERS : ORDERS, customerId);
  return orders.map(({ isCashOnly, ...order }) => ({
    ...order,
    IsCashOnDelivery: isCashOnly && isCreditByItem(app) ? 1 : order.IsCashOnDelivery,
  }));
}

const LINES = sql<OrderedLine, [type: number, number: string]>`
  SELECT ItemID, SUM(OrderItemQty) AS OrderItemQty, SUM(OrderItemCWQty) AS OrderItemCWQty,
    SUM(OrderItemBonusCustomQty) AS OrderItemBonusCustomQty,
    SUM(OrderItemBonusCustomCWQty) AS OrderItemBonusCustomCWQty,
    SUM(OrderItemBonusTotalQty) AS OrderItemBonusTotalQty,
    OrderItemPrice, OrderItemExtraChargePer, OrderItemDiscountPer, OrderItemTaxPer
  FROM bfrdDeliveryDetail WHERE OrderType = ? AND OrderNumber = ? GROUP BY ItemID ORDER BY MIN(Id)`;

const PROMOTIONS = sql<DeliveryPromotion, [orderId: number]>`
  SELECT * FROM bfrdDeliveryPromotionDefinition WHERE OrderID = ? ORDER BY Id`;
const OUTPUTS = sql<StoredOutput, [orderId: number]>`
  SELECT * FROM bfrdDeliveryPromotionOutput WHERE OrderID = ? ORDER BY Id`;
const POINTS = sql<StoredPoints, [orderId: number]>`
  SELECT * FROM bfrdDeliveryPromotionPointOutput WHERE OrderID = ? ORDER BY Id`;

export async function readDelivery(tx: Transaction, order: Delivery): Promise<OrderDelivery> {
  const [lines, definitions, outputs, points] = await Promise.all([
    tx.getData(LINES, order.OrderType, order.OrderNumber),
    tx.getData(PROMOTIONS, order.OrderID),
    tx.getData(OUTPUTS, order.OrderID),
    tx.getData(POINTS, order.OrderID),
  ]);
  const periods = new Map(
    points.map(({ AccumulatedPeriodID = null, ProID }) => [ProID, AccumulatedPeriodID]),
  );
  const promised = {
    definitions: definitions.map((one) => ({
      ...one,
      // What was promised is not switched off.
      ProAllowDisablePromotion: 0 as const,
      AccumulatedPeriodID: periods.get(one.ProID) ?? null,
    })),
    outputs,
    points,
  };
  return { order, lines, promised, holds: 'whole', conversions: [] };
}

const MAPPINGS = sql<SellingMapping, [giftId: number]>`
  SELECT * FROM bfrdItemSellingMapping WHERE GiftItemID = ? ORDER BY Id`;

/** What a gift can be made of. */
export const mappingsFor = (tx: Transaction, giftId: number): Promise<SellingMapping[]> =>
  tx.getData(MAPPINGS, giftId);

// Once and for good ---------------------------------------------------------------------------------------------------

messages({
  OrderIsClosed: ['{0} is done already', '{0} منتهية بالفعل', '{0} est déjà close'],
});

type Order = Pick<Delivery, 'OrderType' | 'OrderNumber' | 'CustomerID'>;

const WAITING = sql<{ OrderNumber: string }, [type: number, number: string, customerId: number]>`
  SELECT h.OrderNumber FROM bfrdDeliveryHeader h
  WHERE h.OrderType = ? AND h.OrderNumber = ? AND h.CustomerID = ? AND ${IS_WAITING}`;

/**
 * What becomes of orders that wait for their customer: they are delivered, sent back or rejected, once and for good. They leave the
 * device's list at once, and the company hears of it with the invoice that delivers them, if there is one. Answers the number of an order
 * that does not wait any more: nothing may be written then.
 */
export async function closeOrders(
  tx: Transaction,
  orders: readonly Order[],
  OrderStatusID: (typeof DeliveryState)['delivered' | 'sentBack' | 'rejected'],
  YearID: number,
  invoice?: { VouTypeID: number; VouNumber: string },
): Promise<string | undefined> {
  for (const { OrderType, OrderNumber, CustomerID } of orders) {
    if (!(await tx.getRecord(WAITING, OrderType, OrderNumber, CustomerID))) return OrderNumber;
    const [pk, dt] = [{ OrderType, OrderNumber, CustomerID }, { OrderStatusID }];
    await tx.updateData({ bfrdDeliveryHeader: [{ pk, dt }], bfrdDeliveryDetail: [{ pk, dt }] });
    const named = { InvoiceType: invoice?.VouTypeID ?? null, InvoiceNumber: invoice?.VouNumber ?? null };
    // One that was sent back once may have come again.
    await tx.deleteData({ bfruDeliveryStatus: { OrderType, OrderNumber } });
    await tx.insertData({
      bfruDeliveryStatus: [{ YearID, OrderType, OrderNumber, OrderStatusID, ...named }],
    });
    await markCustomer(tx, CustomerID);
  }
  return undefined;
}
