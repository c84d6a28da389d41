/** What a return has paid of the customer's open invoices he owes no longer, and what is left of it he can pay with. */
import { advanceNoteRows } from '../../../../core/product/advanceNotes.ts';
import { payInvoices } from '../../../../core/product/money.ts';
import { settlementOf } from '../../voucherPayment.ts';
import type { CommitStep } from '../saveVoucher.ts';

const settleReturn: CommitStep = async (tx, save, { stamp, voucher }) => {
  const settlement = settlementOf(voucher);
  const document = stamp.numbers.return;
  if (!settlement || !document) return;
  await payInvoices(
    tx,
    settlement.invoices.map(({ allowance, InvoiceSettleVal, ...invoice }) => ({
      ...invoice,
      InvoiceTotalPaidVal: InvoiceSettleVal + allowance,
    })),
  );
  if (settlement.kept === 0) return;
  const vou = await save.takeNumberAlong('ADVANCENOTE');
  const { CustomerID } = voucher.terms;
  await save.insertData(advanceNoteRows(stamp, vou, { CustomerID, value: settlement.kept, document }));
};
export default settleReturn;
