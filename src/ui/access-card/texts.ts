/*
 * Holds the words for asking a supervisor's approval, in English, Arabic and French. They come in
 * two kinds. The labels are the default export, and whoever draws the dialog imports them and
 * picks them by property. The messages are handed to `messages` while the module loads and are not
 * exported, so other code refers to them by their code alone.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * Each entry lists its languages in the same order: English, Arabic, French. An entry with two of
 * them swapped would still compile and show the wrong language. A placeholder such as {0} has to
 * stand in all three. `yourSupervisor` is written in lower case because it reads as a part of a
 * sentence, as in "read this to your supervisor".
 */
export default texts({
  readOut: [
    'To go on, read this to {0}',
    'للمتابعة اقرأ هذا الرمز على {0}',
    'Pour continuer, dictez ceci à {0}',
  ],
  yourSupervisor: ['your supervisor', 'مشرفك', 'votre superviseur'],
  cardsOnly: [
    'Only an access card can allow this',
    'لا يُسمح بذلك إلا ببطاقة موافقة',
    'Seule une carte peut le permettre',
  ],
  answer: [
    'The answer, or the code of a card',
    'رمز الرد أو رمز بطاقة',
    "La réponse, ou le code d'une carte",
  ],
  letters: ['Type letters', 'كتابة أحرف', 'Saisir des lettres'],
  scanCard: ['Scan a card', 'مسح بطاقة', 'Scanner une carte'],

  // The online request
  askOnline: ['Or ask online', 'أو أرسل الطلب عبر الإنترنت', 'Ou demander en ligne'],
  waits: ['Waiting for the answer', 'بانتظار الرد', 'En attente de la réponse'],
  waitsOffline: [
    'No network. Your request is kept',
    'لا يوجد اتصال، وطلبك محفوظ',
    'Pas de réseau. Votre demande est gardée',
  ],
  takeBack: ['Take back', 'سحب الطلب', 'Retirer'],
  offline: ['No network: please call', 'لا يوجد اتصال، اتصل هاتفيًا', 'Pas de réseau : appelez'],
  again: ['Try again', 'حاول مرة أخرى', 'Réessayer'],

  reasons: ['Reason', 'السبب', 'Motif'],
  otherReason: ['Another reason', 'سبب آخر', 'Un autre motif'],
});

// The keys are plain strings at the places that use them, such as `refuse('ACNotSetUp',
// config.ACTransCode)` in the dialog for reasons, so a renamed key has to be changed there as
// well. A key that ends in `.more` holds the longer explanation for the message of the same code.
// For ACNotSetUp only this longer text has the {0}, which asks for the operation's name.
messages({
  ConfirmingAC: ['Checking the code', 'جارٍ التحقق من الرمز', 'Vérification du code'],
  requestOnlineAc: ['Asking your supervisor', 'جارٍ إرسال الطلب إلى مشرفك', 'Envoi à votre superviseur'],
  cancelOnlineAc: ['Taking the request back', 'جارٍ سحب الطلب', 'Retrait de la demande'],

  ACNotSetUp: [
    'Your company has not set up this approval',
    'لم تُعدّ شركتك هذه الموافقة بعد',
    "Votre entreprise n'a pas prévu cette autorisation",
  ],
  'ACNotSetUp.more': [
    'Tell your supervisor its name: {0}.',
    'أخبر مشرفك باسمها: {0}.',
    'Donnez son nom à votre superviseur : {0}.',
  ],
  InvalidAC: ['This code does not fit', 'هذا الرمز غير صحيح', 'Ce code ne convient pas'],
  'InvalidAC.more': [
    'Compare it with your supervisor, group by group. It has to answer the code that you see here, and allow all that you need.',
    'قارنه مع مشرفك مجموعة بعد مجموعة. يجب أن يكون ردًا على الرمز الظاهر هنا، وأن يسمح بكل ما تحتاج.',
    "Comparez-le avec votre superviseur, groupe par groupe. Il doit répondre au code affiché ici et permettre tout ce qu'il vous faut.",
  ],
  ACOfYesterday: ["This is yesterday's code", 'هذا رمز يوم أمس', "C'est un code d'hier"],
  'ACOfYesterday.more': [
    'Read your supervisor the code that you see now, and you get a new answer.',
    'اقرأ لمشرفك الرمز الظاهر الآن لتحصل على رد جديد.',
    'Dictez à votre superviseur le code affiché maintenant : vous aurez une nouvelle réponse.',
  ],
  ACCardNotAllowed: [
    'This card does not allow it',
    'هذه البطاقة لا تسمح بذلك',
    'Cette carte ne le permet pas',
  ],
  ChooseReason: ['Choose a reason', 'اختر سببًا', 'Choisissez un motif'],
  OneReasonOnly: ['Only one reason is possible', 'يمكن اختيار سبب واحد فقط', 'Un seul motif est possible'],
  OnlineACReasonFirst: ['Choose a reason first', 'اختر سببًا أولًا', "Choisissez d'abord un motif"],
  'OnlineACReasonFirst.more': [
    'Your supervisor wants to know why before deciding.',
    'يريد مشرفك معرفة السبب قبل أن يقرر.',
    'Votre superviseur veut savoir pourquoi avant de décider.',
  ],
  RequestIsRejected: ['Your request was refused', 'رُفض طلبك', 'Votre demande a été refusée'],
});
