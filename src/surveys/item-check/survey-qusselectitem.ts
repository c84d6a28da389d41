/** Which of the company's items, or of its categories, a supervisor finds in a shop, beside what the customer got the last time. */
import { html, nothing } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { int } from '../../data/tables/table.ts';
import { categoryItems } from '../../documents/categoryItems.ts';
import { SHOP_ITEMS } from '../../documents/shop.ts';
import { allCategories } from '../../ui/item-category/itemCategories.ts';
import { lookUp } from '../checks/lookUp.ts';
import { type AskedItem, Found, type FoundItem } from './ItemCheck.ts';
import { ItemCheckController, type ItemLook, itemActions } from './ItemCheckController.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'survey-qusselectitem': SelectItemController;
  }
}

/** What the company tells of an item or of a category. */
const lastFound = { ItemID: int, ItemCategoryID: int, ItemQty: int };

class SelectItemController extends ItemCheckController {
  readonly leaving = 'CancelSelectItem';
  readonly nothing = 'NoResult';
  /** How much the customer got the last time, by the ids of items or categories. */
  #last = new Map<number, number>();

  readonly #actions: typeof itemActions = [
    { key: 'refreshButton', icon: 'sync', text: texts.askLast, tap: () => this.onRefreshButtonTap() },
    ...itemActions,
  ];
  readonly look: ItemLook = {
    row: (item) => ({ quantity: this.#quantityOf(item), stock: this.#noteOn(item), isOut: item.isLocked }),
    actions: () => this.#actions,
  };

  /** The level of the categories that are looked for; 0 where it is the items themselves. */
  get level(): number {
    return this.tolka.getSetting('DistributionItemCategoryLevel', 0);
  }

  /** With this setting answers to questions can be corrected on the same day, and what was found of items cannot. */
  override get isFinal(): boolean {
    return this.canCorrect;
  }

  readItems(): Promise<readonly AskedItem[]> {
    return this.data.transaction(async (tx) => {
      const items = await tx.getKept(SHOP_ITEMS);
      if (this.level === 0) return items.map((item) => ({ ...item, isMust: item.MustStockItem === 1 }));
      return categoryItems(items, await allCategories(tx), this.level).map((category) => ({
        ...category,
        isMust: category.items.some(({ MustStockItem }) => MustStockItem === 1),
      }));
    });
  }

  #quantityOf(item: FoundItem): unknown {
    if (item.found === Found.absent) return html`<small>${this.text(texts.absent)}</small>`;
    return item.ItemQty > 0 ? this.utils.unitCounts(item, item.ItemQty) : nothing;
  }

  #noteOn(item: FoundItem): unknown {
    const last = this.#last.get(item.ItemID);
    if (last && item.NumberOfUnits > 0) return this.text(texts.lastTime, this.utils.unitText(item, last));
    if (item.isLocked) return this.text(texts.savedToday);
    return item.isMust && item.found === Found.nothing ? this.text(texts.must) : nothing;
  }

  async onRefreshButtonTap(): Promise<void> {
    const { app, level } = this;
    const told = await (level === 0
      ? lookUp(app, 'SurveyLastDist')
      : lookUp(app, 'SurveyLastDistCategory', { DistributionItemCategoryLevel: level }));
    if (!told) return;
    const id = level === 0 ? 'ItemID' : 'ItemCategoryID';
    const rows = asRows({ columns: lastFound }, told.data, [id, 'ItemQty']);
    this.#last = new Map(rows.map((row) => [row[id], row.ItemQty]));
  }

  /** Leads to what has to be looked for. */
  override async onConfirmButtonTap(): Promise<void> {
    const missing = this.shop.open.find(({ isMust }) => isMust);
    if (!missing) return super.onConfirmButtonTap();
    await this.core.showMessage('MustCheckItem', [this.lan(missing, 'ItemName')]);
    await this.items.reveal(missing);
    // Without a quantity to type, a tap says that it is there: that is for her to say.
    if (missing.NumberOfUnits > 0) await this.showItemQty(missing);
  }
}

export default screen({
  type: 'qusselectitem',
  controller: SelectItemController,
  view: ({ items }) => items.view(),
  titlebar: { isForVisit: true },
  enableRuntime: true,
});
