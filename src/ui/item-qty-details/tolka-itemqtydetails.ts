/** What the quantity of an item is made up of: its serials, batches or statuses. Opened with `showItemQtyDetails`. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { type KeyTap, type LabelChange, label } from '../../kit/label.ts';
import { type ListSeek, list, type RecordTap } from '../../kit/list.ts';
import { code, num } from '../../kit/number.ts';
import { blank, searchEntry } from '../../kit/parts.ts';
import { searchBy } from '../../kit/search.ts';
import { askSerialStatus } from '../serials/askSerialStatus.ts';
import type { DetailedItem, ItemQtyDetailsConfig, StockDetail } from './showItemQtyDetails.ts';
import texts from './texts.ts';

/**
 * The row and item types are fixed to their general forms here, so the code below reads any
 * opener's details alike.
 */
type Details = ItemQtyDetailsConfig<StockDetail, DetailedItem>;

/** The value of `NumberOfItemSerialsInMobileScreens` with which all rows are read at once. */
const ALL = -1;
/**
 * With up to this many rows the search and the page keys are left out; see `isShort`.
 */
const AT_A_GLANCE = 6;

/**
 * Works on the item that is shown now and writes the search text and the offset onto that record.
 * The opener's functions are run with `caller` as their `this`, so they can use their own screen's
 * fields. It closes with `true`, whichever way the user leaves.
 */
export class ItemQtyDetailsController extends ScreenController<
  { caller: ScreenController; details: Details },
  true
> {
  /**
   * Changes when the user steps to another item, while `details.itemRecord` stays the one that was
   * opened. Pass this one to the opener's functions.
   */
  itemRecord!: DetailedItem;
  seek: ListSeek<StockDetail> = {};

  get details(): Details {
    return this.config.details;
  }

  initPanel(): void {
    this.setItemRecord(this.details.itemRecord);
  }

  /**
   * Used at the opening and by `#step`. The titlebar is built anew from the definition, so its
   * other keys stay and nothing of the item before is left in it.
   */
  setItemRecord(record: DetailedItem): void {
    this.itemRecord = record;
    this.titlebar = {
      ...this.definition.titlebar,
      title: this.lan(record, 'ItemName'),
      subtitle: record.ItemNumber ?? '',
    };
  }

  // The rows --------------------------------------------------------------------------------------------------------

  /** How many rows are read at once; none where all of them are there. */
  get pageSize(): number | undefined {
    // With a setting of 20 the answer is 20; with -1, or where the opener gives no `readDetails`,
    // it is undefined and the rows are searched here. A setting of 0 is not undefined: nothing is
    // searched here then, and `pages` draws no keys for turning.
    const page = this.tolka.getSetting('NumberOfItemSerialsInMobileScreens', 1);
    return page === ALL || !this.details.readDetails ? undefined : page;
  }

  /**
   * Computed afresh at each access: first the status, then the search text. Take it once per
   * drawing, as the view does.
   */
  get rows(): StockDetail[] {
    const { itemQtyDetails, filterValue = '' } = this.itemRecord;
    // A missing filter becomes null, so one comparison covers both. Status 0 is a filter like any
    // other, which a test for truth would lose.
    const { statusFilterID = null } = this.details;
    const rows = itemQtyDetails.allRows.filter(
      ({ ItemStatusID }) => statusFilterID === null || ItemStatusID === statusFilterID,
    );
    // What was read page by page has been searched for already.
    return this.pageSize === undefined && filterValue ? this.#search(filterValue)(rows) : rows;
  }

  /**
   * Finds a row by either of its numbers or by its status in the user's language.
   */
  #search = searchBy<StockDetail>((row) => [row.ItemBatch, row.BatchNumber, this.lan(row, 'ItemStatusDesc')]);

  /** Who clears his search sees everything again. */
  onHeaderLabelChange({ key, value }: LabelChange): Promise<void> | undefined {
    // Typing is noted on the record and the rows are narrowed at the next drawing, or read when
    // "Find" is tapped. An emptied field does not wait for "Find" where there are pages.
    if (key !== 'Search') return undefined;
    this.itemRecord.filterValue = value;
    return value === '' && this.pageSize ? this.#read(0) : undefined;
  }

  /** All that there is of it is seen at one glance: there is nothing to search. */
  get isShort(): boolean {
    // A search or a later page can also leave few rows. Then the foot has to stay, or the user
    // could not get back: 5 rows of 5 are short, but 2 rows found by a search are not.
    const { filterValue, ItemBatchCount, itemQtyDetails, offset } = this.itemRecord;
    const isWhole = ItemBatchCount === itemQtyDetails.totalCount && !filterValue && !offset;
    return !!this.pageSize && isWhole && itemQtyDetails.totalCount <= AT_A_GLANCE;
  }

  /**
   * Each reading of rows goes through here. The offset is set first because `readDetails` gets the
   * record and learns from it where to begin and what to search for.
   */
  async #read(offset: number): Promise<void> {
    // Going back from 10 by a page of 20 gives -10, which becomes 0.
    this.itemRecord.offset = Math.max(0, offset);
    // The old seek belonged to the rows that are now replaced.
    this.seek = {};
    await this.core.busy('LoadingItem', async () =>
      this.details.readDetails?.call(this.config.caller, this.itemRecord),
    );
  }

  // Keys ------------------------------------------------------------------------------------------------------------

  #keys: Record<string, () => unknown> = {
    // What is found by a new text begins at its first row, whatever page was open.
    Find: () => this.#read(0),
    ResetFilter: () => {
      // Emptied before the reading, which takes the text from the record.
      this.itemRecord.filterValue = '';
      return this.#read(0);
    },
    // "Prev" and "Next" are drawn for a page above 0, so `pageSize` is there. "Next" has no upper
    // bound of its own: the view disables it on the last page.
    Prev: () => this.#read((this.itemRecord.offset ?? 0) - this.pageSize!),
    Next: () => this.#read((this.itemRecord.offset ?? 0) + this.pageSize!),
    Reset: () => this.#reset(),
    up: () => this.#step(-1),
    down: () => this.#step(1),
    // Leaves by the same way as the back button, so that the record is tidied here too.
    ok: () => this.onBackButtonTap(),
  };

  /**
   * A key that is not in the table does nothing.
   */
  async onHeaderLabelTap({ key }: KeyTap): Promise<void> {
    await this.#keys[key]?.();
  }

  /**
   * Nothing is reset until the user has confirmed it.
   */
  async #reset(): Promise<void> {
    if (await this.core.showConfirmMessage('ResetAllRecord')) {
      await this.details.ResetAllRecord?.call(this.config.caller, this.itemRecord);
    }
  }

  async #step(step: 1 | -1): Promise<void> {
    const { rows = [] } = this.details.itemStore ?? {};
    // At the first item a step of -1 asks for `rows[-1]`, and at the last a step of 1 goes past
    // the end. Both give undefined, and the item stays. Without a store there are no rows to step
    // to.
    const next = rows[rows.indexOf(this.itemRecord) + step];
    if (!next) return;
    // The search goes on with the next item.
    next.filterValue = this.itemRecord.filterValue ?? '';
    // Must come before the reading, since `#read` works on `this.itemRecord`.
    this.setItemRecord(next);
    if (this.details.readDetails) await this.#read(0);
  }

  /** The next look at the item begins anew. */
  onBackButtonTap(): true {
    // The record outlives this panel, so an offset or a text left on it would still be there at
    // the next opening.
    this.itemRecord.offset = 0;
    this.itemRecord.filterValue = '';
    this.close(true);
    return true;
  }

  // Taps on rows ----------------------------------------------------------------------------------------------------

  #rowKeys: Record<string, (row: StockDetail) => unknown> = {
    ShowBatchDetail: (row) =>
      this.core.addPanelModal('tolka-itembatchinfo', {
        BatchItemData: { ...row, BatchNumber: row.BatchNumber ?? row.ItemBatch ?? '' },
      }),
    // `keyOf` gives this key to rows that have an `ItemBatch`, hence the `!`.
    ChangeStatus: (row) => this.#changeStatus(row.ItemBatch!),
    ActualQty: (row) => this.details.ChangenNormalItemQty?.call(this.config.caller, this.itemRecord, row),
  };

  async onDetailsListTap({ key, record }: RecordTap<StockDetail>): Promise<void> {
    await this.#rowKeys[key]?.(record);
  }

  async #changeStatus(serial: string): Promise<void> {
    const answer = await askSerialStatus(this.core, { ItemBatch: serial });
    if (!answer) return;
    // The numbers are those of `STATES`: "Scan" makes the serial accepted, another answer
    // rejected. No answer has left already and changes nothing.
    const status = answer === 'Scan' ? 1 : 2;
    await this.details.ChangeSerialStatus?.call(this.config.caller, this.itemRecord, status, serial);
  }
}

// How it is seen -------------------------------------------------------------------------------------------------------

type Screen = ItemQtyDetailsController;

function itemQtyDetailsView(screen: Screen): TemplateResult {
  // `rows` is a getter that filters, so it is read once here.
  const { details, itemRecord, rows, seek } = screen;
  const isFiltered = !!itemRecord.filterValue;
  return html`<div class="body">
      ${list({
        rows,
        seek,
        row: (row) => detailRow(screen, row),
        tap: screen.onDetailsListTap,
        blank: blank('box', screen.text(isFiltered ? 'nothingFound' : texts.nothing)),
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onHeaderLabelTap, input: screen.onHeaderLabelChange })}>
      ${details.ChangeSerialStatus ? counts(screen) : nothing}
      ${screen.isShort ? nothing : searchEntry('Search', screen.text('search'), itemRecord.filterValue ?? '')}
      ${screen.isShort || screen.pageSize === undefined ? nothing : pages(screen, screen.pageSize)}
      <div class="acts">
        ${details.itemStore ? [step(screen, 'up'), step(screen, 'down')] : nothing}
        <button class="btn main" key="ok">${icon('check')}${screen.text('done')}</button>
      </div>
    </footer>`;
}

/**
 * One word serves as the key in `#keys` and as the name of the icon; a new one has to exist in
 * both.
 */
const step = (screen: Screen, key: 'up' | 'down'): TemplateResult =>
  html`<button class="btn" key=${key} aria-label=${screen.text(key === 'up' ? texts.previousItem : texts.nextItem)}>
    ${icon(key)}
  </button>`;

// The rows ------------------------------------------------------------------------------------------------------------

/** What can be done with a row is done by a tap on it. */
function keyOf({ details }: Screen, { BatchID, ItemBatch }: StockDetail): string | undefined {
  // The order counts: a row with a `BatchID` shows its batch even if it has an `ItemBatch` too.
  if (BatchID) return 'ShowBatchDetail';
  // A serial whose status cannot be changed ends here with undefined. It does not go on to the
  // quantity below.
  if (ItemBatch) return details.ChangeSerialStatus && 'ChangeStatus';
  return details.ChangenNormalItemQty && 'ActualQty';
}

/** How the states of serials look, by `SerialStatus`. */
const STATES: Record<number, [name: IconName, text: 'accepted' | 'rejected', className: string]> = {
  1: ['check', 'accepted', ''],
  2: ['ban', 'rejected', 'warn'],
};

function detailRow(screen: Screen, row: StockDetail): TemplateResult {
  const key = keyOf(screen, row);
  const status = screen.lan(row, 'ItemStatusDesc');
  // The same order of the two fields as in `ShowBatchDetail`, so the row and the panel show one
  // number.
  const batch = row.BatchNumber ?? row.ItemBatch;
  // Such as goods that were loaded by hand.
  const isInNone = batch === screen.tolka.getSetting('ItemBatchStaticValue', '');
  const expiry = toDMYString(row.ExpiryDate);
  const quantity = screen.details.quantity(row);
  // No status, or one that `STATES` lacks, gives an empty list; `text` is then undefined and no
  // state is drawn.
  const [iconName, text, className] = STATES[row.SerialStatus ?? 0] ?? [];
  // The status stands as the name where there is no batch, and moves to the small line below where
  // there is one. So it is not shown twice.
  const content = html`<span class="name">${isInNone ? screen.text(texts.noBatch) : batch ? code(batch) : status}</span>
    <span class="end">${quantity ? screen.utils.unitCounts(screen.itemRecord, quantity) : num(0)}</span>
    <span class="meta">
      <span>${[batch && status, expiry && screen.text(texts.expires, expiry)].filter(Boolean).join(' · ')}</span>
      ${text ? html`<span class="state ${className}">${icon(iconName!)}${screen.text(texts[text])}</span>` : nothing}
    </span>`;
  // Without a key it is no button, and a tap on it asks for nothing.
  return key
    ? html`<button class="row" key=${key}>${content}</button>`
    : html`<div class="row">${content}</div>`;
}

// The foot ------------------------------------------------------------------------------------------------------------

function counts(screen: Screen): TemplateResult {
  const { AcceptedSerialQty, RejectedSerialQty, RemainigSerialQty } = screen.itemRecord;
  // A count that is missing is shown as 0.
  const figure = (
    name: 'remaining' | 'accepted' | 'rejected',
    count: number | null | undefined,
  ): TemplateResult =>
    html`<div class="figure"><span>${screen.text(texts[name])}</span>${num(count ?? 0)}</div>`;
  return html`<div class="sum">
    ${figure('remaining', RemainigSerialQty)}${figure('accepted', AcceptedSerialQty)}${figure('rejected', RejectedSerialQty)}
    ${screen.details.ResetAllRecord ? html`<button class="btn" key="Reset" aria-label=${screen.text(texts.reset)}>${icon('undo')}</button>` : nothing}
  </div>`;
}

/** Where the rows are read page by page, the search is asked for. A company may want it to be the only way to them. */
function pages(screen: Screen, page: number): TemplateResult {
  const { offset = 0, filterValue, ItemBatchCount, itemQtyDetails } = screen.itemRecord;
  // With 45 rows and a page of 20, offset 20 reaches 40 and there is more; offset 40 reaches 60
  // and is the last. Where the count is unknown, a page that is not full is taken as the last.
  const isLast =
    ItemBatchCount === undefined ? itemQtyDetails.totalCount < page : offset + page >= ItemBatchCount;
  const turn = html`
    <button class="btn" key="Prev" ?disabled=${offset === 0} aria-label=${screen.text(texts.earlier)}>${icon('previous')}</button>
    <button class="btn" key="Next" ?disabled=${isLast} aria-label=${screen.text(texts.further)}>${icon('next')}</button>`;
  return html`<div class="acts">
    ${page > 0 ? turn : nothing}
    ${filterValue ? html`<button class="btn" key="ResetFilter">${screen.text(texts.resetFilter)}</button>` : nothing}
    <button class="btn" key="Find" submitButton>${screen.text(texts.find)}</button>
  </div>`;
}

declare global {
  interface Screens {
    'tolka-itemqtydetails': ItemQtyDetailsController;
  }
}

/**
 * The titlebar has no title here because `setItemRecord` adds the item's name and number to it.
 */
export default screen({
  type: 'itemqtydetails',
  controller: ItemQtyDetailsController,
  view: itemQtyDetailsView,
  titlebar: { option2: 'barcode' },
  coversApp: true,
});
