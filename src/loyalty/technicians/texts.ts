/*
 * Holds the words of the technician list, its form and the dialog for moving a technician, each in
 * English, Arabic and French in this order. The default export goes to the views, which pass its
 * entries to `text`. The call of `messages` exports nothing: it registers its entries by name, and
 * controllers later give just that name, as in `refuse('invalidOperation')`. This module must
 * therefore have been loaded before such a message is shown. The bare import above runs the
 * messages of redemption for the same effect.
 */
import { messages, texts } from '../../base/translations.ts';
import '../redemption/messages.ts';

/**
 * The place in each array decides the language, so a translation must not change places.
 * `verified`, `isOld`, `pending` and `unverified` have to keep the names of the `Verification`
 * values, because the list looks them up as `texts[standing]`. `{0}` is filled in while drawing:
 * with the technician's name in `codeAsked` and `hasAgreed`, but with his present customer in
 * `confirms`.
 */
export default texts({
  title: ['Technicians', 'الفنيون', 'Techniciens'],
  technician: ['Technician', 'الفني', 'Technicien'],
  newOne: ['New technician', 'فني جديد', 'Nouveau technicien'],
  none: ['No technicians yet', 'لا يوجد فنيون بعد', 'Aucun technicien'],
  noneHint: [
    'Register those who work for this customer.',
    'سجّل من يعملون لدى هذا العميل.',
    'Inscrivez ceux qui travaillent pour ce client.',
  ],

  name: ['Name', 'الاسم', 'Nom'],
  mobile: ['Mobile number', 'رقم الجوال', 'Numéro de mobile'],
  identity: ['ID number', 'رقم الهوية', "Numéro d'identité"],
  type: ['Work', 'العمل', 'Métier'],
  isHold: ['On hold', 'موقوف', 'En suspens'],
  save: ['Save', 'حفظ', 'Enregistrer'],
  picture: ['Picture', 'الصورة', 'Photo'],
  pictureHint: ['Change or remove it', 'تغييرها أو إزالتها', 'La changer ou la retirer'],
  addPicture: ['Add a picture', 'إضافة صورة', 'Ajouter une photo'],
  takePicture: ['Take a picture', 'التقاط صورة', 'Prendre une photo'],
  choosePicture: ['Choose a picture', 'اختيار صورة', 'Choisir une photo'],
  viewPicture: ['Look at the picture', 'عرض الصورة', 'Voir la photo'],
  removePicture: ['Remove the picture', 'إزالة الصورة', 'Retirer la photo'],

  verified: ['Verified', 'موثّق', 'Vérifié'],
  isOld: ['Verified long ago', 'توثيق قديم', 'Vérifié il y a longtemps'],
  pending: ['To be confirmed', 'بانتظار التأكيد', 'À confirmer'],
  unverified: ['Not verified', 'غير موثّق', 'Non vérifié'],
  verify: ['Verify', 'توثيق', 'Vérifier'],
  withdraw: ['Withdraw verification', 'سحب التوثيق', 'Retirer la vérification'],
  offline: [
    'The loyalty service does not answer',
    'خدمة الولاء لا تستجيب',
    'Le service de fidélité ne répond pas',
  ],
  offlineHint: [
    'Who is verified is unknown for now.',
    'لا يُعرف الآن من تم توثيقه.',
    'On ne sait pas pour le moment qui est vérifié.',
  ],
  tryAgain: ['Try again', 'حاول مرة أخرى', 'Réessayer'],

  confirms: ['He works for {0} so far', 'يعمل حتى الآن لدى {0}', "Il travaille jusqu'ici pour {0}"],
  codeAsked: [
    '{0} was sent a code. If he wants to work here, he reads it to you.',
    'أُرسل رمز إلى {0}. إذا أراد العمل هنا فسيقرؤه لك.',
    "Un code a été envoyé à {0}. S'il veut travailler ici, il vous le lit.",
  ],
  hasAgreed: ['{0} agrees to work here.', 'وافق {0} على العمل هنا.', '{0} accepte de travailler ici.'],
  move: ['Move him here', 'نقله إلى هنا', 'Le faire venir ici'],
  again: ['Send a new code', 'إرسال رمز جديد', 'Envoyer un autre code'],
  transfer: ['Technician moves here', 'نقل الفني إلى هنا', 'Le technicien vient ici'],
});

// These names are used as plain strings elsewhere, so renaming one means changing its callers too.
// An entry ending in `.more` adds a second sentence to the message of the same name, and `.yes`
// words the button that confirms. The nine digits in `SAFillValidTecMobile.more` are the first
// digit of the country, given as `{0}`, and the eight that `internationalNumber` wants after it:
// 551110009 has nine, and a 0 typed before it is not counted. `CheckMobileNumber` is shown while
// waiting and is no failure.
messages({
  invalidOperation: ['The code could not be sent', 'تعذّر إرسال الرمز', "Le code n'a pas pu être envoyé"],
  'invalidOperation.more': [
    'Try again in a moment.',
    'حاول مرة أخرى بعد قليل.',
    'Réessayez dans un instant.',
  ],
  OwnerDataIssue: [
    'This device belongs to no salesman',
    'هذا الجهاز غير مخصص لمندوب',
    "Cet appareil n'est à aucun vendeur",
  ],
  'OwnerDataIssue.more': [
    'Synchronise, and try again.',
    'قم بالمزامنة ثم حاول مرة أخرى.',
    'Synchronisez, puis réessayez.',
  ],
  CheckMobileNumber: ['Checking the number', 'جارٍ التحقق من الرقم', 'Vérification du numéro'],
  SAFillValidTecMobile: ['This is no mobile number', 'هذا ليس رقم جوال', "Ce n'est pas un numéro de mobile"],
  'SAFillValidTecMobile.more': [
    'It begins with {0} and has nine digits.',
    'يبدأ بـ{0} ويتكون من تسعة أرقام.',
    'Il commence par {0} et a neuf chiffres.',
  ],
  PleaseFillTheTechName: ['What is his name?', 'ما اسمه؟', 'Quel est son nom ?'],
  PleaseFillTheTechType: ['What is his work?', 'ما عمله؟', 'Quel est son métier ?'],
  TechnicianIsActive: [
    'Another technician has this number',
    'هذا الرقم لفني آخر',
    'Un autre technicien a ce numéro',
  ],
  DifferentStatus: ['This has changed meanwhile', 'تغيّر هذا في الأثناء', 'Cela a changé entre-temps'],
  'DifferentStatus.more': ['Look at it again.', 'انظر إليه مرة أخرى.', 'Regardez à nouveau.'],
  WithdrawRequest: [
    'Withdraw the verification of {0}?',
    'هل تسحب توثيق {0}؟',
    'Retirer la vérification de {0} ?',
  ],
  'WithdrawRequest.more': ['His mobile number is {1}.', 'رقم جواله {1}.', 'Son numéro de mobile est le {1}.'],
  'WithdrawRequest.yes': ['Withdraw', 'سحب التوثيق', 'Retirer'],
});
