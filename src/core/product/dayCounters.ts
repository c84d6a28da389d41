/** The counters of the day, week, month and year, which home and the reports show. Those of single customers are left alone. */
import { sumOf } from '../../base/arrays.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { ReceiptDetail } from '../../data/tables/receipts.ts';
import { type DocumentName, type Posting, sourceIn } from './posting.ts';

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

type Documents = Partial<Record<'invoice' | 'return' | 'receipt', DocumentName>>;

/** Each document posts its own part, since the company may receive them one by one. */
export function dayWork(
  date: string,
  { invoice, receipt, return: returned }: Documents,
  work: Partial<DayWork>,
): Posting[] {
  const { payments = [], returned: back = 0, sold = 0 } = work;
  const nothing: DayWork = { sold: 0, returned: 0, payments: [] };
  const counted = (table: string, vou: DocumentName | undefined, part: Partial<DayWork>): Posting[] =>
    Object.entries(vou ? countersOf({ ...nothing, ...part }) : {}).map(([DashboardKey, DashboardValue]) => ({
      source: sourceIn(table)(vou!),
      ...{ table: 'bfrdDashboard', key: { DashboardKey, CustomerID: null } },
      add: { DashboardValue },
      otherwise: { DashboardValue: '0', DashboardValueType: 'float' },
      day: date.slice(0, 8),
    }));
  return [
    ...counted('bfruInvoiceHeader', invoice, { sold }),
    ...counted('bfruReturnHeader', returned, { returned: back }),
    ...counted('bfruReceiptHeader', receipt, { payments }),
  ];
}

/** A counter that the company has not sent begins here. */
export async function addToCounter(tx: Transaction, DashboardKey: string, value: number): Promise<void> {
  if ((await tx.executeSql(ADD.text, [value, DashboardKey])) > 0) return;
  await tx.insertData({
    bfrdDashboard: [{ DashboardKey, DashboardValue: String(value), DashboardValueType: 'float' }],
  });
}
