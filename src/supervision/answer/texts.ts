/*
 * Gives the wording for answering request codes, in English, Arabic and French, in that order in
 * every entry. The default export is handed over as a value, as in `screen.text(texts.code)`,
 * while the second block is found by its key, as in `showMessage('ACAlreadyApproved')`. The result
 * of `messages` is not used here, so that block works through the call itself, which runs when
 * this module is loaded. `decide` relies on such keys without importing these texts.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * Numbers come in already written, so a translation may move `{0}` and `{1}` but not swap their
 * meaning. `rangeText` picks the entry: limits 1 and 500 give `range` with 1 as `{0}` and 500 as
 * `{1}`, a minimum of 0 gives `upTo` with 500, and a maximum of 0 or none gives `from`.
 */
export default texts({
  byPhone: ['No network needed', 'لا حاجة إلى شبكة', 'Sans réseau'],
  byPhoneHint: [
    'He reads you the code on his screen, and you read him the answer.',
    'يقرأ عليك المندوب الرمز الظاهر على شاشته، وتقرأ عليه الرد.',
    'Il vous dicte le code de son écran, et vous lui dictez la réponse.',
  ],
  code: ['The code that he reads to you', 'الرمز الذي يقرأه عليك', "Le code qu'il vous dicte"],
  check: ['Show what he asks', 'إظهار ما يطلبه', "Voir ce qu'il demande"],
  next: ['Next code', 'الرمز التالي', 'Code suivant'],
  readOut: ['To allow it, read this to {0}', 'للموافقة اقرأ هذا على {0}', 'Pour accepter, dictez ceci à {0}'],

  // What he may do at most
  value: ['You allow', 'توافق على', 'Vous acceptez'],
  range: ['{0} to {1}', 'من {0} إلى {1}', 'De {0} à {1}'],
  upTo: ['Up to {0}', 'حتى {0}', "Jusqu'à {0}"],
  from: ['From {0}', 'ابتداءً من {0}', 'À partir de {0}'],

  reject: ['Refuse', 'رفض', 'Refuser'],
  confirm: ['Allow', 'موافقة', 'Accepter'],
});

// Keys must match the callers letter for letter, so `InvalidACPrivielge` and `ACAlredyCanceled`
// stay spelled as `readCode` and `decide` spell them. The endings `.more`, `.yes` and `.no` belong
// to the key before them. For both questions of `decide`, `{0}` is the salesman and `{1}` the
// operation. `ACRequestOfYesterday` comes up when a code fails today but can be read with the
// rules of the day before.
messages({
  accessCardGeneration: ['Answer a code', 'الرد على رمز', 'Répondre à un code'],
  'Ac Parameters': ['Up to where you allow it', 'إلى أي حد توافق', "Jusqu'où vous acceptez"],

  EnterACKey: ['Type the code first', 'أدخل الرمز أولًا', "Saisissez d'abord le code"],
  InvalidACTrans: ['This code is not known', 'هذا الرمز غير معروف', 'Ce code est inconnu'],
  'InvalidACTrans.more': [
    'Let him read it once more, group by group.',
    'اطلب منه أن يقرأه مرة أخرى، مجموعة بعد مجموعة.',
    'Faites-le dicter encore une fois, groupe par groupe.',
  ],
  ACRequestOfYesterday: ["This is yesterday's code", 'هذا رمز يوم أمس', "C'est un code d'hier"],
  'ACRequestOfYesterday.more': [
    'His device shows another one now: that is the one you need.',
    'يظهر الآن على جهازه رمز آخر، وهو الذي تحتاجه.',
    "Son appareil en affiche un autre maintenant : c'est celui qu'il vous faut.",
  ],
  ACCodesNotSetUp: [
    'Your company has not set up its codes',
    'لم تُعدّ شركتك رموز الموافقة بعد',
    "Votre entreprise n'a pas défini ses codes",
  ],
  InvalidACPrivielge: [
    'You may not allow this',
    'لا تملك صلاحية الموافقة على ذلك',
    "Vous n'avez pas le droit de l'accepter",
  ],
  'InvalidACPrivielge.more': [
    'Your company leaves it to another supervisor.',
    'تركت شركتك ذلك لمشرف آخر.',
    'Votre entreprise le réserve à un autre superviseur.',
  ],
  InvalidSupervisorOwner: [
    'This is none of your salesmen',
    'هذا المندوب ليس من فريقك',
    "Ce vendeur n'est pas de votre équipe",
  ],
  InvalidACParam: [
    'You cannot allow this value',
    'لا يمكنك الموافقة على هذه القيمة',
    'Vous ne pouvez pas accepter cette valeur',
  ],
  PleaseEnterTheACParamsValueFirst: [
    'Say first up to where you allow it',
    'حدّد أولًا القيمة التي توافق عليها',
    "Indiquez d'abord jusqu'où vous acceptez",
  ],
  GenerateKeyFirst: [
    'There is no answer code for it',
    'لا يوجد رمز رد عليه',
    "Il n'y a pas de code de réponse",
  ],
  'GenerateKeyFirst.more': [
    'Your company has not given you a key yet. Synchronise, or ask for one.',
    'لم تمنحك شركتك مفتاحًا بعد. أجرِ المزامنة أو اطلب مفتاحًا.',
    'Votre entreprise ne vous a pas encore donné de clé. Synchronisez, ou demandez-en une.',
  ],

  ConfirmSendKey: ['Allow it?', 'هل توافق؟', 'Accepter ?'],
  'ConfirmSendKey.more': ['{0}: {1}', '{0}: {1}', '{0} : {1}'],
  'ConfirmSendKey.yes': ['Allow', 'موافقة', 'Accepter'],
  'ConfirmSendKey.no': ['Back', 'رجوع', 'Retour'],
  ConfirmRejectKey: ['Refuse it?', 'هل ترفض الطلب؟', 'Refuser ?'],
  'ConfirmRejectKey.more': ['{0}: {1}', '{0}: {1}', '{0} : {1}'],
  'ConfirmRejectKey.yes': ['Refuse', 'رفض', 'Refuser'],
  'ConfirmRejectKey.no': ['Back', 'رجوع', 'Retour'],

  ACAlreadyApproved: [
    'This has been allowed already',
    'سبقت الموافقة على هذا الطلب',
    'Cette demande est déjà acceptée',
  ],
  ACAlreadyRejected: ['This has been refused already', 'سبق رفض هذا الطلب', 'Cette demande est déjà refusée'],
  ACAlredyCanceled: ['He has taken it back', 'سحب المندوب طلبه', 'Il a retiré sa demande'],
});
