/** A wallet takes the money at once, not while the voucher is saved. */
import type { WaysToPay } from '../../../ui/payment/pages/WaysToPay.ts';
import { WALLET } from '../../../ui/payment/paymentKinds.ts';
import { readStamp } from '../../model/save/stamp.ts';
import { dueOf } from '../../model/voucherPayment.ts';
import type { InvoiceController } from '../InvoiceController.ts';

export async function payByWallet({ app, core, voucher }: InvoiceController, ways: WaysToPay): Promise<void> {
  const payment = ways.payments.find((line) => line.PaymentTypeID === WALLET);
  if (!payment?.Value) return;
  const stamped = await readStamp(app, voucher);
  if (!stamped.ok) return core.showMessage(stamped.message);
  const { date, numbers } = stamped.stamp;
  const taken = await app.sales.takePayment({
    PaymentType: WALLET,
    CustomerID: voucher.terms.CustomerID,
    paymentAmount: payment.Value,
    transactionAmount: dueOf(voucher),
    transactionDate: date,
    invoice: numbers.invoice!,
    receipt: numbers.receipt!,
  });
  const { id: attempt, reply } = taken ?? {};
  ways.enter(WALLET, attempt && reply ? [{ ...payment, attempt, MomknPaymentInfo: reply }] : []);
}
