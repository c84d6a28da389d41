/**
 * The shelves of the shop, each with its items: a tap on one counts it, and the keypad leads on to the next. Some companies want a state in place of
 * a count, such as "half full"; there shelves can be left out.
 */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../base/translations.ts';
import { sql } from '../../data/sql.ts';
import type { LocationItemStatus } from '../../data/tables/locations.ts';
import { itemPicture, PICTURE, showItemPicture } from '../../documents/itemPicture.ts';
import { MoreKeys } from '../../documents/MoreKeys.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { cells, choiceChips, scale, searchOrScan } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import type { CategoryAnswer } from '../../ui/item-category/core-itemcategory.ts';
import { HOME, TRACKING } from '../../ui/unit-quantity/KeypadTarget.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import { GroupedList, OPEN } from '../GroupedList.ts';
import { isExpected } from '../tracking/entries.ts';
import { TrackMode } from '../tracking/shop.ts';
import type { TrackedItem, TrackedLocation } from '../tracking/Tracking.ts';
import { itemKeypad, PRICE_REMARKS } from './itemKeypad.ts';
import type { LocationTrackingSmartController, TrackingPage } from './LocationTrackingSmartController.ts';
import { dutyIcon, shelfActions } from './shelfActions.ts';
import { shelvesKeys } from './shelvesKeys.ts';
import texts from './texts.ts';

/**
 * Sorted by ID, so the state chips under an item keep the same order from one visit to the next.
 */
const STATES = sql<LocationItemStatus>`SELECT * FROM bfrdLocationItemStatus ORDER BY LocationItemStatusID`;

/** Which shelves are wanted. */
const filters = {
  All: { text: texts.all, shows: () => true },
  MustTrack: { text: texts.must, shows: (mode: number) => mode === TrackMode.must },
  OptionalTracking: { text: texts.optional, shows: (mode: number) => mode === TrackMode.optional },
  NoTracking: { text: texts.notTracked, shows: (mode: number) => mode === TrackMode.none },
} as const;
/**
 * The keys of `filters` do double duty: they are the chip keys in the view and the values that
 * `onFilterTap` accepts.
 */
type Filter = keyof typeof filters;
/** With this mode of the screen, shelves that need not be looked at stand apart. */
const APART = 6;

interface ItemFilter {
  text: Text;
  shows: (item: TrackedItem) => boolean;
}
/**
 * Null means that nothing was entered, while 0 is an answer. An item with BeforeQty 0 and
 * ShortageQty null is therefore counted, and one with null in both is still open.
 */
const isCounted = ({ BeforeQty, ShortageQty }: TrackedItem) => BeforeQty !== null || ShortageQty !== null;
/**
 * The entered price is held against the price expected at this place; only the result 1 of
 * `isExpected` passes as a match.
 */
const matches = ({ LocationTrackItemPrice, place }: TrackedItem) =>
  isExpected(LocationTrackItemPrice, place.ItemPrice) === 1;

/** Which items are wanted, by what was entered of them, and by their prices. */
export const itemFilters: readonly ItemFilter[] = [
  { text: texts.all, shows: () => true },
  { text: texts.counted, shows: isCounted },
  { text: texts.open, shows: (item) => !isCounted(item) },
  { text: texts.favourites, shows: ({ item }) => item.FavoriteItem === 1 },
];
/**
 * A price that matches and is also marked as a promotion shows up under both "as expected" and
 * "promotion", since `asExpected` does not look at ItemPriceWithPro.
 */
export const priceFilters: readonly ItemFilter[] = [
  { text: texts.all, shows: () => true },
  { text: texts.asExpected, shows: (item) => item.ItemPriceTagging === 1 && matches(item) },
  { text: texts.noPrice, shows: ({ ItemPriceTagging }) => ItemPriceTagging === 0 },
  {
    text: texts.another,
    // A promotion explains why a price differs, so such an item is kept out here and is found
    // under the promotion filter instead.
    shows: (item) => item.ItemPriceTagging === 1 && !matches(item) && !item.ItemPriceWithPro,
  },
  { text: texts.promotion, shows: ({ ItemPriceWithPro }) => ItemPriceWithPro === 1 },
];

/**
 * Counted in digits, not as a value: 999999 has six and passes, 1000000 has seven and is refused.
 */
const LONGEST_COUNT = 6;

/**
 * The page holds the filters and two keypads, and leaves the list itself to `GroupedList`, which
 * calls back for what to show, how to draw it and what a tap means. Entries go to
 * `screen.tracking`; the page keeps no counts of its own. A tap or scan of an item ends in `#tap`,
 * which opens `keypad`, and from there `goOn` leads to the neighbouring item in `shelves`.
 */
export class ShelvesPage implements TrackingPage {
  readonly #screen: LocationTrackingSmartController;
  Filter: Filter = 'All';
  /**
   * Compared by identity with the first entry of `itemFilters` to tell whether a filter is on, so
   * assign an entry of that array and not a copy.
   */
  itemFilter = itemFilters[0]!;
  priceFilter = priceFilters[0]!;
  /**
   * Undefined until categories have been chosen; `isShown` then hides nothing on their account.
   */
  categories: CategoryAnswer | undefined;
  /**
   * Empty until `load` has run. Before that no state chips are drawn, and `#tap` takes any key but
   * the picture's as a wish to count.
   */
  states: readonly LocationItemStatus[] = [];
  readonly keypad: UnitQuantity<TrackedItem>;
  /**
   * A second keypad, for the number of locations of a shelf. It works on a location where `keypad`
   * works on an item.
   */
  readonly counter: UnitQuantity<TrackedLocation>;
  readonly shelves: GroupedList<TrackedLocation, TrackedItem>;
  readonly more: MoreKeys<LocationTrackingSmartController>;

  constructor(screen: LocationTrackingSmartController) {
    this.#screen = screen;
    // The keys are handed over as a function because this module and shelvesKeys.ts import each
    // other: the array is looked up when it is asked for, not while the modules are still loading.
    this.more = new MoreKeys(screen, () => shelvesKeys);
    // `shelves` is assigned further down. That works because `goOn` reads it when it is called,
    // after the constructor is done.
    this.keypad = itemKeypad(screen, { goOn: (item, step) => this.shelves.goOn(item, step) });
    this.counter = new UnitQuantity<TrackedLocation>(screen, {
      fieldList: [
        {
          fieldName: 'NumberOfLocations',
          fieldType: 'int',
          title: texts.howMany,
          // Returns true once the number is stored; for one that is too long, the result of
          // `refuse` goes back to the keypad and the location is left as it was.
          confirm: (location: TrackedLocation, NumberOfLocations: number) => {
            if (String(NumberOfLocations).length > LONGEST_COUNT)
              return screen.refuse('numberofLocationsOverAllowed', LONGEST_COUNT);
            screen.tracking.changeLocation(location, { NumberOfLocations });
            return true;
          },
        },
      ],
      title: (location) => screen.lan(location, 'LocationDesc'),
    });
    // Hands the list its rules as callbacks. They read the filters and `screen.tracking.locations`
    // at the time of the call, so a changed filter needs no new list.
    this.shelves = new GroupedList<TrackedLocation, TrackedItem>(screen, {
      groups: () => screen.tracking.locations,
      linesOf: ({ items }) => items,
      idOf: ({ LocationID }) => LocationID,
      isGroupShown: (location) => this.#isShown(location),
      // An item has to pass the three filters together: what was entered, its price and its
      // category. Categories are stored as those unchecked, so one that is not in that set stays
      // visible.
      isShown: (item) =>
        this.itemFilter.shows(item) &&
        this.priceFilter.shows(item) &&
        !this.categories?.unchecked.has(item.item.CategoryID),
      nameOf: (location) => screen.lan(location, 'LocationDesc'),
      hasCode: ({ LocationBarcode }, code) => LocationBarcode === code,
      itemOf: ({ item }) => item,
      head: (location, isOpen) => this.#head(location, isOpen),
      row: (item) => this.#row(item),
      // The key of a chip is the name of its entry in `shelfActions`. A key without an entry does
      // nothing.
      tapHead: ({ group, key }) => shelfActions[key]?.tap(group, screen),
      tap: ({ key, line }) => this.#tap(line, key),
      keypad: () => this.keypad,
      scanned: (item) => this.#scanned(item),
    });
  }

  /**
   * Has to be done before the state chips can appear; see `states`.
   */
  async load(): Promise<void> {
    this.states = await this.#screen.data.transaction((tx) => tx.getKept(STATES));
  }

  get #hasApart(): boolean {
    return this.#screen.LocationTrackingScreenMode === APART;
  }
  /**
   * Skip mode 1 means that the shelf takes part; the 2 and 3 set by `skip` hide it under whichever
   * filter. In screen mode 6 an optional shelf is also missing under All: there `isApart` is true,
   * while under OptionalTracking it is false and the shelf shows.
   */
  #isShown({ LocationSkipMode, LocationTrackModeID }: TrackedLocation): boolean {
    const isApart = this.#hasApart && LocationTrackModeID === TrackMode.optional && this.Filter === 'All';
    return LocationSkipMode === 1 && !isApart && filters[this.Filter].shows(LocationTrackModeID);
  }

  async readBarcode(code: string): Promise<void> {
    // The code of an item finds no location here, so the filter stays and the list gets the code
    // as it is. For a shelf that stands apart the filter has to change before `scan`, or the list
    // would still be hiding that shelf. While the keypad has a target the filter is left alone.
    const scanned = this.#screen.tracking.locations.find(({ LocationBarcode }) => LocationBarcode === code);
    // Who stands at a shelf that is listed apart wants to see it.
    if (scanned?.LocationTrackModeID === TrackMode.optional && this.#hasApart && !this.keypad.target)
      this.Filter = 'OptionalTracking';
    await this.shelves.scan(code);
  }

  /** It is counted at once. Where a state is wanted she sees which row is meant. */
  async #scanned(item: TrackedItem): Promise<void> {
    // Setting `seek` opens nothing: `#row` highlights the record it holds, and the state is then
    // chosen by hand. Otherwise the scan acts like a tap on the row, as no state has the key
    // BeforeQty.
    if (this.#screen.hasStates) this.keypad.seek = { record: item };
    else await this.#tap(item, 'BeforeQty');
  }

  // Keys ------------------------------------------------------------------------------------------------------------

  /** A state may want a quantity with it. */
  async #tap(item: TrackedItem, key: string): Promise<void> {
    // Comes first, because any key that is neither the picture nor a state falls through to the
    // keypad.
    if (key === PICTURE) return showItemPicture(this.#screen.app, item.item);
    // Must be built the same way as the chip keys in `#states`: the state with ID 3 has the key
    // `Statuses_3`.
    const state = this.states.find(({ LocationItemStatusID }) => key === `Statuses_${LocationItemStatusID}`);
    const { isDated } = this.#screen.tracking;
    // Without a state the keypad opens straight away, with the tracking feature where goods are
    // counted by dates and the home one elsewhere. With a state, `setStatus` stores it first and
    // its result decides whether the keypad follows. The order matters, since the keypad offers
    // BeforeQty on such screens only when the item already has a state.
    if (!state) await this.keypad.show(item, 'BeforeQty', { feature: isDated ? TRACKING : HOME });
    else if (this.#screen.tracking.setStatus(item, state)) await this.keypad.show(item, 'BeforeQty');
  }

  /** Left out this time, or in each visit. */
  async skip(location: TrackedLocation): Promise<void> {
    // A shelf that must be tracked is turned away with a message before the menu opens.
    const { core, tracking } = this.#screen;
    if (location.LocationTrackModeID === TrackMode.must) return core.showMessage('CantSkipMustLocation');
    const chosen = await core.showMenuList({
      rows: [
        { mode: 3 as const, name: this.#screen.text(texts.skipNow) },
        { mode: 2 as const, name: this.#screen.text(texts.skipAlways) },
      ],
      valueField: 'mode',
      displayField: 'name',
      title: this.#screen.lan(location, 'LocationDesc'),
    });
    // Closing the menu without a choice leaves the shelf as it is. Both modes take it out of the
    // list at once, and the Skipped key can bring it back by setting mode 1.
    if (chosen) tracking.changeLocation(location, { LocationSkipMode: chosen.mode });
  }

  /**
   * An arrow function, so that `this` holds when it is passed to `label` as a bare handler. Keys
   * that are no filter are ignored.
   */
  onFilterTap = ({ key }: KeyTap): void => {
    if (key in filters) this.Filter = key as Filter;
  };

  /**
   * The foot handles its two fixed keys itself; the remaining ones belong to `more`, which draws
   * its tiles in the same foot.
   */
  onFootTap = async (tap: KeyTap): Promise<void> => {
    const { key } = tap;
    if (key === 'barcode') await this.#screen.device.showBarcodeScanner();
    else if (key === 'Confirm') await this.#screen.confirm();
    else await this.more.tap(tap);
  };
  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    // In screen mode 6 the chip All reads "due", because the optional shelves are then left out of
    // it.
    const screen = this.#screen;
    const { tracking } = screen;
    return html`
      <div class="body">
        <div class="pack">
          ${scale(screen.text(texts.progress), tracking.progress)}
          <div class="chips" ${label({ tap: this.onFilterTap })}>${choiceChips(
            this.Filter,
            Object.entries(filters).map(([key, { text }]) => ({
              key,
              text: screen.text(key === 'All' && this.#hasApart ? texts.due : text),
            })),
          )}</div>
        </div>
        ${this.shelves.rows()}
      </div>
      <footer class="foot" ${label({ tap: this.onFootTap, input: this.shelves.onSearch })}>
        ${searchOrScan('searchtext', screen.text(texts.search), this.shelves.searchtext, screen.text(texts.scan))}
        ${this.more.tiles()}
        <div class="acts">
          ${this.more.moreKey()}
          <div class="figure"><span>${screen.text(texts.progress)}</span>${num(tracking.progress, '%')}</div>
          <button class="btn main" key="Confirm">${screen.text(texts.confirm)}</button>
        </div>
      </footer>`;
  }

  /**
   * The chips appear only while the shelf is open, in the order in which `shelfActions` lists
   * them.
   */
  #head(location: TrackedLocation, isOpen: boolean): TemplateResult {
    const screen = this.#screen;
    const name = screen.lan(location, 'LocationDesc');
    // An action without `isOffered` is offered at any shelf; the `??` lets a plain false through,
    // so a refusal is kept.
    const actions = Object.entries(shelfActions).filter(
      ([, { isOffered }]) => isOffered?.(location, screen) ?? true,
    );
    return html`<div>
      <button class="row" key=${OPEN} aria-expanded=${isOpen}>
        ${icon('shelf', 'lead')}
        <span class="name"><b>${marked(name, this.shelves.searchtext)}</b></span>
        ${icon('next', 'end turn')}
        <span class="meta"><span>${screen.text('itemCount', location.items.length)}</span>${num(screen.tracking.progressOf(location), '%')}</span>
      </button>
      ${
        isOpen
          ? html`<div class="chips">${actions.map(
              ([key, { duty, icon: of, text }]) =>
                html`<button class="chip" key=${key} aria-label=${`${screen.text(text)}: ${name}`}>
                  ${dutyIcon(duty?.(location, screen)) ?? icon(of)}${screen.text(text)}
                </button>`,
            )}</div>`
          : nothing
      }
    </div>`;
  }

  /**
   * With states, the cell for missing goods is dropped, as the keypad does not ask for that
   * quantity either.
   */
  #row(line: TrackedItem): TemplateResult {
    const screen = this.#screen;
    const { BeforeQty, item, LocationTrackItemPrice: price, place, ShortageQty } = line;
    const remark = screen.tracking.priceRemarkOf(line);
    // A dash stands for "not entered", so that it can be told from a counted 0. Where `unitCounts`
    // has nothing to give, a 0 is shown.
    const quantity = (value: number | null) =>
      value === null ? '–' : (screen.utils.unitCounts(item, value) ?? num(0));
    // Who looks up from the shelf finds where she was.
    const isLast = line === (this.keypad.itemRecord ?? this.keypad.seek.record);
    // The row has the key BeforeQty as well as the button in it, so a tap beside the name counts
    // too. The last cell has room for one thing: a price remark wins over the wanted quantity, and
    // it shows the amount if one was entered and the words of the remark if not. With neither a
    // remark nor a wanted quantity the cell is absent.
    const row = html`<div class="row ${isLast ? 'on' : ''}" key="BeforeQty">
      ${itemPicture(screen, item)}
      <button class="name" key="BeforeQty">${marked(screen.lan(item, 'ItemName'), this.shelves.searchtext)}</button>
      ${
        screen.tracking.itemDuty(line) === 'due'
          ? html`<span class="end state warn">${screen.text(texts.due)}</span>`
          : nothing
      }
      ${cells([
        [
          screen.text(texts.found),
          BeforeQty === null && line.IsItemQtyBeforeFillingOutOfStock
            ? screen.text(texts.outOfStock)
            : quantity(BeforeQty),
        ],
        ...(screen.hasStates ? [] : ([[screen.text(texts.missing), quantity(ShortageQty)]] as const)),
        ...(remark
          ? ([
              [
                screen.text(texts.price),
                price ? screen.utils.money(price) : screen.text(PRICE_REMARKS[remark]),
              ],
            ] as const)
          : place.ItemDefaultQty
            ? ([[screen.text(texts.wanted), quantity(place.ItemDefaultQty)]] as const)
            : []),
      ])}
    </div>`;
    // The chips stand beside the row and not inside it, which keeps them clear of the row's own
    // key.
    return screen.hasStates ? html`<div>${row}${this.#states(line)}</div>` : row;
  }

  /**
   * At most one chip is pressed, the one whose ID the item holds; with null in
   * ItemQtyBeforeStatusID none is.
   */
  #states({ item, ItemQtyBeforeStatusID }: TrackedItem): TemplateResult {
    const screen = this.#screen;
    return html`<div class="chips">${this.states.map((state) => {
      const name = screen.lan(state, 'LocationItemStatusDesc');
      const isOn = state.LocationItemStatusID === ItemQtyBeforeStatusID;
      return html`<button class="chip" key=${`Statuses_${state.LocationItemStatusID}`} aria-pressed=${isOn}
        aria-label=${`${name}: ${screen.lan(item, 'ItemName')}`}>${name}</button>`;
    })}</div>`;
  }
}
