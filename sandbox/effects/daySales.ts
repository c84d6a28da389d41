/** What was sold, taken back and collected today stands among the counters of the day. */
import { toDateTolkaString } from '../../src/base/dates.ts';
import { moneyIn } from '../../src/core/product/dayCounters.ts';
import { round } from '../../src/core/utils/numbers.ts';
import type { Dashboard } from '../../src/data/tables/dashboard.ts';
import type { ReceiptDetail } from '../../src/data/tables/receipts.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';
import { CANCELLED } from '../records.ts';

export default effect((data, { uploaded, now }) => {
  const today = toDateTolkaString(now);
  const madeToday = (table: string, start: string) =>
    uploaded(table).filter(
      (one) => String(one[`${start}Date`]).startsWith(today) && one[`${start}StatusID`] !== CANCELLED,
    );
  const totalOf = (table: string, start: string): number =>
    madeToday(table, start).reduce((sum, one) => sum + Number(one[`${start}TotalVal`]), 0);
  const receipts = new Set(madeToday('bfruReceiptHeader', 'Receipt').map((one) => one.ReceiptNumber));
  const payments = uploaded<ReceiptDetail>('bfruReceiptDetail').filter((one) =>
    receipts.has(one.ReceiptNumber),
  );

  const TodaySales = totalOf('bfruInvoiceHeader', 'Invoice');
  const TodayReturn = totalOf('bfruReturnHeader', 'Return');
  const counters: Record<string, number> = {
    TodaySales,
    TodayReturn,
    TodayTotalNetSales: TodaySales - TodayReturn,
    TodayTotalCollection: moneyIn(payments),
  };
  for (const counter of tableOf<Dashboard>(data, 'bfrdDashboard')) {
    const value = counters[counter.DashboardKey];
    if (value !== undefined) counter.DashboardValue = String(round(value, 6));
  }
});
