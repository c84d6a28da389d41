/*
 * Registers the texts that users read while money is taken electronically, given back or looked
 * for afterwards. Importing the module is enough: takePayment.ts does so for this effect alone and
 * then names a text by its key in showMessage. Each text is a list of English, Arabic and French,
 * in that order. Wordings that serve several keys stand first as constants, so that a payment at a
 * terminal and one on the phone itself are described alike.
 */
import { messages } from '../../base/translations.ts';

// What is said of a payment at a terminal, and of one on the phone itself.
const aborted = ['The payment was cancelled', 'أُلغيت عملية الدفع', 'Le paiement a été annulé'] as const;
/**
 * Shared by geideaPaymentFailedMsg and geideaNearpayPaymentDeclinedMsg. The keys do not run
 * parallel: geideaNearpayPaymentFailedMsg sounds like the first of them but carries the general
 * failure text instead. Check which constant a key has before using it.
 */
const declined = ['The card was declined', 'رُفضت البطاقة', 'La carte a été refusée'] as const;
/**
 * Goes with the declined card only, under the ".more" keys of those two messages. It promises that
 * no money was taken, so it must not be attached to an outcome that is still open, or a salesman
 * would take the same sum a second time.
 */
const notCharged = [
  'Nothing was charged. Try another card, or another way to pay.',
  'لم يُخصم أي مبلغ. جرّب بطاقة أخرى أو طريقة دفع أخرى.',
  "Rien n'a été débité. Essayez une autre carte ou un autre mode de paiement.",
] as const;
/**
 * For an end that is neither a cancelled payment nor a declined card. Its two keys have no ".more"
 * text, so nothing is said here about whether money was charged.
 */
const failed = ['The payment has failed', 'فشلت عملية الدفع', 'Le paiement a échoué'] as const;
/**
 * For a terminal or payment app that does not say how the payment ended. The promise that nobody
 * is charged twice rests on takePayment: saving again first runs findPayment, which asks about the
 * open attempt of this document, and a new one begins only once the earlier one is no longer in
 * doubt. Whoever changes that order makes this text untrue.
 */
const askedAgain = [
  'Save again to ask it once more. The customer is not charged twice.',
  'احفظ مرة أخرى لإعادة الاستعلام. لن يُخصم المبلغ مرتين.',
  'Enregistrez de nouveau pour le redemander. Le client ne sera pas débité deux fois.',
] as const;

// A key with ".more" holds the longer explanation to the message of the same name. Placeholders
// count the values given to showMessage from 0, and a translation may place them freely: for
// AdvanceNoteMomkn the values are the amount and the customer's name, and the English text begins
// with {1}. Keep their order in step with the callers: PaymentWasNotMade gets the amount, then the
// voucher number, so REC1 lands in {1}. Where an explanation is a bare placeholder, as in
// NearpayNotReady, the value is the whole text. WalletNotReached may say that nothing was charged
// because takePayment shows WalletIsSilent instead while an attempt for the document is open.
messages({
  GeideaRegisterationStatus: [
    'The terminal could not be registered: {0}',
    'تعذّر تسجيل جهاز الدفع: {0}',
    "Le terminal n'a pas pu être enregistré : {0}",
  ],
  GetNearpayTokenFalied: [
    'The company does not let this phone take cards now',
    'تعذّر الحصول على إذن الدفع من الشركة',
    "L'entreprise n'autorise pas ce téléphone à encaisser maintenant",
  ],
  deviceAlreadyLoggedIn: [
    'Another device is signed in to card payments',
    'جهاز آخر مسجّل الدخول إلى خدمة الدفع',
    'Un autre appareil est connecté au paiement par carte',
  ],
  GeideaNearpayLoginStatus: [
    'Signing in to card payments has failed',
    'تعذّر تسجيل الدخول إلى خدمة الدفع',
    'La connexion au paiement par carte a échoué',
  ],
  InvalidNearpaySession: [
    'Card payments do not accept this phone now',
    'خدمة الدفع بالبطاقات لا تقبل هذا الهاتف الآن',
    "Le paiement par carte n'accepte pas ce téléphone maintenant",
  ],
  'InvalidNearpaySession.more': [
    'Nothing was charged. Try again in a minute, or take another way to pay.',
    'لم يُخصم أي مبلغ. حاول مرة أخرى بعد دقيقة أو اختر طريقة دفع أخرى.',
    "Rien n'a été débité. Réessayez dans une minute, ou choisissez un autre moyen de paiement.",
  ],
  NearpayNotReady: [
    'This phone cannot take cards now',
    'لا يمكن لهذا الهاتف قبول البطاقات الآن',
    'Ce téléphone ne peut pas accepter de cartes maintenant',
  ],
  'NearpayNotReady.more': ['{0}', '{0}', '{0}'],
  BaseLineFailed: [
    'its system is not supported',
    'نظام الهاتف غير مدعوم',
    "son système n'est pas pris en charge",
  ],
  AppUpdateRequired: [
    'the payment app has to be updated',
    'يلزم تحديث تطبيق الدفع',
    "l'application de paiement est à mettre à jour",
  ],
  TerminalUpdating: ['the terminal is being updated', 'جارٍ تحديث جهاز الدفع', 'le terminal se met à jour'],
  TerminalReconciling: [
    'the terminal is settling its payments',
    'جارٍ تسوية جهاز الدفع',
    'le terminal fait sa télécollecte',
  ],
  NfcDisable: ['NFC is switched off', 'خاصية NFC متوقفة', 'NFC est désactivé'],
  NfcNotFound: ['it has no NFC', 'الهاتف لا يدعم NFC', "il n'a pas de NFC"],
  LocationMissing: ['location is switched off', 'خدمة الموقع متوقفة', 'la localisation est désactivée'],
  NoConnectivity: ['there is no network', 'لا يوجد اتصال بالشبكة', "il n'y a pas de réseau"],
  NotSecure: ['it is not safe enough', 'الهاتف غير آمن', "il n'est pas assez sûr"],
  DeveloperModeOn: ['developer mode is on', 'وضع المطور مفعّل', 'le mode développeur est activé'],
  LocationPermissionMissing: [
    'the payment app may not use the location',
    'لا يُسمح لتطبيق الدفع باستخدام الموقع',
    "l'application de paiement ne peut pas utiliser la position",
  ],

  // How a payment ended
  geideaPaymentAbortedMsg: aborted,
  geideaNearpayPaymentAbortedMsg: aborted,
  geideaPaymentFailedMsg: declined,
  'geideaPaymentFailedMsg.more': notCharged,
  geideaNearpayPaymentDeclinedMsg: declined,
  'geideaNearpayPaymentDeclinedMsg.more': notCharged,
  geideaPaymentNotExistMsg: [
    'The terminal knows of no payment',
    'لا توجد عملية دفع لدى الجهاز',
    'Le terminal ne connaît aucun paiement',
  ],
  geideaNearpayPaymentNotExistMsg: [
    'The payment app knows of no payment',
    'لا توجد عملية دفع في تطبيق الدفع',
    "L'application de paiement ne connaît aucun paiement",
  ],
  geideaPaymentOtherMsg: failed,
  geideaNearpayPaymentFailedMsg: failed,
  attemptsCheckGeideaPayment: [
    'The terminal does not say whether it was paid',
    'لم يؤكد جهاز الدفع العملية',
    'Le terminal ne dit pas si le paiement a eu lieu',
  ],
  'attemptsCheckGeideaPayment.more': askedAgain,
  attemptsCheckGeideaNearpayPayment: [
    'The payment app does not say whether it was paid',
    'لم يؤكد تطبيق الدفع العملية',
    "L'application de paiement ne dit pas si le paiement a eu lieu",
  ],
  'attemptsCheckGeideaNearpayPayment.more': askedAgain,

  // Nobody knows how it ended
  PaymentIsUnknown: [
    'Nobody knows yet whether {0} was paid',
    'لم يتأكد بعد دفع مبلغ {0}',
    'On ne sait pas encore si {0} a été payé',
  ],
  'PaymentIsUnknown.more': [
    'Try again in a moment. The customer is not charged twice.',
    'حاول مرة أخرى بعد لحظات. لن يُخصم المبلغ من العميل مرتين.',
    'Réessayez dans un instant. Le client ne sera pas débité deux fois.',
  ],
  CustomerIsPaying: [
    'Waiting for the customer to pay',
    'بانتظار دفع العميل',
    'En attente du paiement du client',
  ],
  WalletIsSilent: [
    'The wallet device has not answered',
    'لم يستجب جهاز المحفظة',
    "L'appareil du portefeuille n'a pas répondu",
  ],
  'WalletIsSilent.more': [
    'Try again: it is asked first whether the customer has paid.',
    'حاول مرة أخرى. سيتم التحقق أولًا من دفع العميل.',
    "Réessayez : on lui demande d'abord si le client a payé.",
  ],
  WalletNotReached: [
    'The wallet device cannot be reached',
    'تعذّر الاتصال بجهاز المحفظة',
    "L'appareil du portefeuille est injoignable",
  ],
  'WalletNotReached.more': [
    'Nothing was charged. Try again, or choose another way to pay.',
    'لم يُخصم أي مبلغ. حاول مرة أخرى أو اختر طريقة دفع أخرى.',
    "Rien n'a été débité. Réessayez ou choisissez un autre mode de paiement.",
  ],

  // Money of which no document tells
  PaymentWasNotMade: [
    '{0} on receipt {1} was not paid after all',
    'لم يُدفع مبلغ {0} في سند القبض {1}',
    "Les {0} du reçu {1} n'ont finalement pas été payés",
  ],
  'PaymentWasNotMade.more': [
    'The terminal took no money. Collect it from the customer, and tell the company.',
    'لم يستلم جهاز الدفع أي مبلغ. حصّله من العميل وأبلغ الشركة.',
    "Le terminal n'a rien encaissé. Encaissez-les auprès du client et prévenez l'entreprise.",
  ],
  PaymentGivenBack: [
    '{0} goes back to the customer',
    'سيُعاد مبلغ {0} إلى العميل',
    'Les {0} sont rendus au client',
  ],
  PaymentNotGivenBack: [
    '{0} cannot be given back',
    'لا يمكن إعادة مبلغ {0}',
    'Les {0} ne peuvent pas être rendus',
  ],
  'PaymentNotGivenBack.more': ['{1}', '{1}', '{1}'],
  RefundIsUnknown: [
    'Nobody knows yet whether {0} goes back to the customer',
    'لم يتأكد بعد أن مبلغ {0} سيُعاد إلى العميل',
    'On ne sait pas encore si les {0} sont rendus au client',
  ],
  'RefundIsUnknown.more': [
    'It is asked again by itself. What does not go back is kept as an advance payment.',
    'سيُعاد الاستعلام تلقائيًا. وما لا يُعاد يُحفظ كدفعة مقدمة.',
    "La question sera reposée d'elle-même. Ce qui n'est pas rendu est gardé comme acompte.",
  ],
  AdvanceNoteMomkn: [
    '{1} has paid {0} in advance',
    'المبلغ {0} محفوظ كدفعة مقدمة للعميل {1}',
    'Les {0} payés par {1} sont gardés comme acompte',
  ],
  'AdvanceNoteMomkn.more': [
    'It was paid on a terminal, and no document was saved for it. The customer can pay with it next time.',
    'دُفع المبلغ إلكترونيًا دون حفظ مستند. يمكن للعميل استخدامه في الدفع لاحقًا.',
    "Ils ont été payés sans qu'un document soit enregistré. Le client pourra s'en servir.",
  ],
});
