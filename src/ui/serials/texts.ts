/*
 * Holds the words for listing, typing and choosing serials, each in English, Arabic and French in
 * that order. The default export is read by key in the view, whereas the messages are registered
 * as a side effect of importing this module and go by their names.
 */
import { messages, texts } from '../../base/translations.ts';

export default texts({
  title: ['Serial numbers', 'الأرقام التسلسلية', 'Numéros de série'],
  from: ['Serial number', 'الرقم التسلسلي', 'Numéro de série'],
  to: ['To (for a range)', 'إلى (لمجموعة أرقام)', 'Au (pour une série)'],
  type: ['Type serials', 'كتابة الأرقام', 'Saisir des numéros'],
  removeAll: ['Remove all', 'حذف الكل', 'Tout supprimer'],
  chooseAll: ['Choose all', 'اختيار الكل', 'Tout choisir'],
  counted: ['Serials listed', 'الأرقام المدرجة', 'Numéros listés'],
  chosen: ['Serials chosen of {0}', 'المختار من {0}', 'Choisis sur {0}'],
  none: ['No serials yet', 'لا توجد أرقام بعد', 'Aucun numéro'],
  noneHint: [
    'Scan them, or type the first and the last.',
    'امسحها ضوئيًا، أو اكتب أولها وآخرها.',
    'Scannez-les, ou tapez le premier et le dernier.',
  ],
});

// What follows the dot ties a text to its message, as with its keys 'yes' and 'no'. The 10,000 is
// wording alone and limits nothing here, so it has to change in all three languages whenever the
// limit does.
messages({
  InvalidEntryCount: [
    'This is no range of serials',
    'هذه ليست مجموعة أرقام صحيحة',
    "Ce n'est pas une série valable",
  ],
  'InvalidEntryCount.more': [
    'The last number comes after the first, and at most 10,000 lie between them.',
    'يأتي الرقم الأخير بعد الأول، وبينهما 10,000 رقم على الأكثر.',
    'Le dernier numéro suit le premier, à 10 000 numéros au plus.',
  ],
  ConfrimDeleteAllRow: [
    '{0|Remove the serial?|Remove all # serials?}',
    'هل تريد حذف كل الأرقام ({0})؟',
    '{0|Supprimer le numéro ?|Supprimer les # numéros ?}',
  ],
  'ConfrimDeleteAllRow.yes': ['Remove all', 'حذف الكل', 'Tout supprimer'],
  'ConfrimDeleteAllRow.no': ['Keep them', 'إبقاؤها', 'Les garder'],
});
