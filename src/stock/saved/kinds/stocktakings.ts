/** Counts of the van. A cancelled one counts no more; what was settled with it stays, since goods and money have moved. */
import { CANCELLED, savedKind } from '../../../documents/saved/savedKind.ts';

export default savedKind({
  lists: ['stock'],
  codes: ['STOCKTAKING'],
  rows: `
    SELECT h.StocktakingType AS VoucherType, h.StocktakingNumber AS VoucherNumber, h.StocktakingSerial AS VoucherSerial,
      h.StocktakingBarcode AS VoucherBarcode, h.StocktakingDate AS VoucherDate, h.StocktakingStatusID AS StatusID, h._IsUploaded,
      NULL AS PartyID,
      (SELECT count(DISTINCT ItemID) FROM bfruStocktakingDetail
        WHERE StocktakingType = h.StocktakingType AND StocktakingNumber = h.StocktakingNumber) AS ItemCount
    FROM bfruStocktakingHeader h`,
  view: (screen, { VoucherNumber, VoucherType }): unknown =>
    screen.core.addPanel('store-viewstocktaking', {
      StocktakingType: VoucherType,
      StocktakingNumber: VoucherNumber,
    }),
  cancel: {
    operation: 'XSTOCKTAKING',
    async write({ action }, tx, save, { VoucherNumber, VoucherType }) {
      const change = {
        pk: { StocktakingType: VoucherType, StocktakingNumber: VoucherNumber },
        dt: { StocktakingStatusID: CANCELLED },
      };
      await tx.updateData({ bfruStocktakingHeader: [change], bfruStocktakingDetail: [change] });
      await save.demand(action.onCancelStockVoucher(tx, VoucherType, VoucherNumber, save.date));
    },
  },
});
