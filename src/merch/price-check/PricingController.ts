/**
 * A merchandiser notes what the company's goods cost in a shop, item by item or category by category: a tick says that the price is still that of
 * the last time, a second one that there is no price tag. One price may give those of the other units.
 */
import { html, nothing } from 'lit';
import { readPrices } from '../../core/product/customerPrices.ts';
import { isTied } from '../../core/product/pricing.ts';
import { UNITS } from '../../core/utils/units.ts';
import {
  byName,
  byNumber,
  bySale,
  ItemList,
  type ItemRow,
  itemsWithCode,
  listKeys,
  ORDER_OF_SALE,
} from '../../documents/ItemList.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import { icon } from '../../kit/icon.ts';
import { num } from '../../kit/number.ts';
import { allCategories } from '../../ui/item-category/itemCategories.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { noteKey, ShopCheckController } from '../ShopCheckController.ts';
import type { SavedLine } from '../shopChecks.ts';
import { type FoundPrices, PriceCheck } from './PriceCheck.ts';
import { unitPrices } from './priceLook.ts';
import { categoryRows, Found, itemRow, type Price, type PriceRow } from './priceRows.ts';
import { PRICED_ITEMS, readFound, readLastPrices, writePriceCheck } from './savedPrices.ts';
import texts from './texts.ts';

/** Names a saved check that is to be corrected. */
interface PricingConfig {
  PricingType?: number;
  PricingNumber?: string;
  PricingSerial?: string | number;
}

/** What outlives a killed app. */
interface KeptPrices {
  level: number;
  found: readonly FoundPrices[];
}

/** The value of `MustCheckAllItemsInPricing` with which nothing may be left out. */
const ALL = 2;

const orders = [
  { OrderID: 0, ...byName },
  { OrderID: 1, ...byNumber },
  { OrderID: ORDER_OF_SALE, ...bySale },
];

export class PricingController extends ShopCheckController<KeptPrices, PricingConfig> {
  readonly code = 'PRICING';
  check!: PriceCheck;
  /** The level of the categories that are looked at; 0 where it is the items themselves. */
  pricingItemCategoryLevel = 0;

  readonly items: ItemList<PriceRow, PricingController> = new ItemList<PriceRow, PricingController>(this, {
    all: () => this.check.rows,
    isEntered: ({ checkBehave }) => checkBehave !== Found.nothing,
    tick: {
      isOn: ({ checkBehave }) => (checkBehave === Found.noPrice ? 'mixed' : checkBehave === Found.price),
      tap: (row) => this.onCheckBoxTap(row),
    },
    keypad: {
      fieldList: [
        {
          fieldName: 'ItemPriceUnit',
          fieldType: 'unitPrice',
          title: texts.price,
          focusUnitFieldName: 'DefaultPricingUnit',
          isTied: (row) => row.isTied,
          confirm: this.confirmItemPrice,
        },
      ],
      showNextRecord: (row, step) => this.#showNextPrice(row, step),
      passesUnchanged: true,
      keys: () => [
        { key: 'NoPrice', text: this.text(texts.noPrice) },
        { key: 'NotChecked', text: this.text(texts.notChecked) },
      ],
      onUnitQuantityTap: (key, row) => this.onPriceKeyTap(key, row),
    },
    open: (row) => this.#askPrice(row),
    orders: () => orders,
    firstOrder: ORDER_OF_SALE,
    row: (row) => this.#rowOf(row),
    figure: (entered) => [this.text(texts.items), num(`${entered.length} / ${this.check.rows.length}`)],
    next: () => this.showPricingSummary(),
    actions: () => itemActions,
  });

  /** All that was looked at, once more before it counts. */
  readonly summary: ItemList<PriceRow, PricingController> = new ItemList<PriceRow, PricingController>(this, {
    all: () => this.check.checked,
    isEntered: () => true,
    keypad: () => this.items.keypad,
    open: (row) => this.#goTo(row),
    row: (row) => this.#rowOf(row),
    figure: (entered) => [this.text(texts.items), num(entered.length)],
    next: () => this.confirmPricing(),
    nextText: texts.save,
    orders: () => orders,
    firstOrder: ORDER_OF_SALE,
    actions: () => summaryActions,
  });

  get kept(): KeptPrices {
    return { level: this.pricingItemCategoryLevel, found: this.check.kept };
  }

  async offer(kept?: KeptPrices): Promise<unknown> {
    await this.#load(kept);
    if (this.check.rows.length === 0) return this.refuse('NoResult');
    return this.openPage({ name: 'items', titlebar: this.titlebar });
  }

  async #load(kept?: KeptPrices): Promise<void> {
    const { app, corrected, CustomerID, data, tolka } = this;
    const items = await this.readItems();
    const read = await data.transaction(async (tx) => {
      const customer = await tolka.getCustomer(tx, CustomerID);
      const saved = corrected && (await readFound(tx, corrected.type, corrected.number));
      const priced = corrected ? await tx.getData(PRICED_ITEMS, corrected.type, corrected.number) : [];
      const wanted = tolka.getCustomerSetting('PricingItemCategoryLevel', CustomerID, 0);
      // What was begun item by item goes on like that.
      const level = kept?.level ?? saved?.level ?? wanted;
      return {
        priced,
        prices: customer && (await readPrices(app, tx, customer)).selling,
        categories: level > 0 ? await allCategories(tx) : [],
        level,
        found: saved?.found ?? (await readLastPrices(tx, CustomerID, level)),
      };
    });
    // What the company has stopped to ask about stays in the check where it was noted.
    const asked = new Set(items.map(({ ItemID }) => ItemID));
    const others = read.priced.filter(({ ItemID }) => !asked.has(ItemID));
    // The customer's price list says of which items one price gives the others.
    const offered = [...items, ...others].map((item) => ({
      ...item,
      isTied: isTied(read.prices?.get(item.ItemID)),
    }));
    const { level } = read;
    const rows = level > 0 ? categoryRows(offered, read.categories, level) : offered.map(itemRow);
    // What a killed app has left takes the place of what was saved before, ticks and all.
    const before = kept ? read.found.map((one) => ({ ...one, found: Found.nothing })) : read.found;
    this.pricingItemCategoryLevel = level;
    this.check = new PriceCheck(rows, [...before, ...(kept?.found ?? [])]);
    await this.items.load();
  }

  protected override isShown({ ItemID }: SavedLine): boolean {
    return this.check.rows.some(({ items }) => items.some((item) => item.ItemID === ItemID));
  }

  async reset(): Promise<void> {
    if ((await this.core.showConfirmMessage('ConfirmPricingReset')) !== true) return;
    this.items.keypad.close();
    this.note = this.corrected?.note ?? '';
    await this.#load();
    this.unsaved.keep();
  }

  // What is found ---------------------------------------------------------------------------------------------------

  /** A price that nobody knows yet is asked for at once. */
  async onCheckBoxTap(row: PriceRow): Promise<void> {
    const { check, items } = this;
    check.tick(row);
    this.unsaved.keep();
    if (row.checkBehave === Found.price && !check.hasPrice(row)) await items.keypad.show(row);
    else if (items.keypad.itemRecord === row) items.keypad.close();
  }

  onPriceKeyTap(key: string, row: PriceRow): void {
    if (key === 'NotChecked') this.check.forget(row);
    else {
      row.checkBehave = Found.price;
      this.check.tick(row);
    }
    this.items.keypad.close();
    this.unsaved.keep();
  }

  async #askPrice(row: PriceRow): Promise<void> {
    if (this.check.isAsked(row)) await this.items.keypad.show(row);
  }

  /** Shows it in the list, whatever was looked for there, and asks for its price. */
  async #goTo(row: PriceRow): Promise<void> {
    await this.closePage();
    await this.items.reveal(row);
    await this.#askPrice(row);
  }

  confirmItemPrice(row: PriceRow, prices: readonly Price[]): Answer {
    this.check.enter(row, prices);
    this.unsaved.keep();
    return true;
  }

  /** Leads on along the shelf, past what has no unit in common. */
  #showNextPrice(row: PriceRow, step: 1 | -1): unknown {
    const { keypad, store } = this.items;
    const priced = store.rows.filter((one) => this.check.isAsked(one));
    const next = priced[priced.indexOf(row) + step];
    return next && keypad.show(next);
  }

  /** Asks for the price, also before the save. Of a category any item will do. */
  async readBarcode(code: string): Promise<void> {
    const { app, check, core, items } = this;
    const rowOf = new Map(check.rows.flatMap((row) => row.items.map((item) => [item, row] as const)));
    const [found] = await itemsWithCode(app, code, rowOf.keys());
    const row = found && rowOf.get(found.item);
    if (!row) return core.showMessage('InvalidBarcode', [code]);
    await this.closePage();
    await items.reveal(row);
    if (!check.isAsked(row)) return;
    const own = UNITS[row.places.indexOf(found.unit ?? 1)] ?? 1;
    await items.keypad.show(row, undefined, { focusUnitFieldName: `ItemUnitID${own}` });
  }

  // How it looks ----------------------------------------------------------------------------------------------------

  /** The price that one reads first, and below it those of the other units. */
  #rowOf(row: PriceRow): ItemRow {
    const { check } = this;
    if (!check.isAsked(row)) return { quantity: nothing, isOut: true, stock: this.text(texts.noUnit) };
    if (row.checkBehave === Found.noPrice)
      return { quantity: html`<small>${this.text(texts.noPrice)}</small>` };
    if (check.isUnpriced(row) && row !== this.items.keypad.itemRecord)
      return {
        quantity: nothing,
        stock: html`<span class="state warn">${icon('warn')}${this.text(texts.unpriced)}</span>`,
      };
    const prices = unitPrices(this, row);
    if (row.checkBehave === Found.nothing)
      return {
        quantity: nothing,
        stock: prices.length > 0 ? html`<span>${this.text(texts.lastTime)} ${prices[0]}</span>` : nothing,
      };
    const [quantity = nothing, ...others] = prices;
    return { quantity, stock: html`<span>${others}</span>` };
  }

  // The end ---------------------------------------------------------------------------------------------------------

  /** Leads to what is still missing. */
  async showPricingSummary(): Promise<void> {
    const { check, core, items, tolka } = this;
    if (items.isEnteredOnly) await items.load();
    // The first as he sees them, also of those that a search hides.
    const { allRows } = items.store;
    const unpriced = allRows.find((row) => check.isUnpriced(row));
    const missing = allRows.find((row) => check.isMissing(row));
    if (unpriced) {
      await core.showMessage('ZeroPrice', [this.lan(unpriced, 'ItemName')]);
      return this.#goTo(unpriced);
    }
    if (missing && tolka.getSetting('MustCheckAllItemsInPricing', 0) === ALL) {
      await core.showMessage('CheckAllItems', [this.lan(missing, 'ItemName')]);
      return this.#goTo(missing);
    }
    if (check.checked.length === 0) return core.showMessage('PleaseCheckItems');
    this.summary.showAll();
    await this.summary.load();
    this.openPage({ name: 'summary', titlebar: { ...this.titlebar, title: texts.summary } });
  }

  async confirmPricing(): Promise<void> {
    const { app, check, note, pricingItemCategoryLevel: level } = this;
    await this.save({
      total: () => this.text(level > 0 ? texts.categoryCount : 'itemCount', check.checked.length),
      write: (_, save, document) => writePriceCheck(app, save, { ...document, check, level, note }),
    });
  }
}

const keys = listKeys<PricingController>(({ items }) => items);
const itemActions: readonly ScreenAction<PricingController>[] = [
  noteKey,
  keys.entered,
  keys.categories,
  keys.orderBy,
  {
    key: 'Reset',
    icon: 'undo',
    text: texts.reset,
    isOffered: ({ check }) => check.checked.length > 0,
    tap: (screen) => screen.reset(),
  },
];
const summaryActions: readonly ScreenAction<PricingController>[] = [
  noteKey,
  listKeys<PricingController>(({ summary }) => summary).orderBy,
];
