/** Narrows a list of items by the tree of their categories. Opened with `showItemCategory`. */
import { html, nothing, type TemplateResult } from 'lit';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import type { RecordStore } from '../../data/RecordStore.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { fact, tick } from '../../kit/parts.ts';
import {
  allCategories,
  branchOf,
  type Category,
  categoriesOf,
  highestFirst,
  initialsOf,
} from './itemCategories.ts';
import texts from './texts.ts';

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

interface Level {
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

function itemCategoryView(dialog: ItemCategoryController): TemplateResult {
  return html`<form ${label({ tap: dialog.onItemCategoryLabelTap })}>
    ${figures(dialog)}
    <div class="fields">${dialog.levels.map((level) => levelView(dialog, level))}</div>
    <div class="acts">
      <button type="button" class="btn" key="cancel">${dialog.text('cancel')}</button>
      <button class="btn main" key="ok">${dialog.text(texts.show)}</button>
    </div>
  </form>`;
}

/** What the list comes to, where its screen counts that. */
function figures(dialog: ItemCategoryController): TemplateResult | typeof nothing {
  const { NumberOfItems, TotalQty = 0, TotaLValue = 0 } = dialog.config;
  if (!NumberOfItems) return nothing;
  const { utils } = dialog;
  return html`<dl class="facts">
    ${fact(dialog.text(texts.items), num(NumberOfItems))}
    ${fact(dialog.text(texts.quantity), utils.number(TotalQty, 0))}
    ${fact(dialog.text(texts.value), utils.money(TotaLValue))}
  </dl>`;
}

function levelView(dialog: ItemCategoryController, { number, categories }: Level): TemplateResult {
  const areAllChecked = categories.every((category) => dialog.isChecked(category));
  return html`<section>
    <button type="button" class="row check" role="checkbox" aria-checked=${areAllChecked} key=${`All_${number}`}>
      ${tick(areAllChecked)}<b class="name">${dialog.lan(categories[0]!, 'CategoryLevelDesc')}</b>
    </button>
    <div class="reel">${categories.map((category) => tile(dialog, category))}</div>
  </section>`;
}

function tile(dialog: ItemCategoryController, category: Category): TemplateResult {
  const name = dialog.lan(category, 'CategoryDesc');
  // Arabic letters would join and no longer look like initials.
  const initials = [...initialsOf(name)].join('\u200c');
  return html`<button type="button" class="tile" key=${`Category_${category.CategoryID}`}
    aria-pressed=${dialog.isChecked(category)}><b aria-hidden="true">${initials}</b>${name}</button>`;
}

declare global {
  interface Screens {
    'core-itemcategory': ItemCategoryController;
  }
}

export default screen({
  type: 'itemcategory',
  controller: ItemCategoryController,
  view: itemCategoryView,
  titlebar: { title: texts.title },
});
