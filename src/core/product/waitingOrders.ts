/**
 * What waits for customers: orders and gifts in the van, requests for goods, goods that they want to give back. What was dealt with here
 * waits no more, although the company has not heard of it: a download must not bring it back.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { type Delivery, DeliveryState } from '../../data/tables/deliveries.ts';
import { VendorRequestState } from '../../data/tables/vendorRequests.ts';
import type { DocumentName } from './posting.ts';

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

const COUNT = sql<{ Deliveries: number }, [customerId: number]>`
  SELECT COUNT(*) AS Deliveries FROM bfrdDeliveryHeader h
  WHERE h.CustomerID = ? AND h.OrderType <> ${String(STOCK_REQUEST)} AND ${IS_WAITING}`;

/** For queries of `bfrdReturnToVendorHeader` as `h`: the requests that still wait, with the same care. */
export const IS_VENDOR_WAITING = `h.ReturnToVendorStatusID = '${VendorRequestState.waiting}' AND NOT EXISTS (
  SELECT 1 FROM bfruReturnToVendorStatus s WHERE s.ReturnToVendorID = h.ReturnToVendorID AND s._IsUploaded IS NOT 1)`;

/** What is to be done for a customer: orders and gifts that the van holds for him, and requests to take goods back. */
export interface Waiting {
  orders: number;
  gifts: number;
  returns: number;
}
const WAITING = sql<Waiting, [customerId: number, fetchesGoods: number]>`
  WITH Held AS (SELECT ${IS_GIFT} AS IsGift FROM bfrdDeliveryHeader h
    WHERE h.CustomerID = ?1 AND h.OrderType <> ${String(STOCK_REQUEST)} AND ${IS_WAITING})
  SELECT (SELECT COUNT(*) FROM Held WHERE NOT IsGift) AS orders, (SELECT COUNT(*) FROM Held WHERE IsGift) AS gifts,
    (SELECT COUNT(*) FROM bfrdReturnToVendorHeader h WHERE h.CustomerID = ?1 AND ${IS_VENDOR_WAITING}) +
      (SELECT total(PendingReturnRequestCount) FROM bfrdCustomer
        WHERE CustomerID = ?1 AND PendingReturnRequestCount > 0 AND ?2 <> 0) AS returns`;

/** What customers have asked to be fetched waits for salesmen who can fetch it: for others that would never end. */
export const readWaiting = async ({ tolka }: App, tx: Transaction, customerId: number): Promise<Waiting> =>
  (await tx.getRecord(WAITING, customerId, tolka.getSetting('openReturnRequestAfterReturn', 0)))!;

/** How many orders and gifts the van holds for a customer. */
export const countDeliveries = async (tx: Transaction, customerId: number): Promise<number> =>
  (await tx.getRecord(COUNT, customerId))?.Deliveries ?? 0;

const waiting = (ofKind: string): string => `SELECT 1 FROM bfrdDeliveryHeader h
  WHERE h.CustomerID = bfrdCustomer.CustomerID AND ${IS_WAITING} AND ${ofKind}`;

/** The lists of customers mark those for whom something waits in the van. */
const MARK = `UPDATE bfrdCustomer SET
  IsOrderDelivery = IsOrderDelivery AND EXISTS (${waiting(IS_SALE)}),
  IsGiftOrderDelivery = IsGiftOrderDelivery AND EXISTS (${waiting(IS_GIFT)}) WHERE CustomerID`;

/** After an order of his was dealt with. */
export const markCustomer = (tx: Transaction, customerId: number): Promise<number> =>
  tx.executeSql(`${MARK} = ?`, [customerId]);

const DELIVERED = sql<Pick<Delivery, 'OrderType' | 'OrderNumber'>, [type: number, number: string]>`
  SELECT OrderType, OrderNumber FROM bfruDeliveryStatus WHERE InvoiceType = ? AND InvoiceNumber = ?`;
const COLLECTED = sql<{ ReturnToVendorID: number }, [type: number, number: string]>`
  SELECT ReturnToVendorID FROM bfruReturnToVendorStatus WHERE ReturnType = ? AND ReturnNumber = ?`;

/** What a cancelled document has brought or fetched waits again. Orders that left the device with a download come back with one. */
export async function waitAgain(tx: Transaction, { VouNumber, VouTypeID }: DocumentName): Promise<void> {
  for (const order of await tx.getData(DELIVERED, VouTypeID, VouNumber)) {
    const again = [{ pk: order, dt: { OrderStatusID: DeliveryState.waiting } }];
    await tx.updateData({ bfrdDeliveryHeader: again, bfrdDeliveryDetail: again });
    await tx.deleteData({ bfruDeliveryStatus: order });
    await tx.executeSql(
      `UPDATE bfrdCustomer SET IsOrderDelivery = max(IsOrderDelivery, ${IS_SALE}),
         IsGiftOrderDelivery = max(IsGiftOrderDelivery, ${IS_GIFT})
       FROM bfrdDeliveryHeader h
       WHERE h.OrderType = ? AND h.OrderNumber = ? AND h.CustomerID = bfrdCustomer.CustomerID`,
      [order.OrderType, order.OrderNumber],
    );
  }
  for (const request of await tx.getData(COLLECTED, VouTypeID, VouNumber)) {
    const dt = { ReturnToVendorStatusID: VendorRequestState.waiting };
    await tx.updateData({ bfrdReturnToVendorHeader: [{ pk: request, dt }] });
    await tx.deleteData({ bfruReturnToVendorStatus: request });
  }
}

// After a download ----------------------------------------------------------------------------------------------------

export async function closeOrdersAfterSync(
  _: App,
  tx: Transaction,
  tables: readonly string[],
): Promise<void> {
  for (const table of tables) {
    const status = `FROM bfruDeliveryStatus s WHERE s.OrderType = ${table}.OrderType
      AND s.OrderNumber = ${table}.OrderNumber AND s._IsUploaded IS NOT 1`;
    await tx.executeSql(
      `UPDATE ${table} SET OrderStatusID = (SELECT s.OrderStatusID ${status}) WHERE EXISTS (SELECT 1 ${status})`,
    );
  }
}

const REQUEST = `FROM bfruReturnToVendorStatus s
  WHERE s.ReturnToVendorID = bfrdReturnToVendorHeader.ReturnToVendorID AND s._IsUploaded IS NOT 1`;

export const closeRequestsAfterSync = (_: App, tx: Transaction): Promise<number> =>
  tx.executeSql(`UPDATE bfrdReturnToVendorHeader
    SET ReturnToVendorStatusID = (SELECT s.ReturnToVendorStatusID ${REQUEST}) WHERE EXISTS (SELECT 1 ${REQUEST})`);

export const closePreparedAfterSync = (_: App, tx: Transaction): Promise<number> =>
  tx.executeSql(`UPDATE bfrdStockIOHeader SET StockIOStatusID = 'A' WHERE EXISTS (SELECT 1 FROM bfruStockIOHeader s
    WHERE s.StockIOType = bfrdStockIOHeader.StockIOType AND s.StockIONumber = bfrdStockIOHeader.StockIONumber
      AND s._IsUploaded IS NOT 1)`);

export const closeLoadRequestsAfterSync = (_: App, tx: Transaction): Promise<number> =>
  tx.executeSql(`UPDATE bfrdLoadRequestHeader SET LoadRequestStatusID = 'A' WHERE EXISTS (SELECT 1 FROM bfruLoadRequestHeader s
    WHERE s.LoadRequestType = bfrdLoadRequestHeader.LoadRequestType AND s.YearID = bfrdLoadRequestHeader.YearID
      AND s.LoadRequestNumber = bfrdLoadRequestHeader.LoadRequestNumber AND s._IsUploaded IS NOT 1)`);

export const markCustomersAfterSync = (_: App, tx: Transaction): Promise<number> =>
  tx.executeSql(`${MARK} IN (SELECT h.CustomerID FROM bfrdDeliveryHeader h JOIN bfruDeliveryStatus s
    ON s.OrderType = h.OrderType AND s.OrderNumber = h.OrderNumber AND s._IsUploaded IS NOT 1)`);
