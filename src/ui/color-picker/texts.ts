/*
 * Names the picker and its colours in English, Arabic and French. A colour's place in the list
 * decides its number, so a name moved or put in between would label another colour and shift those
 * after it.
 */
import { type Translations, texts } from '../../base/translations.ts';

export default texts({ title: ['Colour', 'اللون', 'Couleur'] });

/** The first of the company's colours, in their order. */
export const colors: readonly Translations[] = [
  ['Blue', 'أزرق', 'Bleu'],
  ['Turquoise', 'فيروزي', 'Turquoise'],
  ['Apricot', 'مشمشي', 'Abricot'],
  ['Orange', 'برتقالي', 'Orange'],
  ['Red', 'أحمر', 'Rouge'],
  ['Grey blue', 'أزرق رمادي', 'Bleu gris'],
  ['Green', 'أخضر', 'Vert'],
  ['Coral', 'مرجاني', 'Corail'],
  ['Purple', 'أرجواني', 'Pourpre'],
  ['Violet', 'بنفسجي', 'Violet'],
  ['Sky blue', 'سماوي', 'Bleu ciel'],
  ['Light green', 'أخضر فاتح', 'Vert clair'],
  ['Sand', 'رملي', 'Sable'],
  ['Pink', 'وردي', 'Rose'],
  ['Lilac', 'ليلكي', 'Lilas'],
];
