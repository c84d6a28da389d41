/*
 * Reads the categories of item type 0 in the order of their Id, each with the descriptions of its
 * level.
 */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Category } from './categories.ts';

/**
 * The inner join drops a category whose level has no row of its own.
 */
const CATEGORIES = sql<Category>`
  SELECT c.*, l.CategoryLevelDescLan1, l.CategoryLevelDescLan2, l.CategoryLevelDescLan3, l.CategoryLevelDescLan4
  FROM bfrdAllItemCategory c JOIN bfrdItemCategoryLevel l ON l.CategoryLevelNo = c.CategoryLevelNo
  WHERE c.CategoryItemTypeID = 0 ORDER BY c.Id`;

export const allCategories = (tx: Transaction): Promise<Category[]> => tx.getData(CATEGORIES);
