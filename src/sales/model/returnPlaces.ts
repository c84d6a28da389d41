/**
 * Where goods that come back are put: each in the state in which the salesman finds it. Goods in batches also keep their batch.
 * Serials and booklets are told one by one, since any may come back.
 */
import type { Transaction } from '../../data/database/types.ts';
import type { OfferedItem } from './lines.ts';
import { byItem, isToldOneByOne, type Place, trackingOf } from './places.ts';
import { ITEM_BATCHES, ITEM_STATUSES, type State } from './queries.ts';

type TrackedItem = Pick<
  OfferedItem,
  'ItemID' | 'ItemTypeID' | 'ItemIsService' | 'BatchTrackingModeID' | 'DefaultReturnStatusID'
>;
type Batch = Pick<Place, 'BatchID' | 'ItemBatch' | 'BatchNumber' | 'ExpiryDate' | 'ProductionDate'>;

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
      const { ItemID, ItemIsService, DefaultReturnStatusID: usual } = item;
      if (ItemIsService || isToldOneByOne(item)) return [ItemID, []];
      const own = trackingOf(item) === 'Batch' ? ofItems.get(ItemID) : undefined;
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
