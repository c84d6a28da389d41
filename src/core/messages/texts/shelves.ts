/** What all screens say that look at the shelves of a shop. */
import { messages, type Translations } from '../../../base/translations.ts';

/**
 * Two keys share this one text, so a change here reaches both of them.
 */
const none: Translations = [
  'The company knows no shelves in this shop',
  'لا توجد رفوف مسجلة لهذا المتجر',
  "L'entreprise ne connaît aucun rayon dans ce magasin",
];

// Callers find a text by its key, so the spelling of the keys has to stay as it is, and .yes and
// .no must follow their question's key exactly.
messages({
  loadingLocations: ['Reading the shelves', 'جارٍ تحميل الرفوف', 'Lecture des rayons'],
  NoLocation: none,
  NoLocations: none,
  WarrningTRKLOCMessage: [
    '{0|1 shelf is|# shelves are} still open. Leave?',
    'بقي {0|رف واحد|رفان|# رفوف|# رفًا|# رف} دون فحص. المغادرة؟',
    '{0|1 rayon reste|# rayons restent} à faire. Quitter ?',
  ],
  'WarrningTRKLOCMessage.yes': ['Leave', 'مغادرة', 'Quitter'],
  'WarrningTRKLOCMessage.no': ['Stay', 'البقاء', 'Rester'],
});
