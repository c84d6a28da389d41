/*
 * Hands the texts of the payment checks to `messages`, each under a code and in English, Arabic
 * and French, in that order. Nothing is exported: the texts are registered when the module is
 * loaded, so `lineChecks.ts` and `exchangeRate.ts` import it for that effect alone. A check
 * returns a code as `message` and the values for the placeholders as `params`; `{0}` stands for
 * the first of them and `{1}` for the second. A code must therefore be spelt the same in both
 * places, and a new order of `params` has to be followed in all three languages.
 */
import { messages } from '../../../base/translations.ts';

// The forms after a bar follow the number, with `#` in its place: a limit of 30 from `isSoon`
// reads "30 days", and 1 reads "1 day". Arabic lists five forms where English and French have two,
// and its forms for one and two are words without `#`. This needs a number in `params`; amounts
// and rates arrive as finished text and stand as a plain `{0}`. `CHNCRNCYRAT` also names the
// approval in `exchangeRate.ts`, so it cannot be renamed here alone. `needs` takes its code as any
// string, so the types do not catch a misspelt one.
messages({
  // One payment
  ZeroCashValue: ['Enter the amount', 'أدخل المبلغ', 'Saisissez le montant'],
  SelectCheckDate: [
    'When does the cheque fall due?',
    'ما تاريخ استحقاق الشيك؟',
    "Quelle est l'échéance du chèque ?",
  ],
  EmptyCheckNo: ['Enter the number of the cheque', 'أدخل رقم الشيك', 'Saisissez le numéro du chèque'],
  SelectBank: ['Choose the bank of the cheque', 'اختر بنك الشيك', 'Choisissez la banque du chèque'],
  SelectBankBranch: ['Choose the branch of the bank', 'اختر فرع البنك', "Choisissez l'agence de la banque"],
  SelectDeposit: ['Choose where the cheque is paid in', 'اختر بنك الإيداع', 'Choisissez la banque de dépôt'],
  SelectDrawer: ['Who signs the cheque?', 'من صاحب الشيك؟', 'Qui signe le chèque ?'],
  LessMinChecksAmount: ['A cheque is at least {0}', 'الحد الأدنى للشيك {0}', "Un chèque est d'au moins {0}"],
  OverMaxChecksAmount: [
    'A cheque may be {0} at most',
    'الحد الأقصى للشيك {0}',
    'Un chèque est de {0} au plus',
  ],
  OverMaxChecksPeriod: [
    'A cheque may be dated at most {0|# day|# days} ahead',
    'أقصى مدة لاستحقاق الشيك {0|يوم واحد|يومان|# أيام|# يومًا|# يوم}',
    'Un chèque peut être postdaté de {0|# jour|# jours} au plus',
  ],
  DelayedChecksNotAllowed: [
    'The cheque has to be dated today',
    'يجب أن يكون الشيك بتاريخ اليوم',
    "Le chèque doit être daté d'aujourd'hui",
  ],
  TodayChecksNotAllowed: [
    'The cheque has to be dated later than today',
    'يجب أن يكون الشيك بتاريخ لاحق',
    'Le chèque doit être postdaté',
  ],
  EmptyCardNo: ['Enter the number of the card', 'أدخل رقم البطاقة', 'Saisissez le numéro de la carte'],
  EmptyPaymentNo: ['Enter the number of the payment', 'أدخل رقم العملية', 'Saisissez le numéro du paiement'],
  EmptyTransferNo: [
    'Enter the number of the transfer',
    'أدخل رقم الحوالة',
    'Saisissez le numéro du virement',
  ],
  SelectBankAccount: [
    'Which account receives the money?',
    'اختر الحساب الذي يستلم المبلغ',
    "Quel compte reçoit l'argent ?",
  ],
  InvalidCCNumber: [
    'The card number has {0} digits at most',
    'رقم البطاقة لا يزيد على {0|رقم واحد|رقمين|# أرقام|# رقمًا|# رقم}',
    'Le numéro de carte a {0} chiffres au plus',
  ],
  SelectWTDate: [
    'When was the money transferred?',
    'ما تاريخ الحوالة؟',
    'Quand le virement a-t-il été fait ?',
  ],
  OverMaxDatewireTransfer: [
    'The transfer has to have been made already',
    'لا يمكن أن يكون تاريخ الحوالة في المستقبل',
    'Le virement doit déjà avoir été fait',
  ],

  // All of them
  RepeatCheckNumber: [
    'There are two cheques with the number {0}',
    'رقم الشيك {0} مكرر',
    'Deux chèques ont le numéro {0}',
  ],
  RepeatCardNumber: [
    'There are two payments with the card {0}',
    'رقم البطاقة {0} مكرر',
    'Deux paiements ont la carte {0}',
  ],
  RepeatNumber: [
    'There are two payments with the number {0}',
    'الرقم {0} مكرر',
    'Deux paiements ont le numéro {0}',
  ],
  OverMaxChecksPerReceipt: [
    'At most {0|# cheque|# cheques}',
    'الحد الأقصى لعدد الشيكات {0}',
    '{0|# chèque|# chèques} au plus',
  ],
  OverEngagementLimit: [
    'With these cheques the customer would owe too much: {0} left',
    'الشيكات تتجاوز حد الالتزام للعميل. المتاح {0}',
    'Avec ces chèques, le client devrait trop : il reste {0}',
  ],
  OverCheckLimit: [
    'The customer may pay at most {0} by cheque',
    'المتاح للعميل بالشيكات {0}',
    'Le client peut payer au plus {0} par chèque',
  ],

  // What is paid from a balance
  ExceedCustomerBalance: [
    'The customer has not paid that much in advance',
    'رصيد الدفعات المقدمة للعميل لا يكفي',
    'Les acomptes du client ne suffisent pas',
  ],
  PaymentExceedsCustomerPointBalance: [
    'The customer has points worth {0}',
    'قيمة نقاط العميل {0}',
    'Les points du client valent {0}',
  ],

  // The rate of a currency
  ChangeCurrencyRate: [
    'The rate is set by the company',
    'سعر الصرف تحدده الشركة',
    "Le taux de change est fixé par l'entreprise",
  ],
  ZeroExchangeRate: [
    'The rate cannot be 0',
    'لا يمكن أن يكون سعر الصرف 0',
    'Le taux de change ne peut pas être 0',
  ],
  OverMaximumIncreaseDecrease: [
    'The rate has to lie between {0} and {1}',
    'يجب أن يكون سعر الصرف بين {0} و{1}',
    'Le taux de change doit être entre {0} et {1}',
  ],
  CHNCRNCYRAT: [
    'Another rate needs an approval',
    'تغيير سعر الصرف يحتاج إلى موافقة',
    'Un autre taux de change demande une autorisation',
  ],
});
