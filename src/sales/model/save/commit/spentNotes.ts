/** What a customer has paid in advance is there to be spent once. */
import { sql } from '../../../../data/sql.ts';
import type { ReceiptDetail } from '../../../../data/tables/receipts.ts';
import { ADVANCE_NOTE } from '../../../payment/paymentKinds.ts';
import type { CommitStep } from '../saveVoucher.ts';
import '../../../payment/entry/messages.ts';

const SPEND = sql<never, [customerId: number, number: string, value: number]>`
  UPDATE bfrdAdvanceNote SET AdvanceNoteRemainingVal = round(AdvanceNoteRemainingVal - ?3, 6)
  WHERE CustomerID = ?1 AND AdvanceNoteNumber = ?2 AND AdvanceNoteRemainingVal > ?3 - 0.0005`;

const spendNotes: CommitStep = async (tx, save, { rows, voucher }) => {
  const payments = (rows.bfruReceiptDetail ?? []) as ReceiptDetail[];
  for (const { PaymentNumber, PaymentType, PaymentVal } of payments) {
    if (PaymentType !== ADVANCE_NOTE) continue;
    const spent = [voucher.terms.CustomerID, PaymentNumber, PaymentVal];
    // Another voucher may have spent it meanwhile.
    if ((await tx.executeSql(SPEND.text, spent)) === 0) save.refuse('ExceedCustomerBalance');
  }
};
export default spendNotes;
