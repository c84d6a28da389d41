/*
 * Holds the words for paying, refunding and entering single payments, each as English, Arabic and
 * French in that order. Two calls to `messages` run when the module is loaded and their result is
 * dropped, so those texts are reached by key, while the labels are the default export and are
 * reached as its properties. Placeholders such as {0} are filled by position with what the caller
 * passes, so a change to their number or order has to be made in all three languages and where the
 * text is used.
 */
import { messages, texts } from '../../base/translations.ts';

// These concern the payment as a whole: which ways of paying go together, and whether there is
// enough cash. A key with a suffix belongs to the message before the dot: `.more` adds what to do
// about it, and `.yes` words the answer that agrees to its question. Such keys need quotes because
// of the dot, and many messages have none. A renamed message has to take its suffixed keys along.
// {0} is not the same kind of value everywhere: in `NotEnoughLOBCash` it names whose cash is
// short, while in `ExceedTotalSelectedInvoices` it is the amount that remains.
messages({
  MixPaymentTypeNotAllowed: [
    'This is paid in one way only',
    'يُسمح بطريقة دفع واحدة فقط',
    'Un seul mode de paiement est possible',
  ],
  'MixPaymentTypeNotAllowed.more': [
    'Take off the other payment first.',
    'أزل الدفعة الأخرى أولًا.',
    "Retirez d'abord l'autre paiement.",
  ],
  MixWithOnlinePaymentTypeNotAllowed: [
    'An online payment pays for everything, or nothing',
    'لا يمكن الجمع بين الدفع الإلكتروني وطريقة دفع أخرى',
    'Un paiement en ligne ne se combine avec aucun autre',
  ],
  'MixWithOnlinePaymentTypeNotAllowed.more': [
    'Take off the other payment first.',
    'أزل الدفعة الأخرى أولًا.',
    "Retirez d'abord l'autre paiement.",
  ],
  OneOnlinePaymentOnly: [
    'Only one online payment for each document',
    'يُسمح بعملية دفع إلكتروني واحدة فقط لكل مستند',
    'Un seul paiement en ligne par document',
  ],
  MixInDirectPaymentNotAllowed: [
    'This payment cannot be combined with another one',
    'لا يمكن جمع هذه الدفعة مع دفعة أخرى',
    'Ce paiement ne se combine avec aucun autre',
  ],
  InDirectPaymentNotAllowed: [
    'This has to be paid with money that arrives at once',
    'يجب الدفع بوسيلة يصل مبلغها فورًا',
    "Ceci se paie avec de l'argent qui arrive tout de suite",
  ],
  CustomerCanNotPayCheck: [
    'This customer does not pay by cheque',
    'لا يدفع هذا العميل بشيكات',
    'Ce client ne paie pas par chèque',
  ],

  PaymentIsTaken: [
    'The customer has paid {0} already. Keep it as an advance payment?',
    'دفع العميل {0} بالفعل. هل تريد حفظه كدفعة مقدمة؟',
    'Le client a déjà payé {0}. Les garder comme acompte ?',
  ],
  'PaymentIsTaken.yes': ['Keep it', 'حفظ كدفعة مقدمة', 'Garder'],
  PleasefilltheReceiptReference: [
    'Enter the number of the paper receipt',
    'أدخل رقم سند القبض الورقي',
    'Saisissez le numéro du reçu papier',
  ],
  NotEnoughCash: [
    'You do not hold enough cash to pay this out',
    'ليس لديك نقد كافٍ لدفع هذا المبلغ',
    "Vous n'avez pas assez d'espèces pour payer ce montant",
  ],
  NotEnoughLOBCash: [
    'You do not hold enough cash of {0} to pay this out',
    'ليس لديك نقد كافٍ من {0} لدفع هذا المبلغ',
    "Vous n'avez pas assez d'espèces de {0} pour payer ce montant",
  ],
  ExceedTotalSelectedInvoices: [
    'Only {0} is still to be paid',
    'المتبقي للدفع {0} فقط',
    'Il ne reste que {0} à payer',
  ],
});

/**
 * Several labels differ mainly in what they are given. `left` takes the amount that remains, but
 * `leftOf` takes what it remains of; `theRest` and `allOfIt` show an amount, while `filledIn` and
 * `all` stand alone. `amountIn` and `inCurrency` take a currency. `settled`, `kept` and `toPayOut`
 * are the three parts into which `settleRefund` divides a refund, so with 100 given back they may
 * stand beside 77, 23 and 0. A few languages share one spelling for two keys, as French does with
 * "Date" and "Total", so a text cannot be told from its wording alone.
 */
export default texts({
  payment: ['Payment', 'الدفع', 'Paiement'],
  refund: ['Refund', 'رد المبلغ', 'Remboursement'],
  total: ['Total', 'الإجمالي', 'Total'],
  toPay: ['To pay', 'المطلوب', 'À payer'],
  stillToPay: ['Still to pay', 'المتبقي', 'Reste à payer'],
  onCredit: ['On credit', 'على الحساب', 'À crédit'],
  paid: ['Paid', 'المدفوع', 'Payé'],
  tooMuch: ['Too much', 'زيادة', 'En trop'],
  change: ['Change', 'الباقي للعميل', 'Monnaie à rendre'],
  received: ['Received', 'المستلم', 'Reçu'],
  receivedInCash: ['Received in cash', 'المستلم نقدًا', 'Reçu en espèces'],
  leftOf: ['Left of {0}', 'المتبقي من {0}', 'Reste sur {0}'],
  waysToPay: ['Ways to pay', 'طرق الدفع', 'Moyens de paiement'],
  allowance: ['Allowance', 'السماح', 'Geste commercial'],
  creditAfter: ['Credit left', 'الائتمان المتاح', 'Crédit restant'],
  salesmanCreditAfter: ['Your credit left', 'ائتمانك المتاح', 'Votre crédit restant'],
  theRest: ['The rest: {0}', 'الباقي: {0}', 'Le reste : {0}'],
  filledIn: ['the rest', 'الباقي', 'le reste'],
  balance: ['{0} in advance', 'رصيد {0}', '{0} en acompte'],
  onBooks: ['{0} to spend', 'المتاح {0}', '{0} disponibles'],
  isAsked: [
    'Not known yet whether {0} was paid',
    'لم يتأكد بعد دفع {0}',
    'On ne sait pas encore si {0} a été payé',
  ],
  isTaken: ['The customer has paid {0} already', 'دفع العميل {0} بالفعل', 'Le client a déjà payé {0}'],
  giveBack: ['Give it back to him', 'إعادة المبلغ إليه', 'Le lui rendre'],
  keepIt: ['Keep it as an advance payment', 'حفظه كدفعة مقدمة', 'Le garder comme acompte'],
  left: ['{0} left', 'المتبقي {0}', 'Reste {0}'],
  points: ['worth {0}', 'بقيمة {0}', "d'une valeur de {0}"],
  returned: ['Returned', 'المرتجع', 'Retourné'],
  settled: ['Settles invoices', 'تسوية فواتير', 'Règle des factures'],
  kept: ['Kept as an advance payment', 'يُحفظ كدفعة مقدمة', 'Gardé comme acompte'],
  paidOut: ['Paid out', 'المدفوع للعميل', 'Remboursé'],
  toPayOut: ['To pay out', 'المطلوب دفعه للعميل', 'À rembourser'],
  stillToPayOut: ['Still to pay out', 'المتبقي دفعه للعميل', 'Reste à rembourser'],
  nothingToPay: ['Nothing to pay out', 'لا شيء يُدفع للعميل', 'Rien à rembourser'],
  nothingToPayHint: [
    'The company settles this return with what the customer owes or pays later.',
    'تُسوّى قيمة المرتجع مع ما على العميل الآن أو لاحقًا.',
    'La valeur du retour est réglée avec ce que le client doit ou paiera.',
  ],
  details: ['Receipt details', 'تفاصيل السند', 'Détails du reçu'],
  save: ['Save', 'حفظ', 'Valider'],
  none: ['No way to pay', 'لا توجد طرق دفع', 'Aucun mode de paiement'],
  noneHint: [
    'The company offers none for this document.',
    'لم تحدد الشركة طريقة دفع لهذا المستند.',
    "L'entreprise n'en propose pas pour ce document.",
  ],

  // The payments of one kind
  amount: ['Amount', 'المبلغ', 'Montant'],
  amountIn: ['Amount in {0}', 'المبلغ بـ {0}', 'Montant en {0}'],
  inCurrency: ['In {0}', 'بـ {0}', 'En {0}'],
  rate: ['Rate', 'سعر الصرف', 'Taux'],
  currency: ['Currency', 'العملة', 'Devise'],
  chequeNumber: ['Cheque number', 'رقم الشيك', 'Numéro du chèque'],
  cardNumber: ['Card number', 'رقم البطاقة', 'Numéro de carte'],
  paymentNumber: ['Payment number', 'رقم العملية', 'Numéro du paiement'],
  transferNumber: ['Transfer number', 'رقم الحوالة', 'Numéro du virement'],
  dueDate: ['Due date', 'تاريخ الاستحقاق', 'Échéance'],
  transferDate: ['Date', 'التاريخ', 'Date'],
  bank: ['Bank', 'البنك', 'Banque'],
  branch: ['Branch', 'الفرع', 'Agence'],
  depositBank: ['Paid in at', 'بنك الإيداع', 'Déposé à'],
  drawer: ['Signed by', 'صاحب الشيك', 'Signé par'],
  withCommission: ['With a commission of {0}', 'مع عمولة {0}', 'Avec {0} de commission'],
  chequeOwner: ['Name on the cheque', 'الاسم على الشيك', 'Titulaire du compte'],
  account: ['Account', 'الحساب', 'Compte'],
  cardType: ['Card', 'البطاقة', 'Carte'],
  cardExpiry: ['Expires', 'تاريخ الانتهاء', 'Expire le'],
  authorization: ['Authorisation code', 'رمز التفويض', "Code d'autorisation"],
  note: ['Note', 'ملاحظة', 'Note'],
  counts: ['Counts', 'محتسب', 'Pris en compte'],
  another: ['Another one', 'إضافة', 'En ajouter un'],
  remove: ['Remove', 'إزالة', 'Retirer'],
  all: ['All', 'الكل', 'Tout'],
  allOfIt: ['All of it: {0}', 'الكل: {0}', 'Tout : {0}'],
  done: ['Done', 'تم', 'Terminer'],
  customer: ['Customer', 'العميل', 'Client'],
});

// A placeholder with bars chooses a word form by its number, and # is that number: in
// `OverMaxChecksPeriod` 1 gives "1 day" and 30 gives "30 days". English and French list two forms,
// Arabic five, whose first two spell out one and two without #. Each language decides for itself
// whether it needs forms, so `InvalidCCNumber` has them in Arabic only. Limits are worded as
// inclusive, so a check that shows one has to let the limit itself pass. `DelayedChecksNotAllowed`
// and `TodayChecksNotAllowed` exclude each other: under both no date would do.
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
    'That is more than the customer may owe, cheques included: {0} left',
    'يتجاوز ذلك حد التزام العميل مع الشيكات. المتاح {0}',
    "C'est plus que le client ne peut devoir, chèques compris : il reste {0}",
  ],
  OverCheckLimit: [
    'The customer may pay at most {0} by cheque',
    'المتاح للعميل بالشيكات {0}',
    'Le client peut payer au plus {0} par chèque',
  ],

  PaymentIsMissing: ['{0} still to be paid', 'المتبقي للدفع {0}', 'Il reste {0} à payer'],
  'PaymentIsMissing.more': [
    'A cash invoice has to be paid in full.',
    'يجب سداد الفاتورة النقدية بالكامل.',
    'Une facture au comptant se paie en totalité.',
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
