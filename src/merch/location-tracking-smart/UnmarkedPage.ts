/** Items that nobody has counted: before the tracking is confirmed the company wants to know whether they are there. */
import { html, type TemplateResult } from 'lit';
import { grouped } from '../../base/arrays.ts';
import { wholePercent } from '../../core/utils/numbers.ts';
import { itemPicture, PICTURE, showItemPicture } from '../../documents/itemPicture.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { choiceChips, scale, searchOrScan } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { GroupedList, OPEN } from '../GroupedList.ts';
import type { TrackedItem, TrackedLocation } from '../tracking/Tracking.ts';
import type { LocationTrackingSmartController, TrackingPage } from './LocationTrackingSmartController.ts';
import texts from './texts.ts';

/** The values of `ItemIsAvailable`. */
const marks = { there: 1, missing: 2 } as const;
/**
 * The names are the keys of the two buttons in a row, and `marks` turns them into the stored
 * value. The value 0, for no answer yet, has no name here.
 */
type Mark = keyof typeof marks;

/**
 * Both answers, there and missing, count as checked; what matters is that the value is no longer
 * 0.
 */
const filters = {
  All: { text: texts.all, shows: () => true },
  Unchecked: { text: texts.open, shows: ({ ItemIsAvailable }: TrackedItem) => ItemIsAvailable === 0 },
  Checked: { text: texts.marked, shows: ({ ItemIsAvailable }: TrackedItem) => ItemIsAvailable !== 0 },
} as const;

/**
 * One location with just its unmarked items, which may be fewer than `location.items`.
 */
interface UnmarkedShelf {
  readonly location: TrackedLocation;
  readonly items: readonly TrackedItem[];
}

/**
 * Works on a list of items taken once in `open` and grouped by location. Taps and scans write
 * ItemIsAvailable through `screen.tracking.change`, and the view reads it back from the same items
 * to work out progress, pressed buttons and what the foot offers. `save` is reached from the foot
 * once something has been answered.
 */
export class UnmarkedPage implements TrackingPage {
  readonly titlebar = { title: texts.unmarked, isForVisit: true };
  readonly #screen: LocationTrackingSmartController;
  Filter: keyof typeof filters = 'All';
  /**
   * Filled by `open` and not derived anew on each drawing. If it were read live from
   * `tracking.unmarked`, an item could drop out of the list as soon as it was answered, and a
   * wrong tap could not be taken back.
   */
  #shelves: readonly UnmarkedShelf[] = [];
  readonly list: GroupedList<UnmarkedShelf, TrackedItem>;

  constructor(screen: LocationTrackingSmartController) {
    this.#screen = screen;
    // `groups` is a function because `open` replaces the array; a list that held on to the first
    // one would stay empty.
    this.list = new GroupedList<UnmarkedShelf, TrackedItem>(screen, {
      groups: () => this.#shelves,
      linesOf: ({ items }) => items,
      // Under Unchecked an item leaves the list when it gets its mark, though it stays in
      // `#shelves` and still counts towards progress.
      isShown: (item) => filters[this.Filter].shows(item),
      idOf: ({ location }) => location.LocationID,
      nameOf: ({ location }) => screen.lan(location, 'LocationDesc'),
      hasCode: ({ location }, code) => location.LocationBarcode === code,
      itemOf: ({ item }) => item,
      head: (shelf, isOpen) => this.#head(shelf, isOpen),
      row: (item) => this.#row(item),
      // The cast promises nothing about the key; `#mark` itself checks that it is one of the
      // marks.
      tapHead: ({ group, key }) => this.#mark(group.items, key as Mark),
      tap: ({ key, line }) =>
        key === PICTURE ? showItemPicture(screen.app, line.item) : this.#mark([line], key as Mark),
      // What can be scanned is there.
      scanned: (item) => screen.tracking.change(item, { ItemIsAvailable: marks.there }),
    });
  }

  /** Those that are marked meanwhile stay in sight. */
  open(): void {
    // `grouped` yields pairs of a location and its items, so the location object itself is the key
    // of the group.
    this.#shelves = [...grouped(this.#screen.tracking.unmarked, ({ location }) => location)].map(
      ([location, items]) => ({ location, items }),
    );
    // The shelves are new objects at each opening, so they are unfolded again here; whoever comes
    // to this page sees the items without a tap on each shelf.
    for (const shelf of this.#shelves) this.list.toggle(shelf, true);
  }

  readBarcode(code: string): Promise<void> {
    return this.list.scan(code);
  }

  /**
   * Takes in the items a filter or a search hides, so progress and the keys of the foot refer to
   * the whole list and not to what is in sight.
   */
  get #items(): TrackedItem[] {
    return this.#shelves.flatMap(({ items }) => items);
  }

  // Keys ------------------------------------------------------------------------------------------------------------

  /** The same mark again takes it back. */
  #mark(items: readonly TrackedItem[], mark: Mark): void {
    // Taps can carry other keys, such as the one that opens a shelf. Without this check
    // `marks[mark]` would be undefined and would be written to the items.
    if (!(mark in marks)) return;
    // The mark is taken back only if the whole group has it already. Of two items with 1 and 0,
    // "there" sets both to 1; the same again finds 1 and 1 and sets both to 0.
    const isSet = items.every(({ ItemIsAvailable }) => ItemIsAvailable === marks[mark]);
    for (const item of items)
      this.#screen.tracking.change(item, { ItemIsAvailable: isSet ? 0 : marks[mark] });
  }

  /**
   * Unknown keys leave the filter as it is, since `Filter` is used unchecked as an index into
   * `filters`.
   */
  onFilterTap = ({ key }: KeyTap): void => {
    if (key in filters) this.Filter = key as keyof typeof filters;
  };

  onFootTap = async ({ key }: KeyTap): Promise<void> => {
    // Worked out before the keys are looked at, as "CheckedAll" passes just these on. None of them
    // has a mark yet, so `#mark` sets them and cannot fall into taking marks back.
    const open = this.#items.filter(({ ItemIsAvailable }) => ItemIsAvailable === 0);
    if (key === 'barcode') await this.#screen.device.showBarcodeScanner();
    // What is said to be missing stays so.
    else if (key === 'CheckedAll') this.#mark(open, 'there');
    else if (this.#items.every(({ ItemIsAvailable }) => ItemIsAvailable === 0))
      await this.#screen.core.showMessage('checkitems');
    else await this.#screen.save();
  };

  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    // "Answered" covers both marks: with 10 items, 3 there and 1 missing, the scale gets 4 of 10.
    // At 0 the key offers to mark them all, after that the rest, and at 10 of 10 it is disabled.
    const screen = this.#screen;
    const items = this.#items;
    // Counted over the whole list, whichever filter is on.
    const answered = items.filter(({ ItemIsAvailable }) => ItemIsAvailable !== 0).length;
    return html`
      <div class="body">
        <div class="pack">
          <p>${screen.text('mustCheckAllItems')}</p>
          ${scale(screen.text(texts.marked), wholePercent(answered, items.length))}
          <div class="chips" ${label({ tap: this.onFilterTap })}>${choiceChips(
            this.Filter,
            Object.entries(filters).map(([key, { text }]) => ({ key, text: screen.text(text) })),
          )}</div>
        </div>
        ${this.list.rows()}
      </div>
      <footer class="foot" ${label({ tap: this.onFootTap, input: this.list.onSearch })}>
        ${searchOrScan('searchtext', screen.text(texts.search), this.list.searchtext, screen.text(texts.scan))}
        <div class="acts">
          <button class="btn" key="CheckedAll" ?disabled=${answered === items.length}>
            ${screen.text(answered === 0 ? texts.allThere : texts.restThere)}
          </button>
          <button class="btn main" key="ConfirmChecked">${screen.text(texts.confirm)}</button>
        </div>
      </footer>`;
  }

  /**
   * Shows answered items against the size of the group, for instance 2 / 5, so a folded shelf
   * still tells whether it needs a look.
   */
  #head({ items, location }: UnmarkedShelf, isOpen: boolean): TemplateResult {
    const screen = this.#screen;
    const answered = items.filter(({ ItemIsAvailable }) => ItemIsAvailable !== 0).length;
    return html`<button class="row" key=${OPEN} aria-expanded=${isOpen}>
      ${icon('shelf', 'lead')}
      <span class="name"><b>${screen.lan(location, 'LocationDesc')}</b></span>
      ${icon('next', 'end turn')}
      <span class="meta"><span>${screen.text('itemCount', items.length)}</span>${num(answered, `/ ${items.length}`)}</span>
    </button>`;
  }

  /**
   * Draws two buttons of which at most one is pressed, because both compare with the same
   * ItemIsAvailable; at 0 neither is.
   */
  #row({ item, ItemIsAvailable }: TrackedItem): TemplateResult {
    const screen = this.#screen;
    const name = screen.lan(item, 'ItemName');
    // The buttons show just an icon, so the label joins the meaning and the item's name to keep
    // the rows apart for a screen reader.
    const key = (mark: Mark, sign: IconName, text: string) =>
      html`<button class="chip" key=${mark} aria-pressed=${ItemIsAvailable === marks[mark]} title=${text}
        aria-label=${`${text}: ${name}`}>${icon(sign)}</button>`;
    return html`<div class="row">
      ${itemPicture(screen, item)}
      <span class="name">${marked(name, this.list.searchtext)}</span>
      <div class="stepper end">
        ${key('there', 'check', screen.text(texts.there))}${key('missing', 'close', screen.text(texts.notThere))}
      </div>
      <span class="meta">${marked(item.ItemNumber, this.list.searchtext)}</span>
    </div>`;
  }
}
