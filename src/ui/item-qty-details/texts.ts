/*
 * Holds the words of the details dialog in English, Arabic and French, in that order, and
 * registers the question asked before an item is started again.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The {0} in `expires` is where the view puts the expiry date.
 */
export default texts({
  find: ['Find', 'ابحث', 'Chercher'],
  resetFilter: ['Show all', 'عرض الكل', 'Tout afficher'],
  earlier: ['Earlier', 'السابق', 'Précédents'],
  further: ['Later', 'التالي', 'Suivants'],
  reset: ['Start again', 'البدء من جديد', 'Recommencer'],
  previousItem: ['Previous item', 'الصنف السابق', 'Article précédent'],
  nextItem: ['Next item', 'الصنف التالي', 'Article suivant'],
  remaining: ['Open', 'المتبقي', 'À traiter'],
  accepted: ['Taken', 'المقبول', 'Pris'],
  rejected: ['Rejected', 'المرفوض', 'Refusé'],
  nothing: ['Nothing of it here', 'لا يوجد منه شيء هنا', "Il n'y en a pas ici"],
  noBatch: ['Without a batch', 'بدون دفعة', 'Sans lot'],
  expires: ['until {0}', 'حتى {0}', "jusqu'au {0}"],
});

// The controller asks this question by the name ResetAllRecord, so that key must stay the same in
// both places. The call runs when the module is loaded, which the view's import brings about.
messages({
  ResetAllRecord: [
    'Start this item again?',
    'هل تريد البدء من جديد بهذا الصنف؟',
    'Recommencer cet article ?',
  ],
  'ResetAllRecord.more': [
    'What was taken and rejected of it is forgotten.',
    'سيُلغى ما قُبل منه وما رُفض.',
    'Ce qui en a été pris ou refusé est oublié.',
  ],
  'ResetAllRecord.yes': ['Start again', 'البدء من جديد', 'Recommencer'],
  'ResetAllRecord.no': ['Leave it', 'تركه كما هو', 'Laisser'],
});
