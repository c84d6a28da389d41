/** How many pieces of which products are noted of a visitor, narrowed by their categories. Leaving it changes nothing. */
import { html, nothing, type TemplateResult } from 'lit';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { DialogConfig } from '../../core/screens/ScreenStack.ts';
import { screen } from '../../core/screens/screen.ts';
import {
  ProductListId,
  type PromotedCategory,
  type PromotedItem,
} from '../../data/tables/promoterActivity.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { choiceChips, tickKey } from '../../kit/parts.ts';
import texts from './texts.ts';
import { type ListName, type Quantities, totalOf } from './VisitorSurvey.ts';

interface ProductsConfig extends DialogConfig {
  list: ListName;
  items: readonly PromotedItem[];
  quantities: Quantities;
  maxAllowedQty: number;
  /** The level of the categories, from 1 to 8; none where the products have no groups. */
  groupByCategoryLevel: number | null;
  categories: readonly PromotedCategory[];
}

/**
 * Stands for no filter. It shares its range with the category ids, so a category with the id 0
 * could not be picked by itself.
 */
const ALL = 0;

/**
 * Numbers within names count by value, so 'Size 2' comes before 'Size 10', and case and accents
 * make no difference. Made once, as a collator is costly to build for each comparison.
 */
const compareNames = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' }).compare;

class PromoterActivityItemController extends ScreenController<ProductsConfig, Quantities> {
  quantities: Quantities = {};
  category = ALL;

  initPanel({ list, quantities }: ProductsConfig): void {
    // The config's object itself is taken over, so it must be replaced and not changed in place:
    // otherwise a cancelled dialog would still have altered what it was opened with.
    this.quantities = quantities;
    this.titlebar = { title: texts[list] };
  }

  #categoryOf(item: PromotedItem): number | null {
    const { groupByCategoryLevel: level } = this.config;
    // The cast serves the type check alone: level 3 reads `ItemCategory3ID`. Without a level there
    // is no category.
    return level ? item[`ItemCategory${level as 1}ID`] : null;
  }

  /** Those that have products. */
  get categories(): readonly PromotedCategory[] {
    const { categories, items, list } = this.config;
    const used = new Set(items.map((item) => this.#categoryOf(item)));
    // The list has to match as well as the id, since `categories` may hold those of other lists.
    return categories.filter(
      ({ CategoryID, ItemStoreID }) => ItemStoreID === ProductListId[list] && used.has(CategoryID),
    );
  }

  get items(): PromotedItem[] {
    const nameOf = (item: PromotedItem) => this.lan(item, 'ItemName');
    // `filter` yields a new array, so `sort` leaves the order of the config's items alone.
    return this.config.items
      .filter((item) => this.category === ALL || this.#categoryOf(item) === this.category)
      .sort((a, b) => compareNames(nameOf(a), nameOf(b)));
  }

  onFilterListItemTap({ key }: KeyTap): void {
    // 'Category_12' gives 12 and 'Category_0' gives `ALL`; a key without an underscore keeps the
    // present filter.
    this.category = Number(key.split('_')[1] ?? this.category);
  }

  onItemListItemTap({ key, record: { ItemID } }: RecordTap<PromotedItem>): void {
    const { [ItemID]: before = 0, ...others } = this.quantities;
    // A tap on the product itself toggles: from 0 it takes one piece, from 3 it drops them all.
    // With 3 taken, 'add' gives 4, 'reduce' 2 and 'clear' 0.
    const isTaken = key === 'add' || (key !== 'reduce' && key !== 'clear' && before === 0);
    const quantity = isTaken ? before + 1 : key === 'reduce' ? before - 1 : 0;
    // A quantity of 0 is left out rather than stored, so a product that is put back leaves no
    // entry behind.
    this.quantities = quantity > 0 ? { ...others, [ItemID]: quantity } : others;
  }

  async onConfirmLabelTap({ key }: KeyTap): Promise<void> {
    const { maxAllowedQty } = this.config;
    if (key === 'cancel') this.close();
    if (key !== 'ok') return;
    // More may be picked than is allowed; it is the confirmation that is refused. With a limit of
    // 5, a total of 5 closes the dialog, while 6 shows the message and leaves it open to correct.
    if (totalOf(this.quantities) > maxAllowedQty)
      await this.core.showMessage('QtyExceedMaxQty', [maxAllowedQty]);
    else this.close(this.quantities);
  }
}

function productsView(dialog: PromoterActivityItemController): TemplateResult {
  const { categories, category, config, items, quantities } = dialog;
  const filters = [
    { key: `Category_${ALL}`, text: dialog.text(texts.all) },
    ...categories.map((one) => ({
      key: `Category_${one.CategoryID}`,
      text: dialog.lan(one, 'CategoryDesc'),
    })),
  ];
  // Taken from all quantities, also those of products that the filter hides at the moment.
  const total = totalOf(quantities);
  return html`
    ${
      config.groupByCategoryLevel
        ? html`<div class="chips" ${label({ tap: dialog.onFilterListItemTap })}>${choiceChips(`Category_${category}`, filters)}</div>`
        : nothing
    }
    <div class="picks">${list({
      rows: items,
      key: ({ ItemID }) => ItemID,
      row: (item) => productRow(dialog, item),
      tap: dialog.onItemListItemTap,
    })}</div>
    <div class="sum"><span>${dialog.text(texts.chosen, config.maxAllowedQty)}</span>
      <b class=${total > config.maxAllowedQty ? 'state bad' : ''}>${num(total)}</b></div>
    <div class="acts" ${label({ tap: dialog.onConfirmLabelTap })}>
      <button class="btn" key="cancel">${dialog.text('cancel')}</button>
      <button class="btn main" key="ok">${dialog.text('confirm')}</button>
    </div>`;
}

function productRow(dialog: PromoterActivityItemController, item: PromotedItem): TemplateResult {
  const quantity = dialog.quantities[item.ItemID] ?? 0;
  const name = dialog.lan(item, 'ItemName');
  // The key of the tick changes with the state: 'clear' when pieces are taken, otherwise 'item'.
  // `onItemListItemTap` tells these apart, as it does 'reduce' and 'add'.
  return html`<div class="row ${quantity > 0 ? 'on' : ''}" key="item">
    ${tickKey(quantity > 0 ? 'clear' : 'item', quantity > 0, name)}
    <button type="button" class="name" key="item">${name}</button>
    <div class="stepper end" role="group" aria-label=${name}>
      <button type="button" class="tool" key="reduce" aria-label=${dialog.text(texts.oneLess, name)}
        ?disabled=${quantity === 0}>${icon('minus')}</button>
      <output>${quantity}</output>
      <button type="button" class="tool" key="add" aria-label=${dialog.text(texts.oneMore, name)}>${icon('plus')}</button>
    </div>
  </div>`;
}

declare global {
  interface Screens {
    'merch-promoteractivityitem': PromoterActivityItemController;
  }
}

export default screen({
  type: 'promoteractivityitem',
  controller: PromoterActivityItemController,
  view: productsView,
});
