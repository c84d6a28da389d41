/** What is missing on the shelves is fetched: for each shelf, or for an item as a whole, which is spread over its shelves. */
import { html, type TemplateResult } from 'lit';
import { grouped } from '../../base/arrays.ts';
import type { Item } from '../../data/tables/items.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { blank, cells, searchOrScan, tabs, tickKey } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { KeypadField } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { GroupedList, OPEN } from '../GroupedList.ts';
import { openShortage, Picking, pickedQty, totalsOf } from '../tracking/Picking.ts';
import type { TrackedItem, TrackedLocation } from '../tracking/Tracking.ts';
import { dateList } from './dateList.ts';
import type { LocationTrackingSmartController, TrackingPage } from './LocationTrackingSmartController.ts';
import texts from './texts.ts';

/** An item that is fetched: for one shelf, or for all that lack it. */
class Picked {
  readonly item: Item;
  /**
   * Never empty, and all of one item: the item is read from the first line and taken to hold for
   * the rest.
   */
  readonly lines: readonly TrackedItem[];

  constructor(lines: readonly TrackedItem[]) {
    this.item = lines[0]!.item;
    this.lines = lines;
  }
  /**
   * Tells something only where there is a single line. For an item as a whole it is merely the
   * first of its shelves, which is why the title of the keypad leaves it out then.
   */
  get location(): TrackedLocation {
    return this.lines[0]!.location;
  }
  /**
   * For several lines the quantity is their total, so the head of an item follows what is changed
   * on its single shelves.
   */
  get PickedQty(): number {
    return this.lines.length === 1 ? pickedQty(this.lines[0]!) : totalsOf(this.lines).picked;
  }
  /**
   * Read from the first line, the same one to which the keypad writes it.
   */
  get StoreQty(): number | null {
    return this.lines[0]!.StoreQty;
  }
  get trackingItemStoreQty(): TrackedItem['trackingItemStoreQty'] {
    return this.lines[0]!.trackingItemStoreQty;
  }
}

/** All that is fetched for one shelf, or of one item. */
interface PickGroup {
  /**
   * A LocationID or an ItemID, depending on the grouping, so it is unique only within one of the
   * two.
   */
  readonly id: number;
  readonly name: string;
  /**
   * One line in each of these, in both groupings. Several lines together are found in whole alone.
   */
  readonly lines: readonly Picked[];
  /** The item as a whole, where it is grouped by items. */
  readonly whole?: Picked;
}

const BY = { PickedLocation: texts.byShelf, PickedItem: texts.byItem } as const;
type Grouping = keyof typeof BY;

export class PickingPage implements TrackingPage {
  readonly titlebar = { title: texts.picking, isForVisit: true };
  readonly #screen: LocationTrackingSmartController;
  /**
   * Not there until open() has run. The filling page reads it from here, so both pages work on the
   * same object.
   */
  picking!: Picking;
  groupedBy: Grouping = 'PickedLocation';
  /**
   * Both groupings are built at once, over the same tracked lines. Changing the tab only changes
   * which of them is read, and a tick set in one is seen in the other.
   */
  #groups: Record<Grouping, readonly PickGroup[]> = { PickedLocation: [], PickedItem: [] };
  readonly list: GroupedList<PickGroup, Picked>;
  readonly keypad: UnitQuantity<Picked>;

  constructor(screen: LocationTrackingSmartController) {
    this.#screen = screen;
    // Used twice below, once with the number keys and once with a list of dates. The two
    // conditions are each other's opposite, so one of the fields is offered at a time.
    const storeQty: KeypadField<Picked> = {
      fieldName: 'StoreQty',
      fieldType: 'unitQty',
      title: texts.inStore,
      itemData: 'item',
      focusUnitFieldName: 'ItemDefaultLocationTrackingUnitID',
      confirm: ({ lines }: Picked, value: number) => {
        screen.tracking.enter(lines[0]!, 'StoreQty', value);
        return true;
      },
    };
    this.keypad = new UnitQuantity<Picked>(screen, {
      fieldList: [
        {
          fieldName: 'PickedQty',
          fieldType: 'unitQty',
          title: texts.toFetch,
          itemData: 'item',
          focusUnitFieldName: 'ItemDefaultLocationTrackingUnitID',
          confirm: ({ lines }: Picked, value: number) => {
            // One line takes the quantity as it is, while several have it spread over their
            // shelves by pick().
            if (lines.length === 1) this.picking.pickLine(lines[0]!, value);
            else this.picking.pick(lines, value);
            return true;
          },
        },
        { ...storeQty, isOffered: () => !screen.tracking.isDated },
        {
          ...storeQty,
          isOffered: () => screen.tracking.isDated,
          disableNumpad: true,
          list: dateList<Picked>(screen, 'trackingItemStoreQty', ({ lines }) => lines[0]!),
        },
      ],
      // The shelf is named only for a single line, since an item as a whole belongs to no one
      // shelf.
      title: ({ item, lines, location }) =>
        `${screen.lan(item, 'ItemName')}${lines.length === 1 ? ` · ${screen.lan(location, 'LocationDesc')}` : ''}`,
      showNextRecord: (picked, step) => this.list.goOn(picked, step),
      keys: ({ lines }) => [
        {
          key: 'BeforeFillingOutOfStock',
          text: screen.text(texts.noneInStore),
          isPressed: lines[0]!.IsItemStoreQtyOutOfStock === 1,
        },
      ],
      onUnitQuantityTap: (_, { lines: [line] }) => {
        // Has to come first, as the flag is read again just below. Once it has turned to 1 the
        // lines are unticked, and when it goes back to 0 they are ticked again.
        screen.tracking.toggleStoreOutOfStock(line!);
        // What is not there cannot be fetched.
        this.picking.choose(this.picking.linesOf(line!), line!.IsItemStoreQtyOutOfStock === 0);
      },
    });
    this.list = new GroupedList<PickGroup, Picked>(screen, {
      groups: () => this.#groups[this.groupedBy],
      linesOf: ({ lines }) => lines,
      // The grouping is part of the id, because shelf 1 and item 1 would otherwise be taken for
      // the same group.
      idOf: ({ id }) => `${this.groupedBy} ${id}`,
      nameOf: ({ name }) => name,
      hasCode: (group, code) => this.#hasCode(group, code),
      itemOf: ({ item }) => item,
      // Shelf and item together name a line, where the item alone would occur several times in a
      // group by items. The id does not depend on the objects, which open() makes anew.
      lineIdOf: ({ item, location }) => `${location.LocationID} ${item.ItemID}`,
      head: (group, isOpen) => this.#head(group, isOpen),
      row: (picked) => this.#row(picked),
      tapHead: ({ group, key }) => this.#tapHead(group, key),
      // A tap beside the tick opens the keypad, so the whole row serves as its button.
      tap: ({ key, line }) =>
        key === 'ItemChecked' ? this.#toggle(line.lines) : this.keypad.show(line, 'PickedQty'),
      keypad: () => this.keypad,
      scanned: (picked) => this.keypad.show(picked, 'PickedQty'),
      blank: () => blank('check', screen.text(texts.nothingMissing), screen.text(texts.nothingMissingHint)),
    });
  }

  /** Begins with what is missing now. */
  open(): void {
    // A fresh Picking each time, so what has been counted or filled since the last visit to this
    // page is taken into account. The groups have to be built after it, from its lines.
    this.picking = new Picking(this.#screen.tracking);
    const { lines } = this.picking;
    this.#groups = {
      PickedLocation: [...grouped(lines, ({ location }) => location)].map(([location, own]) => ({
        id: location.LocationID,
        name: this.#screen.lan(location, 'LocationDesc'),
        lines: own.map((line) => new Picked([line])),
      })),
      PickedItem: [...grouped(lines, ({ item }) => item.ItemID).values()].map((own) => ({
        id: own[0]!.item.ItemID,
        name: this.#screen.lan(own[0]!.item, 'ItemName'),
        lines: own.map((line) => new Picked([line])),
        whole: new Picked(own),
      })),
    };
  }

  #hasCode({ lines: [first], whole }: PickGroup, code: string): boolean {
    // A group by shelves has no whole, and that is how the two kinds are told apart. Any of its
    // lines will do, as they share the shelf.
    if (!whole) return first!.location.LocationBarcode === code;
    const { item } = whole;
    // Only the codes of units that the item has are compared: with NumberOfUnits at 2, the third
    // and fourth are left out even when they hold something.
    return [item.ItemUnitBarcode1, item.ItemUnitBarcode2, item.ItemUnitBarcode3, item.ItemUnitBarcode4]
      .slice(0, item.NumberOfUnits)
      .includes(code);
  }

  /** The code on a shelf leads to what is fetched for it. */
  async readBarcode(code: string): Promise<void> {
    // Looks among the shelves whichever tab is open, so the label of a shelf is also known while
    // the list is grouped by items.
    const isShelf = this.#groups.PickedLocation.some((group) => this.#hasCode(group, code));
    // Must precede the scan, which searches the groups of the current tab. While the keypad has a
    // target the tab is left alone, so that the list does not change beneath it.
    if (isShelf && !this.keypad.target) this.groupedBy = 'PickedLocation';
    await this.list.scan(code);
  }

  // Keys ------------------------------------------------------------------------------------------------------------

  #toggle(lines: readonly TrackedItem[]): void {
    // Ticks all unless all are ticked already: with 1 of 2 ticked, a tap ticks the other, and the
    // next tap clears both.
    const isPicked = lines.every(({ PickedChecked }) => PickedChecked === 1);
    this.picking.choose(lines, !isPicked);
  }

  #tapHead({ lines, whole }: PickGroup, key: string): unknown {
    // Groups by shelves have no whole and so no quantity of their own to type. Every other key
    // falls through to the tick of the group.
    if (key === 'GroupPickedQty' && whole) return this.keypad.show(whole, 'PickedQty');
    return this.#toggle(lines.flatMap((one) => one.lines));
  }

  onGroupingTap = ({ key }: KeyTap): void => {
    if (key in BY) this.groupedBy = key as Grouping;
  };
  onFootTap = async ({ key }: KeyTap): Promise<void> => {
    // Opens the filling page on top of this one, and its open() takes over what is ticked here at
    // that moment.
    if (key === 'barcode') await this.#screen.device.showBarcodeScanner();
    else if (key === 'pickedFill') this.#screen.show('filling');
  };
  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    const screen = this.#screen;
    // Counts over all lines and not just those that a search leaves in view. With nothing picked
    // the button that leads on to the filling is disabled.
    const { lines, picked } = totalsOf(this.picking.lines);
    const groupings = Object.entries(BY).map(([key, text]) => ({ key, text: screen.text(text) }));
    return html`
      <div class="body">
        <div class="pack" ${label({ tap: this.onGroupingTap })}>
          ${tabs(screen.text(texts.picking), this.groupedBy, groupings)}
        </div>
        ${this.list.rows()}
      </div>
      <footer class="foot" ${label({ tap: this.onFootTap, input: this.list.onSearch })}>
        ${searchOrScan('searchtext', screen.text(texts.search), this.list.searchtext, screen.text(texts.scan))}
        <div class="acts">
          <div class="figure"><span>${screen.text(texts.toFetch)}</span>${num(lines)}</div>
          <button class="btn main" key="pickedFill" ?disabled=${picked === 0}>${screen.text(texts.fill)}</button>
        </div>
      </footer>`;
  }

  #head(group: PickGroup, isOpen: boolean): TemplateResult {
    const screen = this.#screen;
    const lines = group.lines.flatMap((one) => one.lines);
    const { lines: picked, missing } = totalsOf(lines);
    // Compares the number of ticked lines with that of all lines: of 5, 5 give true, 2 give
    // 'mixed' and 0 gives false.
    const state = picked === lines.length || (picked > 0 && 'mixed');
    // Decides what the head shows: for an item its quantity as a button to the keypad and what is
    // missing of it, for a shelf the number of ticked lines and of all lines.
    const whole = group.whole;
    return html`<div class="row" key=${OPEN}>
      ${tickKey('ItemGroupChecked', state, screen.text(texts.fetch, group.name))}
      <button class="name" key=${OPEN} aria-expanded=${isOpen}>${icon('next', 'turn')}<b>${marked(group.name, this.list.searchtext)}</b></button>
      ${
        whole
          ? html`<button class="end entered" key="GroupPickedQty">${screen.utils.unitCounts(whole.item, whole.PickedQty) ?? num(0)}</button>`
          : html`<span class="end">${num(picked)}</span>`
      }
      <span class="meta">
        <span>${whole ? `${screen.text(texts.missing)} ${screen.utils.unitText(whole.item, missing) || 0}` : screen.text('itemCount', lines.length)}</span>
      </span>
    </div>`;
  }

  #row(picked: Picked): TemplateResult {
    const screen = this.#screen;
    const { item, location } = picked;
    // Rows are drawn from the lines of a group, which hold one line apiece, so the first is the
    // whole of it.
    const line = picked.lines[0]!;
    // The head already names what the group has in common, so the row names the other half: the
    // shelf under an item, the item under a shelf.
    const name =
      this.groupedBy === 'PickedItem' ? screen.lan(location, 'LocationDesc') : screen.lan(item, 'ItemName');
    // An unticked line shows a dash in place of a quantity to fetch, which keeps it apart from a
    // ticked one with 0. The stock cell has three cases: none when the item is marked as out of
    // stock, no cell at all while StoreQty is null, and otherwise the quantity, 0 included.
    const isPicked = line.PickedChecked === 1;
    const quantity = (value: number) => screen.utils.unitCounts(item, value) ?? num(0);
    return html`<div class="row ${picked === this.keypad.itemRecord ? 'on' : ''} ${isPicked ? '' : 'past'}" key="PickedQty">
      ${tickKey('ItemChecked', isPicked, screen.text(texts.fetch, name))}
      <button class="name" key="PickedQty">${name}</button>
      ${cells([
        [screen.text(texts.missing), quantity(openShortage(line))],
        [screen.text(texts.toFetch), isPicked ? quantity(picked.PickedQty) : '–'],
        ...(line.IsItemStoreQtyOutOfStock
          ? ([[screen.text(texts.inStore), screen.text(texts.none)]] as const)
          : line.StoreQty === null
            ? []
            : ([[screen.text(texts.inStore), quantity(line.StoreQty)]] as const)),
      ])}
    </div>`;
  }
}
