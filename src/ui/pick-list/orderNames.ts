/** What the usual orders of a list are called, each way up and down. */
import { texts } from '../../base/translations.ts';

/**
 * Each name is given in English, Arabic and French, in that order. "Up" starts with the lowest or
 * the first letter, "Down" with the highest or the last; dates use `newest` and `oldest` instead.
 * The Arabic names its own alphabet's first and last letters, not A and Z.
 */
export const orderNames = texts({
  newest: ['Newest first', 'الأحدث أولًا', 'Plus récents'],
  oldest: ['Oldest first', 'الأقدم أولًا', 'Plus anciens'],
  nameUp: ['Name, A to Z', 'الاسم، من الألف إلى الياء', 'Nom, de A à Z'],
  nameDown: ['Name, Z to A', 'الاسم، من الياء إلى الألف', 'Nom, de Z à A'],
  numberUp: ['Number, lowest first', 'الرقم، الأصغر أولًا', 'Numéro, le plus petit'],
  numberDown: ['Number, highest first', 'الرقم، الأكبر أولًا', 'Numéro, le plus grand'],
  quantityUp: ['Quantity, lowest first', 'الكمية، الأقل أولًا', 'Quantité, la plus petite'],
  quantityDown: ['Quantity, highest first', 'الكمية، الأكثر أولًا', 'Quantité, la plus grande'],
  valueUp: ['Value, lowest first', 'القيمة، الأقل أولًا', 'Valeur, la plus petite'],
  valueDown: ['Value, highest first', 'القيمة، الأكثر أولًا', 'Valeur, la plus grande'],
});
