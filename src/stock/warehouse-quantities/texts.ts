/*
 * Holds the words of the stock screen, which its controller, view and screen definition share.
 */
import { texts } from '../../base/translations.ts';

/**
 * Each entry lists English, Arabic and French, in this order. `{0}` takes the argument given with
 * the text: a time stamp in `asked`, the number of rows in `items`. There the parts between the
 * bars are plural forms, so 1 gives "1 item"; Arabic needs more of them than English.
 */
export default texts({
  title: ['Warehouse stock', 'مخزون المستودع', "Stock de l'entrepôt"],
  helpWarehouse: [
    'Choose a warehouse, or see all of them together.',
    'اختر مستودعًا أو اعرض جميع المستودعات معًا.',
    'Choisissez un entrepôt, ou voyez-les tous ensemble.',
  ],
  helpRefresh: [
    'Asks the company what there is now.',
    'يسأل الشركة عن الكميات الحالية.',
    "Demande à l'entreprise ce qu'il y a maintenant.",
  ],
  allWareHouses: ['All warehouses', 'جميع المستودعات', 'Tous les entrepôts'],
  warehouse: ['Warehouse', 'المستودع', 'Entrepôt'],
  mostFirst: ['Most first', 'الأكثر أولًا', 'Du plus au moins'],
  leastFirst: ['Least first', 'الأقل أولًا', 'Du moins au plus'],
  zeroQty: ['Sold out too', 'مع النافد', 'Épuisés aussi'],
  none: ['None left', 'نفدت الكمية', 'Épuisé'],
  nothing: ['Nothing in this warehouse', 'لا شيء في هذا المستودع', 'Rien dans cet entrepôt'],
  asked: ['Updated: {0}', 'آخر تحديث: {0}', 'Mis à jour : {0}'],
  downloaded: ['From the last synchronisation', 'حسب آخر مزامنة', 'De la dernière synchronisation'],
  refresh: ['Refresh', 'تحديث', 'Actualiser'],
  items: ['{0|1 item|# items}', '{0|صنف واحد|صنفان|# أصناف|# صنفًا|# صنف}', '{0|# article|# articles}'],
});
