/**
 * Lists of thousands of records: only the rows in view are drawn.
 *
 *   html`<div class="body" id="itemList">
 *     ${list({ store: screen.itemStore, row: itemRow, tap: screen.onItemListItemTap })}
 *   </div>`
 *
 * `row` draws one record, mostly as a `button` of the class "row". It may hold further elements with a `key`, which a tap
 * or hold tells. The list scrolls with what it stands in and may follow other content there.
 *
 * For the Tab key all buttons of the rows are one stop: arrows, Home, End and the page keys go from row to row. Fields in
 * rows stay stops of their own, and keep their arrows.
 */
import {
  defaultRangeExtractor,
  elementScroll,
  observeElementOffset,
  observeElementRect,
  type Range,
  type Rect,
  type VirtualItem,
  Virtualizer,
} from '@tanstack/virtual-core';
import { html, nothing, type RootPart, render, type TemplateResult } from 'lit';
import { AsyncDirective, directive } from 'lit/async-directive.js';
import type { ChildPart } from 'lit/directive.js';
import { fold } from '../base/fold.ts';
import { isTypedIn, onPress, onSwipe, type SwipeDirection } from './gestures.ts';
import { getNodeKey, type KeyTap, type LabelHost, type LabelTap } from './label.ts';
import { bringIntoView } from './scroll.ts';

/** A tap on a record as handlers take it, from its row or from a key that is about it. */
export interface RecordTap<Row> extends KeyTap {
  record: Row;
}

export interface ListTap<Row> extends RecordTap<Row>, LabelTap {
  element: HTMLElement;
  /** Its position among the records shown. */
  index: number;
}

/** What the list writes into records, where rows show it. */
export interface ListFields {
  /** 1 for the selected record. */
  isSelected?: number;
  /** The page that the row shows: a tap on the key "tab2" turns to page 2. */
  tab?: number;
}

/** What the screen wants to be in view. Each new object is a new wish: it holds although the user scrolls on. */
export interface ListSeek<Row> {
  /** Selected by this; without a record it is the top of the list. */
  record?: Row | undefined;
}

/** Records that belong together, under a head that shows and hides them. */
export interface ListGroup<Row> {
  key: string | number;
  rows: Row[];
  isOpen: boolean;
}

export interface ListOptions<Row extends object> {
  store?: { readonly rows: readonly Row[]; readonly version?: number };
  /** In place of a store. */
  rows?: readonly Row[];
  row: (record: Row, index: number) => TemplateResult;
  /**
   * What tells a record from others over a reload. Without it the record object itself does: where a reload brings new
   * objects, the heights of rows are forgotten, and with them the exact place.
   */
  key?: (record: Row) => string | number;
  tap?: (event: ListTap<Row>) => unknown;
  taphold?: (event: ListTap<Row>) => unknown;
  swipe?: (event: ListTap<Row> & { direction: SwipeDirection }) => unknown;
  /** With this, a tap selects its record. */
  select?: (record: Row) => unknown;
  deselect?: (record: Row) => unknown;
  /** Where the record under the focus is shown beside the list: the arrow keys lead from one to the next. */
  lead?: (event: RecordTap<Row>) => unknown;
  seek?: ListSeek<Row>;
  /** Puts the records into groups, in the order in which these first appear. */
  groups?: {
    by: (record: Row) => string | number;
    /** A `button` with `aria-expanded=${group.isOpen}`. */
    head: (group: ListGroup<Row>) => TemplateResult;
    /** Whether groups are open until the user closes them. */
    areOpen?: boolean;
  };
  /** Lets letters typed on a row lead to the record whose name begins with them. */
  name?: (record: Row) => string;
  /** Stands in the place of the rows when there are none. */
  blank?: TemplateResult;
  /** The rows say themselves what they are, such as the options of a listbox around them. */
  role?: 'none';
}

/** The height of a row until one has been measured, in pixels. */
const ROW_HEIGHT = 56;
/** Rows drawn beyond the edges, so that neither a fast finger nor the Tab key comes to an end. */
const OVERSCAN = 5;

const BUTTONS = 'button, summary, a';

class ListDirective<Row extends object> extends AsyncDirective {
  #options!: ListOptions<Row>;
  #host!: LabelHost;
  #page = new ListRows();
  #isListening = false;
  #entries = new ListEntries<Row>();
  /** Replaced whenever other records are shown, by which the virtualizer knows. */
  #getKey = (_index: number): EntryKey => '';

  #selected: Row | undefined;
  #wish: ListSeek<Row> | undefined;
  /** The selected record is still to be brought into view. */
  #isSought = false;
  /**
   * The row that has the focus or had it last. It is kept however far it is scrolled away: what is being typed there must
   * not be lost, and the Tab key comes back to it.
   */
  #focused: { key: EntryKey; index: number } | undefined;

  #keys = new ListKeys();

  #scroller: HTMLElement | null = null;
  /** The height of what stands above the rows, and of the part of it that stays in view. */
  #above = 0;
  #sticky = 0;
  /** The usual heights of a head and of a record: the others are expected to be like them. */
  #heights = { group: 0, record: 0 };
  /** What is shown now begins at the top. */
  #isAnew = false;
  #isDrawing = false;
  #isStale = false;
  /** The room of a list before it is measured. Asked for once: the browser has to lay out the page for it. */
  #firstRect: Rect = { width: 0, height: innerHeight };
  #virtualizer = new Virtualizer<HTMLElement, HTMLElement>(this.#layout());

  render(_options: ListOptions<Row>): unknown {
    return nothing;
  }

  override update(part: ChildPart, [options]: [ListOptions<Row>]): unknown {
    this.#options = options;
    this.#host = part.options?.host as LabelHost;
    if (options.seek && options.seek !== this.#wish) {
      const { record } = options.seek;
      this.#wish = options.seek;
      this.#select(record);
      this.#isSought = record !== undefined;
      this.#isAnew = !this.#isSought;
      if (!this.#page.element.contains(document.activeElement)) this.#focused = undefined;
    }
    this.#collect();
    this.#virtualizer.setOptions(this.#layout());
    // Rows can be measured once they stand in the document, which is before they are seen.
    queueMicrotask(() => this.#settle());
    this.#draw(true);
    return html`${this.#page.element}${this.#entries.length === 0 ? (options.blank ?? nothing) : nothing}`;
  }

  override disconnected(): void {
    this.#page.setConnected(false);
    this.#scroller = null;
    this.#virtualizer._didMount()();
  }

  override reconnected(): void {
    this.#page.setConnected(true);
    queueMicrotask(() => this.#settle());
  }

  #collect(): void {
    const entries = this.#entries;
    const head = this.#virtualizer.range?.startIndex ?? 0;
    const before = { count: entries.count, head: entries.keyAt(head) };
    const held = this.#focused?.index ?? -1;
    /** Where the user is; when that row is removed, the one that takes its place. */
    const places = held < 0 ? [] : [held, held + 1, held - 1].map((index) => entries.keyAt(index));
    if (!entries.load(this.#options, this.#isSought ? this.#selected : undefined)) return;
    // A search has left far fewer records. Where a few were removed, or some below folded away, the others stay.
    const isOther = entries.isGrouped || entries.keyAt(head) !== before.head;
    this.#isAnew ||= entries.count < before.count * 0.75 && isOther;
    this.#getKey = (index) => entries.keyAt(index)!;
    const key = places.find((one) => one !== undefined && entries.indexOfKey(one) >= 0);
    this.#focused = key === undefined ? undefined : { key, index: entries.indexOfKey(key) };
  }

  #layout(): ConstructorParameters<typeof Virtualizer<HTMLElement, HTMLElement>>[0] {
    return {
      count: this.#entries.length,
      getScrollElement: () => this.#scroller,
      getItemKey: this.#getKey,
      estimateSize: (index) => this.#heights[this.#entries.kindAt(index)] || ROW_HEIGHT,
      overscan: OVERSCAN,
      scrollMargin: this.#above,
      scrollPaddingStart: this.#sticky,
      rangeExtractor: (range) => this.#withFocused(range),
      scrollToFn: elementScroll,
      observeElementOffset: keepHiddenOffset,
      // A hidden list keeps its rows and its place; a document without a layout shows the first rows.
      observeElementRect: (virtualizer, report) =>
        observeElementRect(virtualizer, (rect) => rect.height > 0 && this.#resize(rect, report)),
      initialRect: this.#firstRect,
      measureElement: (row, entry, { itemSizeCache }) => {
        const known = itemSizeCache.get(this.#getKey(Number(row.dataset.index)));
        if (known && !entry) return known;
        const height = entry?.borderBoxSize[0]?.blockSize ?? row.getBoundingClientRect().height;
        // Rows of a hidden list have no height, and keep the one that they had.
        return Math.round(height) || known || ROW_HEIGHT;
      },
      onChange: () => this.#redraw(),
    };
  }

  #withFocused(range: Range): number[] {
    const indexes = defaultRangeExtractor(range);
    const focused = this.#focused?.index;
    if (focused === undefined || indexes.includes(focused)) return indexes;
    return focused < indexes[0]! ? [focused, ...indexes] : [...indexes, focused];
  }

  // Drawing -----------------------------------------------------------------------------------------------------

  #draw(isAnew = false): void {
    const entries = this.#entries;
    this.#page.draw({
      // One may have been removed from the store a moment ago.
      items: this.#virtualizer.getVirtualItems().filter(({ index }) => entries.at(index)),
      above: this.#above,
      height: this.#virtualizer.getTotalSize(),
      count: entries.length,
      role: this.#options.role,
      isAnew,
      isMoving: this.#virtualizer.isScrolling,
      content: (index) => this.#content(entries.at(index)!),
      host: this.#host,
    });
  }

  #content(entry: ListEntry<Row>): TemplateResult {
    const { groups, row } = this.#options;
    return 'group' in entry ? groups!.head(entry.group) : row(entry.record, entry.index);
  }

  /** Called after the screen has been drawn: finds out how the rows lie, and draws again what lies differently. */
  #settle(): void {
    const { element } = this.#page;
    if (!this.isConnected || !element.isConnected) return;
    this.#listen(element);
    this.#isDrawing = true;
    this.#scroller ??= findScroller(element);
    if (this.#scroller.clientHeight > 0) {
      const before = element.previousElementSibling;
      const top = element.getBoundingClientRect().top - this.#scroller.getBoundingClientRect().top;
      this.#above = Math.round(top + this.#scroller.scrollTop - this.#scroller.clientTop);
      this.#sticky = before && getComputedStyle(before).position === 'sticky' ? before.clientHeight : 0;
    }
    const { scrollMargin, scrollPaddingStart } = this.#virtualizer.options;
    if (scrollMargin !== this.#above || scrollPaddingStart !== this.#sticky) {
      this.#virtualizer.setOptions(this.#layout());
      this.#isStale = true;
    }
    if (this.#isAnew)
      this.#scroller.scrollTop = Math.min(this.#scroller.scrollTop, this.#above - this.#sticky);
    this.#isAnew = false;
    this.#virtualizer._willUpdate();
    this.#measure();
    this.#setStop();
    this.#isDrawing = false;
    if (this.#isStale) this.#redraw();
    if (this.#isSought) this.#seek();
  }

  #redraw(): void {
    this.#isStale = true;
    if (this.#isDrawing || !this.isConnected) return;
    this.#isDrawing = true;
    try {
      // Rows that turn out smaller than expected make room for more.
      for (let round = 0; this.#isStale && round < 5; round++) {
        this.#isStale = false;
        this.#draw();
        this.#measure();
      }
      if (!this.#virtualizer.isScrolling) this.#setStop();
    } finally {
      this.#isDrawing = false;
    }
  }

  #measure(): void {
    const rows = [...this.#page.element.children] as HTMLElement[];
    for (const row of rows) this.#virtualizer.measureElement(row);
    let isNew = false;
    for (const kind of ['group', 'record'] as const) {
      if (this.#heights[kind] || (kind === 'group' && !this.#entries.isGrouped)) continue;
      const heights = rows
        .filter((row) => this.#entries.kindAt(Number(row.dataset.index)) === kind)
        .map((row) => Math.round(row.getBoundingClientRect().height))
        .sort((a, b) => a - b);
      this.#heights[kind] = heights[heights.length >> 1] ?? 0;
      isNew ||= this.#heights[kind] > 0;
    }
    if (isNew) this.#virtualizer.measure({ keepMeasured: true });
  }

  /** The selected row stays in view when a keypad takes the room below it. */
  #resize(rect: Rect, report: (rect: Rect) => void): void {
    const { range, scrollRect } = this.#virtualizer;
    const selected = this.#indexOfSelected();
    const isInView = range && selected >= range.startIndex && selected <= range.endIndex;
    report(rect);
    if (isInView && scrollRect && rect.height < scrollRect.height && !this.#isWhole(selected)) this.#seek();
  }

  /** Whether the whole row is in view, by what is known: asking the browser would have it lay out the page once more. */
  #isWhole(index: number): boolean {
    const { scrollOffset, scrollRect } = this.#virtualizer;
    const item = this.#virtualizer.getVirtualItems().find((one) => one.index === index);
    const top = scrollOffset ?? 0;
    return !!item && item.start >= top + this.#sticky && item.end <= top + (scrollRect?.height ?? 0);
  }

  // The selected record -----------------------------------------------------------------------------------------

  #indexOfSelected(): number {
    return this.#selected ? this.#entries.indexOf(this.#selected) : -1;
  }

  #seek(): void {
    const index = this.#indexOfSelected();
    const { range, scrollElement } = this.#virtualizer;
    if (!range || !scrollElement?.clientHeight || this.#entries.length === 0) return;
    this.#isSought = false;
    if (index < 0) return;
    const isNear = index >= range.startIndex && index <= range.endIndex;
    this.#virtualizer.scrollToIndex(index, { align: isNear ? 'auto' : 'center' });
    // A form may be higher than what is left for it: then the field counts that is typed in.
    bringIntoView(this.#page.at(index)?.querySelector('.field:has(> .entry.on)') ?? undefined);
  }

  #select(record: Row | undefined): void {
    if (this.#selected) (this.#selected as ListFields).isSelected = 0;
    if (record) (record as ListFields).isSelected = 1;
    this.#selected = record;
  }

  // The keyboard ------------------------------------------------------------------------------------------------

  /** The Tab key comes to the row where it was last, else to the selected one, else to the first in view. */
  #setStop(): void {
    const stops = [this.#focused?.index, this.#indexOfSelected(), this.#virtualizer.range?.startIndex, 0];
    const stop = stops.map((index) => this.#page.at(index)).find((row) => row);
    const { element } = this.#page;
    const buttons = element.querySelectorAll<HTMLElement>(BUTTONS);
    for (const button of buttons) {
      // Written down also where it is the default: by it the focus finds back.
      const tabIndex = stop?.contains(button) ? '0' : '-1';
      if (button.getAttribute('tabindex') !== tabIndex) button.setAttribute('tabindex', tabIndex);
    }
    // What is only read and needs scrolling is a stop as a whole: there the arrow keys scroll it, with what stands above and below.
    const isRead = buttons.length === 0 && !element.querySelector('input, textarea');
    const isStop = isRead && !!this.#scroller && this.#scroller.scrollHeight > this.#scroller.clientHeight;
    if (isStop && !element.hasAttribute('tabindex')) element.tabIndex = 0;
    if (!isStop) element.removeAttribute('tabindex');
  }

  /** The row that a key leads to. */
  #targetOf(key: string): number | undefined {
    if (!this.#focused) return undefined;
    const { range } = this.#virtualizer;
    const { isGrouped, length, rows } = this.#entries;
    const { name } = this.#options;
    return this.#keys.lead(key, {
      index: this.#focused.index,
      length,
      page: range ? Math.max(1, range.endIndex - range.startIndex) : 1,
      names: name && !isGrouped ? () => rows.map(name) : undefined,
    });
  }

  #goTo(index: number): void {
    this.#focused = { index, key: this.#getKey(index) };
    if (!this.#page.at(index)) {
      this.#virtualizer.setOptions(this.#layout());
      this.#redraw();
    }
    const row = this.#page.at(index);
    const [first, second] = row?.querySelectorAll<HTMLElement>(BUTTONS) ?? [];
    // A picture at the head of a row is only looked at: what the row is for comes after it.
    const button = first?.matches('.lead:not([role])') ? (second ?? first) : first;
    const target = button ?? row?.querySelector<HTMLElement>('input, textarea');
    target?.focus({ preventScroll: true });
    this.#virtualizer.scrollToIndex(index);
    const entry = this.#entries.at(index);
    const { lead } = this.#options;
    if (lead && entry && 'record' in entry)
      this.#host.run(() => lead.call(this.#host, { key: '', record: entry.record }));
  }

  // Events ------------------------------------------------------------------------------------------------------

  #listen(element: HTMLElement): void {
    if (this.#isListening) return;
    this.#isListening = true;
    onPress(element, {
      listens: (target) => {
        const { tap, taphold, select } = this.#options;
        const hit = this.#hit(target);
        return !!hit && ('group' in hit || !!(tap || taphold || select) || getTab(hit.key) !== undefined);
      },
      tap: (target) => this.#tap(target),
      hold: (target) => {
        const hit = this.#hit(target);
        const { taphold } = this.#options;
        if (!taphold || !hit || 'group' in hit) return false;
        this.#host.run(() => taphold.call(this.#host, hit));
        return true;
      },
    });
    onSwipe(element, {
      listens: () => this.#options.swipe !== undefined,
      swipe: (target, direction) => {
        const hit = this.#hit(target);
        const { swipe } = this.#options;
        if (hit && 'record' in hit) this.#host.run(() => swipe?.call(this.#host, { ...hit, direction }));
      },
    });
    element.addEventListener('focusin', ({ target }) => {
      if (target === element) return;
      const index = Number(this.#page.of(target as Element)?.dataset.index);
      this.#focused = { index, key: this.#getKey(index) };
      this.#setStop();
    });
    element.addEventListener('keydown', (event) => {
      const isCombined = event.ctrlKey || event.altKey || event.metaKey || event.shiftKey;
      if (isCombined || isTypedIn(event.target as Element)) return;
      const target = this.#targetOf(event.key);
      if (target === undefined) return;
      event.preventDefault();
      this.#goTo(target);
    });
  }

  #hit(target: Element): ListTap<Row> | { group: ListGroup<Row> } | undefined {
    const row = this.#page.of(target);
    const entry = this.#entries.at(Number(row?.dataset.index));
    if (!row || !entry) return undefined;
    return 'group' in entry ? entry : { ...getNodeKey(target, row), ...entry };
  }

  #tap(target: Element): void {
    const hit = this.#hit(target);
    if (!hit) return;
    this.#host.run(() => {
      if ('group' in hit) {
        this.#entries.toggle(hit.group);
        return undefined;
      }
      const { tap, select, deselect } = this.#options;
      const { record } = hit;
      const before = this.#selected;
      if (select && before !== record) {
        this.#select(record);
        if (before) deselect?.call(this.#host, before);
        select.call(this.#host, record);
      }
      const page = getTab(hit.key);
      if (page === undefined) return tap?.call(this.#host, hit);
      (record as ListFields).tab = page;
      return undefined;
    });
  }
}

/** The page that a key such as "tab2" turns to. */
function getTab(key: string): number | undefined {
  const page = /^tab(\d+)$/.exec(key)?.[1];
  return page === undefined ? undefined : Number(page);
}

function findScroller(element: HTMLElement): HTMLElement {
  for (let around = element.parentElement; around; around = around.parentElement) {
    if (/auto|scroll/.test(getComputedStyle(around).overflowY)) return around;
  }
  return document.documentElement;
}

/** A hidden list is at 0 for the browser, which may tell so late; shown again it is where it was, which nobody tells. */
const keepHiddenOffset: typeof observeElementOffset = (virtualizer, report) =>
  observeElementOffset(virtualizer, (_, isScrolling) => {
    const { scrollElement, scrollOffset } = virtualizer;
    report(scrollElement!.closest('[hidden]') ? (scrollOffset ?? 0) : scrollElement!.scrollTop, isScrolling);
  });

export const list = directive(ListDirective) as <Row extends object>(options: ListOptions<Row>) => unknown;

// The rows on the page --------------------------------------------------------------------------------------------------

/** What keeps something of its own, such as a text that is being typed. */
const KEEPERS = 'input, textarea, select, details';

interface PageRow {
  element: HTMLLIElement;
  index: number;
  start: number;
  content?: RootPart;
}

interface Drawing {
  items: readonly VirtualItem[];
  /** The height of what stands above the rows. */
  above: number;
  /** Of all rows together. */
  height: number;
  count: number;
  role: 'none' | undefined;
  /** Any record may have changed. Else only those are drawn that were not there. */
  isAnew: boolean;
  isMoving: boolean;
  content: (index: number) => TemplateResult;
  host: LabelHost;
}

/** While a list scrolls, rows that leave the view show those that come: a slow phone has no time to build any. */
class ListRows {
  readonly element = document.createElement('ul');
  #rows = new Map<unknown, PageRow>();
  /** The row that a finger went down on last. It must not be another one when the finger goes up. */
  #pressed: HTMLElement | undefined;

  constructor() {
    this.element.className = 'list';
    this.element.addEventListener('pointerdown', ({ target }) => {
      this.#pressed = this.of(target as Element);
    });
  }

  of(target: Element): HTMLElement | undefined {
    return ([...this.element.children] as HTMLElement[]).find((row) => row.contains(target));
  }

  at(index: number | undefined): HTMLElement | undefined {
    return [...this.#rows.values()].find((row) => row.index === index)?.element;
  }

  setConnected(isConnected: boolean): void {
    for (const { content } of this.#rows.values()) content?.setConnected(isConnected);
  }

  draw({ items, above, height, count, role, isAnew, isMoving, content, host }: Drawing): void {
    this.element.role = role ?? 'list';
    this.element.hidden = count === 0;
    this.element.style.blockSize = `${height}px`;

    const wanted = new Map<unknown, VirtualItem>();
    // Data may hold a record twice.
    for (const item of items)
      wanted.set(wanted.has(item.key) ? `${item.key} at ${item.index}` : item.key, item);
    const spare: [unknown, PageRow][] = [];
    for (const one of this.#rows) {
      if (wanted.has(one[0])) continue;
      // By its element the app tells that something else lies under a thumb than before.
      if (!isAnew && this.#isFree(one[1].element)) spare.push(one);
      else this.#remove(...one);
    }
    spare.sort(([, a], [, b]) => a.index - b.index);

    for (const [key, { index, start }] of wanted) {
      const known = this.#rows.get(key);
      const row = known ?? this.#take(spare.shift());
      if (known && !isAnew && row.index === index && row.start === start) continue;
      const { element } = row;
      this.#rows.set(key, row);
      Object.assign(row, { index, start });
      element.style.translate = `0 ${start - above}px`;
      element.dataset.index = `${index}`;
      if (role) element.role = role;
      else {
        element.setAttribute('aria-setsize', `${count}`);
        element.setAttribute('aria-posinset', `${index + 1}`);
      }
      if (!known || isAnew) row.content = render(content(index), element, { host });
    }
    // The next rows that come want what is too much now.
    if (isMoving && !isAnew) return;
    for (const one of spare) this.#remove(...one);
    this.#arrange();
  }

  #isFree(element: HTMLElement): boolean {
    const isInUse = element === this.#pressed || element.contains(document.activeElement);
    return !isInUse && !element.querySelector(KEEPERS);
  }

  #take([key, row]: [unknown, PageRow?] = [undefined]): PageRow {
    this.#rows.delete(key);
    return row ?? { element: this.element.appendChild(document.createElement('li')), index: -1, start: -1 };
  }

  #remove(key: unknown, { content, element }: PageRow): void {
    this.#rows.delete(key);
    content?.setConnected(false);
    element.remove();
  }

  /** Screen readers follow the order on the page. What is moved there loses the focus, and the tap of a finger that is down. */
  #arrange(): void {
    if (this.element.querySelector(':active')) return;
    const rows = [...this.#rows.values()].sort((a, b) => a.index - b.index).map(({ element }) => element);
    const focused = rows.findIndex((row) => row.contains(document.activeElement));
    const fixed = focused < 0 ? rows.length >> 1 : focused;
    for (let at = fixed + 1; at < rows.length; at++)
      if (rows[at]!.previousElementSibling !== rows[at - 1]) rows[at - 1]!.after(rows[at]!);
    for (let at = fixed - 1; at >= 0; at--)
      if (rows[at]!.nextElementSibling !== rows[at + 1]) rows[at + 1]!.before(rows[at]!);
  }
}

// What is drawn: records, or the heads of their groups with the records of those that are open ---------------------------------

type EntryKey = string | number;
type ListEntry<Row> = { group: ListGroup<Row> } | { record: Row; index: number };

type Source<Row extends object> = Pick<ListOptions<Row>, 'store' | 'rows' | 'groups' | 'key'>;

const ids = new WeakMap<object, number>();
let lastId = 0;

function idOf(record: object): number {
  const id = ids.get(record) ?? ++lastId;
  ids.set(record, id);
  return id;
}

class ListEntries<Row extends object> {
  rows: readonly Row[] = [];
  /** How many they were when they were last looked at: their array may have changed since. */
  count = 0;
  #source: Source<Row> = {};
  #version: number | undefined;
  /** The heads and records of a grouped list; nothing for a flat one. */
  #grouped: ListEntry<Row>[] | undefined;
  /** Groups that the user has opened or closed. */
  #isOpen = new Map<EntryKey, boolean>();

  /** Takes the records. Answers whether there may be others than before. The group of a record that is sought opens. */
  load(source: Source<Row>, sought: Row | undefined): boolean {
    const { store, rows = store?.rows ?? [], groups } = source;
    const isSame = rows === this.rows && rows.length === this.count && store?.version === this.#version;
    this.#source = source;
    if (isSame && !groups && !this.#grouped) return false;
    this.rows = rows;
    this.count = rows.length;
    this.#version = store?.version;
    this.#grouped = groups && this.#group(groups, sought);
    return true;
  }

  #group(
    { by, areOpen = false }: NonNullable<ListOptions<Row>['groups']>,
    sought: Row | undefined,
  ): ListEntry<Row>[] {
    const found = new Map<EntryKey, { group: ListGroup<Row>; entries: ListEntry<Row>[] }>();
    this.rows.forEach((record, index) => {
      const key = by(record);
      if (record === sought) this.#isOpen.set(key, true);
      const { group, entries } = found.get(key) ?? { group: { key, rows: [], isOpen: false }, entries: [] };
      group.rows.push(record);
      entries.push({ record, index });
      found.set(key, { group, entries });
    });
    return [...found.values()].flatMap(({ group, entries }) => {
      group.isOpen = this.#isOpen.get(group.key) ?? areOpen;
      return group.isOpen ? [{ group }, ...entries] : [{ group }];
    });
  }

  /** Opens or closes a group, from the next `load` on. */
  toggle({ key, isOpen }: ListGroup<Row>): void {
    this.#isOpen.set(key, !isOpen);
  }

  get isGrouped(): boolean {
    return this.#grouped !== undefined;
  }

  get length(): number {
    return this.#grouped?.length ?? this.count;
  }

  at(index: number): ListEntry<Row> | undefined {
    if (this.#grouped) return this.#grouped[index];
    const record = this.rows[index];
    return record && { record, index };
  }

  kindAt(index: number): 'group' | 'record' {
    return this.#grouped && 'group' in this.#grouped[index]! ? 'group' : 'record';
  }

  /** Tells an entry from the others, also after others have come or gone. */
  keyAt(index: number): EntryKey | undefined {
    const entry = this.at(index);
    if (!entry) return undefined;
    if ('group' in entry) return `group ${entry.group.key}`;
    return this.#source.key?.(entry.record) ?? idOf(entry.record);
  }

  indexOfKey(key: EntryKey): number {
    for (let index = 0; index < this.length; index++) if (this.keyAt(index) === key) return index;
    return -1;
  }

  indexOf(record: Row): number {
    if (!this.#grouped) return this.rows.indexOf(record);
    return this.#grouped.findIndex((entry) => 'record' in entry && entry.record === record);
  }
}

// Where keys lead -----------------------------------------------------------------------------------------------------

/** Keys that go from row to row. `page` is how many are in view. */
const KEY_STEPS: Record<string, (index: number, page: number) => number> = {
  ArrowDown: (index) => index + 1,
  ArrowUp: (index) => index - 1,
  PageDown: (index, page) => index + page,
  PageUp: (index, page) => index - page,
  Home: () => 0,
  End: () => Infinity,
};

const LETTER = /^[\p{L}\p{N}]$/u;
/** The pause after which a letter begins another name, in milliseconds. */
const TYPING_PAUSE = 1000;

interface ListPlace {
  /** Where the user is. */
  index: number;
  length: number;
  page: number;
  /** Without them letters lead nowhere. */
  names?: (() => readonly string[]) | undefined;
}

/**
 * Arrows and their like lead by steps, letters to the entry whose name begins with them. The same letter again leads on to the
 * next one.
 */
export class ListKeys {
  #typed = '';
  #time = 0;

  /** The place that a key leads to; nothing when it leads nowhere. */
  lead(key: string, { index, length, page, names }: ListPlace): number | undefined {
    const step = KEY_STEPS[key];
    if (step) return Math.min(Math.max(step(index, page), 0), length - 1);
    return names && LETTER.test(key) ? this.#find(key, names(), index) : undefined;
  }

  #find(letter: string, names: readonly string[], from: number): number | undefined {
    const now = Date.now();
    this.#typed = now - this.#time < TYPING_PAUSE ? this.#typed + fold(letter) : fold(letter);
    this.#time = now;
    const isRepeated = [...this.#typed].every((one) => one === this.#typed[0]);
    const wanted = isRepeated ? this.#typed[0]! : this.#typed;
    for (let step = isRepeated ? 1 : 0; step <= names.length; step++) {
      const at = (from + step) % names.length;
      if (fold(names[at]!).startsWith(wanted)) return at;
    }
    return undefined;
  }
}
