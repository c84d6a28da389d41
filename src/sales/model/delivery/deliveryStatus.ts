/**
 * What becomes of an order that waits for its customer: it is delivered, sent back or rejected, once and for good. It leaves the
 * device's list at once, and the company hears of it with the invoice that delivers it, if there is one.
 */
import { messages } from '../../../base/translations.ts';
import { IS_WAITING, markCustomer } from '../../../core/product/waitingOrders.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type { Delivery, DeliveryState } from '../../../data/tables/deliveries.ts';

messages({
  OrderIsClosed: ['{0} is done already', '{0} منتهية بالفعل', '{0} est déjà close'],
});

type Order = Pick<Delivery, 'OrderType' | 'OrderNumber' | 'CustomerID'>;

const WAITING = sql<{ OrderNumber: string }, [type: number, number: string, customerId: number]>`
  SELECT h.OrderNumber FROM bfrdDeliveryHeader h
  WHERE h.OrderType = ? AND h.OrderNumber = ? AND h.CustomerID = ? AND ${IS_WAITING}`;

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
    await markCustomer(tx, CustomerID);
  }
  return undefined;
}
