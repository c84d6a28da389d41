/**
 * The company's new data know nothing of the work that it has not received. What this work has changed is added to them once: by the end
 * of the download, or by a document that is saved before that, since from then on each document adds its own.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/types.ts';
import { sql } from '../../data/sql.ts';
import { UNCOUNTED } from '../../platform/storage/carryOver.ts';

const MARK = sql<{ name: string }, [table: string]>`SELECT name FROM main.sqlite_master WHERE name = ?`;

export async function countWaitingWork({ promotion, tolka }: App, tx: Transaction): Promise<void> {
  if (!(await tx.getRecord(MARK, UNCOUNTED))) return;
  await tx.executeSql(`DROP TABLE main.${UNCOUNTED}`);
  await tolka.updateVanStockAfterSync(tx);
  await tolka.countGiftsAfterSync(tx);
  await tolka.updateMoneyAfterSync(tx);
  await tolka.closeOrdersAfterSync(tx);
  await tolka.noteCountedReturns(tx);
  await promotion.updatePromotionsAfterSync(tx);
}
