/*
 * Holds the wording of the keypad in English, Arabic and French, handed as one table to the shared
 * `texts` helper.
 */
import { texts } from '../../base/translations.ts';

/**
 * Only its place in the array tells a text's language, so each entry keeps the same order. The dot
 * key has no entry of its own name: `point` fits where it begins decimals, `nextUnit` where it
 * moves on.
 */
export default texts({
  close: ['Close without a change', 'إغلاق بلا تغيير', 'Fermer sans rien changer'],
  previous: ['Previous', 'السابق', 'Précédent'],
  next: ['Next', 'التالي', 'Suivant'],
  delete: [
    'Delete the last digit; hold to clear',
    'حذف آخر رقم، واضغط مطولًا لمسح الكل',
    'Effacer le dernier chiffre ; appui long : tout',
  ],
  clear: ['As it was before', 'كما كان من قبل', 'Comme avant'],
  C: ['Clear', 'مسح', 'Effacer'],
  plus: ['Plus', 'زائد', 'Plus'],
  minus: ['Minus', 'ناقص', 'Moins'],
  point: ['Decimal point', 'فاصلة عشرية', 'Virgule'],
  nextUnit: ['Next unit', 'الوحدة التالية', 'Unité suivante'],
  stays: ['stays', 'كما هو', 'inchangé'],
  noValue: ['nothing entered', 'لم يُدخل شيء', 'rien de saisi'],
});
