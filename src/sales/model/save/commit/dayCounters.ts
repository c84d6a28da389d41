/** What was sold, taken back and collected today, for home and the reports of the day. */
import { addToCounter, moneyIn } from '../../../../core/product/dayCounters.ts';
import type { ReceiptDetail } from '../../../../data/tables/receipts.ts';
import type { CommitStep } from '../saveVoucher.ts';

const count: CommitStep = async (tx, _, { rows, stamp, voucher }) => {
  const { kind, totals } = voucher;
  const TodaySales = stamp.numbers.invoice && !kind.isGiftDelivery ? totals.InvoiceItemTotalVal : 0;
  const TodayReturn = stamp.numbers.return && !kind.isReturnRequest ? totals.ReturnItemTotalVal : 0;
  const counters = {
    TodaySales,
    TodayReturn,
    TodayTotalNetSales: TodaySales - TodayReturn,
    TodayTotalCollection: moneyIn((rows.bfruReceiptDetail ?? []) as ReceiptDetail[]),
  };
  for (const [key, value] of Object.entries(counters)) if (value !== 0) await addToCounter(tx, key, value);
};
export default count;
