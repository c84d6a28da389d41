/**
 * Shows what the quantity of an item is made up of: its serials, batches or statuses.
 *
 *   await showItemQtyDetails(this, {
 *     itemRecord: line,
 *     itemStore: this.itemStore,
 *     readDetails: this.readDetails,
 *     quantity: ({ OwnerItemQty }) => OwnerItemQty,
 *   });
 *
 * The rows are those of `line.itemQtyDetails`. What a line holds may be too much to be read at once: then the dialog asks for
 * it page by page.
 */
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { UnitItem } from '../../core/utils/units.ts';
import type { RecordStore } from '../../data/RecordStore.ts';
import type { Answered } from '../unit-quantity/UnitQuantityConfig.ts';

export interface StockDetail {
  ItemBatch?: string | null;
  BatchNumber?: string | null;
  BatchID?: number | null;
  ItemStatusID?: number;
  ItemStatusDescLan1?: string | null;
  ExpiryDate?: string | null;
  /** 1 for a serial that was taken, 2 for a rejected one. */
  SerialStatus?: number | null;
}

export interface DetailedItem<Row extends StockDetail = StockDetail> extends UnitItem {
  ItemTypeID: number;
  ItemNumber?: string;
  itemQtyDetails: RecordStore<Row>;
  /** What the rows are searched for, and the first one that was read. */
  filterValue?: string;
  offset?: number;
  /** How many rows there are in all, where they are read page by page. */
  ItemBatchCount?: number;
  RemainigSerialQty?: number | null;
  AcceptedSerialQty?: number | null;
  RejectedSerialQty?: number | null;
}

export interface ItemQtyDetailsConfig<Row extends StockDetail, Line extends DetailedItem<Row>> {
  itemRecord: Line;
  /** The quantity of a row, in smallest units. */
  quantity: (row: Row) => number | null | undefined;
  /** Only rows in this status. */
  statusFilterID?: number | null;
  /** The arrows lead through the items that it shows. */
  itemStore?: { readonly rows: readonly Line[] };

  // Called on the opener.
  /** Reads into the line the rows from its `offset` on that contain its `filterValue`. */
  readDetails?: (line: Line) => unknown;
  /** A serial is taken (1) or rejected (2) by hand. */
  ChangeSerialStatus?: (line: Line, status: 1 | 2, serial: string) => Answered;
  /** Lets the user correct the quantity of a status. */
  ChangenNormalItemQty?: (line: Line, row: Row) => unknown;
  /** Forgets what was chosen of the item. */
  ResetAllRecord?: (line: Line) => unknown;
}

/** True when the user has confirmed. */
export async function showItemQtyDetails<Row extends StockDetail, Line extends DetailedItem<Row>>(
  caller: ScreenController,
  details: ItemQtyDetailsConfig<Row, Line>,
): Promise<boolean> {
  const answer = await caller.core.addPanelModal('tolka-itemqtydetails', {
    caller,
    // The dialog takes items of any kind.
    details: details as unknown as ItemQtyDetailsConfig<StockDetail, DetailedItem>,
  });
  return answer === true;
}
