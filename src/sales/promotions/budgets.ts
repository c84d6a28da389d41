/** The budgets out of which salesmen grant discounts. The company counts what was granted up to the download. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { DiscountBudget } from '../../data/tables/specialDiscounts.ts';

/** Those that run now, of which the first one is drawn on. */
const BUDGETS = sql<DiscountBudget, [now: string]>`
  SELECT * FROM bfrdSpecialDiscountInvoiceBudgetDef WHERE FromDate <= ?1 AND ToDate >= ?1 ORDER BY Id`;
export const getBudgets = (tx: Transaction, now: string): Promise<DiscountBudget[]> =>
  tx.getData(BUDGETS, now);

const LEFT = sql<{ Left: number }, [budgetId: number]>`
  SELECT ROUND(DiscountBudget - IssuedDiscount, 6) AS Left FROM bfrdSpecialDiscountInvoiceBudgetDef
  WHERE SpecialDiscountInvoiceBudgetID = ?`;

/** Whether more was granted than there is, whatever the screen has shown. */
export const isOverdrawn = async (tx: Transaction, budgetId: number): Promise<boolean> =>
  ((await tx.getRecord(LEFT, budgetId))?.Left ?? -1) < 0;
