/** The tree of item categories, of up to four levels, and which of them are left out of a list of items. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { ItemCategory, ItemCategoryLevel } from '../../data/tables/items.ts';

export type Category = ItemCategory & Omit<ItemCategoryLevel, 'CategoryLevelNo'>;

export const highestFirst = (categories: readonly Category[]): Category[] =>
  [...categories].sort((a, b) => a.CategoryLevelNo - b.CategoryLevelNo);

/** The categories to which an item belongs, with all above them, in their order. */
export function categoriesOf(all: readonly Category[], items: readonly { CategoryID: number }[]): Category[] {
  const byId = new Map(all.map((category) => [category.CategoryID, category]));
  const kept = new Set<Category>();
  for (const { CategoryID } of items) {
    let category = byId.get(CategoryID);
    while (category && !kept.has(category)) {
      kept.add(category);
      category = byId.get(category.CategoryParentID);
    }
  }
  return all.filter((category) => kept.has(category));
}

/** The category and all below it. The highest level must come first in the tree. */
export function branchOf(tree: readonly Category[], top: Category): Category[] {
  const ids = new Set([top.CategoryID]);
  for (const { CategoryID, CategoryParentID } of tree) if (ids.has(CategoryParentID)) ids.add(CategoryID);
  return tree.filter(({ CategoryID }) => ids.has(CategoryID));
}

/** "SD" for soft drinks, "DA" for dairy: what a category is known by at a glance. */
export function initialsOf(name: string): string {
  const [first = '', second] = name.split(' ').filter(Boolean);
  return (first.slice(0, 1) + (second ?? first.slice(1)).slice(0, 1)).toUpperCase();
}

const CATEGORIES = sql<Category>`
  SELECT c.*, l.CategoryLevelDescLan1, l.CategoryLevelDescLan2, l.CategoryLevelDescLan3, l.CategoryLevelDescLan4
  FROM bfrdAllItemCategory c JOIN bfrdItemCategoryLevel l ON l.CategoryLevelNo = c.CategoryLevelNo
  WHERE c.CategoryItemTypeID = 0 ORDER BY c.Id`;

export const allCategories = (tx: Transaction): Promise<Category[]> => tx.getData(CATEGORIES);
