/** What prices are asked of in a shop: items, or whole categories in the units that all their items have. */
import { shelfUnit, UNITS, type UnitNumber } from '../../core/utils/units.ts';
import type { Item } from '../../data/tables/items.ts';
import { categoryItems, packsBetween } from '../../documents/categoryItems.ts';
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
export const categoryRows = (
  items: readonly OfferedItem[],
  categories: readonly Category[],
  level: number,
): PriceRow[] =>
  categoryItems(items, categories, level).map((category) => {
    const first = category.items[0]!;
    const packs = packsBetween(first, category.places).join();
    return {
      ...category,
      ...NOTHING_FOUND,
      isTied: category.items.every(
        (item) => item.isTied && packsBetween(item, category.places).join() === packs,
      ),
      DefaultPricingUnit: shelfUnit(first),
    };
  });
