/** What the company tells a warehouse of the loads and unloads that were ordered. Quantities count the smallest unit. */
import { dateTime, inLanguages, int, type Row, type Table, text } from '../../data/tables/table.ts';
import { itemOfOrder } from '../orders/orderRows.ts';

export const warehouseOrder = {
  /** A `PreparedKind`. */
  StockIOType: int,
  StockIONumber: text,
  TransferorStoreID: int,
  /** Whose van it is about. */
  ...inLanguages('OwnerDesc'),
  SRLoadDate: dateTime.null,
  ItemCount: int,
};
export type WarehouseOrder = Row<Table<typeof warehouseOrder>>;

/** With how much of it was ordered. */
export const warehouseLine = {
  ...itemOfOrder,
  itemDefaultUnloadUnitID: int.null,
  BatchBarcode: text.null,
  ItemQty: int,
};
export type WarehouseLine = Row<Table<typeof warehouseLine>>;

/** A piece that has a number, and can be picked. */
export const warehousePiece = { ItemID: int, ItemBatch: text, ItemStatusID: int };
export type WarehousePiece = Row<Table<typeof warehousePiece>>;

/** How much of an unload is in which state. */
export const lineInState = { ItemID: int, ItemStatusID: int, ItemQty: int };
export type LineInState = Row<Table<typeof lineInState>>;

/** What is sent to the company. */
export interface ConfirmedLine {
  ItemID: number;
  /** Empty for what has no number. */
  ItemSerial: string;
  ItemQty: number;
  ItemStatusID: number;
}
