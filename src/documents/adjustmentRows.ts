/*
 * Turns a numbered voucher and its changed lines into rows for the header and detail tables, keyed
 * by table name. It only builds objects; writing them is left to the caller.
 */
import type { NumberedVoucher } from '../core/numbering/numbering.ts';
import type { DocumentSave } from '../core/product/saveDocument.ts';
import type { StockAdjustment, StockAdjustmentLine } from '../data/tables/stockAdjustments.ts';

/**
 * A column added here reaches the table only when the mapping of the lines below copies it too.
 */
type Changed = 'ItemID' | 'ItemUnitListID' | 'ItemStatusID' | 'ItemBatch' | 'ItemQty' | 'OriginalItemQty';

/** The rows of a stock adjustment, whether somebody enters it or another document brings it about. */
export function adjustmentRows(
  vou: NumberedVoucher,
  { date, fiscDate, madeBy: { HHUserID, YearID } }: Pick<DocumentSave, 'date' | 'fiscDate' | 'madeBy'>,
  lines: readonly Pick<StockAdjustmentLine, Changed>[],
  { StoreID, ...header }: Pick<StockAdjustment, 'StoreID'> & Partial<StockAdjustment>,
) {
  // Shared by the header and each line, so that the lines can be matched to their voucher.
  const common = {
    YearID,
    StockAdjustmentRequestType: vou.VouTypeID,
    StockAdjustmentRequestNumber: vou.VouNumber,
    StoreID,
    HHUserID,
    StockAdjustmentRequestDate: date,
    StockAdjustmentRequestFiscDate: fiscDate,
  };
  // `header` is spread last, so a given `DocumentType` replaces the null, and so does an explicit
  // undefined. It should not carry keys of `common`, which would then differ from those in the
  // lines.
  return {
    bfruStockAdjustmentRequestHeader: [
      {
        ...common,
        StockAdjustmentRequestSerial: vou.CurrentSerial,
        StockAdjustmentRequestBarcode: vou.VouBarcode,
        StockAdjustmentRequestStatusID: 'A',
        StockAdjustmentRequestNote: null,
        StockAdjustmentRequestReferenceNumber: null,
        StockAdjustmentRequestCustomReason: '',
        DocumentType: null,
        DocumentNumber: null,
        ...header,
      },
    ],
    bfruStockAdjustmentRequestDetail: lines.map((line) => ({
      ...common,
      ItemID: line.ItemID,
      ItemUnitListID: line.ItemUnitListID,
      ItemStatusID: line.ItemStatusID,
      ItemBatch: line.ItemBatch,
      ItemQty: line.ItemQty,
      OriginalItemQty: line.OriginalItemQty,
    })),
  };
}
