/**
 * Whole categories in place of their items: some companies only want to know how a category stands in a shop. Each has the units that all its
 * items have at the same place.
 */
import { grouped } from '../base/arrays.ts';
import { UNITS, type UnitNumber } from '../core/utils/units.ts';
import type { Item } from '../data/tables/items.ts';
import type { Category } from '../ui/item-category/itemCategories.ts';
import type { ListedItem } from './ItemList.ts';

/** A category as an item list shows it. Its id stands where an item has its own. */
export interface CategoryItem<One> extends ListedItem {
  ItemUnitListID: number;
  items: readonly One[];
  /** Which units of its items its own ones are: they may be the first and the third. */
  places: readonly UnitNumber[];
}

/** One for each category of this level, in the order of their first items. */
export function categoryItems<One extends Item>(
  items: readonly One[],
  categories: readonly Category[],
  level: number,
): CategoryItem<One>[] {
  const byId = new Map(categories.map((category) => [category.CategoryID, category]));
  const categoryOf = ({ CategoryID }: One): Category | undefined => {
    let category = byId.get(CategoryID);
    while (category && category.CategoryLevelNo > level) category = byId.get(category.CategoryParentID);
    return category?.CategoryLevelNo === level ? category : undefined;
  };
  return [...grouped(items, categoryOf)].flatMap(([category, ofCategory]) =>
    category ? [categoryItem(category, ofCategory)] : [],
  );
}

/** Units are compared place by place: a carton that is the second unit here and the third there is not shared. */
function categoryItem<One extends Item>(category: Category, items: readonly One[]): CategoryItem<One> {
  const first = items[0]!;
  const places = UNITS.filter((unit) => {
    const id = first[`ItemUnitID${unit}`];
    return Boolean(id) && items.every((item) => item[`ItemUnitID${unit}`] === id);
  });
  const [ItemPackSize12 = null, ItemPackSize23 = null, ItemPackSize34 = null] = packsBetween(first, places);
  const unitAt = (at: number) => {
    const place = places[at];
    return place ? first[`ItemUnitID${place}`] : null;
  };
  return {
    ItemID: category.CategoryID,
    ItemNumber: category.CategoryNumber ?? '',
    ItemNameLan1: category.CategoryDescLan1,
    ItemNameLan2: category.CategoryDescLan2,
    ItemNameLan3: category.CategoryDescLan3,
    CategoryID: category.CategoryID,
    FavoriteItem: 0,
    FavoriteSequence: 0,
    SalesSequence: first.SalesSequence,
    ItemUnitListID: first.ItemUnitListID,
    NumberOfUnits: places.length,
    ItemUnitID1: unitAt(0) ?? 0,
    ItemUnitID2: unitAt(1),
    ItemUnitID3: unitAt(2),
    ItemUnitID4: unitAt(3),
    ItemUnitBarcode1: null,
    ItemUnitBarcode2: null,
    ItemUnitBarcode3: null,
    ItemUnitBarcode4: null,
    ItemPackSize12,
    ItemPackSize23,
    ItemPackSize34,
    items,
    places,
  };
}

/** How many of each of these units are in the next one. */
export const packsBetween = (item: Item, places: readonly UnitNumber[]): number[] =>
  places.slice(1).map((place, at) => packs(item, places[at]!, place));

function packs(item: Item, from: UnitNumber, to: UnitNumber): number {
  const sizes = [item.ItemPackSize12, item.ItemPackSize23, item.ItemPackSize34];
  return sizes.slice(from - 1, to - 1).reduce<number>((product, size) => product * (size ?? 1), 1);
}
