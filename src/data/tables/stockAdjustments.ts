/** What was found to be otherwise in a store or van than it should be, or was made into something else there. */
import { dateTime, int, type Row, table, text } from './table.ts';

const adjustment = {
  YearID: int,
  /** The type and number of its voucher. */
  StockAdjustmentRequestType: int,
  StockAdjustmentRequestNumber: text,
  StoreID: int.null,
  HHUserID: int,
  StockAdjustmentRequestDate: dateTime,
  StockAdjustmentRequestFiscDate: dateTime,
};
const key = ['StockAdjustmentRequestType', 'StockAdjustmentRequestNumber'] as const;

export const bfruStockAdjustmentRequestHeader = table(
  'bfruStockAdjustmentRequestHeader',
  {
    ...adjustment,
    StockAdjustmentRequestSerial: int,
    StockAdjustmentRequestBarcode: text.null,
    /** "D" a draft, "A" confirmed, "C" cancelled. */
    StockAdjustmentRequestStatusID: text,
    StockAdjustmentRequestNote: text.null,
    StockAdjustmentRequestReferenceNumber: text.null,
    StockAdjustmentRequestCustomReason: text,
    /** The document that it was made for. */
    DocumentType: int.null,
    DocumentNumber: text.null,
  },
  [...key],
);
export type StockAdjustment = Row<typeof bfruStockAdjustmentRequestHeader>;

export const bfruStockAdjustmentRequestDetail = table(
  'bfruStockAdjustmentRequestDetail',
  {
    ...adjustment,
    ItemID: int,
    ItemUnitListID: int,
    ItemStatusID: int,
    ItemBatch: text,
    /** How much has changed in smallest units, below 0 for what is gone; and how much there was before. */
    ItemQty: int,
    OriginalItemQty: int,
  },
  [...key, 'ItemID', 'ItemStatusID', 'ItemBatch'],
  { document: key },
);
export type StockAdjustmentLine = Row<typeof bfruStockAdjustmentRequestDetail>;
