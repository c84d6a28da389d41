/**
 * Goods that colleagues have ordered for a customer from the van. The salesman takes such requests in together: the invoice holds
 * what they ask for, as far as the van has it, and nothing else can be typed on it.
 */
import { IS_WAITING, STOCK_REQUEST } from '../../../core/product/waitingOrders.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type { Delivery, DeliveryLine } from '../../../data/tables/deliveries.ts';
import { trackingOf } from '../../../documents/places.ts';
import type { Asker } from '../../../ui/asking/agree.ts';
import type { Entry } from '../entries/lineChecks.ts';
import { takeInOrder } from '../entries/placedQuantity.ts';
import type { SoldEntry } from '../entries/soldChecks.ts';
import { enterSoldQuantity } from '../entries/soldQuantity.ts';
import { addedUp, grouped, lineFor } from './grouped.ts';

type RequestedItem = Pick<DeliveryLine, 'ItemID' | 'OrderItemQty'>;

export interface StockRequest extends Delivery {
  items: readonly RequestedItem[];
}

const REQUESTS = sql<Delivery & RequestedItem, [customerId: number]>`
  SELECT h.*, d.ItemID, d.OrderItemQty FROM bfrdDeliveryHeader h
  JOIN bfrdDeliveryDetail d ON d.OrderNumber = h.OrderNumber AND d.OrderType = h.OrderType AND d.CustomerID = h.CustomerID
  WHERE h.CustomerID = ? AND h.OrderType = ${String(STOCK_REQUEST)} AND ${IS_WAITING} ORDER BY h.OrderDate, h.Id, d.Id`;

/** Those that still wait, the oldest first. */
export const readStockRequests = async (tx: Transaction, customerId: number): Promise<StockRequest[]> =>
  grouped(
    await tx.getData(REQUESTS, customerId),
    ({ OrderNumber }) => OrderNumber,
    ({ ItemID, OrderItemQty }) => ({ ItemID, OrderItemQty }),
  );

export interface Filled {
  /** What the van has less of than was asked for, or nothing. */
  short: number[];
  isFilled: boolean;
}

/** Fills the invoice anew. Its quantities are those of the requests from then on. */
export async function fillFromStockRequests(
  run: Pick<Entry, 'app' | 'voucher'>,
  requests: readonly StockRequest[],
  asker: Asker<SoldEntry>,
): Promise<Filled> {
  const { voucher } = run;
  voucher.clear();
  const short: number[] = [];
  for (const [ItemID, wanted] of addedUp(requests, ({ OrderItemQty }) => OrderItemQty)) {
    const line = lineFor(voucher, ItemID);
    const value = line?.ItemIsService ? wanted : Math.min(wanted, Math.max(0, line?.VanQty ?? 0));
    if (value < wanted) short.push(ItemID);
    if (!line || value === 0) continue;
    const entry = { ...run, line, use: 'ItemQty', value, isRequested: true } as const;
    const isEntered = await enterSoldQuantity(entry, asker);
    // Batches and serials are told by who hands them over.
    if (isEntered && trackingOf(line) === 'Status') takeInOrder(voucher, line, 'Invoice');
  }
  // A request of which the van has nothing waits on.
  const served = requests.filter(({ items }) =>
    items.some(({ ItemID }) => (voucher.line(ItemID)?.InvoiceItemQty ?? 0) > 0),
  );
  const isFilled = served.length > 0;
  if (isFilled) voucher.change({ SelectedInvoiceCSRArray: served.map(({ OrderNumber }) => OrderNumber) });
  return { short, isFilled };
}
