import { texts } from '../../base/texts.ts';

export default texts({
  all: ['All', 'الكل', 'Tout'],
  allFound: ['All found', 'كل النتائج', 'Tous les résultats'],
  whichOne: ['Which one do you mean?', 'أيها تقصد؟', 'Lequel voulez-vous ?'],
  take: ['Choose', 'اختيار', 'Choisir'],
  chosen: ['{0} of {1}', '{0} من {1}', '{0} sur {1}'],
});
