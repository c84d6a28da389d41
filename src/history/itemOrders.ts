/** The orders in which items are listed, by the numbers that the company knows them by. */
import type { Text } from '../base/translations.ts';
import { byName, byNumber, type ItemOrder, type ListedItem } from '../documents/ItemList.ts';
import { orderNames } from '../ui/pick-list/orderNames.ts';

type Order<Item> = Pick<ItemOrder<Item>, 'name' | 'compare'>;

const turned = <Item>({ compare }: Order<Item>, name: Text): Order<Item> => ({
  name,
  compare: (tag) => (a, b) => compare(tag)(b, a),
});

export const itemOrders: readonly Order<ListedItem>[] = [
  { ...byName, name: orderNames.nameUp },
  turned(byName, orderNames.nameDown),
  turned(byNumber, orderNames.numberDown),
  { ...byNumber, name: orderNames.numberUp },
];

/** Where they have a quantity to go by, it makes two orders more. */
export function itemOrdersWith<Item extends ListedItem>(quantity: (item: Item) => number) {
  const upwards: Order<Item> = {
    name: orderNames.quantityUp,
    compare: () => (a, b) => quantity(a) - quantity(b),
  };
  return [...itemOrders, turned(upwards, orderNames.quantityDown), upwards];
}
