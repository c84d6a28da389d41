/** How much room the goods in the van take, and what they are worth by the company's price class for that. */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';

export interface VanSize {
  CurrentVanSize: number;
  CurrentVanValue: number;
}

/** What has no price of its own is worth nothing here. */
const VAN_SIZE = sql<VanSize, [classId: number]>`
  SELECT COALESCE(SUM(q.OwnerItemQty * i.ItemSize), 0) AS CurrentVanSize,
    COALESCE(SUM(q.OwnerItemQty * MAX(p.PListSellPrice1, 0)), 0) AS CurrentVanValue
  FROM bfrdOwnerItemQty q JOIN bfrdItem i ON i.ItemID = q.ItemID AND i.ItemIsService = 0
  JOIN bfrdPriceList p ON p.ItemID = q.ItemID AND p.ClassID = ?`;

export const getCurrentVanSize = async ({ tolka }: App, tx: Transaction): Promise<VanSize> =>
  (await tx.getRecord(VAN_SIZE, tolka.getSetting('VanStockValClass', 0)))!;
