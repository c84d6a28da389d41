/** What a warehouse had prepared, as the salesman has answered it. */
import { sumOf } from '../../../base/arrays.ts';
import { savedKind } from '../../../documents/saved/savedKind.ts';
import prepared from '../../prepared/texts.ts';
import { type StockRow, stockLook } from '../stockLook.ts';
import texts from '../texts.ts';

/**
 * Here the prepared quantity is required, so about can add it up without a default for missing
 * ones.
 */
interface PreparedRow extends StockRow {
  /** How much the warehouse had prepared. */
  PASItemQty: number;
}

/**
 * PartyID is the store that hands over for type 32 and the one that receives for any other type.
 */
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
  look: stockLook<PreparedRow>('AutoLoadHeader', 'AutoLoadDetail', {
    /** Of what he has not taken, or not all. */
    about(screen, line) {
      // Both totals run over all states and batches of the item: with 96 prepared and 48 taken the
      // 96 are told, with 96 taken nothing is. Pieces that merely changed their state leave the
      // totals equal and are not mentioned.
      const quantity = sumOf(line.places, ({ PASItemQty }) => PASItemQty);
      return quantity === line.ItemQty
        ? ''
        : screen.text(prepared.prepared, screen.utils.unitText(line, quantity));
    },
  }),
  view: (screen, { VoucherNumber, VoucherSerial, VoucherType }): unknown =>
    screen.core.addPanel('store-viewstockautoloadunload', {
      StockIOType: VoucherType,
      StockIONumber: VoucherNumber,
      StockIOSerial: VoucherSerial,
    }),
});
