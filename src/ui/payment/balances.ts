/** What a customer has paid in advance, and what he is let off when he pays early. */
import type { App } from '../../app.ts';
import { toTolkaDate } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { AdvanceNote, PaymentTermDiscount } from '../../data/tables/payments.ts';

const NOTES = sql<AdvanceNote, [customerId: number, withPendingPayment: number]>`
  SELECT * FROM bfrdAdvanceNote WHERE CustomerID = ? AND WithPendingPayment = ? ORDER BY AdvanceNoteDate, Id`;

/** What he may pay with, the oldest first. */
export const getCustomerBalanceData = (tx: Transaction, customerId: number) =>
  tx.getData(NOTES, customerId, 0);
/** What he may pay with once the money has arrived. The counter shows both. */
export const getCustomerInProcessBalanceData = (tx: Transaction, customerId: number) =>
  tx.getData(NOTES, customerId, 1);

const DISCOUNTS = sql<PaymentTermDiscount, [termId: number]>`
  SELECT * FROM bfrdPaymentTermDiscount WHERE PaymentTermID = ? ORDER BY PaymentTermFromDay`;

export const getTermDiscounts = (tx: Transaction, termId: number) => tx.getData(DISCOUNTS, termId);

const DAY = 24 * 60 * 60 * 1000;

/** The share of an invoice of this date that he need not pay today. */
export function getCustomerDueDiscount(
  { core, utils }: App,
  terms: readonly PaymentTermDiscount[],
  date: string,
): number {
  const from = toTolkaDate(date);
  if (!from) return 0;
  // Rounded, since a day on which the clocks change is an hour shorter or longer.
  const between = utils.toFiscDate(core.getDate()).getTime() - utils.toFiscDate(from).getTime();
  const days = Math.max(0, Math.round(between / DAY));
  const term = terms.find((one) => one.PaymentTermFromDay <= days && days <= one.PaymentTermToDay);
  return term?.PaymentTermDiscount ?? 0;
}
