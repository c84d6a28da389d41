/** The orders in which lines are listed, by the numbers that the company knows them by. */
import { type Text, texts } from '../../base/texts.ts';
import type { LangTag } from '../../core/locale/Locale.ts';
import type { Compare } from '../../data/RecordStore.ts';
import type { Line } from '../model/lines.ts';

const names = texts({
  name: ['Name', 'الاسم', 'Nom'],
  number: ['Number', 'الرقم', 'Numéro'],
  favourites: ['Favourites', 'المفضلة', 'Favoris'],
  sales: ['Sales order', 'ترتيب البيع', 'Ordre de vente'],
  stock: ['Most on the van', 'الأكثر في السيارة', 'Le plus dans le camion'],
});

/**
 * Numeric comparison puts "Item 9" before "Item 10", and base sensitivity lets "a" and "A" count
 * as equal.
 */
const compareTexts = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' }).compare;

interface LineOrder {
  OrderID: number;
  name: Text;
  /**
   * Takes the language because names are sorted in the one that is shown. The other orders ignore
   * it.
   */
  compare: (tag: LangTag) => Compare<Line>;
  /** Leaves out the others. */
  shows?: (line: Line) => boolean;
}

/**
 * Sequences run upwards, but VanQty runs downwards: for 12 and 3 the comparison gives 3 - 12 = -9,
 * so 12 comes first.
 */
export const orders: readonly LineOrder[] = [
  {
    OrderID: 0,
    name: names.name,
    // A line without a name in this language is compared as an empty text, which keeps the
    // collator from getting undefined.
    compare: (tag) => (a, b) => compareTexts(a[`ItemName${tag}`] ?? '', b[`ItemName${tag}`] ?? ''),
  },
  { OrderID: 1, name: names.number, compare: () => (a, b) => compareTexts(a.ItemNumber, b.ItemNumber) },
  {
    OrderID: 2,
    name: names.favourites,
    compare: () => (a, b) => a.FavoriteSequence - b.FavoriteSequence,
    shows: ({ FavoriteItem }) => FavoriteItem === 1,
  },
  { OrderID: 3, name: names.sales, compare: () => (a, b) => a.SalesSequence - b.SalesSequence },
  { OrderID: 4, name: names.stock, compare: () => (a, b) => b.VanQty - a.VanQty },
];
