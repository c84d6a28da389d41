/** What prices are asked of in a shop: items, or whole categories in the units that all their items have. */
import { grouped } from '../../base/arrays.ts';
import { shelfUnit, UNITS, type UnitNumber } from '../../core/utils/units.ts';
import type { Item } from '../../data/tables/items.ts';
import type { ListedItem } from '../../documents/ItemList.ts';
import type { Category } from '../../ui/item-category/itemCategories.ts';

export type Price = number | null;

/** What is known of a row. */
export const Found = { nothing: 0, price: 1, noPrice: 2 } as const;

export interface OfferedItem extends Item {
  /** Whether the price of one unit gives those of the others. */
  isTied: boolean;
}

export interface PriceRow extends ListedItem, Record<`ItemPriceUnit${UnitNumber}`, Price> {
  ItemUnitListID: number;
  isTied: boolean;
  /** The unit whose price one reads first. */
  DefaultPricingUnit: number;
  checkBehave: (typeof Found)[keyof typeof Found];
  /** Itself, or all of its category. */
  items: readonly OfferedItem[];
  /** Which units of its items its own ones are: those of a category may be the first and the third. */
  places: readonly UnitNumber[];
}

const NOTHING_FOUND = {
  checkBehave: Found.nothing,
  ItemPriceUnit1: null,
  ItemPriceUnit2: null,
  ItemPriceUnit3: null,
  ItemPriceUnit4: null,
};

export const itemRow = (item: OfferedItem): PriceRow => ({
  ...item,
  ...NOTHING_FOUND,
  DefaultPricingUnit: shelfUnit(item),
  items: [item],
  places: UNITS.slice(0, item.NumberOfUnits),
});

/** A row for each category of this level, in the order of their first items. */
export function categoryRows(
  items: readonly OfferedItem[],
  categories: readonly Category[],
  level: number,
): PriceRow[] {
  const byId = new Map(categories.map((category) => [category.CategoryID, category]));
  const categoryOf = ({ CategoryID }: OfferedItem): Category | undefined => {
    let category = byId.get(CategoryID);
    while (category && category.CategoryLevelNo > level) category = byId.get(category.CategoryParentID);
    return category?.CategoryLevelNo === level ? category : undefined;
  };
  return [...grouped(items, categoryOf)].flatMap(([category, ofCategory]) =>
    category ? [categoryRow(category, ofCategory)] : [],
  );
}

/** Units are compared place by place: a carton that is the second unit here and the third there is not shared. */
function categoryRow(category: Category, items: readonly OfferedItem[]): PriceRow {
  const first = items[0]!;
  const places = UNITS.filter((unit) => {
    const id = first[`ItemUnitID${unit}`];
    return Boolean(id) && items.every((item) => item[`ItemUnitID${unit}`] === id);
  });
  const packsOf = (item: OfferedItem) => places.slice(1).map((place, at) => packs(item, places[at]!, place));
  const [ItemPackSize12 = null, ItemPackSize23 = null, ItemPackSize34 = null] = packsOf(first);
  const isTied = items.every((item) => item.isTied && packsOf(item).join() === packsOf(first).join());
  const unitAt = (at: number) => {
    const place = places[at];
    return place ? first[`ItemUnitID${place}`] : null;
  };
  return {
    ...NOTHING_FOUND,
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
    isTied,
    DefaultPricingUnit: shelfUnit(first),
    items,
    places,
  };
}

/** How many of one unit are in another one. */
function packs(item: OfferedItem, from: UnitNumber, to: UnitNumber): number {
  const sizes = [item.ItemPackSize12, item.ItemPackSize23, item.ItemPackSize34];
  return sizes.slice(from - 1, to - 1).reduce<number>((product, size) => product * (size ?? 1), 1);
}
