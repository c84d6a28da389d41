/*
 * Steers the dialog that lists the rows behind an item's quantity. Its working state is the
 * current line: the search text and the offset are written onto that record, where the opener's
 * callbacks find them. Taps are looked up by key in two tables, one for the foot and one for the
 * rows, and a key without an entry does nothing. Callbacks run with the opener as their `this`,
 * and those that were not given are skipped.
 */
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { ListSeek, RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { askSerialStatus } from '../serials/askSerialStatus.ts';
import type { DetailedItem, ItemQtyDetailsConfig, StockDetail } from './showItemQtyDetails.ts';

type Details = ItemQtyDetailsConfig<StockDetail, DetailedItem>;

/** All rows are read at once. */
const ALL = -1;

export class ItemQtyDetailsController extends ScreenController<
  { caller: ScreenController; details: Details },
  true
> {
  itemRecord!: DetailedItem;
  seek: ListSeek<StockDetail> = {};

  get details(): Details {
    return this.config.details;
  }

  initPanel(): void {
    this.setItemRecord(this.details.itemRecord);
  }

  /**
   * The title is rebuilt from the definition each time, so stepping to another item replaces both
   * name and number; an item without a number gets an empty subtitle.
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
    // Undefined means no paging, either by the setting or because the opener gave no reader. A
    // page size of 0 is passed on as it is: the view then offers the search without any page to
    // turn.
    const page = this.tolka.getSetting('NumberOfItemSerialsInMobileScreens', 1);
    return page === ALL || !this.details.readDetails ? undefined : page;
  }

  get rows(): StockDetail[] {
    const { itemQtyDetails, filterValue = '' } = this.itemRecord;
    // Compared with null and not by truth, because 0 is a status that can be filtered for.
    const { statusFilterID = null } = this.details;
    const rows = itemQtyDetails.allRows.filter(
      ({ ItemStatusID }) => statusFilterID === null || ItemStatusID === statusFilterID,
    );
    // What was read page by page has been searched for already.
    return this.pageSize === undefined && filterValue ? this.#search(filterValue)(rows) : rows;
  }

  #search = searchBy<StockDetail>((row) => [row.ItemBatch, row.BatchNumber, this.lan(row, 'ItemStatusDesc')]);

  onHeaderLabelChange({ key, value }: LabelChange): void {
    // Without paging the rows getter applies the text at once; with paging it waits on the line
    // until the next read.
    if (key === 'Search') this.itemRecord.filterValue = value;
  }

  async #read(offset: number): Promise<void> {
    // Offset and search text must be on the line before the reader is called, since it takes both
    // from there. Going back from 10 by a page of 20 would give -10 and is held at 0.
    this.itemRecord.offset = Math.max(0, offset);
    this.seek = {};
    await this.core.busy('LoadingItem', async () =>
      this.details.readDetails?.call(this.config.caller, this.itemRecord),
    );
  }

  // Keys ------------------------------------------------------------------------------------------------------------

  #keys: Record<string, () => unknown> = {
    Find: () => this.#read(0),
    ResetFilter: () => {
      this.itemRecord.filterValue = '';
      return this.#read(0);
    },
    // The page size is certain to be there, as Prev and Next are drawn only for one above 0.
    Prev: () => this.#read((this.itemRecord.offset ?? 0) - this.pageSize!),
    Next: () => this.#read((this.itemRecord.offset ?? 0) + this.pageSize!),
    Reset: () => this.#reset(),
    up: () => this.#step(-1),
    down: () => this.#step(1),
    ok: () => this.onBackButtonTap(),
  };

  async onHeaderLabelTap({ key }: KeyTap): Promise<void> {
    await this.#keys[key]?.();
  }

  async #reset(): Promise<void> {
    if (await this.core.showConfirmMessage('ResetAllRecord')) {
      await this.details.ResetAllRecord?.call(this.config.caller, this.itemRecord);
    }
  }

  async #step(step: 1 | -1): Promise<void> {
    const { rows = [] } = this.details.itemStore ?? {};
    // Before the first item and after the last there is no row at that index, so the arrow does
    // nothing.
    const next = rows[rows.indexOf(this.itemRecord) + step];
    if (!next) return;
    // The search goes on with the next item.
    next.filterValue = this.itemRecord.filterValue ?? '';
    this.setItemRecord(next);
    // Comes after the switch, because the read works on the current line. Without a reader the
    // next item's rows are simply filtered.
    if (this.details.readDetails) await this.#read(0);
  }

  /** The next look at the item begins anew. */
  onBackButtonTap(): true {
    // Both values sit on the opener's own record, which outlives the dialog.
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
    // Only rows with an ItemBatch are given this key by the view.
    ChangeStatus: (row) => this.#changeStatus(row.ItemBatch!),
    ActualQty: (row) => this.details.ChangenNormalItemQty?.call(this.config.caller, this.itemRecord, row),
  };

  async onDetailsListTap({ key, record }: RecordTap<StockDetail>): Promise<void> {
    await this.#rowKeys[key]?.(record);
  }

  async #changeStatus(serial: string): Promise<void> {
    const answer = await askSerialStatus(this.core, { ItemBatch: serial });
    if (!answer) return;
    // A cancelled question has returned above, so what is not "Scan" counts as rejected.
    const status = answer === 'Scan' ? 1 : 2;
    await this.details.ChangeSerialStatus?.call(this.config.caller, this.itemRecord, status, serial);
  }
}
