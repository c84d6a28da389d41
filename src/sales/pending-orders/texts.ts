/*
 * Holds the title, tab names, total and empty notice of the waiting orders, each in English,
 * Arabic and French.
 */
import { texts } from '../../base/translations.ts';

export default texts({
  title: ['Waiting orders', 'طلبيات بانتظار التسليم', 'Commandes en attente'],
  total: ['Total', 'الإجمالي', 'Total'],
  shown: ['Show by', 'عرض حسب', 'Afficher par'],
  byOrder: ['Orders', 'الطلبيات', 'Commandes'],
  byItem: ['Items', 'الأصناف', 'Articles'],
  nothing: ['Nothing is waiting', 'لا شيء بانتظار التسليم', 'Rien en attente'],
});
