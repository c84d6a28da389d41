/**
 * Goods in a customer's shop that colleagues have listed for the vendor to take back. The salesman takes such requests in together:
 * the return holds what they list, each quantity in its state.
 */
import { sumOf } from '../../../base/arrays.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import {
  type VendorRequestHeader,
  type VendorRequestLine,
  VendorRequestState,
} from '../../../data/tables/vendorRequests.ts';
import { trackingOf } from '../../../documents/places.ts';
import type { Asker } from '../../../ui/asking/agree.ts';
import type { Entry } from '../entries/lineChecks.ts';
import type { ReturnEntry } from '../entries/returnChecks.ts';
import { enterReturnedQuantity } from '../entries/returnedQuantity.ts';
import type { Voucher } from '../Voucher.ts';
import { addedUp, grouped, lineFor } from './grouped.ts';

export interface VendorRequest extends VendorRequestHeader {
  items: readonly VendorRequestLine[];
}

/** A download may bring back one of which the company has not heard yet. */
const IS_WAITING = `h.ReturnToVendorStatusID = '${VendorRequestState.waiting}' AND NOT EXISTS (
  SELECT 1 FROM bfruReturnToVendorStatus s WHERE s.ReturnToVendorID = h.ReturnToVendorID AND s._IsUploaded IS NOT 1)`;

const REQUESTS = sql<VendorRequestHeader & VendorRequestLine, [customerId: number]>`
  SELECT d.*, h.* FROM bfrdReturnToVendorHeader h
  JOIN bfrdReturnToVendorDetail d ON d.ReturnToVendorID = h.ReturnToVendorID
  WHERE h.CustomerID = ? AND ${IS_WAITING} ORDER BY h.ReturnToVendorDate, h.Id, d.Id`;

/** Those that still wait, the oldest first. */
export const readVendorRequests = async (tx: Transaction, customerId: number): Promise<VendorRequest[]> =>
  grouped(
    await tx.getData(REQUESTS, customerId),
    ({ ReturnToVendorID }) => ReturnToVendorID,
    (row): VendorRequestLine => row,
  );

const WAITING = sql<VendorRequestHeader, [number: string, customerId: number]>`
  SELECT h.* FROM bfrdReturnToVendorHeader h
  WHERE h.ReturnToVendorNumber = ? AND h.CustomerID = ? AND ${IS_WAITING}`;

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
    const request = await tx.getRecord(WAITING, number, customerId);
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
