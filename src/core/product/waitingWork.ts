/**
 * The company's new data know nothing of the work that it has not received. Here stands which of its tables this work changes, and
 * what adds it to them again, whether all tables are new or a few.
 *
 * After a full download that happens once: at its end, or by a document that is saved before that, since from then on each document
 * adds its own. What changes a table of the company with a document needs a line here, or the next download forgets it.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/types.ts';
import { sql } from '../../data/sql.ts';
import { UNCOUNTED } from '../../platform/storage/carryOver.ts';
import { noteCountedReturns, outstandingAfterSync } from './countedReturns.ts';
import { countDayAfterSync } from './dayCounters.ts';
import { countDiscountsAfterSync } from './discountBalance.ts';
import { countGiftsAfterSync } from './gifts.ts';
import {
  balancesAfterSync,
  cashAfterSync,
  debtsAfterSync,
  notesAfterSync,
  pointsAfterSync,
} from './money.ts';
import { countOrdersAfterSync } from './orderedGoods.ts';
import { updateVanStockAfterSync } from './vanStock.ts';
import { countCouponsAfterSync, countPickupsAfterSync, lowerSuggestionsAfterSync } from './waitingCounts.ts';
import { closeOrdersAfterSync, closeRequestsAfterSync, markCustomersAfterSync } from './waitingOrders.ts';

/** It adds to the given tables only: the others have the work already. */
type Add = (app: App, tx: Transaction, tables: readonly string[]) => Promise<unknown>;

/** Those that rely on another table come after it: a new customer is there before his debts, and these before his balance. */
const EFFECTS: readonly (readonly [tables: readonly string[], add: Add])[] = [
  [['bfrdCustomer', 'bfrdCustomerNew', 'bfrdRoute'], ({ customer }, tx) => customer.keepNewCustomers(tx)],
  [['bfrdCustomerSetting'], countDiscountsAfterSync],
  [['bfrdNote'], ({ customer }, tx) => customer.putOwnNotes(tx)],
  [['bfrdOwnerItemQty', 'bfrdOwnerItemBatchQty'], updateVanStockAfterSync],
  [['bfrdItem'], countOrdersAfterSync],
  [['bfrdCustomerGiftItemLimits'], countGiftsAfterSync],
  [['bfrdAdvanceNote'], notesAfterSync],
  [['bfrdLoyaltyProgramCustomerPointBalance'], pointsAfterSync],
  [['bfrdInvoiceAging'], debtsAfterSync],
  [['bfrdCustomer'], balancesAfterSync],
  [['bfrdRemainingCashSettlement'], cashAfterSync],
  [['bfrdDashboard'], countDayAfterSync],
  [['bfrdDeliveryHeader', 'bfrdDeliveryDetail'], closeOrdersAfterSync],
  [['bfrdReturnToVendorHeader'], closeRequestsAfterSync],
  [['bfrdCustomer', 'bfrdDeliveryHeader'], markCustomersAfterSync],
  [['bfrdCustomer'], countPickupsAfterSync],
  [['bfrdCustomerSuggestedOrder'], lowerSuggestionsAfterSync],
  [['bfrdCustomerUser'], countCouponsAfterSync],
  [['bfrdOutstandingInvoiceDetail'], outstandingAfterSync],
  [['bfrdInvoiceDetailHistory', 'bfrdOutstandingInvoiceDetail'], noteCountedReturns],
  [
    [
      'bfrdProOwnerIssuedBonus',
      'bfrdProCustomerIssuedBonus',
      'bfrdProCustomerGroupIssuedBonus',
      'bfrdPromotionExecutionCount',
      'bfrdAccumulatedPeriodPromotion',
    ],
    ({ promotion }, tx, tables) => promotion.updatePromotionsAfterSync(tx, tables),
  ],
  [['bfrdSpecialDiscountInvoiceBudgetDef'], ({ promotion }, tx) => promotion.updateBudgetsAfterSync(tx)],
];

/** What a download must not forget. */
export const CHANGED_BY_WORK: readonly string[] = [...new Set(EFFECTS.flatMap(([tables]) => tables))];

const MARK = sql<{ name: string }, [table: string]>`SELECT name FROM main.sqlite_master WHERE name = ?`;

/** Adds the waiting work to the tables that were replaced just now, and to all where nobody has done that since the last download. */
export async function countWaitingWork(
  app: App,
  tx: Transaction,
  replaced: readonly string[] = [],
): Promise<void> {
  const areAllNew = (await tx.getRecord(MARK, UNCOUNTED)) !== undefined;
  if (areAllNew) await tx.executeSql(`DROP TABLE main.${UNCOUNTED}`);
  const isNew = new Set(replaced.map((table) => table.toLowerCase()));
  for (const [tables, add] of EFFECTS) {
    const renewed = areAllNew ? tables : tables.filter((table) => isNew.has(table.toLowerCase()));
    if (renewed.length > 0) await add(app, tx, renewed);
  }
}
