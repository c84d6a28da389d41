import { texts } from '../../base/texts.ts';

export default texts({
  all: ['All', 'الكل', 'Tout'],
  allFound: ['All found', 'كل النتائج', 'Tous les résultats'],
  take: ['Choose', 'اختيار', 'Choisir'],
  chosen: ['{0} of {1}', '{0} من {1}', '{0} sur {1}'],
});
