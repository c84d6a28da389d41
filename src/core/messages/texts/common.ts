/** What many features say. Messages of one feature stand in its own texts. */
import { messages, type Translations } from '../../../base/translations.ts';

// Registers texts by name, each in English, Arabic and French, in that order. A message box shows
// the plain name as its heading and ".more" below it, unless a reason takes that place; ".yes" and
// ".no" caption its keys. Heading and ".more" share one list of parameters: `documentSaved` uses
// {0} above and {1} and {2} below, so its caller gives all three. A line break ends the heading,
// which puts the code of `InvalidBarcode` in the paragraph beneath. A form such as {0|# open
// invoice|# open invoices} picks its words by the count, while the Arabic there sets the bare
// number after a colon.
messages({
  Loading: ['Loading', 'جارٍ التحميل', 'Chargement'],
  LoadingItem: ['Loading', 'جارٍ التحميل', 'Chargement'],
  LoadingAC: ['One moment', 'لحظة من فضلك', 'Un instant'],

  NoResult: ['Nothing found', 'لم يتم العثور على شيء', 'Aucun résultat'],
  'NoResult.more': [
    'Search for a shorter text, or over a longer period.',
    'ابحث بجزء أقصر أو ضمن فترة أطول.',
    'Cherchez un texte plus court, ou sur une période plus longue.',
  ],
  MissingData: ['Something is missing here', 'هناك بيانات ناقصة', 'Il manque quelque chose ici'],

  NoPrivilegeOutOfRoute: [
    'This customer is not on your route today',
    'هذا العميل ليس ضمن خط سيرك اليوم',
    "Ce client n'est pas sur votre tournée du jour",
  ],
  'NoPrivilegeOutOfRoute.more': [
    'Your company wants nothing but his payments then.',
    'تسمح الشركة في هذه الحالة بتحصيل المدفوعات فقط.',
    "Votre entreprise n'accepte alors que ses paiements.",
  ],
  MustFillCustomerPreActivitySurvey: [
    'Fill in the survey of this customer first',
    'أكمل استبيان هذا العميل أولًا',
    "Remplissez d'abord l'enquête de ce client",
  ],

  documentSaved: ['Saved: {0}', 'تم الحفظ: {0}', 'Enregistré : {0}'],
  'documentSaved.more': ['{1} · {2}', '{1} · {2}', '{1} · {2}'],

  EXDOUTSTANDINV: [
    'The customer has {0|# open invoice|# open invoices}; at most {1} may be open',
    'لدى العميل فواتير مستحقة: {0}، والمسموح {1}',
    'Le client a {0|# facture ouverte|# factures ouvertes} ; le maximum est de {1}',
  ],

  positionUnknown: [
    'Your position could not be found',
    'تعذّر تحديد موقعك',
    "Votre position n'a pas été trouvée",
  ],
  'positionUnknown.more': [
    'Switch on location, step outside if you can, and try again.',
    'شغّل خدمة الموقع، واخرج إلى مكان مفتوح إن أمكن، ثم حاول مرة أخرى.',
    'Activez la localisation, sortez si possible, puis réessayez.',
  ],
  posDefinitionError: [
    'The counter customer is missing',
    'عميل نقطة البيع غير موجود',
    'Le client du comptoir manque',
  ],
  'posDefinitionError.more': [
    'Synchronise to get it. If it is still missing, tell your supervisor.',
    'أجرِ المزامنة للحصول عليه. إذا بقي غير موجود فأخبر مشرفك.',
    "Synchronisez pour l'obtenir. S'il manque toujours, prévenez votre superviseur.",
  ],
  workNotInApp: [
    'This app cannot do that yet',
    'لا يمكن إنجاز ذلك في التطبيق بعد',
    "L'application ne le permet pas encore",
  ],
  'workNotInApp.more': [
    'Do you want to go on without it?',
    'هل تريد المتابعة بدونه؟',
    'Voulez-vous continuer sans le faire ?',
  ],
  'workNotInApp.yes': ['Go on', 'متابعة', 'Continuer'],
  'workNotInApp.no': ['Stay', 'البقاء', 'Rester'],

  resetEnteredData: ['Enter all of it again?', 'إدخال كل شيء من جديد؟', 'Tout saisir de nouveau ?'],
  'resetEnteredData.more': [
    'What you have entered here is cleared.',
    'سيُمسح ما أدخلته هنا.',
    'Ce que vous avez saisi ici est effacé.',
  ],
  'resetEnteredData.yes': ['Start again', 'من البداية', 'Recommencer'],
  'resetEnteredData.no': ['Back', 'رجوع', 'Revenir'],

  notAtCustomer: ['Visit a customer first', 'ابدأ زيارة عميل أولًا', "Commencez d'abord une visite"],
  Printing: ['Printing', 'جارٍ الطباعة', 'Impression'],
  InvalidPrint: [
    'The print could not be prepared',
    'تعذّر تجهيز الطباعة',
    "L'impression n'a pas pu être préparée",
  ],
  InvalidPrintData: ['There is nothing to print', 'لا يوجد ما يُطبع', "Il n'y a rien à imprimer"],
  invalidSelectedDate: [
    'The first day is after the last one',
    'تاريخ البداية بعد تاريخ النهاية',
    'La date de début est après la date de fin',
  ],
  InvalidBarcode: [
    'This code is not known here\n{0}',
    'هذا الرمز غير معروف هنا\n{0}',
    'Ce code est inconnu ici\n{0}',
  ],

  NoPrivilegeToAccess: [
    'You have no right to do this',
    'ليست لديك صلاحية لذلك',
    "Vous n'en avez pas le droit",
  ],
  'NoPrivilegeToAccess.more': [
    'If you need it for your work, ask your supervisor.',
    'إذا كنت تحتاج إليها في عملك، فاسأل مشرفك.',
    'Si votre travail le demande, parlez-en à votre superviseur.',
  ],
  VouNotFound: [
    'There is no number for this document',
    'لا يوجد رقم لهذا المستند',
    "Il n'y a pas de numéro pour ce document",
  ],
  'VouNotFound.more': [
    'Nothing was saved. Ask your company to set up its numbers, then synchronise.',
    'لم يُحفظ شيء. اطلب من شركتك إعداد أرقامه، ثم أجرِ المزامنة.',
    "Rien n'est enregistré. Demandez à votre entreprise de définir sa numérotation, puis synchronisez.",
  ],
  EnforceMinUnit: [
    '{0}: only whole packs are possible',
    '{0}: لا تُقبل إلا العبوات الكاملة',
    '{0} : seuls des emballages entiers sont possibles',
  ],

  // A code that is sent to the customer's phone: to confirm a document, or to pay for it.
  emptyCustomerMobileNumber: [
    'The customer has no mobile number',
    'لا يوجد رقم جوال للعميل',
    "Le client n'a pas de numéro de mobile",
  ],

  // What all screens with a map say.
  googleMapNotLoaded: [
    'The map could not be loaded',
    'تعذّر تحميل الخريطة',
    "La carte n'a pas pu être chargée",
  ],
  directionFailed: ['No directions were found', 'تعذّر إيجاد طريق', "Aucun itinéraire n'a été trouvé"],
  'directionFailed.more': [
    'Directions need a network. The map works without one.',
    'تحتاج الاتجاهات إلى شبكة، أما الخريطة فتعمل بدونها.',
    'Les itinéraires demandent un réseau. La carte fonctionne sans.',
  ],

  // What the general message box asks besides its answer.
  boxNote: ['Note', 'ملاحظة', 'Note'],
  boxReference: ['Reference number', 'الرقم المرجعي', 'Numéro de référence'],
  boxPicture: ['Take a picture', 'التقط صورة', 'Prendre une photo'],
  boxPictures: ['Pictures: {0}', 'الصور: {0}', 'Photos : {0}'],
  boxPrint: ['Print it', 'طباعة', 'Imprimer'],
  boxCopy: ['Copy for the office', 'نسخ لإرساله إلى المكتب', 'Copier pour le bureau'],
  boxCopied: ['Copied', 'تم النسخ', 'Copié'],

  voucherNotCleared: [
    '{0} is saved, but not cleared yet',
    'تم حفظ {0}، لكنه لم يُعتمد بعد',
    '{0} est enregistré, mais pas encore validé',
  ],
  'voucherNotCleared.more': [
    'Its e-invoice goes to the tax authority with the next one.',
    'تُرسل فاتورته الإلكترونية إلى هيئة الضرائب مع الفاتورة التالية.',
    "Sa facture électronique partira à l'administration fiscale avec la suivante.",
  ],
  noCustomer: ['There are no customers', 'لا يوجد عملاء', "Il n'y a pas de clients"],
});

// One question under three names. `UnsavedWork` asks it unless a screen has a better one.
const leave: Translations = [
  'Leave without saving?',
  'هل تريد الخروج دون حفظ؟',
  'Quitter sans enregistrer ?',
];
/**
 * Stands below the heading in all three questions about leaving, so a change of these words
 * reaches `cancelChanges`, `cancelInvoice` and `cancelOrder` together. A question that has to say
 * something else needs an array of its own under its ".more" name. It takes no parameters, and so
 * fits whatever the caller passes. The message box shows it only where `because` yields no reason,
 * since a reason comes first there.
 */
const isLost: Translations = [
  'What you have entered will be lost.',
  'سيُفقد ما أدخلته.',
  'Ce que vous avez saisi sera perdu.',
];
/**
 * Only the caption changes: the box still closes with the answer `yes`, which here means that the
 * entries are given up. `caption` finds this text before it falls back to the usual "Yes", but a
 * `yesText` in the config goes before both. In a box with just these two keys, this one comes last
 * and is drawn as the main one.
 */
const yes: Translations = ['Leave', 'خروج', 'Quitter'];
/**
 * This has to remain the harmless answer. `no` is the first of the keys in the message box, and
 * Escape closes with it whenever it is offered, so Escape means "Stay here" and keeps what was
 * entered. If the meanings of the two captions were swapped, Escape would leave the screen
 * instead, and callers would read both answers the wrong way round.
 */
const no: Translations = ['Stay here', 'البقاء هنا', 'Rester ici'];
// Comes after the four arrays because a `const` cannot be read before its own line has run. Asked
// with both keys, `cancelOrder` gives the heading "Leave without saving?", the line about the
// loss, then "Stay here" and "Leave". `totalHasChanged` takes the new total first and the former
// one second: 120 and 100 read "It comes to 120 now, not to 100". It has no captions of its own,
// so its keys keep the usual ones unless the config brings others.
messages({
  cancelChanges: leave,
  'cancelChanges.more': isLost,
  'cancelChanges.yes': yes,
  'cancelChanges.no': no,
  cancelInvoice: leave,
  'cancelInvoice.more': isLost,
  'cancelInvoice.yes': yes,
  'cancelInvoice.no': no,
  cancelOrder: leave,
  'cancelOrder.more': isLost,
  'cancelOrder.yes': yes,
  'cancelOrder.no': no,
  totalHasChanged: [
    'It comes to {0} now, not to {1}',
    'أصبح المجموع {0} بدلًا من {1}',
    'Le total est maintenant {0} au lieu de {1}',
  ],
  'totalHasChanged.more': [
    'New data have come meanwhile. Look at it again before you save.',
    'وصلت بيانات جديدة في هذه الأثناء. راجعه مرة أخرى قبل الحفظ.',
    "De nouvelles données sont arrivées entre-temps. Vérifiez avant d'enregistrer.",
  ],
});
