/** The log of the day tells of each document. */
import type { CommitStep } from '../saveVoucher.ts';

const logDocuments: CommitStep = async (tx, save, { app, voucher, stamp }) => {
  const { invoice, receipt } = stamp.numbers;
  const total = voucher.totals.InvoiceItemTotalVal;
  const { date } = stamp;
  if (invoice) {
    const { VouTypeID, VouNumber } = invoice;
    const log = voucher.kind.isGiftIssue ? app.action.onConfirmGiftIssue : app.action.onConfirmInvoice;
    await save.demand(log(tx, total, VouTypeID, VouNumber, date, true));
  }
  if (receipt) {
    await save.demand(
      app.action.onConfirmPayment(tx, total, receipt.VouTypeID, receipt.VouNumber, date, true),
    );
  }
};
export default logDocuments;
