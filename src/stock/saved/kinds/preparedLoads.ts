/** What a warehouse had prepared, as the salesman has answered it. */
import { savedKind } from '../../../documents/saved/savedKind.ts';
import texts from '../texts.ts';

export default savedKind({
  lists: ['stock'],
  codes: ['STOCKIOLOAD', 'STOCKIOUNLOAD'],
  rows: `
    SELECT h.StockIOType AS VoucherType, h.StockIONumber AS VoucherNumber, h.StockIOSerial AS VoucherSerial,
      h.StockIOBarcode AS VoucherBarcode, h.StockIODate AS VoucherDate, h.StockIOStatusID AS StatusID, h._IsUploaded,
      iif(h.StockIOType = 32, h.TransferorStoreID, h.RecipientStoreID) AS PartyID,
      (SELECT count(DISTINCT ItemID) FROM bfruStockIODetail
        WHERE StockIOType = h.StockIOType AND StockIONumber = h.StockIONumber) AS ItemCount
    FROM bfruStockIOHeader h`,
  state: ({ StatusID }) => (StatusID === 'S' ? texts.sentBack : undefined),
  view: (screen, { VoucherNumber, VoucherSerial, VoucherType }): unknown =>
    screen.core.addPanel('store-viewstockautoloadunload', {
      StockIOType: VoucherType,
      StockIONumber: VoucherNumber,
      StockIOSerial: VoucherSerial,
    }),
});
