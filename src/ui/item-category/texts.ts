/*
 * Holds the words of the category dialog in English, Arabic and French, in that order.
 */
import { texts } from '../../base/translations.ts';

export default texts({
  title: ['Categories', 'الفئات', 'Catégories'],
  show: ['Show items', 'عرض الأصناف', 'Afficher les articles'],
  items: ['Items', 'الأصناف', 'Articles'],
  quantity: ['Quantity', 'الكمية', 'Quantité'],
  value: ['Value', 'القيمة', 'Valeur'],
});
