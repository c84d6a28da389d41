/** A wallet takes the money at once, not while the voucher is saved. */
import { readStamp } from '../../model/save/stamp.ts';
import { dueOf } from '../../model/voucherPayment.ts';
import type PaymentPage from '../pages/payment.ts';

export async function payByWallet(page: PaymentPage, PaymentType: number): Promise<void> {
  const { app, core, voucher } = page.screen;
  const payment = page.payments.find((line) => line.PaymentTypeID === PaymentType);
  if (!payment?.Value) return;
  const stamped = await readStamp(app, voucher);
  if (!stamped.ok) return core.showMessage(stamped.message);
  const { date, numbers } = stamped.stamp;
  const taken = await app.sales.takePayment({
    PaymentType,
    CustomerID: voucher.terms.CustomerID,
    paymentAmount: payment.Value,
    transactionAmount: dueOf(voucher),
    transactionDate: date,
    invoice: numbers.invoice!,
    receipt: numbers.receipt!,
  });
  const { id: attempt, reply } = taken ?? {};
  page.enter(PaymentType, attempt && reply ? [{ ...payment, attempt, MomknPaymentInfo: reply }] : []);
}
