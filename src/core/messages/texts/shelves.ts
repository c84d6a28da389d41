/** What all screens say that look at the shelves of a shop. */
import { messages } from '../../../base/translations.ts';

messages({
  loadingLocations: ['Reading the shelves', 'جارٍ تحميل الرفوف', 'Lecture des rayons'],
  NoLocations: [
    'The company knows no shelves in this shop',
    'لا توجد رفوف مسجلة لهذا المتجر',
    "L'entreprise ne connaît aucun rayon dans ce magasin",
  ],
  WarrningTRKLOCMessage: [
    '{0|1 shelf is|# shelves are} still open. Leave?',
    'بقي {0} من الرفوف. المغادرة؟',
    '{0|1 rayon reste|# rayons restent} à faire. Quitter ?',
  ],
  NoLocation: [
    'The company knows no shelves in this shop',
    'لا توجد رفوف مسجلة لهذا المتجر',
    "L'entreprise ne connaît aucun rayon dans ce magasin",
  ],
});
