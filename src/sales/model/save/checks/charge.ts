/** Last of all, when nothing else can stop the save, the customer pays on his terminal. He is charged once, however often it is tried. */
import { onlinePayments } from '../../../../ui/payment/online.ts';
import type { PaidLine } from '../../../../ui/payment/payment.ts';
import type { Check } from '../../asking.ts';
import { dueOf, voucherPayment } from '../../voucherPayment.ts';
import type { Draft } from '../saveVoucher.ts';

const isCharged: Check<Draft> = (draft) => {
  const payment = onlinePayments(voucherPayment(draft.voucher)).find(({ attempt }) => !attempt);
  return payment && { message: 'Loading', fetch: () => charge(draft, payment) };
};
export default isCharged;

async function charge({ app, rehearse, stamp, voucher }: Draft, payment: PaidLine): Promise<boolean> {
  const { invoice, receipt } = stamp.numbers;
  if (!invoice || !receipt || !(await rehearse())) return false;
  const taken = await app.sales.takePayment({
    PaymentType: payment.PaymentTypeID,
    CustomerID: voucher.terms.CustomerID,
    paymentAmount: payment.Value,
    transactionAmount: dueOf(voucher),
    transactionDate: stamp.date,
    invoice,
    receipt,
  });
  if (!taken) return false;
  const { id: attempt, reply } = taken;
  const charged = { ...payment, attempt, ...(reply !== null && { MomknPaymentInfo: reply }) };
  const others = (voucher.header.payments ?? []).filter(
    (line) => line.PaymentTypeID !== payment.PaymentTypeID,
  );
  voucher.change({ payments: [...others, charged] });
  return true;
}
