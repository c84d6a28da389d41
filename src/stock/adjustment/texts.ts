/*
 * Holds the wording of the stock adjustment screens in English, Arabic and French. Labels are
 * exported, and screens pick them by property. Messages are handed over as a side effect of
 * loading this module and are not exported, so they are reached by their keys, and the module has
 * to be loaded first.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The position in each entry decides the language, so the order must stay English, Arabic, French.
 * Not every use names its key: the summary reads texts[way] for its headings, so renaming a key
 * such as out or into can break it without a search for the name showing where.
 */
export default texts({
  title: ['Stock adjustments', 'تسويات المخزون', 'Ajustements de stock'],
  adjustment: ['Adjust the stock', 'تسوية المخزون', 'Ajuster le stock'],
  summary: ['Your adjustment', 'تسويتك', 'Votre ajustement'],
  one: ['Stock adjustment', 'تسوية مخزون', 'Ajustement de stock'],
  note: ['Note', 'ملاحظة', 'Note'],
  reference: ['Reference', 'المرجع', 'Référence'],
  newOne: ['New adjustment', 'تسوية جديدة', 'Nouvel ajustement'],
  none: ['No adjustments yet', 'لا توجد تسويات بعد', 'Aucun ajustement'],
  noneHint: [
    'Make one when the van holds more or less than it should.',
    'أنشئ تسوية عندما تختلف كمية الشاحنة عن المسجل.',
    'Créez-en un quand le véhicule contient plus ou moins que prévu.',
  ],
  isConfirmed: ['confirmed', 'مؤكدة', 'confirmé'],
  isDraft: ['draft', 'مسودة', 'brouillon'],
  out: ['Out', 'إخراج', 'Sortie'],
  into: ['In', 'إدخال', 'Entrée'],
  byItemNumber: ['Item number', 'رقم الصنف', "Numéro d'article"],
  byItemName: ['Item name', 'اسم الصنف', "Nom d'article"],
  byStock: ['On the van', 'في الشاحنة', 'Dans le véhicule'],
  byNumberDown: ['Highest number', 'الرقم الأعلى', 'Numéro le plus haut'],
  byNameDown: ['Name, from the end', 'الاسم تنازليًا', 'Nom, de Z à A'],
  byStockDown: ['Most on the van', 'الأكثر في الشاحنة', 'Le plus dans le véhicule'],
  reason: ['Reason', 'السبب', 'Motif'],
  adjusted: ['Adjusted', 'تمت تسويته', 'Ajustés'],
  keepDraft: ['Keep as draft', 'حفظ كمسودة', 'Brouillon'],
  confirm: ['Adjust', 'تسوية', 'Ajuster'],
});

// Keys that end in .more, .yes and .no belong to the question before the dot: its explanation and
// its two answers. {0} is filled in later and has to stay in every language; with 12, EnteredItems
// reads 'Too much: the van has 12'. Mind two keys that differ by a single letter:
// stockAdjustmentCancellationMessage asks whether to cancel, stockAdjustmentCancelationMessage
// says that cancelling is not allowed.
messages({
  stockAdjustmentNewVoucherMessage: [
    'Your company does not allow new stock adjustments',
    'لا تسمح شركتك بتسويات مخزون جديدة',
    "Votre entreprise n'autorise pas de nouvel ajustement",
  ],
  EnteredItems: ['Too much: the van has {0}', 'في الشاحنة {0} فقط', 'Trop : le véhicule en a {0}'],
  stockAdjustmentItemsMessage: [
    'Nothing is adjusted yet',
    'لم تتم تسوية أي صنف بعد',
    "Rien n'est encore ajusté",
  ],
  ConfirmStockAdjustment: ['Adjust {0}?', 'تسوية {0}؟', 'Ajuster {0} ?'],
  'ConfirmStockAdjustment.more': [
    'The stock of your van changes at once.',
    'تتغير كمية شاحنتك فورًا.',
    'Le stock de votre véhicule change aussitôt.',
  ],
  'ConfirmStockAdjustment.yes': ['Adjust', 'تسوية', 'Ajuster'],
  'ConfirmStockAdjustment.no': ['Back', 'رجوع', 'Revenir'],
  stockAdjustmentCancellationDraftMessage: ['Begin again?', 'البدء من جديد؟', 'Recommencer ?'],
  'stockAdjustmentCancellationDraftMessage.more': [
    'What you have entered here is cleared.',
    'سيُمسح ما أدخلته هنا.',
    'Ce que vous avez saisi ici est effacé.',
  ],
  'stockAdjustmentCancellationDraftMessage.yes': ['Begin again', 'من جديد', 'Recommencer'],
  'stockAdjustmentCancellationDraftMessage.no': ['Back', 'رجوع', 'Revenir'],
  stockAdjustmentCancellationMessage: [
    'Cancel this adjustment?',
    'إلغاء هذه التسوية؟',
    'Annuler cet ajustement ?',
  ],
  'stockAdjustmentCancellationMessage.more': [
    'Your van then holds again what it held before.',
    'تعود كمية شاحنتك كما كانت.',
    'Votre véhicule retrouve son stock précédent.',
  ],
  'stockAdjustmentCancellationMessage.yes': ['Cancel it', 'إلغاء التسوية', "L'annuler"],
  'stockAdjustmentCancellationMessage.no': ['Keep it', 'الإبقاء عليها', 'Le garder'],
  stockAdjustmentCancelationMessage: [
    'Your company does not allow adjustments to be cancelled',
    'لا تسمح شركتك بإلغاء التسويات',
    "Votre entreprise n'autorise pas l'annulation d'ajustements",
  ],
  stockAdjustmentCancelled: ['{0} is cancelled', 'تم إلغاء {0}', '{0} est annulé'],
});
