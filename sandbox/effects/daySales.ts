/** What was sold, taken back and collected today stands among the counters of the day. */
import { toDateTolkaString } from '../../src/base/dates.ts';
import { countersOf } from '../../src/core/product/dayCounters.ts';
import { round } from '../../src/core/utils/numbers.ts';
import type { Dashboard } from '../../src/data/tables/dashboard.ts';
import type { ReceiptDetail } from '../../src/data/tables/receipts.ts';
import { tableOf } from '../data.ts';
import { GIFT_ORDER } from '../demo/deliveries.ts';
import { DISCOUNT_NOTE, effect } from '../effect.ts';
import { CANCELLED, type Uploaded } from '../records.ts';

export default effect((data, { uploaded, now }) => {
  const today = toDateTolkaString(now);
  const madeToday = (table: string, start: string) =>
    uploaded(table).filter(
      (one) => String(one[`${start}Date`]).startsWith(today) && one[`${start}StatusID`] !== CANCELLED,
    );
  const totalOf = (documents: readonly Uploaded[], column: string): number =>
    documents.reduce((sum, one) => sum + Number(one[column]), 0);
  const receipts = new Set(madeToday('bfruReceiptHeader', 'Receipt').map((one) => one.ReceiptNumber));
  const counters: Record<string, number> = countersOf({
    sold: totalOf(
      madeToday('bfruInvoiceHeader', 'Invoice').filter(({ OrderType }) => OrderType !== GIFT_ORDER),
      'InvoiceTotalVal',
    ),
    returned: totalOf(
      madeToday('bfruReturnHeader', 'Return').filter(({ ReturnType }) => ReturnType !== DISCOUNT_NOTE),
      'ReturnTotalVal',
    ),
    payments: uploaded<ReceiptDetail>('bfruReceiptDetail').filter(({ ReceiptNumber }) =>
      receipts.has(ReceiptNumber),
    ),
  });
  for (const counter of tableOf<Dashboard>(data, 'bfrdDashboard')) {
    const value = counters[counter.DashboardKey];
    if (value !== undefined) counter.DashboardValue = String(round(value, 6));
  }
});
