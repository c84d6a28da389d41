/**
 * The list of items that a document is filled from: searched, scanned, ordered, narrowed by categories or to what is entered, with the
 * keypad on a tap and the next step in its foot.
 *
 *   readonly items = new ItemList<RequestedItem>(this, {
 *     all: () => this.requestable,
 *     isEntered: ({ ItemQty }) => ItemQty > 0,
 *     keypad: { fieldList: [{ fieldName: 'ItemQty', fieldType: 'unitQty', title: texts.wanted, confirm: this.confirmItemQty }] },
 *     row: (item) => ({ quantity: this.utils.unitCounts(item, item.ItemQty) }),
 *     figure: (entered) => [this.text(texts.items), num(entered.length)],
 *     next: () => this.confirm(),
 *   });
 *
 * `items.load()` shows what there is, also after a download; the screen's view is `items.view()`, and its `readBarcode` hands over to that of
 * the list. A row may have plus and minus (`step`), or a box to tick (`tick`); what else is said of an item is a key of its keypad.
 */
import { html, nothing, type TemplateResult } from 'lit';
import type { App } from '../app.ts';
import { namesOf } from '../base/names.ts';
import { messages, type Text, texts } from '../base/translations.ts';
import type { LangTag } from '../core/locale/Locale.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import { UNITS, type UnitNumber } from '../core/utils/units.ts';
import type { Compare, RecordStore } from '../data/RecordStore.ts';
import type { Item } from '../data/tables/items.ts';
import { icon } from '../kit/icon.ts';
import { type KeyTap, type LabelChange, type LabelKeyup, label } from '../kit/label.ts';
import { list, type RecordTap } from '../kit/list.ts';
import { blank, searchOrScan, tickKey } from '../kit/parts.ts';
import { marked, searchAhead, searchBy, words } from '../kit/search.ts';
import type { CategoryAnswer } from '../ui/item-category/core-itemcategory.ts';
import { UnitQuantity } from '../ui/unit-quantity/UnitQuantity.ts';
import type { UnitQuantityConfig } from '../ui/unit-quantity/UnitQuantityConfig.ts';
import { MoreKeys, type ScreenAction } from './MoreKeys.ts';
import { FURTHER_CODES } from './queries.ts';

messages({
  ItemNotOffered: [
    '{0} does not go on this document',
    'لا يمكن إضافة {0} إلى هذا المستند',
    '{0} ne va pas sur ce document',
  ],
});

const names = texts({
  search: ['Name, number, code', 'الاسم أو الرقم أو الباركود', 'Nom, numéro, code'],
  more: ['One pack more', 'إضافة عبوة', 'Un colis de plus'],
  less: ['One pack less', 'إنقاص عبوة', 'Un colis de moins'],
  moreOfOne: ['One more', 'زيادة', 'Un de plus'],
  lessOfOne: ['One less', 'إنقاص', 'Un de moins'],
  scan: ['Scan a barcode', 'مسح الباركود', 'Scanner un code-barres'],
  next: ['Next', 'التالي', 'Suivant'],
  nothingFound: ['No item found', 'لا يوجد صنف مطابق', 'Aucun article trouvé'],
  nothingOffered: ['Nothing to choose from', 'لا توجد أصناف للاختيار', 'Aucun article à choisir'],
  searchHint: [
    'Try a part of the name or of the number.',
    'جرّب جزءًا من الاسم أو الرقم.',
    'Essayez une partie du nom ou du numéro.',
  ],
  someCategories: ['Some categories are hidden', 'بعض الفئات مخفية', 'Catégories masquées'],
  showAll: ['Show all', 'إظهار الكل', 'Tout afficher'],
  enteredSoFar: ['Entered so far', 'ما تم إدخاله', 'Déjà saisi'],
  nothingYet: ['Nothing yet', 'لا شيء بعد', "Rien pour l'instant"],
  entered: ['Entered', 'المُدخلة', 'Saisis'],
  categories: ['Categories', 'الفئات', 'Catégories'],
  sortBy: ['Sort', 'ترتيب', 'Trier'],
  byName: ['Name', 'الاسم', 'Nom'],
  byNumber: ['Number', 'الرقم', 'Numéro'],
  favourites: ['Favourites', 'المفضلة', 'Favoris'],
  ofSale: ['Order of sale', 'ترتيب البيع', 'Ordre de vente'],
});

/** What the list has to know of an item. */
export type ListedItem = Pick<
  Item,
  | 'ItemID'
  | 'ItemNumber'
  | `ItemNameLan${1 | 2 | 3}`
  | 'CategoryID'
  | 'FavoriteItem'
  | 'FavoriteSequence'
  | 'SalesSequence'
  | `ItemUnitID${1 | 2 | 3 | 4}`
  | `ItemUnitBarcode${1 | 2 | 3 | 4}`
  | 'NumberOfUnits'
  | 'ItemPackSize12'
  | 'ItemPackSize23'
  | 'ItemPackSize34'
> & { CustomerItemNumber?: string | null };

// Order ---------------------------------------------------------------------------------------------------------------

/** An order in which items are listed, with the number that the company knows it by. */
export interface ItemOrder<Item> {
  OrderID: number;
  name: Text;
  compare: (tag: LangTag) => Compare<Item>;
  /** Leaves out the others. */
  shows?: (item: Item) => boolean;
}

const compareTexts = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' }).compare;

export const byName = {
  name: names.byName,
  compare: (tag: LangTag) => (a: ListedItem, b: ListedItem) =>
    compareTexts(a[`ItemName${tag}`] ?? '', b[`ItemName${tag}`] ?? ''),
};
export const byNumber = {
  name: names.byNumber,
  compare: () => (a: ListedItem, b: ListedItem) => compareTexts(a.ItemNumber, b.ItemNumber),
};
export const onlyFavourites = {
  name: names.favourites,
  compare: () => (a: ListedItem, b: ListedItem) => a.FavoriteSequence - b.FavoriteSequence,
  shows: ({ FavoriteItem }: ListedItem) => FavoriteItem === 1,
};
export const bySale = {
  name: names.ofSale,
  compare: () => (a: ListedItem, b: ListedItem) => a.SalesSequence - b.SalesSequence,
};

/** The company's own order: goods that stand side by side in a shop follow each other. */
export const ORDER_OF_SALE = 3;

const usualOrders: readonly ItemOrder<ListedItem>[] = [
  { OrderID: 0, ...byName },
  { OrderID: 1, ...byNumber },
  { OrderID: 2, ...onlyFavourites },
  { OrderID: ORDER_OF_SALE, ...bySale },
];

// Search --------------------------------------------------------------------------------------------------------------

/** What begins with the typed text in the user's language comes first; what has only some of its words follows. */
const searchIn = (tag: LangTag) =>
  searchBy<ListedItem>((item) => [
    item[`ItemName${tag}`],
    ...namesOf(item, 'ItemName'),
    item.ItemNumber,
    item.CustomerItemNumber,
    item.ItemUnitBarcode1,
  ]);
const nameSearch = searchBy<ListedItem>((item) => namesOf(item, 'ItemName'));
const searches = new Map<LangTag, ReturnType<typeof searchIn>>();
export function itemSearch(tag: LangTag): ReturnType<typeof searchIn> {
  const known = searches.get(tag) ?? searchIn(tag);
  searches.set(tag, known);
  return known;
}

/** Where the company has more items than a device can hold, the list shows what was looked for. */
export interface ItemSearch<Item> {
  isOn(): boolean;
  find(text: string): Promise<readonly Item[]>;
  withCode(code: string): Promise<readonly Item[]>;
}

// Scans ---------------------------------------------------------------------------------------------------------------

export interface ScannedItem<Item> {
  item: Item;
  /** The unit that the code stands on. */
  unit: UnitNumber | undefined;
}

/** The value of `BarcodeCounting` with which each scan adds a unit. */
const COUNTS = 1;

// The list ------------------------------------------------------------------------------------------------------------

/** What a row tells of its item, beside name and number. */
export interface ItemRow {
  /** How much of it is on the document. */
  quantity: unknown;
  /** After its name. */
  sign?: unknown;
  /** After its number, such as a price. */
  about?: unknown;
  /** How much there is of it. */
  stock?: unknown;
  /** There is none left. */
  isOut?: boolean;
  /** In a line of its own. */
  below?: unknown;
}

export interface ItemListConfig<Item extends ListedItem, Screen extends ScreenController> {
  /** All that can be chosen. */
  all: () => Iterable<Item>;
  /** What tells a line from the others, where an item may have several. */
  keyOf?: (item: Item) => string | number;
  isEntered: (item: Item) => boolean;
  /** Those with a quantity, in the order in which they are shown; else that of the list. */
  entered?: () => readonly Item[];
  /** What can be typed on an item; or a keypad that the screen has already. */
  keypad: Omit<UnitQuantityConfig<Item>, 'itemStore'> | (() => UnitQuantity<Item>);
  row: (item: Item) => ItemRow;
  /** Plus and minus on each row: one pack more, or less. */
  step?: (item: Item, way: 1 | -1) => unknown;
  /**
   * A box to tick before each name. As long as it is not ticked, the whole row is that box; then the rest of it opens the keypad. Where most
   * items are typed on, only the box itself ticks (`isAlone`).
   */
  tick?:
    | { isOn: (item: Item) => boolean | 'mixed'; tap: (item: Item) => unknown; isAlone?: boolean }
    | undefined;
  /** The number that counts, beside the next step: its name and its value. */
  figure: (entered: readonly Item[]) => readonly [name: string, value: unknown];
  next: () => unknown;
  nextText?: Text;
  /** Whether there is a next step. Unless said otherwise, it takes an item that is entered. */
  mayGoOn?: () => boolean;

  /** What is left out, asked for anew each time. Whatever is listed or scanned passes all of them. */
  filters?: () => readonly ((item: Item) => boolean)[];
  /** The first is that of the beginning, unless `firstOrder` names another one. */
  orders?: () => readonly ItemOrder<Item>[];
  firstOrder?: number;
  /** What stands above all others, whatever the order. */
  isFirst?: (item: Item) => boolean;
  search?: ItemSearch<Item>;
  /** Where several units of an item bear one code, a scan is about the largest of them; else about the smallest. */
  scansLargestUnit?: boolean;
  /** The rarer keys; those that every list can have are made by `listKeys`. */
  actions?: () => readonly ScreenAction<Screen>[];
  /** What the document comes to, for those who choose categories. */
  totals?: () => { TotalQty?: number; NumberOfItems?: number; TotaLValue?: number };
  /** What a tap opens in place of the keypad, and what a held tap does. A scan opens the keypad all the same: else the screen asks `scan`. */
  open?: (item: Item) => unknown;
  hold?: (item: Item) => unknown;
  /** Further keys that its rows show, with what a tap on them does. */
  keys?: Readonly<Record<string, (item: Item) => unknown>>;
}

export class ItemList<Item extends ListedItem, Screen extends ScreenController = ScreenController> {
  readonly store: RecordStore<Item>;
  readonly more: MoreKeys<Screen>;
  readonly config: ItemListConfig<Item, Screen>;
  searchtext = '';
  isEnteredOnly = false;
  categories: CategoryAnswer | undefined;
  OrderID: number;
  #screen: Screen;
  #keypadOf: () => UnitQuantity<Item>;

  constructor(screen: Screen, config: ItemListConfig<Item, Screen>) {
    this.#screen = screen;
    this.config = config;
    this.store = screen.data.createStore<Item>();
    this.OrderID = this.#firstOrder;
    if (typeof config.keypad === 'function') this.#keypadOf = config.keypad;
    else {
      const keypad = new UnitQuantity<Item>(screen, { ...config.keypad, itemStore: this.store });
      this.#keypadOf = () => keypad;
    }
    const usualKeys = Object.values(listKeys(() => this));
    this.more = new MoreKeys(screen, config.actions ?? (() => usualKeys));
  }

  get keypad(): UnitQuantity<Item> {
    return this.#keypadOf();
  }
  get orders(): readonly ItemOrder<Item>[] {
    return this.config.orders?.() ?? usualOrders;
  }
  get #firstOrder(): number {
    return this.config.firstOrder ?? this.orders[0]!.OrderID;
  }
  get isSearched(): boolean {
    return this.config.search?.isOn() ?? false;
  }
  get entered(): readonly Item[] {
    return this.config.entered?.() ?? [...this.config.all()].filter(this.config.isEntered);
  }

  #turn = 0;
  /** What the user wants to see alone, such as the goods on the van. */
  #wanted = new Set<(item: Item) => boolean>();

  // What is listed --------------------------------------------------------------------------------------------------

  /** Shows what there is, or what is looked for. */
  async load(): Promise<void> {
    const { all, search } = this.config;
    const turn = ++this.#turn;
    const items = this.isSearched ? await search!.find(this.searchtext) : all();
    // Something else has been asked for meanwhile.
    if (turn !== this.#turn) return;
    this.#show(items, false);
    if (!this.isSearched) void searchAhead(itemSearch(this.#screen.core.LangTag), this.store.allRows);
  }

  showEntered(): void {
    this.#show(this.entered, true);
  }

  #show(items: Iterable<Item>, isEnteredOnly: boolean): void {
    this.isEnteredOnly = isEnteredOnly;
    this.store.load(items);
    this.orderBy(this.OrderID);
  }

  /** Brings items into the list that nobody has looked for. */
  bring(items: readonly Item[]): void {
    const { rows } = this.store;
    const others = rows.filter((item) => !items.includes(item));
    if (others.length + items.length > rows.length) this.#show([...items, ...others], this.isEnteredOnly);
  }

  orderBy(orderId: number): void {
    this.OrderID = orderId;
    const compare = this.#order.compare(this.#screen.core.LangTag);
    const isFirst = this.config.isFirst ?? (() => false);
    const first = new Set(this.store.allRows.filter(isFirst));
    this.store.sort(
      first.size > 0 ? (a, b) => Number(first.has(b)) - Number(first.has(a)) || compare(a, b) : compare,
    );
    this.filter();
  }
  get #order(): ItemOrder<Item> {
    return this.orders.find(({ OrderID }) => OrderID === this.OrderID) ?? this.orders[0]!;
  }

  /** What a key for all listed items is about. The findings of a search end in items that share one word with it: those are not meant. */
  get meant(): readonly Item[] {
    const { isSearched, searchtext, store } = this;
    if (!searchtext || isSearched) return store.rows;
    // A size, such as 330 ml, stands in many a barcode.
    const byName = nameSearch(searchtext)(store.rows);
    const whole = byName.length > 0 ? byName : itemSearch(this.#screen.core.LangTag)(searchtext)(store.rows);
    return whole.length > 0 ? whole : store.rows;
  }

  /** Leaves out what is not offered now, nor looked for. */
  filter(): void {
    const { categories, store } = this;
    store.clearFilter(true);
    for (const isOffered of this.config.filters?.() ?? []) store.filter(isOffered);
    for (const isWanted of this.#wanted) store.filter(isWanted);
    if (this.#order.shows) store.filter(this.#order.shows);
    if (categories) store.filter(({ CategoryID }) => !categories.unchecked.has(CategoryID));
    if (this.searchtext && !this.isSearched)
      store.search(itemSearch(this.#screen.core.LangTag)(words(this.searchtext)));
  }

  chooseCategories(categories: CategoryAnswer | undefined): void {
    this.categories = categories;
    this.filter();
  }

  showsOnly(isWanted: (item: Item) => boolean): boolean {
    return this.#wanted.has(isWanted);
  }
  /** Switches it on and off. */
  showOnly(isWanted: (item: Item) => boolean): void {
    if (!this.#wanted.delete(isWanted)) this.#wanted.add(isWanted);
    this.filter();
  }

  /** Nothing that the user has chosen to leave out stays out. */
  showAll(): void {
    this.searchtext = '';
    this.categories = undefined;
    this.#wanted.clear();
    this.OrderID = this.#firstOrder;
    if (this.isSearched) this.showEntered();
    else this.orderBy(this.OrderID);
  }

  /** Nothing is entered any more: there is everything to choose from, but for what he is looking for. */
  async startAgain(): Promise<void> {
    this.categories = undefined;
    if (this.isEnteredOnly) await this.load();
    else this.filter();
  }

  /** What is scanned is seen, whatever the user has looked for before. */
  async reveal(item: Item): Promise<void> {
    const isListed = () => this.store.rows.includes(item);
    if (!isListed() && this.isEnteredOnly && !this.isSearched) await this.load();
    if (!isListed()) this.showAll();
    if (!isListed()) this.bring([item]);
  }

  // Typed and tapped ------------------------------------------------------------------------------------------------

  onItemListItemTap = ({ key, record }: RecordTap<Item>): unknown => {
    if (key === 'CheckBox') return this.config.tick?.tap(record);
    const own = this.config.keys?.[key];
    if (own) return own(record);
    const way = ({ ItemQtyAdd: 1, ItemQtyMinus: -1 } as const)[key];
    return way ? this.config.step?.(record, way) : this.open(record);
  };

  open(item: Item): unknown {
    return this.config.open ? this.config.open(item) : this.keypad.show(item);
  }

  onFootTap = async (tap: KeyTap): Promise<void> => {
    if (tap.key === 'Next') await this.config.next();
    else if (tap.key === 'barcode') await this.#screen.device.showBarcodeScanner();
    else await this.more.tap(tap);
  };

  onFootChange = ({ key, value }: LabelChange): unknown =>
    key === 'searchtext' ? this.lookFor(value) : undefined;

  /** Enter takes the best finding: search, Enter, quantity, Enter. Who looks for nothing more goes on with it. */
  onFootKeyup = async ({ key, event }: LabelKeyup): Promise<void> => {
    if (key !== 'searchtext' || event.key !== 'Enter') return;
    await this.#finding;
    const [best] = this.store.rows;
    if (this.searchtext && best) await this.open(best);
    else if (!this.searchtext && this.entered.length > 0) await this.config.next();
  };

  lookFor(text: string): Promise<void> | undefined {
    this.searchtext = text;
    this.more.isOpen = false;
    if (this.isSearched) return this.#find();
    // Who sees what is entered looks for something else.
    if (text && this.isEnteredOnly) return this.load();
    this.filter();
    return undefined;
  }

  /** One search runs at a time. What is typed meanwhile is looked for next. */
  #finding: Promise<void> | undefined;
  #find(): Promise<void> {
    this.#finding ??= this.#findTyped().finally(() => {
      this.#finding = undefined;
    });
    return this.#finding;
  }
  async #findTyped(): Promise<void> {
    let text: string;
    do {
      text = this.searchtext;
      this.categories = undefined;
      await this.load();
    } while (text !== this.searchtext);
  }

  // Scanned ---------------------------------------------------------------------------------------------------------

  /** An item is seen, and counted or opened in the unit that was scanned. */
  async readBarcode(code: string): Promise<void> {
    const found = await this.scan(code);
    if (found) await this.enterScanned(found);
    else await this.refuseScan(code);
  }

  /** The first item on offer that has the code, which the list shows then. */
  async scan(code: string): Promise<ScannedItem<Item> | undefined> {
    if (this.searchtext) await this.lookFor('');
    if (this.isSearched) this.bring(await this.config.search!.withCode(code));
    const filters = this.config.filters?.() ?? [];
    const found = (await this.#withCode(code)).find(({ item }) =>
      filters.every((isOffered) => isOffered(item)),
    );
    if (found) await this.reveal(found.item);
    return found;
  }

  #withCode(code: string): Promise<ScannedItem<Item>[]> {
    return itemsWithCode(this.#screen.app, code, this.config.all(), this.config.scansLargestUnit);
  }

  /** Nobody knows the code, or its item is not offered here. */
  async refuseScan(code: string): Promise<void> {
    const [known] = await this.#withCode(code);
    const { core } = this.#screen;
    if (known) await core.showMessage('ItemNotOffered', [core.lan(known.item, 'ItemName')]);
    else await core.showMessage('InvalidBarcode', [code]);
  }

  /** Where the company counts by scanning, each scan adds a unit. Else the keypad opens on it. */
  async enterScanned({ item, unit }: ScannedItem<Item>): Promise<void> {
    const { keypad } = this;
    const field = keypad.config.fieldList.find(({ isOffered }) => isOffered?.(item) ?? true);
    const isCounting = this.#screen.tolka.getSetting('BarcodeCounting', 0) === COUNTS;
    if (isCounting && field?.fieldType === 'unitQty' && !keypad.target) {
      const units = this.#screen.utils.splitUnits(item, 0, field.UseItemCWUnitList);
      const pack = unit ? units[unit - 1]?.pack : undefined;
      const before = Number((item as Record<string, unknown>)[field.fieldName] ?? 0);
      await field.confirm.call(this.#screen, item, before + (pack ?? 1));
      keypad.seek = { record: item };
    } else {
      await keypad.show(
        item,
        keypad.target ? undefined : (field?.fieldName as Parameters<typeof keypad.show>[1]),
        {
          ...(unit && { focusUnitFieldName: `Item${field?.UseItemCWUnitList ? 'CW' : ''}UnitID${unit}` }),
        },
      );
    }
  }

  // What the user chooses --------------------------------------------------------------------------------------------

  async askCategories(): Promise<void> {
    const before = this.categories;
    this.chooseCategories(undefined);
    const chosen = await this.#screen.core.addPanelModal('core-itemcategory', {
      itemStore: { rows: [...this.store.rows] },
      CheckedItems: before,
      ...this.config.totals?.(),
    });
    this.chooseCategories(chosen ?? before);
  }

  async askOrder(anchor: Element | undefined): Promise<void> {
    const chosen = await this.#screen.core.showMenuList({
      anchor,
      rows: this.orders.map(({ OrderID, name }) => ({ OrderID, OrderDesc: this.#screen.text(name) })),
      value: this.OrderID,
      valueField: 'OrderID',
      displayField: 'OrderDesc',
      title: this.#screen.text(names.sortBy),
    });
    if (chosen) this.orderBy(chosen.OrderID);
  }

  // View ------------------------------------------------------------------------------------------------------------

  /** `above` stands over the items, such as the fields of a header. A list of what is entered needs no other one at its side. */
  view({
    above = nothing,
    rows = this.rows(),
    hasSide = true,
  }: {
    above?: unknown;
    rows?: unknown;
    hasSide?: boolean;
  } = {}): TemplateResult {
    return html`
      ${this.categories?.catFilterIsChanged ? this.#hiddenCategories() : nothing}
      <div class="body">${above}${rows}</div>
      ${hasSide ? this.#enteredBeside() : nothing} ${this.#foot()}`;
  }

  /** On a phone the key that has hidden them is out of sight. The keypad needs the room there. */
  #hiddenCategories(): TemplateResult {
    const isTyping = this.keypad.itemRecord !== undefined;
    return html`<div class="strip ${isTyping ? 'if-wide' : ''}" role="status" ${label({ tap: () => this.chooseCategories(undefined) })}>
      <span>${this.#screen.text(names.someCategories)}</span>
      <button class="chip" key="showAll">${this.#screen.text(names.showAll)}</button>
    </div>`;
  }

  readonly #keyOf = (item: Item): string | number => this.config.keyOf?.(item) ?? item.ItemID;

  rows(): unknown {
    const { hold } = this.config;
    return list({
      store: this.store,
      row: (item) => this.#row(item),
      key: this.#keyOf,
      seek: this.keypad.seek,
      tap: this.onItemListItemTap,
      ...(hold && { taphold: ({ record }: RecordTap<Item>) => hold(record) }),
      blank: this.nothingFound,
    });
  }

  get nothingFound(): TemplateResult {
    const [any] = this.config.all();
    if (!any && !this.isSearched) return blank('box', this.#screen.text(names.nothingOffered));
    return blank('search', this.#screen.text(names.nothingFound), this.#screen.text(names.searchHint));
  }

  #row(item: Item): TemplateResult {
    const { about, below, isOut, quantity, sign, stock } = this.config.row(item);
    const state = `${item === this.keypad.itemRecord ? 'on' : ''} ${isOut ? 'past' : ''}`;
    if (this.config.step) return this.#steppedRow(item, state);
    if (this.config.tick) return this.#tickedRow(item, state);
    return html`<button class="row ${state}" key="item">
      <span class="name">${marked(this.#screen.lan(item, 'ItemName'), this.searchtext)} ${sign}</span>
      <span class="end entered">${quantity}</span>
      <span class="meta"><span>${marked(item.ItemNumber, this.searchtext)}${about}</span>${stock}</span>
      ${below}
    </button>`;
  }

  /** With plus and minus beside its quantity. Both stay where they are, so that a thumb can tap on. */
  #steppedRow(item: Item, state: string): TemplateResult {
    const { about, below, quantity, sign, stock } = this.config.row(item);
    const screen = this.#screen;
    const name = screen.lan(item, 'ItemName');
    const isEntered = this.config.isEntered(item);
    const comesInPacks = item.NumberOfUnits > 1;
    return html`<div class="row ${state}" key="item">
      <button class="name" key="item">${marked(name, this.searchtext)} ${sign}</button>
      <span class="end stepper" role="group" aria-label=${name}>
        ${
          isEntered
            ? html`<button class="tool" key="ItemQtyMinus" aria-label=${screen.text(comesInPacks ? names.less : names.lessOfOne)}>${icon('minus')}</button>
          <button class="entered" key="item">${quantity}</button>`
            : nothing
        }
        <button class="tool" key="ItemQtyAdd" aria-label=${screen.text(comesInPacks ? names.more : names.moreOfOne)}>${icon('plus')}</button>
      </span>
      <span class="meta"><span>${marked(item.ItemNumber, this.searchtext)}${about}</span>${stock}</span>
      ${below}
    </div>`;
  }

  #tickedRow(item: Item, state: string): TemplateResult {
    const { about, below, quantity, sign, stock } = this.config.row(item);
    const name = this.#screen.lan(item, 'ItemName');
    const { isAlone, isOn: isTicked } = this.config.tick!;
    const isOn = isTicked(item);
    const shown = html`${marked(name, this.searchtext)} ${sign}`;
    const opens = isOn === true || isAlone;
    return html`<div class="row ${state}" key=${opens ? 'item' : 'CheckBox'}>
      ${tickKey('CheckBox', isOn, name)}
      ${opens ? html`<button class="name" key="item">${shown}</button>` : html`<span class="name">${shown}</span>`}
      <span class="end entered">${quantity}</span>
      <span class="meta"><span>${marked(item.ItemNumber, this.searchtext)}${about}</span>${stock}</span>
      ${below}
    </div>`;
  }

  /** On a desktop, what is entered so far, the latest first. It keeps its place: the list beside it stays where it is. */
  #enteredBeside(): TemplateResult | typeof nothing {
    const { entered } = this;
    if (this.#screen.core.deviceType !== 'Desktop') return nothing;
    return html`<aside class="side" aria-label=${this.#screen.text(names.enteredSoFar)}>
      <h2 class="head">${this.#screen.text(names.enteredSoFar)}</h2>
      ${list({
        rows: entered.toReversed(),
        row: (
          item: Item,
        ) => html`<button class="row ${item === this.keypad.itemRecord ? 'on' : ''}" key="line">
          <span class="name">${this.#screen.lan(item, 'ItemName')}</span>
          <span class="end">${this.config.row(item).quantity}</span>
        </button>`,
        key: this.#keyOf,
        tap: this.onItemListItemTap,
        blank: html`<p class="pack quiet">${this.#screen.text(names.nothingYet)}</p>`,
      })}
    </aside>`;
  }

  #foot(): TemplateResult {
    const screen = this.#screen;
    const [name, value] = this.config.figure(this.entered);
    const mayGoOn = this.config.mayGoOn?.() ?? this.entered.length > 0;
    // On a keyboard one begins with the name of the first item.
    const atOnce = screen.core.deviceType === 'Desktop';
    return html`<footer class="foot"
      ${label({ tap: this.onFootTap, input: this.onFootChange, keyup: this.onFootKeyup })}>
      ${searchOrScan('searchtext', screen.text(names.search), this.searchtext, screen.text(names.scan), { atOnce, enter: 'go' })}
      ${this.more.tiles()}
      <div class="acts">
        ${this.more.moreKey()}
        <div class="figure"><span>${name}</span>${value}</div>
        <button class="btn main" key="Next" ?disabled=${!mayGoOn}>${screen.text(this.config.nextText ?? names.next)}</button>
      </div>
    </footer>`;
  }
}

/** The keys that every list can have, for the actions of a screen. */
export const listKeys = <Screen extends ScreenController>(
  listOf: (
    screen: Screen,
  ) => Pick<
    ItemList<ListedItem>,
    'askCategories' | 'askOrder' | 'categories' | 'entered' | 'isEnteredOnly' | 'load' | 'showEntered'
  >,
) =>
  ({
    /** Leads from what was looked for to what is entered, and back. */
    entered: {
      key: 'AllItems',
      icon: 'check',
      text: names.entered,
      isOn: (screen) => listOf(screen).isEnteredOnly,
      isOffered: (screen) => listOf(screen).isEnteredOnly || listOf(screen).entered.length > 0,
      tap: (screen) => (listOf(screen).isEnteredOnly ? listOf(screen).load() : listOf(screen).showEntered()),
    },
    categories: {
      key: 'Category',
      icon: 'filter',
      text: names.categories,
      isOn: (screen) => listOf(screen).categories?.catFilterIsChanged === 1,
      tap: (screen) => listOf(screen).askCategories(),
    },
    orderBy: {
      key: 'OrderBy',
      icon: 'sort',
      text: names.sortBy,
      tap: (screen, anchor) => listOf(screen).askOrder(anchor),
    },
  }) satisfies Record<string, ScreenAction<Screen>>;

/**
 * The items with a code: one of their units bears it, or the company has listed it as a further one. Of several units the smallest is meant.
 * Items may still have the codes of units that they had once.
 */
export async function itemsWithCode<Item extends Pick<ListedItem, 'ItemID' | 'NumberOfUnits' | UnitField>>(
  { data }: App,
  code: string,
  items: Iterable<Item>,
  isLargest = false,
): Promise<ScannedItem<Item>[]> {
  const units = isLargest ? UNITS.toReversed() : UNITS;
  const further = await data.transaction((tx) => tx.getData(FURTHER_CODES, code));
  return [...items].flatMap((item) => {
    const known = further.find(({ ItemID }) => ItemID === item.ItemID);
    const unit = units.find(
      (number) =>
        number <= Math.max(1, item.NumberOfUnits) &&
        (known ? item[`ItemUnitID${number}`] === known.UnitID : item[`ItemUnitBarcode${number}`] === code),
    );
    return known || unit ? [{ item, unit }] : [];
  });
}
type UnitField = `ItemUnitID${UnitNumber}` | `ItemUnitBarcode${UnitNumber}`;
