/**
 * What becomes of an order that waits for its customer: it is delivered, sent back or rejected, once and for good. It leaves the
 * device's list at once, and the company hears of it with the invoice that delivers it, if there is one.
 */
import { messages } from '../../../base/texts.ts';
import type { Transaction } from '../../../data/database/types.ts';
import { sql } from '../../../data/sql.ts';
import { type Delivery, DeliveryState } from '../../../data/tables/deliveries.ts';

messages({
  OrderIsClosed: ['{0} is done already', '{0} منتهية بالفعل', '{0} est déjà close'],
});

type Order = Pick<Delivery, 'OrderType' | 'OrderNumber' | 'CustomerID'>;

/**
 * For queries of `bfrdDeliveryHeader` as `h`: the orders that still wait. A download may bring back one of which the company has
 * not heard yet.
 */
export const IS_WAITING = `h.OrderStatusID = '${DeliveryState.waiting}' AND NOT EXISTS (SELECT 1 FROM bfruDeliveryStatus s
  WHERE s.OrderType = h.OrderType AND s.OrderNumber = h.OrderNumber AND s._IsUploaded IS NOT 1)`;

/** The type of requests for goods of the van, which have a page of their own. */
export const STOCK_REQUEST = 93;

/** For the same queries: what the customer gets free, and what is sold to him. */
export const IS_GIFT = "h.OrderType IN (SELECT VouTypeID FROM bfrdOwnerVou WHERE VouTypeCode = 'GIFTORDER')";
export const IS_SALE = `h.OrderType <> ${STOCK_REQUEST} AND NOT ${IS_GIFT}`;

const WAITING = sql<{ OrderNumber: string }, [type: number, number: string, customerId: number]>`
  SELECT h.OrderNumber FROM bfrdDeliveryHeader h
  WHERE h.OrderType = ? AND h.OrderNumber = ? AND h.CustomerID = ? AND ${IS_WAITING}`;

/** The lists of customers mark those for whom something waits in the van. */
const MARK_CUSTOMER = `
  UPDATE bfrdCustomer SET
    IsOrderDelivery = IsOrderDelivery AND EXISTS (${waiting(IS_SALE)}),
    IsGiftOrderDelivery = IsGiftOrderDelivery AND EXISTS (${waiting(IS_GIFT)})
  WHERE CustomerID = ?`;

function waiting(ofKind: string): string {
  return `SELECT 1 FROM bfrdDeliveryHeader h
    WHERE h.CustomerID = bfrdCustomer.CustomerID AND ${IS_WAITING} AND ${ofKind}`;
}

/** Answers the number of an order that does not wait any more: nothing may be written then. */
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
    await tx.executeSql(MARK_CUSTOMER, [CustomerID]);
  }
  return undefined;
}
