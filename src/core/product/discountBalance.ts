/**
 * The amount of discount that a customer may still get, where the company gives him one to use up. What invoices have taken of it since
 * the company has said how much is left is subtracted here.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';

/** The value of `InvoiceClassDiscountMode` with which he has such an amount. */
const FROM_BALANCE = 5;
/** Stands in the place of the amount of somebody who has none. */
const NO_LIMIT = -1;

const TAKEN = sql<{ DiscountVal: number }, [customerId: number]>`
  SELECT TOTAL(DiscountVal) AS DiscountVal FROM bfruCustomerDiscountTransaction
  WHERE CustomerID = ? AND _IsCounted = 0`;

/** Without an end where the company sets none. */
export async function discountBalance(
  { tolka, utils }: App,
  tx: Transaction,
  customerId: number,
): Promise<number> {
  const balance = tolka.getCustomerSetting('DiscountBalance', customerId, NO_LIMIT);
  const isLimited = tolka.getCustomerSetting('InvoiceClassDiscountMode', customerId, 1) === FROM_BALANCE;
  if (!isLimited || balance === NO_LIMIT) return Number.POSITIVE_INFINITY;
  return utils.toMoney(balance - (await tx.getRecord(TAKEN, customerId))!.DiscountVal);
}

/** After a download: the company has taken off what it had heard of. */
export const countDiscountsAfterSync = (_: App, tx: Transaction): Promise<number> =>
  tx.executeSql('UPDATE bfruCustomerDiscountTransaction SET _IsCounted = 1 WHERE _IsUploaded = 1');
