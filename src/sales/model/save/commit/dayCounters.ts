/** What was sold, taken back and collected today, for home and the reports of the day. */
import { countWork } from '../../../../core/product/dayCounters.ts';
import type { ReceiptDetail } from '../../../../data/tables/receipts.ts';
import type { CommitStep } from '../saveVoucher.ts';

const count: CommitStep = (tx, _, { rows, stamp, voucher: { kind, totals } }) =>
  countWork(tx, {
    sold: stamp.numbers.invoice && !kind.isGiftDelivery ? totals.InvoiceItemTotalVal : 0,
    returned: stamp.numbers.return && !kind.isReturnRequest ? totals.ReturnItemTotalVal : 0,
    payments: (rows.bfruReceiptDetail ?? []) as ReceiptDetail[],
  });
export default count;
