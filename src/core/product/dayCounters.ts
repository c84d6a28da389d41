/** The counters of the day, week, month and year, which home and the reports show. Those of single customers are left alone. */

import type { App } from '../../app.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import { sumOf } from '../../base/sumOf.ts';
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
  sumOf(payments, (one) => (SPENT.includes(one.PaymentType) ? 0 : one.PaymentVal));

/** What was sold, taken back and collected. */
export interface DayWork {
  sold: number;
  returned: number;
  payments: readonly Pick<ReceiptDetail, 'PaymentType' | 'PaymentVal'>[];
}

export const countersOf = ({ payments, returned, sold }: DayWork) => ({
  TodaySales: sold,
  TodayReturn: returned,
  TodayTotalNetSales: sold - returned,
  TodayTotalCollection: moneyIn(payments),
});

export async function countWork(tx: Transaction, work: DayWork): Promise<void> {
  for (const [key, value] of Object.entries(countersOf(work)))
    if (value !== 0) await addToCounter(tx, key, value);
}

/** A gift is worth something, but nobody has sold it. */
const IS_SOLD =
  "OrderType IS NULL OR OrderType NOT IN (SELECT VouTypeID FROM bfrdOwnerVou WHERE VouTypeCode = 'GIFTORDER')";
const isOfToday = (start: string): string =>
  `${start}StatusID = 'A' AND ${start}Date >= ?1 AND _IsUploaded IS NOT 1 AND (_OwnerID IS NULL OR _OwnerID = ?2)`;

type OfToday = [today: string, ownerId: number];
const GOODS = sql<Omit<DayWork, 'payments'>, OfToday>`
  SELECT (SELECT TOTAL(InvoiceTotalVal) FROM bfruInvoiceHeader WHERE (${IS_SOLD}) AND ${isOfToday('Invoice')}) AS sold,
    (SELECT TOTAL(ReturnTotalVal) FROM bfruReturnHeader WHERE ${isOfToday('Return')}) AS returned`;
const PAYMENTS = sql<ReceiptDetail, OfToday>`
  SELECT d.* FROM bfruReceiptDetail d JOIN (SELECT * FROM bfruReceiptHeader WHERE ${isOfToday('Receipt')}) h
    ON h.ReceiptType = d.ReceiptType AND h.ReceiptNumber = d.ReceiptNumber`;

/** After a download: the work of today that the company has not received. */
export async function countDayAfterSync({ core }: App, tx: Transaction): Promise<void> {
  const ofToday: OfToday = [toDateTolkaString(core.getDate()), core.getIntSetting('ownerId', 0)];
  const goods = (await tx.getRecord(GOODS, ...ofToday))!;
  await countWork(tx, { ...goods, payments: await tx.getData(PAYMENTS, ...ofToday) });
}

/** A counter that the company has not sent begins here. */
export async function addToCounter(tx: Transaction, DashboardKey: string, value: number): Promise<void> {
  if ((await tx.executeSql(ADD.text, [value, DashboardKey])) > 0) return;
  await tx.insertData({
    bfrdDashboard: [{ DashboardKey, DashboardValue: String(value), DashboardValueType: 'float' }],
  });
}
