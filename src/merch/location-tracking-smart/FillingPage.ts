/** What was fetched is put on its shelves: ticked when it stands there, with the quantity where that was less. */
import { html, nothing, type TemplateResult } from 'lit';
import { grouped } from '../../base/arrays.ts';
import { wholePercent } from '../../core/utils/numbers.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { blank, cells, choiceChips, scale, searchOrScan, tickKey } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import { GroupedList, OPEN } from '../GroupedList.ts';
import { pickedQty, placedQty, totalsOf } from '../tracking/Picking.ts';
import { showPlan } from '../tracking/showPlan.ts';
import type { TrackedItem, TrackedLocation } from '../tracking/Tracking.ts';
import type { LocationTrackingSmartController, TrackingPage } from './LocationTrackingSmartController.ts';
import texts from './texts.ts';

/**
 * The key of an entry is at once the key of its chip and the value of Filter, so a new entry here
 * brings its chip with it. The tests look at the tick and not at the quantity: a ticked line with
 * 6 of 9 placed still shows under Filled.
 */
const filters = {
  All: { text: texts.all, shows: () => true },
  Unfilled: { text: texts.toFill, shows: ({ FilledChecked }: TrackedItem) => FilledChecked === 0 },
  Filled: { text: texts.filled, shows: ({ FilledChecked }: TrackedItem) => FilledChecked === 1 },
} as const;
type Filter = keyof typeof filters;

/** A line as it is typed: nothing said is all that was fetched. */
class Placed {
  /**
   * The line is shared with the tracking and not copied, so a tick or a quantity that is set on it
   * shows here without a rebuild.
   */
  readonly line: TrackedItem;
  constructor(line: TrackedItem) {
    this.line = line;
  }
  get item() {
    return this.line.item;
  }
  /**
   * Bears the name that the keypad field gives as its fieldName. It is worked out at each reading,
   * so it follows the line after a quantity is placed.
   */
  get PickedFilledQty(): number {
    return placedQty(this.line);
  }
}

/**
 * Made anew by open(), with at least one line, since shelves come from grouping the lines
 * themselves.
 */
interface FilledShelf {
  readonly location: TrackedLocation;
  readonly lines: readonly Placed[];
}

/**
 * Works on the Picking that the picking page makes in its own open(), so that page has to be
 * opened before this one. The controller keeps to this order as well when it brings back a killed
 * app.
 */
export class FillingPage implements TrackingPage {
  readonly titlebar = { title: texts.filling, isForVisit: true };
  readonly #screen: LocationTrackingSmartController;
  Filter: Filter = 'All';
  /**
   * Settled when the page is opened. A line that is ticked or unticked as filled afterwards keeps
   * its place here, and the filter decides whether it shows.
   */
  #shelves: readonly FilledShelf[] = [];
  readonly list: GroupedList<FilledShelf, Placed>;
  readonly keypad: UnitQuantity<Placed>;

  /**
   * The controller builds its pages before any tracking is read, so the callbacks look up shelves,
   * filter and picking when they are called. The keypad and the list refer to each other in the
   * same way, which is why either may be built first.
   */
  constructor(screen: LocationTrackingSmartController) {
    this.#screen = screen;
    this.keypad = new UnitQuantity<Placed>(screen, {
      fieldList: [
        {
          fieldName: 'PickedFilledQty',
          fieldType: 'unitQty',
          title: texts.placed,
          itemData: 'item',
          focusUnitFieldName: 'ItemDefaultLocationTrackingUnitID',
          // A quantity that place() turns down ends in refuse(), with the name of the item in the
          // message. When place() accepts it, its answer is passed on and refuse() is not called.
          confirm: ({ line }: Placed, value: number) =>
            this.#picking.place(line, value) ||
            screen.refuse('filledQtyValidation', screen.lan(line.item, 'ItemName')),
        },
      ],
      title: ({ item }) => screen.lan(item, 'ItemName'),
      showNextRecord: (placed, step) => this.list.goOn(placed, step),
      // All that was fetched has its place there: to say so is an answer.
      confirmsUnchanged: () => true,
    });
    this.list = new GroupedList<FilledShelf, Placed>(screen, {
      groups: () => this.#shelves,
      linesOf: ({ lines }) => lines,
      // Reads the filter at the time of the call, so a line that is ticked under Unfilled no
      // longer passes the test.
      isShown: ({ line }) => filters[this.Filter].shows(line),
      idOf: ({ location }) => location.LocationID,
      nameOf: ({ location }) => screen.lan(location, 'LocationDesc'),
      hasCode: ({ location }, code) => location.LocationBarcode === code,
      itemOf: ({ item }) => item,
      head: (shelf, isOpen) => this.#head(shelf, isOpen),
      row: (placed) => this.#row(placed),
      // Any key but that of the plan ticks or unticks the shelf as a whole, with the lines that
      // the filter hides just now.
      tapHead: ({ group: { lines, location }, key }) =>
        key === 'Planogram' ? showPlan(screen, location) : this.#toggle(lines),
      tap: ({ key, line }) =>
        key === 'ItemChecked' ? this.#toggle([line]) : this.keypad.show(line, 'PickedFilledQty'),
      keypad: () => this.keypad,
      scanned: (placed) => this.keypad.show(placed, 'PickedFilledQty'),
      blank: () => blank('check', screen.text(texts.nothingFetched)),
    });
  }

  /**
   * Asked for anew at each use, because the picking page replaces its Picking whenever it is
   * opened. A reference kept here would go on pointing to the old one.
   */
  get #picking() {
    return this.#screen.pages.picking.picking;
  }
  get #lines(): readonly TrackedItem[] {
    return this.#picking.lines.filter(({ PickedChecked }) => PickedChecked === 1);
  }

  open(): void {
    // A line may be ticked as fetched with a quantity of 0, and then there is nothing to put on
    // the shelf. With 12 and 0 fetched for one shelf and 6 for another, two shelves come out with
    // one line each.
    const lines = this.#lines.filter((line) => pickedQty(line) > 0);
    this.#shelves = [...grouped(lines, ({ location }) => location)].map(([location, own]) => ({
      location,
      lines: own.map((line) => new Placed(line)),
    }));
    // Who fills goes from shelf to shelf.
    for (const shelf of this.#shelves) this.list.toggle(shelf, true);
  }

  readBarcode(code: string): Promise<void> {
    return this.list.scan(code);
  }

  // Keys ------------------------------------------------------------------------------------------------------------

  #toggle(placed: readonly Placed[]): void {
    const lines = placed.map(({ line }) => line);
    // Unticks only when all of them are ticked. With 2 of 3 filled, the first tap ticks the third
    // and the next one clears all three.
    const areFilled = lines.every(({ FilledChecked }) => FilledChecked === 1);
    this.#picking.mark(lines, !areFilled);
  }

  onFilterTap = ({ key }: KeyTap): void => {
    if (key in filters) this.Filter = key as Filter;
  };

  onFootTap = async ({ key }: KeyTap): Promise<void> => {
    // The key for all takes the lines from the shelves and not from what is shown, so neither the
    // filter nor a closed shelf keeps a line out of it.
    if (key === 'barcode') await this.#screen.device.showBarcodeScanner();
    else if (key === 'FilledAll') this.#toggle(this.#shelves.flatMap(({ lines }) => lines));
    else if (key === 'ConfirmFilled') await this.#confirm();
  };

  async #confirm(): Promise<void> {
    const screen = this.#screen;
    const lines = this.#picking.marked;
    // With nothing ticked the page stays open and no quantity is touched.
    if (lines.length === 0) return screen.core.showMessage('NoLocationsToFill');
    this.#picking.fill(lines);
    // Tells the number of lines, not of pieces.
    screen.core.tell('confirmFilling', [lines.length]);
    // Closes the picking page too, and notes the shelves as the place to come back to, so that a
    // restart does not lead here again.
    await screen.backToShelves();
  }

  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    const screen = this.#screen;
    // Taken over all fetched lines, whatever the filter shows, so the percentage stays the same
    // when another chip is chosen.
    const { filled, lines } = totalsOf(this.#lines);
    return html`
      <div class="body">
        <div class="pack">
          ${scale(screen.text(texts.filled), wholePercent(filled, lines))}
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
          <button class="btn" key="FilledAll">${screen.text(filled === lines ? texts.noneFilled : texts.allFilled)}</button>
          <button class="btn main" key="ConfirmFilled">${screen.text(texts.confirm)}</button>
        </div>
      </footer>`;
  }

  #head({ lines, location }: FilledShelf, isOpen: boolean): TemplateResult {
    const screen = this.#screen;
    const filled = lines.filter(({ line }) => line.FilledChecked === 1).length;
    // Has three outcomes: of 3 lines, 3 filled give true, 1 or 2 give 'mixed', and 0 gives false.
    const state = filled === lines.length || (filled > 0 && 'mixed');
    const name = screen.lan(location, 'LocationDesc');
    return html`<div><div class="row" key=${OPEN}>
      ${tickKey('LocationChecked', state, screen.text(texts.isFilled, name))}
      <button class="name" key=${OPEN} aria-expanded=${isOpen}>${icon('next', 'turn')}<b>${marked(name, this.list.searchtext)}</b></button>
      <span class="end">${num(filled, `/ ${lines.length}`)}</span>
      <span class="meta"><span>${screen.text('itemCount', lines.length)}</span></span>
    </div>
    ${
      isOpen && location.LocationPlanogramId
        ? html`<div class="chips"><button class="chip" key="Planogram" aria-label=${`${screen.text(texts.plan)}: ${name}`}>
            ${icon('list')}${screen.text(texts.plan)}
          </button></div>`
        : nothing
    }</div>`;
  }

  #row(placed: Placed): TemplateResult {
    const screen = this.#screen;
    const { item, line } = placed;
    const isFilled = line.FilledChecked === 1;
    const name = screen.lan(item, 'ItemName');
    // Where unitCounts() has nothing to give, a plain 0 stands in the cell.
    const quantity = (value: number) => screen.utils.unitCounts(item, value) ?? num(0);
    // The row on the keypad is found by identity, which holds because the keypad is given the same
    // Placed objects that the list draws.
    return html`<div class="row ${placed === this.keypad.itemRecord ? 'on' : ''}" key="PickedFilledQty">
      ${tickKey('ItemChecked', isFilled, screen.text(texts.isFilled, name))}
      <button class="name" key="PickedFilledQty">${marked(name, this.list.searchtext)}</button>
      ${cells([
        [screen.text(texts.fetched), quantity(pickedQty(line))],
        [screen.text(texts.placed), quantity(placedQty(line))],
      ])}
    </div>`;
  }
}
