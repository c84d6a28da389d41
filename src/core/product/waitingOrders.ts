/**
 * What waits for customers: orders and gifts in the van, requests for goods, goods that they want to give back. What was dealt with here
 * waits no more, although the company has not heard of it: a download must not bring it back.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { DeliveryState } from '../../data/tables/deliveries.ts';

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

export const markCustomersAfterSync = (_: App, tx: Transaction): Promise<number> =>
  tx.executeSql(`${MARK} IN (SELECT h.CustomerID FROM bfrdDeliveryHeader h JOIN bfruDeliveryStatus s
    ON s.OrderType = h.OrderType AND s.OrderNumber = h.OrderNumber AND s._IsUploaded IS NOT 1)`);
