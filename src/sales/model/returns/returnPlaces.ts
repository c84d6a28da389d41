/**
 * Where goods that come back are put: each in the state in which the salesman finds it. Goods in batches also keep their batch.
 * Serials and booklets are told one by one. An invoice that they come back from names its batches and serials; else there is no end
 * to what may come back.
 */
import type { Transaction } from '../../../data/database/Transaction.ts';
import { byItem, isToldOneByOne, placeKey, type StockPlace, trackingOf } from '../../../documents/places.ts';
import type { EnteredPart } from '../EnteredLines.ts';
import type { OfferedItem } from '../lines.ts';
import { type KnownBatch as BatchRow, ITEM_BATCHES, ITEM_STATUSES, type State } from '../queries.ts';
import type { ReferencedInvoice } from './soldBefore.ts';

type TrackedItem = Pick<
  OfferedItem,
  'ItemID' | 'ItemTypeID' | 'ItemIsService' | 'BatchTrackingModeID' | 'DefaultReturnStatusID'
>;
/** What a place is besides its state. */
type Batch = Omit<StockPlace, keyof State | 'ExistQty' | 'ExistCWQty'> & { ExistQty?: number };

type KnownBatch = Pick<BatchRow, 'ItemID'> & Batch;

export interface ReturnPlaces {
  /** The states that goods may come back in. */
  states: readonly State[];
  places: ReadonlyMap<number, readonly StockPlace[]>;
}

export async function readReturnPlaces(
  tx: Transaction,
  items: readonly TrackedItem[],
  noBatch: string,
  rfi: ReferencedInvoice | undefined,
): Promise<ReturnPlaces> {
  const [states, known] = await Promise.all([tx.getData(ITEM_STATUSES), tx.getData(ITEM_BATCHES)]);
  const batches = byItem(known);
  const soldBatches = byItem(rfi ? batchesOf(rfi, known) : []);
  const serials = byItem(rfi?.InvoiceSerialDetail ?? []);
  const whole = [{ BatchID: 0, ItemBatch: noBatch }];
  const placesOf = (item: TrackedItem): readonly StockPlace[] => {
    const [usual, ...others] = usualFirst(states, item.DefaultReturnStatusID);
    if (item.ItemIsService || !usual) return [];
    if (isToldOneByOne(item)) {
      return (serials.get(item.ItemID) ?? []).map(({ ItemBatch }) => serialPlace(usual, ItemBatch));
    }
    const own = soldBatches.get(item.ItemID) ?? batches.get(item.ItemID) ?? whole;
    return placesIn([usual, ...others], trackingOf(item) === 'Batch' ? own : whole);
  };
  // Most items have the same places.
  const common = new Map<number, readonly StockPlace[]>();
  return {
    states,
    places: new Map(
      items.map((item) => {
        const { DefaultReturnStatusID: usual, ItemID } = item;
        const isCommon = trackingOf(item) === 'Status' && !item.ItemIsService;
        const places = (isCommon && common.get(usual)) || placesOf(item);
        if (isCommon) common.set(usual, places);
        return [ItemID, places];
      }),
    ),
  };
}

/** The state in which the item usually comes back is offered first. */
export const usualFirst = (states: readonly State[], usual: number): State[] =>
  [...states].sort((a, b) => Number(b.ItemStatusID === usual) - Number(a.ItemStatusID === usual));

/** The place of a serial: there is one of it. */
export const serialPlace = (state: State, serial: string): StockPlace =>
  placeIn(state, { BatchID: 0, ItemBatch: serial, ExistQty: 1 });

const placesIn = (states: readonly State[], batches: readonly Batch[]): StockPlace[] =>
  states.flatMap((state) => batches.map((batch) => placeIn(state, batch)));

function placeIn(state: State, { ExistQty = Number.POSITIVE_INFINITY, ...batch }: Batch): StockPlace {
  return { ...state, ...batch, ExistQty, ExistCWQty: ExistQty };
}

/** The batches that an invoice names, with how much was sold of each. */
function batchesOf(
  { InvoiceBatchDetail, InvoiceBatchInfo = [] }: ReferencedInvoice,
  known: readonly KnownBatch[],
): KnownBatch[] {
  const named = InvoiceBatchInfo.map((batch) => ({ ...batch, ItemBatch: batch.BatchNumber }));
  const all = [...known, ...named];
  return InvoiceBatchDetail.flatMap((row) => {
    const batch = all.find(({ ItemID, BatchID }) => ItemID === row.ItemID && BatchID === row.BatchID);
    const sold = {
      ItemQty: row.InvoiceItemBatchQty,
      BonusQty: row.InvoiceItemBonusCustomQty,
      ProQty: row.InvoiceItemProQty,
    };
    const ExistQty = sold.ItemQty + sold.BonusQty + sold.ProQty;
    return batch ? { ...batch, sold, ExistQty } : [];
  });
}

// Serials -------------------------------------------------------------------------------------------------------------

const isOther = (serial: StockPlace) => (place: StockPlace) => place.ItemBatch !== serial.ItemBatch;

/**
 * Serials that come back. Any may, also one that nobody knew of: it is one of the line's places from then on. One that the invoice
 * names may be found in another state.
 */
export const withFound = (
  known: readonly StockPlace[],
  found: readonly StockPlace[],
): readonly StockPlace[] =>
  found.length === 0 ? known : [...known.filter((place) => found.every(isOther(place))), ...found];

/** A serial is found in another state. What was entered of it goes with it. */
export function serialInState(entered: EnteredPart = {}, serial: StockPlace, state: State): EnteredPart {
  const { [placeKey(serial)]: taken, ...choice } = entered.choice ?? {};
  const place = { ...serial, ...state };
  return {
    ...entered,
    found: [...(entered.found ?? []).filter(isOther(serial)), place],
    choice: taken ? { ...choice, [placeKey(place)]: taken } : choice,
  };
}

/** The same without this serial. */
export const withoutSerial = (entered: EnteredPart = {}, serial: StockPlace): EnteredPart => ({
  ...entered,
  found: (entered.found ?? []).filter(isOther(serial)),
});
