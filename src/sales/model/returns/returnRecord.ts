/**
 * How much the salesman may take back of goods that the company limits: an amount, or a share of what he sells, for each day, week
 * and month. The company counts up to the last download, the device from then on.
 */
import { getDateMonth, getDateWeek, toToday, toTolkaDate, toTolkaString } from '../../../base/dates.ts';
import { exact } from '../../../core/utils/numbers.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type { ItemGroupLimitation } from '../../../data/tables/customerItems.ts';

export interface Amount {
  date: string;
  value: number;
}

export interface ReturnRecord {
  limits: readonly ItemGroupLimitation[];
  /** Since the last download. */
  returned: readonly Amount[];
  requested: readonly Amount[];
  sold: readonly Amount[];
}

const LIMITS = sql<ItemGroupLimitation>`SELECT * FROM bfrdOwnerItemGroupLimitation ORDER BY Id`;

type Since = [lastSync: string];
const RETURNED = sql<Amount, Since>`
  SELECT d.ReturnDate AS date, SUM(d.ReturnItemTotalVal) AS value FROM bfruReturnDetail d
  JOIN bfruReturnHeader h ON h.ReturnNumber = d.ReturnNumber AND h.ReturnType = d.ReturnType
  WHERE h.ReturnStatusID = 'A' AND d.ReturnDate > ? AND d.IncludedInReturnLimitValidation = 1 GROUP BY d.ReturnDate`;
const REQUESTED = sql<Amount, Since>`
  SELECT d.ReturnRequestDate AS date, SUM(d.ReturnRequestItemTotalVal) AS value FROM bfruReturnRequestDetailV2 d
  JOIN bfruReturnRequestHeaderV2 h
    ON h.ReturnRequestNumber = d.ReturnRequestNumber AND h.ReturnRequestType = d.ReturnRequestType
  WHERE h.ReturnRequestStatusID IN ('A', 'Z') AND d.ReturnRequestDate > ? AND d.IncludedInReturnLimitValidation = 1
  GROUP BY d.ReturnRequestDate`;
const SOLD = sql<Amount, Since>`
  SELECT d.InvoiceDate AS date, SUM(d.InvoiceItemTotalVal) AS value FROM bfruInvoiceDetail d
  JOIN bfruInvoiceHeader h ON h.InvoiceNumber = d.InvoiceNumber AND h.InvoiceType = d.InvoiceType
  WHERE h.InvoiceStatusID = 'A' AND d.InvoiceDate > ? GROUP BY d.InvoiceDate`;

export async function readReturnRecord(tx: Transaction): Promise<ReturnRecord> {
  const lastSync = tx.getSetting('lastSync') ?? '';
  const [limits, returned, requested, sold] = await Promise.all([
    tx.getData(LIMITS),
    tx.getData(RETURNED, lastSync),
    tx.getData(REQUESTED, lastSync),
    tx.getData(SOLD, lastSync),
  ]);
  return { limits, returned, requested, sold };
}

/** Each period with its first day, and with the columns of a limit that tell of it. */
const periods = {
  Daily: {
    startOf: toToday,
    returned: 'ReturnDailyAmount',
    requested: 'ReturnRequestDailyAmount',
    sold: 'SalesDailyAmount',
    amount: 'ReturnLimitDailyAbsolute',
    share: 'ReturnLimitDailyPercent',
  },
  Weekly: {
    startOf: getDateWeek,
    returned: 'ReturnWeeklyAmount',
    requested: 'ReturnRequestWeeklyAmount',
    sold: 'SalesWeeklyAmount',
    amount: 'ReturnLimitWeeklyAbsolute',
    share: 'ReturnLimitWeeklyPercent',
  },
  Monthly: {
    startOf: getDateMonth,
    returned: 'ReturnMonthlyAmount',
    requested: 'ReturnRequestMonthlyAmount',
    sold: 'SalesMonthlyAmount',
    amount: 'ReturnLimitMonthlyAbsolute',
    share: 'ReturnLimitMonthlyPercent',
  },
} as const;
type Period = keyof typeof periods;

export interface Exceeded {
  limit: ItemGroupLimitation;
  period: Period;
  /** What may still come back. */
  left: number;
}

/** The first limit that goods of this value would break. */
export function exceededLimit(record: ReturnRecord, value: number, now: Date): Exceeded | undefined {
  const moment = toTolkaString(now);
  const active = record.limits.filter(
    ({ ItemGroupLimitationActiveFromDate: from, ItemGroupLimitationActiveToDate: to }) =>
      from <= moment && moment <= to,
  );
  for (const limit of active) {
    for (const period of Object.keys(periods) as Period[]) {
      const left = leftOf(limit, period, record, now);
      if (value > left) return { limit, period, left: Math.max(0, left) };
    }
  }
  return undefined;
}

/** What may still come back in a period. */
function leftOf(limit: ItemGroupLimitation, period: Period, record: ReturnRecord, now: Date): number {
  const columns = periods[period];
  const start = toTolkaString(columns.startOf(now));
  // What the company counted in an earlier period has no part in this one.
  const isCounted = toTolkaString(toTolkaDate(limit.LastDownloadDate) ?? new Date(0)) >= start;
  const sum = (counted: number, since: readonly Amount[]): number =>
    since
      .filter(({ date }) => date >= start)
      .reduce((total, one) => total + one.value, isCounted ? counted : 0);
  const back =
    sum(limit[columns.returned], record.returned) + sum(limit[columns.requested], record.requested);
  const amount = limit[columns.amount];
  const share = limit[columns.share];
  const most = [
    ...(amount === null ? [] : [amount]),
    ...(share === null ? [] : [share * sum(limit[columns.sold], record.sold)]),
  ];
  return exact(Math.min(Number.POSITIVE_INFINITY, ...most) - back);
}
