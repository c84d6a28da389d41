/** What the salesman has received he holds until he hands it over. */
import { addMoneyInHand } from '../../../../core/product/money.ts';
import type { ReceiptDetail } from '../../../../data/tables/receipts.ts';
import type { CommitStep } from '../saveVoucher.ts';

const takeCash: CommitStep = (tx, _, { rows }) =>
  addMoneyInHand(tx, (rows.bfruReceiptDetail ?? []) as ReceiptDetail[]);
export default takeCash;
