/*
 * Holds the words of the dates screen in English, Arabic and French, and registers a message that
 * the controller shows by its key when there is nothing to save.
 */
import { messages, texts } from '../../base/translations.ts';

export default texts({
  title: ['Dates on the shelves', 'صلاحية البضاعة على الرفوف', 'Dates en rayon'],
  search: ['Shelf, item, code', 'الرف أو الصنف أو الباركود', 'Rayon, article, code'],
  scan: ['Scan a barcode', 'مسح الباركود', 'Scanner un code-barres'],
  categories: ['Categories', 'الفئات', 'Catégories'],
  save: ['Save', 'حفظ', 'Valider'],
  allFresh: ['All fresh', 'كلها صالحة', 'Tout est frais'],
  pictures: ['Pictures: {0}', 'الصور: {0}', 'Photos : {0}'],
});

// Registered by key and not exported, because showMessage is given only the name.
messages({
  NoChangesToSave: ['Nothing has changed', 'لم يتغير شيء', "Rien n'a changé"],
});
