/** What has come into the van or left it without being bought or sold. It is printed at once. */
import { savedKind } from '../../../documents/saved/savedKind.ts';

export default savedKind({
  codes: ['STOCKADJUSTMENT'],
  rows: `
    SELECT h.StockAdjustmentRequestType AS VoucherType, h.StockAdjustmentRequestNumber AS VoucherNumber,
      h.StockAdjustmentRequestSerial AS VoucherSerial, h.StockAdjustmentRequestBarcode AS VoucherBarcode, h.StockAdjustmentRequestDate AS VoucherDate,
      h.StockAdjustmentRequestStatusID AS StatusID, h._IsUploaded, NULL AS StoreID,
      (SELECT count(DISTINCT ItemID) FROM bfruStockAdjustmentRequestDetail
        WHERE StockAdjustmentRequestType = h.StockAdjustmentRequestType
          AND StockAdjustmentRequestNumber = h.StockAdjustmentRequestNumber) AS ItemCount
    FROM bfruStockAdjustmentRequestHeader h`,
});
