/**
 * Requests that colleagues have left for a customer: to bring him goods, to take goods back for the vendor, or to fetch what he wants to
 * give back. The salesman takes those of a kind in together, and the voucher holds what they ask for.
 */
import { sumOf } from '../../../base/arrays.ts';
import { IS_VENDOR_WAITING, IS_WAITING, STOCK_REQUEST } from '../../../core/product/waitingOrders.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type { Delivery, DeliveryLine } from '../../../data/tables/deliveries.ts';
import type {
  VendorRequestHeader,
  VendorRequestLine,
  VendorRequestState,
} from '../../../data/tables/vendorRequests.ts';
import { trackingOf } from '../../../documents/places.ts';
import type { Asker } from '../../../ui/asking/agree.ts';
import type { Entry } from '../entries/lineEntry.ts';
import { takeInOrder } from '../entries/placedQuantity.ts';
import { enterReturnedQuantity, type ReturnEntry } from '../entries/returnedQuantity.ts';
import { enterSoldQuantity, type SoldEntry } from '../entries/soldQuantity.ts';
import type { Line } from '../lines.ts';
import type { Voucher } from '../Voucher.ts';

/** Whether the voucher was filled from requests: it brings or fetches what they say. */
export const isRequested = ({ header: { fetchedRequest, SelectedInvoiceCSRArray } }: Voucher): boolean =>
  fetchedRequest !== null || SelectedInvoiceCSRArray.length > 0;

// For the vendor ------------------------------------------------------------------------------------------------------

/**
 * Goods in a customer's shop that colleagues have listed for the vendor to take back. The salesman takes such requests in together:
 * the return holds what they list, each quantity in its state.
 */
export interface VendorRequest extends VendorRequestHeader {
  items: readonly VendorRequestLine[];
}

const VENDOR_REQUESTS = sql<VendorRequestHeader & VendorRequestLine, [customerId: number]>`
  SELECT d.*, h.* FROM bfrdReturnToVendorHeader h
  JOIN bfrdReturnToVendorDetail d ON d.ReturnToVendorID = h.ReturnToVendorID
  WHERE h.CustomerID = ? AND ${IS_VENDOR_WAITING} ORDER BY h.ReturnToVendorDate, h.Id, d.Id`;

/** The requests for the vendor that still wait, the oldest first. */
export const readVendorRequests = async (tx: Transaction, customerId: number): Promise<VendorRequest[]> =>
  asRequests(
    await tx.getData(VENDOR_REQUESTS, customerId),
    ({ ReturnToVendorID }) => ReturnToVendorID,
    (row): VendorRequestLine => row,
  );

const VENDOR_REQUEST = sql<VendorRequestHeader, [number: string, customerId: number]>`
  SELECT h.* FROM bfrdReturnToVendorHeader h
  WHERE h.ReturnToVendorNumber = ? AND h.CustomerID = ? AND ${IS_VENDOR_WAITING}`;

/**
 * Of the requests that were taken in, the numbers of those that the return brings something of. What comes back is counted for the oldest
 * first; the others wait on.
 */
export async function collectedRequests(
  tx: Transaction,
  { filled, header, terms }: Voucher,
): Promise<string[]> {
  const waiting = await readVendorRequests(tx, terms.CustomerID);
  const left = new Map(filled.map(({ ItemID, ReturnItemQty }) => [ItemID, ReturnItemQty]));
  return header.SelectedReturnRTVArray.filter((number) => {
    const request = waiting.find(({ ReturnToVendorNumber }) => ReturnToVendorNumber === number);
    const brought = request?.items.filter(({ ItemID, ReturnToVendorItemQty }) => {
      const quantity = left.get(ItemID) ?? 0;
      left.set(ItemID, Math.max(0, quantity - ReturnToVendorItemQty));
      return quantity > 0;
    });
    // One that does not wait any more has to be told of.
    return !brought || brought.length > 0;
  });
}

/** Answers the requests; for one that does not wait any more, its number: nothing may be written then. */
export async function closeVendorRequests(
  tx: Transaction,
  customerId: number,
  numbers: readonly string[],
  ReturnToVendorStatusID: (typeof VendorRequestState)['collected' | 'rejected'],
  YearID: number,
  vou?: { VouTypeID: number; VouNumber: string },
): Promise<{ closed: VendorRequestHeader[]; gone?: string }> {
  const closed: VendorRequestHeader[] = [];
  for (const number of numbers) {
    const request = await tx.getRecord(VENDOR_REQUEST, number, customerId);
    if (!request) return { closed, gone: number };
    const { ReturnToVendorID } = request;
    const named = { ReturnNumber: vou?.VouNumber ?? null, ReturnType: vou?.VouTypeID ?? null };
    await tx.updateData({
      bfrdReturnToVendorHeader: [{ pk: { ReturnToVendorID }, dt: { ReturnToVendorStatusID } }],
    });
    await tx.deleteData({ bfruReturnToVendorStatus: { ReturnToVendorID } });
    await tx.insertData({
      bfruReturnToVendorStatus: [{ ReturnToVendorID, ReturnToVendorStatusID, ...named, YearID }],
    });
    closed.push(request);
  }
  return { closed };
}

/** Fills the return anew. Answers an item that cannot come back; nothing is filled then. */
export async function fillFromVendorRequests(
  run: Pick<Entry, 'app' | 'voucher'>,
  requests: readonly VendorRequest[],
  asker: Asker<ReturnEntry>,
): Promise<number | undefined> {
  const { voucher } = run;
  voucher.clear();
  const quantityOf = ({ ReturnToVendorItemQty }: VendorRequestLine) => ReturnToVendorItemQty;
  const wanted = addedUp(requests, quantityOf);
  const unknown = [...wanted.keys()].find((ItemID) => !lineFor(voucher, ItemID));
  if (unknown !== undefined) return unknown;
  for (const [ItemID, value] of wanted) {
    const line = voucher.line(ItemID)!;
    const entry: ReturnEntry = { ...run, line, use: 'ItemQty', value };
    const listed = requests.flatMap(({ items }) => items.filter((item) => item.ItemID === ItemID));
    const { places } = line.Return;
    const isInState = (one: VendorRequestLine) =>
      places.some(({ ItemStatusID }) => ItemStatusID === one.ItemStatusID);
    // Where goods may not come back in the state that was listed, he is asked for theirs.
    if (trackingOf(line) !== 'Status' || !listed.every(isInState)) {
      await enterReturnedQuantity(entry, asker);
      continue;
    }
    for (const place of places) {
      const inState = listed.filter(({ ItemStatusID }) => ItemStatusID === place.ItemStatusID);
      const quantity = sumOf(inState, quantityOf);
      if (quantity > 0) await enterReturnedQuantity({ ...entry, place, value: quantity }, asker);
    }
  }
  voucher.change({ SelectedReturnRTVArray: requests.map((request) => request.ReturnToVendorNumber) });
  return undefined;
}

// For stock -----------------------------------------------------------------------------------------------------------

type RequestedItem = Pick<DeliveryLine, 'ItemID' | 'OrderItemQty'>;

/**
 * Goods that colleagues have ordered for a customer from the van. The salesman takes such requests in together: the invoice holds
 * what they ask for, as far as the van has it, and nothing else can be typed on it.
 */
export interface StockRequest extends Delivery {
  items: readonly RequestedItem[];
}

const STOCK_REQUESTS = sql<Delivery & RequestedItem, [customerId: number]>`
  SELECT h.*, d.ItemID, d.OrderItemQty FROM bfrdDeliveryHeader h
  JOIN bfrdDeliveryDetail d ON d.OrderNumber = h.OrderNumber AND d.OrderType = h.OrderType AND d.CustomerID = h.CustomerID
  WHERE h.CustomerID = ? AND h.OrderType = ${String(STOCK_REQUEST)} AND ${IS_WAITING} ORDER BY h.OrderDate, h.Id, d.Id`;

/** The requests for stock that still wait, the oldest first. */
export const readStockRequests = async (tx: Transaction, customerId: number): Promise<StockRequest[]> =>
  asRequests(
    await tx.getData(STOCK_REQUESTS, customerId),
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

// To fetch goods ------------------------------------------------------------------------------------------------------

const FETCHED = sql<{ DocumentNumber: string }, [customerId: number, type: number]>`
  SELECT DocumentNumber FROM bfruReturnHeader WHERE CustomerID = ? AND DocumentType = ? AND ReturnStatusID = 'A'`;

/**
 * Of a customer's requests to have goods fetched the device only knows how many wait, and which of them it has fulfilled: these are their
 * numbers. One that was fetched twice stands there twice.
 */
export const fetchedRequests = async (tx: Transaction, customerId: number, type: number): Promise<string[]> =>
  (await tx.getData(FETCHED, customerId, type)).map(({ DocumentNumber }) => DocumentNumber);

/** The company has heard that a request is rejected: one less waits at the customer. */
export const endPickup = (tx: Transaction, customerId: number): Promise<number> =>
  tx.executeSql(
    'UPDATE bfrdCustomer SET PendingReturnRequestCount = PendingReturnRequestCount - 1 WHERE CustomerID = ?',
    [customerId],
  );

// What they share -----------------------------------------------------------------------------------------------------

/** Requests are read line by line, each line with the header of its request: here they become one record each. */
function asRequests<Row extends object, Item extends object>(
  rows: readonly Row[],
  keyOf: (row: Row) => string | number,
  itemOf: (row: Row) => Item,
): (Row & { items: readonly Item[] })[] {
  const requests = new Map<string | number, Row & { items: Item[] }>();
  for (const row of rows) {
    const request = requests.get(keyOf(row)) ?? { ...row, items: [] };
    request.items.push(itemOf(row));
    requests.set(keyOf(row), request);
  }
  return [...requests.values()];
}

/** How much of each item all of them ask for together, in the order in which the items first appear. */
function addedUp<Item extends { ItemID: number }>(
  requests: readonly { items: readonly Item[] }[],
  quantityOf: (item: Item) => number,
): Map<number, number> {
  const wanted = new Map<number, number>();
  for (const item of requests.flatMap(({ items }) => items)) {
    wanted.set(item.ItemID, (wanted.get(item.ItemID) ?? 0) + quantityOf(item));
  }
  return wanted;
}

/** The line of an item, unless the voucher is one of another line of business. */
function lineFor(voucher: Voucher, ItemID: number): Line | undefined {
  const { LOBID } = voucher.header;
  const line = voucher.line(ItemID);
  return LOBID === null || line?.LineOfBusinessID === LOBID ? line : undefined;
}
