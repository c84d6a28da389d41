/*
 * Holds the wording of the filter in two groups that are reached differently. The default export
 * is read by key, and its entries go to whatever needs a label or a tab caption. The messages are
 * handed over when the module loads and are then shown by name.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The order is English, Arabic, French; `captionOf` takes the three by position.
 */
export default texts({
  title: ['Filter', 'تصفية', 'Filtrer'],
  apply: ['Show', 'عرض', 'Afficher'],

  selected: ['{0} of {1} chosen', 'المختار {0} من {1}', '{0} sur {1} choisis'],
  noneSelected: ['Nothing is chosen', 'لم يتم اختيار شيء', "Rien n'est choisi"],

  days: ['Days', 'الأيام', 'Jours'],
  today: ['Today', 'اليوم', "Aujourd'hui"],
  yesterday: ['Yesterday', 'أمس', 'Hier'],
  tomorrow: ['Tomorrow', 'غدًا', 'Demain'],
  anyDay: ['Any day', 'أي يوم', "N'importe quand"],
  monthToDate: ['This month', 'هذا الشهر', 'Ce mois-ci'],
  day: ['Day', 'اليوم', 'Jour'],
  from: ['From', 'من', 'Du'],
  to: ['To', 'إلى', 'Au'],
  voucherNumber: ['Document number', 'رقم المستند', 'Numéro du document'],
  withTax: ['Amounts with tax', 'المبالغ شاملة الضريبة', 'Montants taxes comprises'],

  salesTeam: ['Sales team', 'فريق المبيعات', 'Équipe de vente'],
  customers: ['Customers', 'العملاء', 'Clients'],
  categories: ['Categories', 'الفئات', 'Catégories'],
});

// `askWhose` passes 'NoDefinedDataToFilter' to `showMessage` as a string, so a key renamed here
// must be renamed there too.
messages({
  invalidEnteredDates: [
    'The first day is after the last one',
    'تاريخ البداية بعد تاريخ النهاية',
    'La date de début est après la date de fin',
  ],
  NoDefinedDataToFilter: [
    'There is nothing to filter yet',
    'لا يوجد ما يمكن تصفيته بعد',
    "Rien à filtrer pour l'instant",
  ],
  'NoDefinedDataToFilter.more': [
    'Refresh the list first.',
    'حدّث القائمة أولًا.',
    "Actualisez d'abord la liste.",
  ],
});
