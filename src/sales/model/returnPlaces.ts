/**
 * Where goods that come back are put: each in the state in which the salesman finds it. Goods in batches also keep their batch.
 * Serials are told one by one, since any may come back.
 */
import type { Transaction } from '../../data/database/types.ts';
import type { OfferedItem } from './lines.ts';
import { byItem, type Place } from './places.ts';
import { ITEM_BATCHES, ITEM_STATUSES, type State } from './queries.ts';

type TrackedItem = Pick<
  OfferedItem,
  'ItemID' | 'ItemTypeID' | 'ItemIsService' | 'BatchTrackingModeID' | 'DefaultReturnStatusID'
>;
type Batch = Pick<Place, 'BatchID' | 'ItemBatch' | 'BatchNumber' | 'ExpiryDate' | 'ProductionDate'>;

const PLAIN = 1;
const SERIAL = 6;
/** By states alone. */
const NO_BATCHES = 1;

export const isInBatches = ({ ItemTypeID, BatchTrackingModeID }: TrackedItem): boolean =>
  ItemTypeID === PLAIN && BatchTrackingModeID !== NO_BATCHES;

/** Nothing but its state tells one piece from another. */
export const isInStates = (item: TrackedItem): boolean => item.ItemTypeID !== SERIAL && !isInBatches(item);

export async function readReturnPlaces(
  tx: Transaction,
  items: readonly TrackedItem[],
  noBatch: string,
): Promise<Map<number, readonly Place[]>> {
  const [statuses, batches] = await Promise.all([tx.getData(ITEM_STATUSES), tx.getData(ITEM_BATCHES)]);
  const ofItems = byItem(batches);
  const whole: Batch = { BatchID: 0, ItemBatch: noBatch };
  // Most items have the same places.
  const known = new Map<number, readonly Place[]>();
  return new Map(
    items.map((item) => {
      const { ItemID, ItemTypeID, ItemIsService, DefaultReturnStatusID: usual } = item;
      if (ItemIsService || ItemTypeID === SERIAL) return [ItemID, []];
      const own = isInBatches(item) ? ofItems.get(ItemID) : undefined;
      const places = (!own && known.get(usual)) || placesIn(usualFirst(statuses, usual), own ?? [whole]);
      if (!own) known.set(usual, places);
      return [ItemID, places];
    }),
  );
}

/** The state in which the item usually comes back is offered first. */
export const usualFirst = (statuses: readonly State[], usual: number): State[] =>
  [...statuses].sort((a, b) => Number(b.ItemStatusID === usual) - Number(a.ItemStatusID === usual));

const placesIn = (statuses: readonly State[], batches: readonly Batch[]): Place[] =>
  statuses.flatMap((status) => batches.map((batch) => placeIn(status, batch)));

/** There is no end to what may come back. */
export const placeIn = (status: State, batch: Batch, ExistQty = Number.POSITIVE_INFINITY): Place => ({
  ...status,
  ...batch,
  ExistQty,
  ExistCWQty: ExistQty,
});
