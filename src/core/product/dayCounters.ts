/** The counters of the day, week, month and year, which home and the reports show. Those of single customers are left alone. */
import type { Transaction } from '../../data/database/types.ts';
import { sql } from '../../data/sql.ts';
import type { ReceiptDetail } from '../../data/tables/receipts.ts';

const ADD = sql<never, [value: number, key: string]>`
  UPDATE bfrdDashboard SET DashboardValue = CAST(COALESCE(DashboardValue, 0) AS NUMERIC) + ?
  WHERE DashboardKey = ? AND CustomerID IS NULL`;

/** Points, and what the customer has paid in advance: he gives nothing for them now. */
const SPENT: readonly number[] = [11, 69];

/** The money that has come in with these payments; what is paid out counts against it. */
export const moneyIn = (payments: readonly Pick<ReceiptDetail, 'PaymentType' | 'PaymentVal'>[]): number =>
  payments.reduce((sum, one) => sum + (SPENT.includes(one.PaymentType) ? 0 : one.PaymentVal), 0);

/** A counter that the company has not sent begins here. */
export async function addToCounter(tx: Transaction, DashboardKey: string, value: number): Promise<void> {
  if ((await tx.executeSql(ADD.text, [value, DashboardKey])) > 0) return;
  await tx.insertData({
    bfrdDashboard: [{ DashboardKey, DashboardValue: String(value), DashboardValueType: 'float' }],
  });
}
