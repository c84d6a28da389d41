/*
 * Supplies the wording for handing over money in English, Arabic and French, in that order within
 * each entry. The screen's own labels are the default export, while the messages call adds the
 * questions and notices under their message codes. A code can have companions: '.more' holds the
 * explanation below the message, '.yes' and '.no' the words on its two answers. Placeholders are
 * filled by number and not by position, so a translation may put them in whatever order its
 * grammar needs.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * In a plural entry the forms are separated by '|' and '#' marks where the number appears. English
 * and French have two forms and Arabic five, of which the first two spell out one and two without
 * a figure.
 */
export default texts({
  transfer: ['Hand over money', 'تسليم نقد', "Remettre de l'argent"],
  payments: [
    '{0|1 payment|# payments}',
    '{0|دفعة|دفعتان|# دفعات|# دفعة|# دفعة}',
    '{0|# paiement|# paiements}',
  ],
  next: ['Next', 'التالي', 'Suivant'],
  nothing: ['Nothing', 'لا شيء', 'Rien'],
  handOver: ['Hand over', 'تسليم', 'Remettre'],
  noteAndReference: ['Note, reference', 'ملاحظة ومرجع', 'Note, référence'],
  draft: ['Print a draft', 'طباعة مسودة', 'Imprimer un brouillon'],
  due: ['due {0}', 'يستحق {0}', 'échéance {0}'],
});

// The meaning of {0} differs between codes, so the caller must pass arguments to suit each one. In
// ConfirmCashTransfer {0} is the money and {1} the person, while in CashTransferRejectionByRecMsg
// {0} is the person. The sender's closing notice starts with {1}, because the person is the
// subject there, yet the money is still argument 0.
messages({
  ZeroTransferredPayment: [
    'You hold no money to hand over',
    'لا يوجد معك نقد لتسليمه',
    "Vous n'avez pas d'argent à remettre",
  ],
  EnterAmount: [
    'Choose what you hand over first',
    'اختر أولًا ما تريد تسليمه',
    "Choisissez d'abord ce que vous remettez",
  ],
  ConfirmCashTransfer: ['Take {0} from {1}?', 'استلام {0} من {1}؟', 'Prendre {0} de {1} ?'],
  'ConfirmCashTransfer.more': [
    'Count it first: you answer for it from now on.',
    'عُدّ المبلغ أولًا: تصبح مسؤولًا عنه من الآن.',
    "Comptez d'abord : vous en répondez dès maintenant.",
  ],
  'ConfirmCashTransfer.yes': ['Accept', 'قبول', 'Accepter'],
  'ConfirmCashTransfer.no': ['Back', 'رجوع', 'Revenir'],
  RejectCashTransfer: ['Reject the money?', 'رفض المبلغ؟', "Refuser l'argent ?"],
  'RejectCashTransfer.more': [
    'The {0} stay with {1}.',
    'يبقى مبلغ {0} لدى {1}.',
    'Les {0} restent chez {1}.',
  ],
  'RejectCashTransfer.yes': ['Reject', 'رفض', 'Refuser'],
  'RejectCashTransfer.no': ['Back', 'رجوع', 'Revenir'],
  ExitCashTransfer: ['Cancel the transfer?', 'إلغاء التسليم؟', 'Annuler la remise ?'],
  'ExitCashTransfer.yes': ['Cancel it', 'إلغاء التسليم', "L'annuler"],
  'ExitCashTransfer.no': ['Keep it', 'الإبقاء عليه', 'La garder'],
  CashTransferWithdrawn: [
    'The transfer is cancelled: the money is yours',
    'تم إلغاء التسليم: بقي المبلغ لديك',
    "La remise est annulée : l'argent est à vous",
  ],
  CashTransferRejectionMsg: ['You have rejected the money', 'رفضت المبلغ', "Vous avez refusé l'argent"],
  CashTransferRejectionByRecMsg: [
    '{0} has not taken the money',
    'لم يأخذ {0} المبلغ',
    "{0} n'a pas pris l'argent",
  ],
  'CashTransferRejectionByRecMsg.more': [
    'You hold it as before.',
    'بقي لديك كما كان.',
    'Vous le gardez comme avant.',
  ],
  CashTransferCanceledByRecMsg: [
    '{0} has left the transfer',
    'غادر {0} عملية التسليم',
    '{0} a quitté la remise',
  ],
  'CashTransferCanceledByRecMsg.more': [
    'Nothing was handed over.',
    'لم يتم تسليم شيء.',
    "Rien n'a été remis.",
  ],
  CashTransferCanceledBySenMsg: [
    '{0} has cancelled the transfer',
    'ألغى {0} التسليم',
    '{0} a annulé la remise',
  ],
  'CashTransferCanceledBySenMsg.more': [
    'Give back whatever you have in your hand already.',
    'أعد ما استلمته منه إن وجد.',
    "Rendez ce qu'il vous a déjà donné.",
  ],
  CashTransferSenderInformativeMessage: ['{1} has taken {0}', 'استلم {1} {0}', '{1} a pris {0}'],
  'CashTransferSenderInformativeMessage.more': [
    'You do not answer for it any more.',
    'لم تعد مسؤولًا عنه.',
    "Vous n'en répondez plus.",
  ],
  CashTransferReceiverInformativeMessage: [
    'You have {0} from {1} now',
    'أصبح لديك {0} من {1}',
    'Vous avez maintenant {0} de {1}',
  ],
  'CashTransferReceiverInformativeMessage.more': [
    '{1} sees it on his phone.',
    'يرى {1} ذلك على هاتفه.',
    '{1} le voit sur son téléphone.',
  ],
});
