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
  return new Map([...byItem(places), ...byItem(batches)]);
}

/** What is in the van cannot come back, nor be found in a shop. */
export async function readVanSerials(tx: Transaction): Promise<ReadonlyMap<number, ReadonlySet<string>>> {
  const serials = byItem(await tx.getData(VAN_SERIALS));
  return new Map(
    [...serials].map(([ItemID, rows]) => [ItemID, new Set(rows.map(({ ItemBatch }) => ItemBatch))]),
  );
}

export const quantityAt = (places: readonly Pick<StockPlace, 'ExistQty'>[]): number =>
  sumOf(places, ({ ExistQty }) => ExistQty);
