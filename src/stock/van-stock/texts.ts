/*
 * Holds the words of the van stock screens, each in English, Arabic and French, in that order.
 * `{0}` takes the first value handed over. A bar inside it parts the plural forms, two for English
 * and French and five for Arabic, with `#` where the number goes.
 */
import { texts } from '../../base/translations.ts';

export default texts({
  teamStock: ['Stock of the team', 'مخزون الفريق', "Stock de l'équipe"],
  title: ['Van stock', 'مخزون الشاحنة', 'Stock du véhicule'],
  helpDetails: [
    'Tap an item to see its batches, pieces and states.',
    'اضغط على صنف لعرض دفعاته وقطعه وحالاته.',
    'Touchez un article pour voir ses lots, ses pièces et leur état.',
  ],
  states: ['State of the goods', 'حالة البضاعة', 'État des marchandises'],
  all: ['All', 'الكل', 'Tout'],
  packs: ['{0|1 pack|# packs}', '{0|عبوة واحدة|عبوتان|# عبوات|# عبوة|# عبوة}', '{0|# colis|# colis}'],
  worth: ['Goods in the van', 'قيمة البضاعة', 'Valeur du stock'],
  most: ['at most {0}', 'الحد الأقصى {0}', 'au plus {0}'],
  empty: ['The van is empty', 'الشاحنة فارغة', 'Le véhicule est vide'],
  emptyHint: [
    'Goods appear here as soon as they are loaded.',
    'تظهر البضاعة هنا فور تحميلها.',
    'Les marchandises apparaissent ici dès leur chargement.',
  ],
});
