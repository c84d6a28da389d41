/** The first page: what there is to sell, and how much of it is on the voucher. */
import { html, nothing, type TemplateResult } from 'lit';
import type { LangTag } from '../../../core/locale/Locale.ts';
import { icon } from '../../../kit/icon.ts';
import { acceptTap, type KeyTap, type LabelChange, type LabelKeyup, label } from '../../../kit/label.ts';
import { list, type RecordTap } from '../../../kit/list.ts';
import { blank, searchOrScan } from '../../../kit/parts.ts';
import { marked, searchAhead, searchBy, words } from '../../../kit/search.ts';
import type { CategoryAnswer } from '../../../ui/item-category/ItemCategoryController.ts';
import { findItems, isSearched, linesOfBarcode } from '../../model/items/catalogue.ts';
import type { Line } from '../../model/lines.ts';
import { returnableQty } from '../../model/returns/earlierInvoice.ts';
import { actionsOf, tapAction, type VoucherAction } from '../actions.ts';
import { actionTiles, moreKey } from '../actionsView.ts';
import { openLine } from '../distribution/distribution.ts';
import { dropVoucherPictures } from '../distribution/foundPictures.ts';
import { enteredView } from '../list/enteredView.ts';
import { filtersOf } from '../list/filters.ts';
import {
  isOut,
  lastSalesView,
  orderedView,
  priceView,
  promotedView,
  quantityView,
  sumName,
  totalView,
} from '../list/lineView.ts';
import { orders } from '../list/orders.ts';
import { readScan } from '../list/scan.ts';
import { goOn } from '../next.ts';
import { showStock } from '../stock/orderable.ts';
import texts from '../texts.ts';
import { VoucherPage } from '../VoucherPage.ts';

declare global {
  interface VoucherPages {
    items: ItemsPage;
  }
}

/** What begins with the typed text in the user's language comes first; what has only some of its words follows. */
const searchIn = (tag: LangTag) =>
  searchBy<Line>((line) => [
    line[`ItemName${tag}`],
    line.ItemNameLan1,
    line.ItemNameLan2,
    line.ItemNameLan3,
    line.ItemNumber,
    line.CustomerItemNumber,
    line.ItemUnitBarcode1,
  ]);
const itemSearch = { Lan1: searchIn('Lan1'), Lan2: searchIn('Lan2'), Lan3: searchIn('Lan3') };

/** The company's own order of sale. */
const FIRST_ORDER = 3;
const SECONDS_BETWEEN_NEXT = 2;

const canReturn = ({ rfi }: Line): boolean => rfi !== undefined && returnableQty(rfi) > 0;

export default class ItemsPage extends VoucherPage {
  searchtext = '';
  /** 0: only what something is entered on. */
  AllItems: 0 | 1 = 1;
  #finding: Promise<void> | undefined;
  /** 1: only what is in the van. */
  VanStockFilter: 0 | 1 = 0;
  categories: CategoryAnswer | undefined;
  #split: number | null | undefined;
  OrderID = FIRST_ORDER;
  /** Whether the foot of a phone shows the rarer keys. */
  showsMore = false;
  lastTapDate: Date | undefined;
  /** The goods of an order that were scanned while they were brought in. */
  readonly scanned = new WeakSet<Line>();
  /** Whether the warehouse has told what it holds: it is asked once on each way to the summary. */
  warehouse: 'unasked' | 'known' | 'unreachable' = 'unasked';

  // What is listed --------------------------------------------------------------------------------------------------

  /** There are too many items to hold them all: the list shows what was looked for. */
  get isSearched(): boolean {
    return isSearched(this.screen.app, this.screen.voucher.kind);
  }

  async load(): Promise<void> {
    const { screen } = this;
    const { voucher } = screen;
    const lines = this.isSearched ? await findItems(screen, this.searchtext) : voucher.lines;
    // A download may have opened another one meanwhile.
    if (voucher !== screen.voucher) return;
    if (this.isSearched) showStock(voucher, lines);
    this.#show(lines, 1);
    if (!this.isSearched) void searchAhead(itemSearch[screen.core.LangTag], screen.itemStore.allRows);
  }

  showEntered(): void {
    this.#show(this.screen.voucher.filled, 0);
  }

  #show(lines: Iterable<Line>, AllItems: 0 | 1): void {
    this.AllItems = AllItems;
    this.screen.itemStore.load(lines);
    this.reorderItemList(this.OrderID);
  }

  /** Brings lines into the list that nobody has looked for. */
  bring(lines: readonly Line[]): void {
    const { rows } = this.screen.itemStore;
    const others = rows.filter((line) => !lines.includes(line));
    if (others.length + lines.length > rows.length) this.#show([...lines, ...others], this.AllItems);
  }

  reorderItemList(orderId: number): void {
    const { core, itemStore } = this.screen;
    this.OrderID = orderId;
    const compare = orders.find(({ OrderID }) => OrderID === orderId)!.compare(core.LangTag);
    // What the customer has brought stands above what he may take in its place.
    const brought = new Set(itemStore.allRows.filter(canReturn));
    const first = (a: Line, b: Line): number => Number(brought.has(b)) - Number(brought.has(a));
    itemStore.sort(brought.size > 0 ? (a, b) => first(a, b) || compare(a, b) : compare);
    this.doItemListFilter();
  }

  doItemListFilter(): void {
    const { categories, screen } = this;
    const { core, itemStore } = screen;
    itemStore.clearFilter(true);
    for (const filter of filtersOf(screen)) itemStore.filter(filter);
    const { shows } = orders.find(({ OrderID }) => OrderID === this.OrderID)!;
    if (shows) itemStore.filter(shows);
    if (categories) itemStore.filter(({ CategoryID }) => !categories.unchecked.has(CategoryID));
    if (this.searchtext && !this.isSearched)
      itemStore.search(itemSearch[core.LangTag](words(this.searchtext)));
  }

  /** The first item may settle which others go with it. */
  follow(): void {
    const split = this.screen.voucher.filled[0]?.VoucherSplitCategoryID;
    if (split === this.#split) return;
    this.#split = split;
    this.doItemListFilter();
  }

  /** Nothing that the user has chosen to leave out stays out. */
  showAll(): void {
    this.searchtext = '';
    this.categories = undefined;
    this.VanStockFilter = 0;
    this.OrderID = FIRST_ORDER;
    if (this.isSearched) this.showEntered();
    else this.reorderItemList(FIRST_ORDER);
  }

  /** Nothing is entered any more: there is everything to choose from, but for what he is looking for. */
  async startAgain(): Promise<void> {
    this.categories = undefined;
    if (this.AllItems === 0) await this.load();
    else this.doItemListFilter();
  }

  /** What is scanned is seen, whatever the user has looked for before. */
  async reveal(line: Line): Promise<void> {
    const isListed = () => this.screen.itemStore.rows.includes(line);
    if (!isListed() && this.AllItems === 0 && !this.isSearched) await this.load();
    if (!isListed()) this.showAll();
    if (!isListed()) this.bring([line]);
  }

  ApplyVanStockFilter(): void {
    this.VanStockFilter = this.VanStockFilter === 1 ? 0 : 1;
    this.doItemListFilter();
  }

  chooseCategories(categories: CategoryAnswer | undefined): void {
    this.categories = categories;
    this.doItemListFilter();
  }

  changeLanguage(): void {
    this.reorderItemList(this.OrderID);
  }

  /** What another document has entered on the voucher. Whoever has only looked at it leaves it unasked. */
  #filled = '';
  noteFilled(): void {
    this.#filled = this.#entered;
  }
  get #entered(): string {
    return JSON.stringify(this.screen.voucher.kept.lines);
  }

  /** Whoever goes back to where the voucher was filled from begins anew. */
  async confirmLeave(): Promise<boolean> {
    const { core, voucher } = this.screen;
    const isEntered = voucher.filled.length > 0 && this.#filled !== this.#entered;
    if (isEntered && (await core.showConfirmMessage('cancelInvoice')) !== true) return false;
    await dropVoucherPictures(this.screen.app, voucher);
    voucher.clear();
    return true;
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  onItemListItemTap = ({ record }: RecordTap<Line>): unknown => openLine(this.screen, record);

  onFootTap = async (tap: KeyTap): Promise<void> => {
    const { key } = tap;
    const { device } = this.screen;
    if (key === 'Next') await this.#next();
    else if (key === 'barcode') await device.showBarcodeScanner();
    else if (key === 'more') this.showsMore = !this.showsMore;
    else await tapAction(this, this.actions, tap);
  };

  onFootChange = ({ key, value }: LabelChange): unknown =>
    key === 'searchtext' ? this.#search(value) : undefined;

  /** Enter takes the best finding: search, Enter, quantity, Enter. Who looks for nothing more goes on with it. */
  onFootKeyup = async ({ key, event }: LabelKeyup): Promise<void> => {
    if (key !== 'searchtext' || event.key !== 'Enter') return;
    await this.#finding;
    const { itemStore, voucher } = this.screen;
    const [best] = itemStore.rows;
    if (this.searchtext && best) await openLine(this.screen, best);
    else if (!this.searchtext && voucher.filled.length > 0) await this.#next();
  };

  #search(text: string): Promise<void> | undefined {
    this.searchtext = text;
    this.showsMore = false;
    if (this.isSearched) return this.#find();
    // Who sees what is on the voucher looks for something else.
    if (text && this.AllItems === 0) return this.load();
    this.doItemListFilter();
    return undefined;
  }

  /** One search runs at a time. What is typed meanwhile is looked for next. */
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

  async #next(): Promise<void> {
    const guard = { lastTapDate: this.lastTapDate, now: () => this.screen.now() };
    if (!acceptTap(guard, SECONDS_BETWEEN_NEXT)) return;
    this.lastTapDate = guard.lastTapDate;
    this.warehouse = 'unasked';
    await goOn(this.screen);
  }

  async readBarcode(scan: string): Promise<void> {
    if (this.searchtext) await this.#search('');
    if (this.isSearched) this.bring(await linesOfBarcode(this.screen, scan));
    await readScan(this.screen, scan);
  }

  // View ------------------------------------------------------------------------------------------------------------

  /** What else can be done here. */
  get actions(): readonly VoucherAction[] {
    return actionsOf(this.screen);
  }

  view(): TemplateResult {
    return html`
      ${this.categories?.catFilterIsChanged ? this.#hiddenCategories() : nothing}
      <div class="body">${this.itemsView()}</div>
      ${enteredView(this.screen)} ${this.#foot()}`;
  }

  /** On a phone the key that has hidden them is out of sight. The keypad needs the room there. */
  #hiddenCategories(): TemplateResult {
    const isTyping = this.screen.keypad.itemRecord !== undefined;
    return html`<div class="strip ${isTyping ? 'if-wide' : ''}" role="status" ${label({ tap: () => this.chooseCategories(undefined) })}>
      <span>${this.text(texts.someCategories)}</span>
      <button class="chip" key="showAll">${this.text(texts.showAll)}</button>
    </div>`;
  }

  protected itemsView(): unknown {
    const { itemStore, keypad } = this.screen;
    return list({
      store: itemStore,
      row: (line) => this.#row(line),
      key: ({ ItemID }) => ItemID,
      seek: keypad.seek,
      tap: this.onItemListItemTap,
      taphold: ({ record }) => this.screen.pages.itemPage.showItem(record),
      blank: this.nothingFound,
    });
  }

  protected get nothingFound(): TemplateResult {
    return blank('search', this.text(texts.nothingFound), this.text(texts.searchHint));
  }

  #row(line: Line): TemplateResult {
    const { keypad } = this.screen;
    const state = `${line === keypad.itemRecord ? 'on' : ''} ${isOut(this.screen, line) ? 'past' : ''}`;
    return html`<button class="row ${state}" key="item">
      <span class="name">${marked(this.screen.lan(line, 'ItemName'), this.searchtext)}</span>
      <span class="end entered">${quantityView(this.screen, line)}</span>
      <span class="meta">
        <span>${marked(line.ItemNumber, this.searchtext)}${priceView(this.screen, line)} ${promotedView(this.screen, line)}</span>
        ${
          this.scanned.has(line)
            ? html`<span class="state">${icon('check')}<span class="spoken">${this.text(texts.isScanned)}</span></span>`
            : orderedView(this.screen, line)
        }
      </span>
      ${lastSalesView(this.screen, line)}
    </button>`;
  }

  #foot(): TemplateResult {
    const { filled } = this.screen.voucher;
    // On a keyboard one begins with the name of the first item.
    const atOnce = this.screen.core.deviceType === 'Desktop';
    return html`<footer class="foot"
      ${label({ tap: this.onFootTap, input: this.onFootChange, keyup: this.onFootKeyup })}>
      ${searchOrScan('searchtext', this.text(texts.search), this.searchtext, this.text(texts.scan), { atOnce, enter: 'go' })}
      ${actionTiles(this.screen, this.actions, this.showsMore)}
      <div class="acts">
        ${moreKey(this.screen, this.showsMore)}
        <div class="figure">
          <span>${sumName(this.screen)}</span>${totalView(this.screen)}
        </div>
        <button class="btn main" key="Next" ?disabled=${filled.length === 0}>${this.text(texts.next)}</button>
      </div>
    </footer>`;
  }
}
