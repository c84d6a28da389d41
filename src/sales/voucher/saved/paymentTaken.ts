/** In the end the salesman sees what a terminal or a gateway has taken, and under which number. */
import { messages } from '../../../base/translations.ts';
import { GEIDEA, GEIDEA_NEARPAY, HALA, TAMARA } from '../../../ui/payment/paymentKinds.ts';
import { onlinePayments } from '../../../ui/payment/paymentOf.ts';
import { voucherPayment } from '../../model/voucherPayment.ts';
import type { Follow } from '../save.ts';

/**
 * Each text stands in English, Arabic and French, in this order.
 */
const byCard = ['{0} was paid by card', 'تم دفع {0} بالبطاقة', '{0} ont été payés par carte'] as const;
/**
 * `{1}` is the second value that `tellPayment` passes, the reference; the amount is `{0}`.
 */
const numbered = ['Payment number {1}', 'رقم العملية {1}', 'Paiement numéro {1}'] as const;
const silent = [
  'The terminal has not confirmed {0}',
  'لم يؤكد جهاز الدفع مبلغ {0}',
  "Le terminal n'a pas confirmé {0}",
] as const;
const isAsked = [
  'The document is saved. It is asked again later.',
  'تم حفظ المستند وسيُعاد الاستعلام لاحقًا.',
  'Le document est enregistré. Il sera interrogé plus tard.',
] as const;

messages({
  halaPaymentSuccessfulMsg: ['{0} was paid with Hala', 'تم دفع {0} عبر هلا', '{0} ont été payés avec Hala'],
  'halaPaymentSuccessfulMsg.more': numbered,
  tamaraPaymentSuccessfulMsg: [
    '{0} was paid with Tamara',
    'تم دفع {0} عبر تمارا',
    '{0} ont été payés avec Tamara',
  ],
  'tamaraPaymentSuccessfulMsg.more': numbered,
  geideaPaymentSuccessfulMsg: byCard,
  'geideaPaymentSuccessfulMsg.more': numbered,
  geideaPaymentNoResponseMsg: silent,
  'geideaPaymentNoResponseMsg.more': isAsked,
  geideaNearpayPaymentSuccessfulMsg: byCard,
  'geideaNearpayPaymentSuccessfulMsg.more': numbered,
  geideaNearpayPaymentNoResponseMsg: silent,
  'geideaNearpayPaymentNoResponseMsg.more': isAsked,
});

/**
 * The first half of the message keys: `halaPayment` and `SuccessfulMsg` make
 * `halaPaymentSuccessfulMsg`. A further kind of payment needs its name here and its texts above.
 */
const names: Readonly<Record<number, string>> = {
  [HALA]: 'halaPayment',
  [TAMARA]: 'tamaraPayment',
  [GEIDEA]: 'geideaPayment',
  [GEIDEA_NEARPAY]: 'geideaNearpayPayment',
};

const tellPayment: Follow = ({ app: { core, sales, utils }, voucher }) => {
  // Just the first online payment of the voucher is told; without one there is no message.
  const [payment] = onlinePayments(voucherPayment(voucher));
  if (!payment) return undefined;
  const name = names[payment.PaymentTypeID];
  const reply = sales.readPaymentReply(payment.PaymentTypeID, payment.MomknPaymentInfo);
  // What the reply says was taken goes before what the voucher asked for. Without a reply, or
  // without an amount in it, the value of the payment is shown. An amount of 0 in the reply
  // counts, since `??` passes over null and undefined only.
  const amount = utils.moneyText(reply?.amount ?? payment.Value);
  // Only terminals may fall silent.
  return () =>
    payment.MomknPaymentInfo
      ? core.showMessage(`${name}SuccessfulMsg`, [amount, reply?.reference ?? ''])
      : core.showMessage(`${name}NoResponseMsg`, [amount]);
};
export default tellPayment;
