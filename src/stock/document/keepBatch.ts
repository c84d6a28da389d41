import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { ItemBatch } from '../../data/tables/stock.ts';

const KNOWN = sql<{ BatchID: number }, [batchId: number, itemId: number]>`
  SELECT BatchID FROM bfrdItemBatch WHERE BatchID = ? AND ItemID = ?`;

/** Goods of a batch that the device has never heard of could not be sold. The next download tells more of it. */
export async function keepBatch(
  tx: Transaction,
  batch: Pick<ItemBatch, 'ItemID' | 'BatchID' | 'BatchNumber'> & Partial<ItemBatch>,
): Promise<void> {
  if (batch.BatchID === 0 || (await tx.getRecord(KNOWN, batch.BatchID, batch.ItemID))) return;
  await tx.insertData({ bfrdItemBatch: [batch] });
}
