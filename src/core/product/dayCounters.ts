/** The counters of the day, week, month and year, which home and the reports show. Those of single customers are left alone. */
import { sumOf } from '../../base/arrays.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { ReceiptDetail } from '../../data/tables/receipts.ts';
import { round } from '../utils/numbers.ts';
import { type DocumentName, type Posting, type Source, sourceIn } from './posting.ts';

const ADD = sql<never, [value: number, key: string]>`
  UPDATE bfrdDashboard SET DashboardValue = CAST(COALESCE(DashboardValue, 0) AS NUMERIC) + ?
  WHERE DashboardKey = ? AND CustomerID IS NULL`;

/** Points, and what the customer has paid in advance: he gives nothing for them now. */
const SPENT: readonly number[] = [11, 69];

/** The money that has come in with these payments; what is paid out counts against it. */
export const moneyIn = (payments: readonly Pick<ReceiptDetail, 'PaymentType' | 'PaymentVal'>[]): number =>
  sumOf(payments, (one) => (SPENT.includes(one.PaymentType) ? 0 : one.PaymentVal));

/** What was sold, in how many invoices, and what was taken back and collected. */
export interface DayWork {
  sold: number;
  sales: number;
  returned: number;
  payments: readonly Pick<ReceiptDetail, 'PaymentType' | 'PaymentVal'>[];
}

export const countersOf = ({ payments, returned, sales, sold }: DayWork) => ({
  NumberOfSalesTrans: sales,
  TodaySales: sold,
  TodayReturn: returned,
  TodayTotalNetSales: sold - returned,
  TodayTotalCollection: moneyIn(payments),
});

type Documents = Partial<Record<'invoice' | 'return' | 'receipt', DocumentName>>;

const counter = (
  source: Source,
  date: string,
  DashboardKey: string,
  DashboardValue: number,
  CustomerID: number | null = null,
): Posting => ({
  source,
  table: 'bfrdDashboard',
  key: { DashboardKey, CustomerID },
  add: { DashboardValue },
  otherwise: { DashboardValue: '0', DashboardValueType: 'float' },
  day: date.slice(0, 8),
});

/** Each document posts its own part, since the company may receive them one by one. */
export function dayWork(
  date: string,
  { invoice, receipt, return: returned }: Documents,
  work: Partial<Omit<DayWork, 'sales'>>,
): Posting[] {
  const { payments = [], returned: back = 0, sold = 0 } = work;
  const nothing: DayWork = { sold: 0, sales: 0, returned: 0, payments: [] };
  const counted = (table: string, vou: DocumentName | undefined, part: Partial<DayWork>): Posting[] =>
    Object.entries(vou ? countersOf({ ...nothing, ...part }) : {}).map(([key, value]) =>
      counter(sourceIn(table)(vou!), date, key, value),
    );
  return [
    ...counted('bfruInvoiceHeader', invoice, { sold, sales: 1 }),
    ...counted('bfruReturnHeader', returned, { returned: back }),
    ...counted('bfruReceiptHeader', receipt, { payments }),
  ];
}

/** What salesmen hand to each other: money and goods. */
export type Transfer = `${'Cash' | 'Stock'}Transfer${'In' | 'Out'}`;

/** By its value in the base currency. */
export const dayTransfer = (date: string, source: Source, transfer: Transfer, value: number): Posting =>
  counter(source, date, transfer, value);

/** How many places for goods a customer has, and on how many of them there are some. What was found last today holds. */
export async function shelfCounters(
  tx: Transaction,
  date: string,
  tracking: DocumentName,
  CustomerID: number,
  { filled, places }: { filled: number; places: number },
): Promise<Posting[]> {
  const source = sourceIn('bfruLocationTrackHeader')(tracking);
  const { FilledQtyTodayAllCount = 0, FilledQtyTodayCount = 0 } = await readCounters(
    tx,
    ['FilledQtyTodayAllCount', 'FilledQtyTodayCount'],
    CustomerID,
  );
  const more = filled - FilledQtyTodayCount;
  return [
    counter(source, date, 'FilledQtyTodayCount', more, CustomerID),
    counter(source, date, 'FilledQtyTodayAllCount', places - FilledQtyTodayAllCount, CustomerID),
    counter(source, date, 'CustomerLocationsItemFilledCount', more),
  ];
}

export type Counter = { DashboardKey: string; Value: number };
const COUNTERS = sql<Counter, [keys: string]>`
  SELECT DashboardKey, TOTAL(DashboardValue) AS Value FROM bfrdDashboard
  WHERE DashboardKey IN (SELECT value FROM json_each(?)) GROUP BY DashboardKey`;
const COUNTERS_OF_CUSTOMER = sql<Counter, [customerId: number, keys: string]>`
  SELECT DashboardKey, TOTAL(DashboardValue) AS Value FROM bfrdDashboard
  WHERE CustomerID = ? AND DashboardKey IN (SELECT value FROM json_each(?)) GROUP BY DashboardKey`;

/**
 * Those of one customer, or of all together with the salesman's own. What the company does not send, and nothing has moved,
 * is missing.
 */
export async function readCounters<Key extends string>(
  tx: Transaction,
  keys: readonly Key[],
  customerId?: number,
): Promise<Partial<Record<Key, number>>> {
  const wanted = JSON.stringify(keys);
  const found = await (customerId === undefined
    ? tx.getData(COUNTERS, wanted)
    : tx.getData(COUNTERS_OF_CUSTOMER, customerId, wanted));
  return byKey(found);
}

/** Under their names. */
export const byKey = <Key extends string>(found: readonly Counter[]) =>
  Object.fromEntries(found.map(({ DashboardKey, Value }) => [DashboardKey, round(Value, 6)])) as Partial<
    Record<Key, number>
  >;

/** A counter that the company has not sent begins here. */
export async function addToCounter(tx: Transaction, DashboardKey: string, value: number): Promise<void> {
  if ((await tx.executeSql(ADD.text, [value, DashboardKey])) > 0) return;
  await tx.insertData({
    bfrdDashboard: [{ DashboardKey, DashboardValue: String(value), DashboardValueType: 'float' }],
  });
}
