/** In the end the salesman sees what the terminal has taken, and under which number. */
import { messages } from '../../../base/texts.ts';
import { onlinePayments } from '../../../ui/payment/online.ts';
import { voucherPayment } from '../../model/voucherPayment.ts';
import type { Follow } from '../save.ts';

messages({
  onlinePaymentSuccessful: ['{0} was paid', 'تم دفع {0}', '{0} ont été payés'],
  'onlinePaymentSuccessful.more': ['Payment number {1}', 'رقم العملية {1}', 'Paiement numéro {1}'],
  onlinePaymentNoResponse: [
    'The terminal has not confirmed {0}',
    'لم يؤكد جهاز الدفع مبلغ {0}',
    "Le terminal n'a pas confirmé {0}",
  ],
  'onlinePaymentNoResponse.more': [
    'The document is saved. It is asked again later.',
    'تم حفظ المستند وسيُعاد الاستعلام لاحقًا.',
    'Le document est enregistré. Il sera interrogé plus tard.',
  ],
});

const tellPayment: Follow = ({ app: { core, sales, utils }, voucher }) => {
  const [payment] = onlinePayments(voucherPayment(voucher));
  if (!payment) return undefined;
  const reply = sales.readPaymentReply(payment.PaymentTypeID, payment.MomknPaymentInfo);
  const amount = utils.moneyText(reply?.amount ?? payment.Value);
  return () =>
    reply
      ? core.showMessage('onlinePaymentSuccessful', [amount, reply.reference])
      : core.showMessage('onlinePaymentNoResponse', [amount]);
};
export default tellPayment;
