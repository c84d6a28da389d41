/** The dates of the goods in a customer's shop, as they were counted last: by anybody, or on this device since. */
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type { SuggestedBatch } from '../../../data/tables/distributions.ts';
import { byItem } from '../../../documents/places.ts';
import type { FoundCount } from '../partFields.ts';

type FoundDate = Pick<SuggestedBatch, 'ItemID' | 'ItemBatch'>;

const KNOWN = sql<FoundDate, [customerId: number]>`
  SELECT ItemID, ItemBatch FROM bfrdDistributionSuggestedBatch WHERE CustomerID = ? ORDER BY Id`;

/** Of his last count by dates. */
const OWN = sql<FoundDate, [customerId: number]>`
  SELECT d.ItemID, d.ItemBatch FROM bfruDistributionDetail d
  JOIN (SELECT DistType, DistNumber FROM bfruDistributionHeader
    WHERE CustomerID = ? AND DistStatusID = 'A' AND DistributionIsDateBatched = 1 ORDER BY DistDate DESC LIMIT 1) h
    ON h.DistType = d.DistType AND h.DistNumber = d.DistNumber
  WHERE d.DistShelfQty + d.DistStoreQty > 0 AND d.ItemBatch LIKE '__-__-____ %' ORDER BY d.Id`;

export async function readFoundBefore(
  tx: Transaction,
  customerId: number,
): Promise<ReadonlyMap<number, readonly FoundCount[]>> {
  const [known, own] = await Promise.all([tx.getData(KNOWN, customerId), tx.getData(OWN, customerId)]);
  const dates = new Map([...byItem(known), ...byItem(own)]);
  return new Map(
    [...dates].map(([ItemID, rows]) => [
      ItemID,
      rows.map(({ ItemBatch }) => ({ ItemBatch, isDated: true, ShelfQty: 0, StoreQty: 0 })),
    ]),
  );
}
