/*
 * Holds the words of the equipment check in English, Arabic and French. The default export is what
 * the views and controllers import and hand to the screen to be put into the user's language. The
 * messages are not exported: they are registered when this module loads, and other code calls them
 * by name, as confirmAvailableQty does with 'InvalidAvailableQty'. A message therefore exists only
 * once something has imported this module.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The order in each entry is fixed: English, Arabic, French. A changed order would show the wrong
 * language without any error, as all three are plain strings. {0} stands for the first value that
 * is filled in. In `count` it also chooses a form by number, with # for the number itself: 1 gives
 * '1 piece of equipment' and 4 gives '4 pieces of equipment'. English and French have two forms
 * here. Arabic has five, the first for one and the second for two, and their order must be kept.
 */
export default texts({
  fixtureCheck: ['Equipment check', 'فحص التجهيزات', 'Contrôle des équipements'],
  customerFixtures: ['New here', 'تجهيزات جديدة هنا', 'Nouveau ici'],
  checked: ['Checked', 'تم فحصها', 'Contrôlés'],
  save: ['Save', 'حفظ', 'Valider'],
  scan: ['Scan a code', 'مسح رمز', 'Scanner un code'],
  more: ['Details', 'التفاصيل', 'Détails'],
  count: [
    '{0|1 piece of equipment|# pieces of equipment}',
    '{0|تجهيز واحد|تجهيزان|# تجهيزات|# تجهيزًا|# تجهيز}',
    '{0|1 équipement|# équipements}',
  ],

  none: ['No equipment is listed here', 'لا توجد تجهيزات مسجلة هنا', 'Aucun équipement enregistré ici'],
  noneHint: ['Add what you find.', 'أضف ما تجده.', 'Ajoutez ce que vous trouvez.'],
  add: ['Add equipment', 'إضافة تجهيز', 'Ajouter'],
  addAnother: ['Add', 'إضافة', 'Ajouter'],
  which: ['What did you find?', 'ماذا وجدت؟', "Qu'avez-vous trouvé ?"],
  whatIs: ['What is {0}?', 'ما هو {0}؟', "Qu'est-ce que {0} ?"],
  nothingNew: ['Nothing new yet', 'لا جديد بعد', "Rien de nouveau pour l'instant"],
  nothingNewHint: [
    'Scan it, or choose what it is.',
    'امسح رمزه أو اختر نوعه.',
    "Scannez-le, ou choisissez ce que c'est.",
  ],

  there: ['Found', 'الموجود', 'Trouvés'],
  used: ['In use', 'المستخدم', 'Utilisés'],
  usage: ['Use', 'الاستخدام', 'Utilisation'],
  status: ['Condition', 'الحالة', 'État'],
  note: ['Note', 'ملاحظة', 'Note'],
  pictures: ['Pictures', 'الصور', 'Photos'],
  received: ['Received', 'تاريخ الاستلام', 'Reçu le'],
  value: ['Value', 'القيمة', 'Valeur'],
  serial: ['Serial number', 'الرقم التسلسلي', 'Numéro de série'],
  serialOf: ['{0}: serial number', '{0}: الرقم التسلسلي', '{0} : numéro de série'],
  noSerial: ['No serial number yet', 'بلا رقم تسلسلي بعد', 'Numéro de série manquant'],
  oneMore: ['One more', 'واحد آخر', 'Un de plus'],
  remove: ['Remove', 'إزالة', 'Retirer'],

  notHere: ['Not here', 'غير موجود', 'Absent'],
  missing: ['Not found', 'لم يُعثر عليه', 'Introuvable'],
  missedBefore: ['Not found last time', 'لم يُعثر عليه آخر مرة', 'Introuvable la dernière fois'],
  ofOther: ['From another customer', 'من عميل آخر', "D'un autre client"],
  takeBack: ['Take back', 'استرجاع', 'Reprendre'],
  takenBack: ['Taken back', 'تم استرجاعها', 'Repris'],
  keepIt: ['It stays', 'يبقى هنا', 'Il reste'],
});

// A name must match the one in the calling code letter for letter, however it is spelled. The
// plain name holds the title, '.more' an explanation under it, and '.yes' and '.no' the two
// answers of a question. 'DeleteItem' is asked as a question by mayTakeBack and has all four,
// while 'DeleteFixItem' goes to an approval and has only its title. {0} comes from the parameters
// of the caller, there the name of the item. In 'UsedQtyExcdAvlblQty' it is a number, and Arabic
// repeats one form three times so that each of its five places is filled.
messages({
  ALLOWFIXCHK: [
    'Equipment checks at this customer are blocked',
    'فحص التجهيزات لدى هذا العميل موقوف',
    'Les contrôles des équipements chez ce client sont bloqués',
  ],
  CustomerNoteRestrictionFixture: [
    'A note about this customer blocks equipment checks',
    'ملاحظة عن هذا العميل توقف فحص التجهيزات',
    'Une note sur ce client bloque les contrôles des équipements',
  ],
  OwnerRestrictionFixture: [
    'Your company wants equipment checks approved',
    'شركتك تطلب موافقة على فحص التجهيزات',
    'Votre entreprise veut autoriser les contrôles des équipements',
  ],
  CustomerRestrictionFixture: [
    'Equipment checks at this customer need an approval',
    'فحص التجهيزات لدى هذا العميل يحتاج إلى موافقة',
    'Les contrôles des équipements chez ce client demandent une autorisation',
  ],

  MustReadItemBarcode: ['Scan {0}', 'امسح رمز {0}', 'Scannez {0}'],
  'MustReadItemBarcode.more': [
    'Your company wants its equipment scanned. If it is not here, say so under its details.',
    'شركتك تطلب مسح رموز تجهيزاتها. إن لم يكن موجودًا فاذكر ذلك في تفاصيله.',
    "Votre entreprise veut que ses équipements soient scannés. S'il n'est pas ici, dites-le dans ses détails.",
  ],
  ConfirmItemNotExist: ['{0} is not here?', 'لم تجد {0} هنا؟', "{0} n'est pas ici ?"],
  'ConfirmItemNotExist.more': [
    'Your company will look for it.',
    'ستتولى شركتك البحث.',
    'Votre entreprise va le rechercher.',
  ],
  'ConfirmItemNotExist.yes': ['Not here', 'غير موجود', 'Absent'],
  'ConfirmItemNotExist.no': ['Back', 'رجوع', 'Revenir'],

  DeleteItem: ['Take {0} back?', 'هل تسترجع {0}؟', 'Reprendre {0} ?'],
  'DeleteItem.more': [
    'It leaves this customer with you.',
    'سيغادر هذا العميل معك.',
    'Il quitte ce client avec vous.',
  ],
  'DeleteItem.yes': ['Take back', 'استرجاع', 'Reprendre'],
  'DeleteItem.no': ['Back', 'رجوع', 'Revenir'],
  DeleteFixItem: [
    'Taking {0} back needs an approval',
    'استرجاع {0} يحتاج إلى موافقة',
    'Reprendre {0} demande une autorisation',
  ],
  AllowedFixtureTakingBack: [
    '{0} stays with this customer',
    'لا يمكنك استرجاع {0} من هنا',
    '{0} reste chez ce client',
  ],
  'AllowedFixtureTakingBack.more': [
    'You may not take equipment back here. Leave a note if it should go.',
    'لا يمكنك استرجاع التجهيزات هنا. اكتب ملاحظة إذا كان يجب استرجاعه.',
    "Vous ne pouvez pas reprendre d'équipements ici. Laissez une note s'il doit partir.",
  ],

  InvalidAvailableQty: ['Found none? Then remove it', 'لم تجد شيئًا؟ أزله إذًا', 'Aucun trouvé ? Retirez-le'],
  UsedQtyExcdAvlblQty: [
    '{0|Only 1 is here|Only # are here}',
    '{0|يوجد هنا واحد فقط|يوجد هنا اثنان فقط|يوجد هنا # فقط|يوجد هنا # فقط|يوجد هنا # فقط}',
    "{0|Il n'y en a qu'un ici|Il n'y en a que # ici}",
  ],
  'UsedQtyExcdAvlblQty.more': [
    'No more than these can be in use.',
    'لا يمكن أن يُستخدم أكثر من ذلك.',
    'On ne peut pas en utiliser davantage.',
  ],

  InvalidBarcodeMessage: [
    '{0} is not on the list of this customer',
    'الرمز {0} ليس في قائمة هذا العميل',
    "{0} n'est pas sur la liste de ce client",
  ],
  'InvalidBarcodeMessage.more': [
    'Your company may know whose it is.',
    'قد تعرف شركتك لمن هو.',
    'Votre entreprise sait peut-être à qui il est.',
  ],
  'InvalidBarcodeMessage.yes': ['Ask', 'اسأل', 'Demander'],
  'InvalidBarcodeMessage.no': ['Back', 'رجوع', 'Revenir'],

  noAssignedFixtureItems: [
    'Your company lists no equipment to add',
    'لا توجد تجهيزات يمكن إضافتها لدى شركتك',
    "Votre entreprise n'a pas d'équipement à ajouter",
  ],
  BatchAlreadyExist: ['{0} is on the list already', 'القائمة فيها {0} بالفعل', '{0} est déjà sur la liste'],
  'BatchAlreadyExist.more': [
    'Change there how many you have found.',
    'غيّر هناك العدد الذي وجدته.',
    'Changez-y le nombre que vous avez trouvé.',
  ],
  InsertSerialsManualOnly: ['Type the serial number', 'اكتب الرقم التسلسلي', 'Tapez le numéro de série'],
  'InsertSerialsManualOnly.more': [
    'Your company does not want these scanned.',
    'شركتك لا تريد مسحها.',
    'Votre entreprise ne veut pas les scanner.',
  ],

  FixtureCheckNotChanged: ['Nothing is checked yet', 'لم يُفحص شيء بعد', "Rien n'est encore contrôlé"],
  'FixtureCheckNotChanged.more': [
    'Tap what you have found, or scan it.',
    'اضغط على ما وجدته أو امسح رمزه.',
    'Touchez ce que vous avez trouvé, ou scannez-le.',
  ],
  FixtrueInvalidData: ['Tell more about {0}', 'أكمل بيانات {0}', 'Complétez {0}'],
  'FixtrueInvalidData.more': [
    'Your company wants to know how it is used and in which condition it is.',
    'تريد شركتك معرفة استخدامه وحالته.',
    'Votre entreprise veut connaître son utilisation et son état.',
  ],
  MustCheckAllFixItem: ['{0} is not checked yet', 'لم تفحص {0} بعد', "{0} n'est pas encore contrôlé"],
  'MustCheckAllFixItem.more': [
    'Here nothing may be left out. If it is gone, say that it is not here.',
    'يجب فحص كل شيء هنا. إن لم تجده فاذكر أنه غير موجود.',
    "Ici, rien ne doit être laissé de côté. S'il a disparu, dites qu'il est absent.",
  ],
  ConfrimFixtureCheck: ['Save the check of {0}?', 'حفظ الفحص ({0})؟', 'Enregistrer le contrôle de {0} ?'],
  'ConfrimFixtureCheck.yes': ['Save', 'حفظ', 'Valider'],
  'ConfrimFixtureCheck.no': ['Back', 'رجوع', 'Revenir'],
  CancelFixtureCheck: ['Leave this check?', 'مغادرة هذا الفحص؟', 'Quitter ce contrôle ?'],
  'CancelFixtureCheck.more': [
    'What you have entered will be lost.',
    'لن يُحفظ ما أدخلته.',
    'Ce que vous avez saisi sera perdu.',
  ],
  'CancelFixtureCheck.yes': ['Leave', 'مغادرة', 'Quitter'],
  'CancelFixtureCheck.no': ['Stay', 'البقاء', 'Rester'],
});
