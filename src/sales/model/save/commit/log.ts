/** The log of the day tells of each document. */
import { settlementOf, voucherPayment } from '../../voucherPayment.ts';
import type { CommitStep } from '../saveVoucher.ts';

/**
 * One save can make several documents, so each number in the stamp is looked at by itself, and a
 * document without a number is not logged.
 */
const logDocuments: CommitStep = async (tx, save, { app, voucher, stamp }) => {
  const { distribution, invoice, order, receipt, return: returned } = stamp.numbers;
  const { InvoiceItemTotalVal: total, OrderItemTotalVal, ReturnItemTotalVal } = voucher.totals;
  const { date } = stamp;
  if (invoice) {
    const { VouTypeID, VouNumber } = invoice;
    // The method is called apart from app.action and so gets no this. Both methods must take the
    // same arguments in the same order.
    const log = voucher.kind.isGiftIssue ? app.action.onConfirmGiftIssue : app.action.onConfirmInvoice;
    await save.demand(log(tx, total, VouTypeID, VouNumber, date, true));
  }
  if (returned) {
    const { VouTypeID, VouNumber } = returned;
    const { onConfirmReturn, onConfirmReturnRequest } = app.action;
    // The two calls differ in order: a request takes type and number before the total, a return
    // takes the total first.
    await save.demand(
      voucher.kind.isReturnRequest
        ? onConfirmReturnRequest(tx, VouTypeID, VouNumber, ReturnItemTotalVal, date, true)
        : onConfirmReturn(tx, ReturnItemTotalVal, VouTypeID, VouNumber, date, true),
    );
  }
  if (order) {
    const { VouTypeID, VouNumber } = order;
    await save.demand(
      app.action.onConfirmOrderTaking(tx, OrderItemTotalVal, VouTypeID, VouNumber, date, !stamp.edited),
    );
  }
  if (distribution) {
    const { VouTypeID, VouNumber } = distribution;
    const log = voucher.kind.isSalesOut
      ? app.action.onConfirmSalesOut
      : app.action.onConfirmMerchDistribution;
    // Here the number comes before the type, unlike in the other calls. The last argument is false
    // for an edited document.
    await save.demand(log(tx, VouNumber, VouTypeID, date, !stamp.edited));
  }
  if (receipt) {
    const { InvoicePaymentVal } = voucherPayment(voucher);
    // With a settlement the payment is logged with its sign turned: 50 becomes -50.
    const paid = settlementOf(voucher) ? -InvoicePaymentVal : InvoicePaymentVal;
    const { VouTypeID, VouNumber } = receipt;
    await save.demand(app.action.onConfirmPayment(tx, paid, VouTypeID, VouNumber, date, true));
  }
};
export default logDocuments;
