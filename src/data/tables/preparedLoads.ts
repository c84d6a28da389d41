/** Loads and unloads that a warehouse has prepared for the van. The salesman counts them, and takes them or sends them back. */
import { dateTime, index, int, type Row, table, text } from './table.ts';

/** The values of `StockIOType`: goods for the van, and goods that go back. */
export const PreparedKind = { load: 32, unload: 38 } as const;

export const bfrdStockIOHeader = table('bfrdStockIOHeader', {
  StockIOType: int,
  StockIONumber: text,
  StockIOSerial: int,
  StockIOBarcode: text.null,
  /** "R" until the salesman has counted it, "A" once both sides agree. */
  StockIOStatusID: text,
  StockIODate: dateTime,
  StockIOPrepareDate: dateTime.null,
  StockIOApproveDate: dateTime.null,
  TransferorStoreID: int.null,
  TransferorOwnerID: int.null,
  RecipientStoreID: int.null,
  RecipientOwnerID: int.null,
});
export type PreparedLoad = Row<typeof bfrdStockIOHeader>;

/** A row for each state, batch and serial of an item. Quantities count the smallest unit. */
export const bfrdStockIODetail = table('bfrdStockIODetail', {
  StockIOType: int,
  StockIONumber: text,
  ItemID: int,
  ItemStatusID: int,
  ItemBatch: text,
  /** 0 of what is not in batches. */
  BatchID: int,
  /** What was asked for, and what the warehouse has prepared. */
  StockIOItemQty: int,
  StockIOItemCWQty: int,
  PASItemQty: int,
  PASItemCWQty: int,
});
export type PreparedGoods = Row<typeof bfrdStockIODetail>;

const answered = {
  StockIOType: int,
  StockIONumber: text,
  HHUserID: int,
  VanID: int,
  /** "A" was taken, "S" goes back to the warehouse. */
  StockIOStatusID: text,
  StockIODate: dateTime,
};
const key = ['StockIOType', 'StockIONumber'] as const;

/** What the salesman has answered to a prepared load or unload. */
export const bfruStockIOHeader = table(
  'bfruStockIOHeader',
  {
    ...answered,
    StockIOSerial: int,
    StockIOBarcode: text.null,
    StockIOPrepareDate: dateTime.null,
    StockIOApproveDate: dateTime.null,
    TransferorStoreID: int.null,
    TransferorOwnerID: int.null,
    RecipientStoreID: int.null,
    RecipientOwnerID: int.null,
  },
  [...key],
);

export const bfruStockIODetail = table(
  'bfruStockIODetail',
  {
    ...answered,
    ItemID: int,
    ItemStatusID: int,
    ItemBatch: text,
    StockIOItemQty: int,
    StockIOBonusQty: int,
    PASItemQty: int,
    PASBonusQty: int,
    /** What he has taken of it. */
    OwnerItemQty: int,
    OwnerItemCWQty: int,
    OwnerBonusQty: int,
  },
  [...key, 'ItemID', 'ItemStatusID', 'ItemBatch'],
  { document: key },
);

export const indexes = [index(bfrdStockIODetail, 'StockIONumber'), index(bfruStockIODetail, 'StockIONumber')];
