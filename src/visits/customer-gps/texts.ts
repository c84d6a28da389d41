/*
 * Words the screen for correcting customer positions in English, Arabic and French, in that order.
 */
import { texts } from '../../base/translations.ts';

export default texts({
  title: ['Customer positions', 'مواقع العملاء', 'Positions des clients'],
  save: ['Save position', 'حفظ الموقع', 'Enregistrer'],
  unplaced: ['No position', 'بلا موقع', 'Sans position'],
});
