/*
 * Gives the area list its wording in English, Arabic and French, in that order; {0} takes the
 * area's name.
 */
import { texts } from '../../base/translations.ts';

export default texts({
  within: ['Areas in {0}', 'المناطق داخل {0}', 'Secteurs de {0}'],
  nothingFound: ['No area found', 'لا توجد منطقة مطابقة', 'Aucun secteur trouvé'],
  nothingFoundHint: ['Try a part of its name.', 'جرّب جزءًا من اسمها.', 'Essayez une partie de son nom.'],
  none: ['No areas yet', 'لا توجد مناطق بعد', 'Pas encore de secteurs'],
});
