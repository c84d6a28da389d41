/*
 * Holds the words of the daily sales screen in English, Arabic and French, in that order. The view
 * and the controller take them by key. `Item`, `Category`, `Date` and `Display` are also the keys
 * of the tabs that the controller compares with a tap, so they can only be renamed together with
 * both.
 */
import { texts } from '../../base/translations.ts';

/**
 * In braces, 0 is the place of the argument, and the forms after it are chosen by the quantity, as
 * in 45 pieces. Arabic lists five forms where the others have two.
 */
export default texts({
  SalesAchievementDetails: ['Daily sales', 'المبيعات اليومية', 'Ventes du jour'],
  helpDay: [
    'Shows another day, or counts the goods in other units.',
    'يعرض يومًا آخر أو يحسب الكميات بوحدة أخرى.',
    'Affiche un autre jour ou compte dans une autre unité.',
  ],

  // The report
  sold: ['Sold', 'المباع', 'Vendu'],
  bonus: ['Bonus', 'المجاني', 'Gratuit'],
  free: ['Free', 'الهدايا', 'Cadeaux'],
  pieces: ['{0|piece|pieces}', '{0|قطعة|قطعة|قطع|قطعة|قطعة}', '{0|pièce|pièces}'],
  units: ['{0|unit|units}', '{0|وحدة|وحدة|وحدات|وحدة|وحدة}', '{0|unité|unités}'],
  views: ['Show', 'عرض', 'Afficher'],
  Item: ['Items', 'الأصناف', 'Articles'],
  Category: ['Categories', 'الفئات', 'Catégories'],
  other: ['Other items', 'أصناف أخرى', 'Autres articles'],
  nothing: ['Nothing sold on this day', 'لا مبيعات في هذا اليوم', 'Aucune vente ce jour-là'],

  // Its order
  Name: ['Name', 'الاسم', 'Nom'],
  Number: ['Number', 'الرقم', 'Numéro'],
  lowest: ['From Lower To Higher', 'من الأقل إلى الأكثر', 'Du plus petit au plus grand'],
  highest: ['From Higher To Lower', 'من الأكثر إلى الأقل', 'Du plus grand au plus petit'],

  // The day, and how goods are counted
  Filter: ['Filter', 'تصفية', 'Filtrer'],
  Date: ['Day', 'التاريخ', 'Jour'],
  Display: ['Unit', 'الوحدة', 'Unité'],
  Sellingunitwithfractions: ['Selling unit', 'وحدة البيع', 'Unité de vente'],
  Smallestunit: ['Smallest unit', 'أصغر وحدة', 'Plus petite unité'],
  Apply: ['Show', 'عرض', 'Afficher'],
});
