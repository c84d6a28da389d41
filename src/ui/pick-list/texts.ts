/*
 * Phrases for picking records, in English, Arabic and French, with numbered slots.
 */
import { texts } from '../../base/translations.ts';

export default texts({
  allFound: ['All found', 'كل النتائج', 'Tous les résultats'],
  whichOne: ['Which one do you mean?', 'أيها تقصد؟', 'Lequel voulez-vous ?'],
  chosen: ['{0} of {1}', '{0} من {1}', '{0} sur {1}'],
});
