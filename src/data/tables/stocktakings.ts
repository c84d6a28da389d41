/** What a salesman has counted in his van, and the documents by which the differences were settled. */
import { bit, dateTime, index, int, type Row, table, text } from './table.ts';

const stocktaking = {
  /** The type and number of its voucher. */
  StocktakingType: int,
  StocktakingNumber: text,
  HHUserID: int,
  VanID: int,
  /** "A" is valid, "C" cancelled. */
  StocktakingStatusID: text,
  StocktakingDate: dateTime,
  StocktakingFiscDate: dateTime,
};
const key = ['StocktakingType', 'StocktakingNumber'] as const;

export const bfruStocktakingHeader = table(
  'bfruStocktakingHeader',
  {
    ...stocktaking,
    StocktakingSerial: int,
    StocktakingBarcode: text.null,
    RouteID: int,
    /** The store that the van stands for. */
    StoreID: int.null,
    /** 1 where goods were counted state by state; else each row is a whole item. */
    IsByStatus: bit,
    /** Who has the van from then on, why it was counted, and who was there. */
    ToOwnerID: int.null,
    ReasonUseACID: int.null,
    CardName: text.null,
  },
  [...key],
);
export type Stocktaking = Row<typeof bfruStocktakingHeader>;

/** Quantities count the smallest unit. Each row has what was found in one state, or one piece that has a number. */
export const bfruStocktakingDetail = table(
  'bfruStocktakingDetail',
  {
    ...stocktaking,
    ItemID: int,
    ItemUnitListID: int,
    ItemStatusID: int,
    ItemBatch: text,
    StocktakingItemQty: int,
    StocktakingItemCWQty: int,
    /** How much of it has left the van with the count. */
    UnloadItemQty: int,
    UnloadItemCWQty: int,
    /** What the van should have held. */
    VanQty: int,
    VanCWQty: int,
    ItemNote: text.null,
  },
  [...key, 'ItemID', 'ItemStatusID', 'ItemBatch'],
  { document: key },
);
export type StocktakingLine = Row<typeof bfruStocktakingDetail>;

export const bfruStockTakingDocuments = table(
  'bfruStockTakingDocuments',
  { StockTakingType: int, StockTakingNumber: text, DocumentType: int, DocumentNumber: text },
  ['StockTakingType', 'StockTakingNumber', 'DocumentType', 'DocumentNumber'],
  { document: ['StockTakingType', 'StockTakingNumber'] },
);
export type StocktakingDocument = Row<typeof bfruStockTakingDocuments>;

export const indexes = [index(bfruStocktakingDetail, 'StocktakingNumber')];
