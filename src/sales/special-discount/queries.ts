import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type {
  CoveringItemRow,
  CustomerSpecialDiscount,
  DiscountBudget,
  DiscountedItemRow,
  PromotionVariant,
} from '../../data/tables/specialDiscounts.ts';

const ALLOWANCES = sql<CustomerSpecialDiscount, [customerId: number]>`
  SELECT * FROM bfrdCustomerSpecialDiscount WHERE CustomerID = ?`;
const VARIANTS = sql<PromotionVariant>`SELECT * FROM bfrdSpecialDiscountPromotion ORDER BY Id`;
const COVERING_ITEMS = sql<CoveringItemRow>`SELECT * FROM bfrdSpecialDiscountPromotionItem ORDER BY Id`;
const DISCOUNTED_ITEMS = sql<DiscountedItemRow>`SELECT * FROM bfrdSpecialDiscountItem ORDER BY Id`;

/** The special discounts that the company allows a customer, and what they are for. */
export async function readOffers(tx: Transaction, customerId: number) {
  const allowances = await tx.getRecord(ALLOWANCES, customerId);
  return {
    /** Without a row of his own a customer gets none. */
    customerSpecialDiscInfo: allowances ?? {
      CustomerID: customerId,
      SpecialDiscountInvoiceDiscountPer: 0,
      SpecialDiscountInvoiceDiscountVal: 0,
      SpecialDiscountItemDiscountPer: 0,
    },
    variants: await tx.getData(VARIANTS),
    coveringItems: await tx.getData(COVERING_ITEMS),
    discountedItems: await tx.getData(DISCOUNTED_ITEMS),
  };
}

const IS_SAVED = sql<
  { Id: number },
  [guid: string]
>`SELECT Id FROM bfruSpecialDiscount WHERE SpecialDiscountGuid = ?`;
export const isSaved = async (tx: Transaction, guid: string): Promise<boolean> =>
  (await tx.getRecord(IS_SAVED, guid)) !== undefined;

/** The budgets out of which salesmen grant discounts: those that run now, of which the first one is drawn on. */
const BUDGETS = sql<DiscountBudget, [now: string]>`
  SELECT * FROM bfrdSpecialDiscountInvoiceBudgetDef WHERE FromDate <= ?1 AND ToDate >= ?1 ORDER BY Id`;
export const getBudgets = (tx: Transaction, now: string): Promise<DiscountBudget[]> =>
  tx.getData(BUDGETS, now);

const LEFT = sql<{ Left: number }, [budgetId: number]>`
  SELECT ROUND(DiscountBudget - IssuedDiscount, 6) AS Left FROM bfrdSpecialDiscountInvoiceBudgetDef
  WHERE SpecialDiscountInvoiceBudgetID = ?`;

/** Whether more was granted out of a budget than there is, whatever the screen has shown. */
export const isOverdrawn = async (tx: Transaction, budgetId: number): Promise<boolean> =>
  ((await tx.getRecord(LEFT, budgetId))?.Left ?? -1) < 0;
