/** The orders in which items are listed, by the numbers that the company knows them by. */
import type { Text } from '../../base/translations.ts';
import { byName, byNumber, type ItemOrder, type ListedItem } from '../../documents/ItemList.ts';
import texts from './texts.ts';

type Order = Pick<ItemOrder<ListedItem>, 'name' | 'compare'>;

const turned = ({ compare }: Order, name: Text): Order => ({
  name,
  compare: (tag) => (a, b) => compare(tag)(b, a),
});

export const itemOrders: readonly Order[] = [
  { ...byName, name: texts.ItemNameAToZ },
  turned(byName, texts.ItemNameZToA),
  turned(byNumber, texts.ItemNumberDescn),
  { ...byNumber, name: texts.ItemNumberAscn },
];
