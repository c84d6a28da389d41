/** Counts with their words, and why a quantity cannot be taken. */
import { messages } from '../../../base/translations.ts';

// Registers counted nouns and the refusals around quantities and serials, each in English, Arabic
// and French. In {0|1 item|# items} the count picks the form and # is replaced by it: 1 gives "1
// item", 5 gives "5 items". Arabic lists more forms, since two, a few and many have their own, so
// the number of forms differs between languages. The units leave out #, because the number already
// stands beside them. Parameters go by number and not by place: `ItemIsBlock` shows {1} before
// {0}, so reordering a sentence is harmless, but renumbering it means changing its callers and the
// other languages too.
messages({
  itemCount: ['{0|1 item|# items}', '{0|صنف واحد|صنفان|# أصناف|# صنفًا|# صنف}', '{0|# article|# articles}'],
  answerCount: [
    '{0|1 answer|# answers}',
    '{0|إجابة واحدة|إجابتان|# إجابات|# إجابة|# إجابة}',
    '{0|1 réponse|# réponses}',
  ],
  // Beside a number
  pointUnit: ['{0|point|points}', '{0|نقطة|نقطة|نقاط|نقطة}', '{0|point|points}'],
  dayUnit: ['{0|day|days}', '{0|يوم|يوم|أيام|يومًا|يوم}', '{0|jour|jours}'],

  EnterQty: ['Enter a quantity first', 'أدخل الكمية أولًا', "Saisissez d'abord une quantité"],
  ConfirmReset: ['Begin again?', 'البدء من جديد؟', 'Recommencer ?'],
  'ConfirmReset.more': [
    'What you have entered is cleared.',
    'سيُمسح ما أدخلته.',
    'Ce que vous avez saisi est effacé.',
  ],
  'ConfirmReset.yes': ['Begin again', 'من جديد', 'Recommencer'],
  'ConfirmReset.no': ['Back', 'رجوع', 'Revenir'],
  CWQuantityCantBeZero: [
    'Take it off by its weight: set that to 0',
    'لإزالة الصنف اجعل وزنه صفرًا',
    'Pour le retirer, mettez son poids à 0',
  ],
  CwQtyOverCWVan: [
    'Too many: the van has {0|1 piece|# pieces}',
    'في الشاحنة {0|قطعة واحدة|قطعتان|# قطع|# قطعة|# قطعة} فقط',
    'Trop : le véhicule en a {0|# pièce|# pièces}',
  ],
  QtyOverVan: ['Too much: the van has {0}', 'في الشاحنة {0} فقط', 'Trop : le véhicule en a {0}'],
  SelectedQtyExceedRequired: [
    'That is more than was entered',
    'الكمية أكبر من المدخلة',
    "C'est plus que la quantité saisie",
  ],
  ManualselectionNotAllow: [
    'Serials are scanned here, not picked',
    'الأرقام التسلسلية تُمسح ولا تُختار يدويًا',
    'Les numéros de série se scannent, ils ne se choisissent pas',
  ],
  PleaseEnterItemSerialFirst: [
    'Type or scan the serial first',
    'أدخل الرقم التسلسلي أو امسحه أولًا',
    "Saisissez ou scannez d'abord le numéro de série",
  ],
  SerialNotOnVan: [
    '{0} is not on the van',
    'الرقم {0} غير موجود في الشاحنة',
    "Le numéro {0} n'est pas dans le véhicule",
  ],
  InvalidSerialFormat: [
    '{0} is no serial of this item',
    '{0} ليس رقمًا تسلسليًا لهذا الصنف',
    "{0} n'est pas un numéro de série de cet article",
  ],
  ItemIsBlock: [
    '{1} ({0}) has no price, and is blocked',
    '{1} ({0}) ليس له سعر وهو موقوف',
    "{1} ({0}) n'a pas de prix et est bloqué",
  ],
  ItemBatchExists: ['{0} is there already', 'الرقم {0} موجود بالفعل', '{0} y est déjà'],
  EnterSerialNotAllow: [
    'Serials are scanned here, not typed',
    'الأرقام التسلسلية تُمسح ولا تُكتب',
    'Les numéros de série se scannent, ils ne se saisissent pas',
  ],
  AddSerialNotAllowed: [
    'Its serials have to be scanned one by one',
    'يجب مسح أرقامه التسلسلية واحدًا واحدًا',
    'Ses numéros de série doivent être scannés un par un',
  ],
  CantSellPromotedItem: [
    'This item is only given with promotions',
    'هذا الصنف يُعطى مع العروض فقط',
    "Cet article n'est donné qu'en promotion",
  ],
  ShortageWithoutPrice: [
    '{0} is missing, but has no price',
    '{0} ناقص وليس له سعر',
    "{0} manque, mais n'a pas de prix",
  ],
  'ShortageWithoutPrice.more': [
    'Take its tick away to leave it out, and tell your company.',
    'أزل علامته لاستبعاده، وأبلغ شركتك.',
    'Décochez-le pour le laisser de côté, et prévenez votre entreprise.',
  ],
  VanHoldsLess: [
    '{0}: the van holds less of it by now',
    '{0}: الكمية في الشاحنة أصبحت أقل',
    '{0} : il en reste moins dans le véhicule',
  ],
  EXDMAXSTOCKVAL: [
    'With these goods the van holds more than it may: {0} of {1}',
    'بهذه البضاعة تتجاوز الشاحنة القيمة المسموحة: {0} من {1}',
    'Avec ces articles, le véhicule dépasse sa valeur permise : {0} sur {1}',
  ],
  BatchExists: ['This one is there already', 'هذه موجودة مسبقًا', 'Celui-ci existe déjà'],
  'BatchExists.more': [
    'Give it another number, date or status.',
    'اختر رقمًا أو تاريخًا أو حالة أخرى.',
    'Donnez-lui un autre numéro, une autre date ou un autre état.',
  ],
  OutdatedQtys: [
    'The company could not be asked. Its quantities may be out of date.',
    'تعذّر الاتصال بالشركة. قد تكون كمياتها قديمة.',
    "L'entreprise n'a pas répondu. Ses quantités peuvent être dépassées.",
  ],
});
