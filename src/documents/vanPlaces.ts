/** Where the goods of the van lie: in which states, batches and serials. */
import { sumOf } from '../base/arrays.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { byItem, type StockPlace } from './places.ts';
import { VAN_BATCHES, VAN_PLACES, VAN_SERIALS } from './queries.ts';

export type PlacesOfItems = ReadonlyMap<number, readonly StockPlace[]>;

/** By the items' ids. Of what may be sold to a customer, or of everything. */
export async function readVanPlaces(tx: Transaction, customerId?: number): Promise<PlacesOfItems> {
  const [places, batches] = await Promise.all([
    tx.getData(VAN_PLACES, customerId ?? null),
    tx.getData(VAN_BATCHES, customerId ?? null),
  ]);
  // Goods in batches are listed twice: as a whole, and batch by batch.
  const whole = byItem(places);
  return new Map([
    ...whole,
    ...[...byItem(batches)].map(
      ([ItemID, inBatches]) =>
        [ItemID, [...inBatches, ...besides(whole.get(ItemID) ?? [], inBatches)]] as const,
    ),
  ]);
}

/** What was loaded by hand names no batch: it lies beside those of its item. */
const besides = (whole: readonly StockPlace[], inBatches: readonly StockPlace[]): StockPlace[] =>
  whole.flatMap((place) => {
    const batches = inBatches.filter(({ ItemStatusID }) => ItemStatusID === place.ItemStatusID);
    const ExistQty = place.ExistQty - quantityAt(batches);
    const ExistCWQty = Math.max(0, place.ExistCWQty - sumOf(batches, (batch) => batch.ExistCWQty));
    return ExistQty > 0 ? [{ ...place, ExistQty, ExistCWQty }] : [];
  });

/** What is in the van cannot come back, nor be found in a shop. */
export async function readVanSerials(tx: Transaction): Promise<ReadonlyMap<number, ReadonlySet<string>>> {
  const serials = byItem(await tx.getData(VAN_SERIALS));
  return new Map(
    [...serials].map(([ItemID, rows]) => [ItemID, new Set(rows.map(({ ItemBatch }) => ItemBatch))]),
  );
}

export const quantityAt = (places: readonly Pick<StockPlace, 'ExistQty'>[]): number =>
  sumOf(places, ({ ExistQty }) => ExistQty);
