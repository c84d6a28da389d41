/** The budgets out of which salesmen grant discounts. The company counts what was granted up to the download. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { DiscountBudget } from '../../data/tables/specialDiscounts.ts';

/** Those that run now, of which the first one is drawn on. */
const BUDGETS = sql<DiscountBudget, [now: string]>`
  SELECT * FROM bfrdSpecialDiscountInvoiceBudgetDef WHERE FromDate <= ?1 AND ToDate >= ?1 ORDER BY Id`;
export const getBudgets = (tx: Transaction, now: string): Promise<DiscountBudget[]> =>
  tx.getData(BUDGETS, now);

/** Takes a discount out of a budget. False when there is less left in it, whatever the screen has shown. */
export async function drawOnBudget(tx: Transaction, budgetId: number, value: number): Promise<boolean> {
  const changed = await tx.executeSql(
    `UPDATE bfrdSpecialDiscountInvoiceBudgetDef SET IssuedDiscount = ROUND(IssuedDiscount + ?2, 6)
     WHERE SpecialDiscountInvoiceBudgetID = ?1 AND ROUND(DiscountBudget - IssuedDiscount - ?2, 6) >= 0`,
    [budgetId, value],
  );
  return changed > 0;
}

/** After a download: adds what the company has not heard of, but for what another salesman has left here. */
export async function updateBudgetsAfterSync(tx: Transaction, ownerId: number): Promise<void> {
  await tx.executeSql(
    `UPDATE bfrdSpecialDiscountInvoiceBudgetDef SET IssuedDiscount = ROUND(IssuedDiscount + COALESCE((
       SELECT SUM(d.SpecialDiscountInvoiceDiscountVal) FROM bfruSpecialDiscount d
       WHERE d.SpecialDiscountInvoiceBudgetID = bfrdSpecialDiscountInvoiceBudgetDef.SpecialDiscountInvoiceBudgetID
         AND d._IsUploaded IS NOT 1 AND (d._OwnerID IS NULL OR d._OwnerID = ?1)), 0), 6)`,
    [ownerId],
  );
}
