import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { RecordStore } from '../../data/RecordStore.ts';
import type { KeyTap } from '../../kit/label.ts';
import { branchOf, type Category, categoriesOf, highestFirst } from './categories.ts';
import { allCategories } from './queries.ts';

interface ItemCategoryConfig {
  /** The items as they are shown now. */
  itemStore: Pick<RecordStore<{ CategoryID: number }>, 'rows'>;
  /** An earlier answer, to go on with. */
  CheckedItems?: CategoryAnswer | undefined;
  /** What the list comes to, for those who want to see it here. */
  TotalQty?: number;
  NumberOfItems?: number;
  TotaLValue?: number;
}

export interface CategoryAnswer {
  /** The categories whose items leave the list: also those of which it shows nothing now, since a search may hide them. */
  unchecked: ReadonlySet<number>;
  /** 1 when any is left out. */
  catFilterIsChanged: 0 | 1;
}

export interface Level {
  /** 1 for the highest. */
  number: number;
  categories: readonly Category[];
}

export class ItemCategoryController extends ScreenController<ItemCategoryConfig, CategoryAnswer> {
  /** All that the company has, and those of them that the items belong to. */
  #all: readonly Category[] = [];
  tree: readonly Category[] = [];
  unchecked: ReadonlySet<number> = new Set();

  async initPanel({ itemStore, CheckedItems }: ItemCategoryConfig): Promise<void> {
    this.#all = highestFirst(await this.data.transaction(allCategories));
    this.tree = categoriesOf(this.#all, itemStore.rows);
    this.unchecked = CheckedItems?.unchecked ?? new Set();
  }

  isChecked({ CategoryID }: Category): boolean {
    return !this.unchecked.has(CategoryID);
  }

  /** Below a category that is left out there is nothing to choose. */
  get levels(): Level[] {
    const isOpen = ({ CategoryParentID }: Category): boolean => !this.unchecked.has(CategoryParentID);
    const levels = [1, 2, 3, 4].map((number) => ({
      number,
      categories: this.tree.filter((category) => category.CategoryLevelNo === number && isOpen(category)),
    }));
    return levels.filter(({ categories }) => categories.length > 0);
  }

  /** Keys are those of a category, or "All_2" for all of the second level. */
  onItemCategoryLabelTap({ key }: Pick<KeyTap, 'key'>): void {
    const level = this.levels.find(({ number }) => key === `All_${number}`);
    const category = this.tree.find(({ CategoryID }) => key === `Category_${CategoryID}`);
    if (category) this.#check([category], !this.isChecked(category));
    if (level) this.#check(level.categories, !level.categories.every((one) => this.isChecked(one)));
    if (key === 'cancel') this.close();
    if (key === 'ok') this.#confirm();
  }

  /** What lies below a category goes with it. */
  #check(categories: readonly Category[], isChecked: boolean): void {
    const unchecked = new Set(this.unchecked);
    for (const { CategoryID } of categories.flatMap((category) => branchOf(this.#all, category))) {
      if (isChecked) unchecked.delete(CategoryID);
      else unchecked.add(CategoryID);
    }
    this.unchecked = unchecked;
  }

  #confirm(): void {
    const { unchecked } = this;
    this.close({ unchecked, catFilterIsChanged: unchecked.size > 0 ? 1 : 0 });
  }
}
