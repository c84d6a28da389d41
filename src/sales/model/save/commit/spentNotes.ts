/** Another voucher may have spent meanwhile what the customer has paid in advance. */
import { spendNotes } from '../../../../core/product/money.ts';
import type { ReceiptDetail } from '../../../../data/tables/receipts.ts';
import '../../../../ui/payment/entry/messages.ts';
import type { CommitStep } from '../saveVoucher.ts';

const spend: CommitStep = async (tx, save, { rows, voucher }) => {
  const payments = (rows.bfruReceiptDetail ?? []) as ReceiptDetail[];
  if (!(await spendNotes(tx, voucher.terms.CustomerID, payments))) save.refuse('ExceedCustomerBalance');
};
export default spend;
