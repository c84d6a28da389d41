/** Counts of the van. A cancelled one counts no more; what was settled with it stays, since goods and money have moved. */
import { sumOf } from '../../../base/arrays.ts';
import { texts } from '../../../base/translations.ts';
import { CANCELLED, savedKind } from '../../../documents/saved/savedKind.ts';
import { type StockRow, stockLook } from '../stockLook.ts';

const names = texts({
  nextOwner: ['Van goes to', 'يستلم الشاحنة', 'Véhicule remis à'],
  reason: ['Reason', 'السبب', 'Motif'],
  witness: ['Witness', 'الشاهد', 'Témoin'],
  isMissing: ['{0} missing', 'ينقص {0}', 'Il manque {0}'],
  isOver: ['{0} over', 'يزيد {0}', '{0} en trop'],
  wasInVan: ['{0} in the books', 'في الدفاتر {0}', 'Prévu : {0}'],
});

interface CountedRow extends StockRow {
  /** Nothing of goods that nobody has counted: some companies want them on the paper as well. */
  ItemQty: number | null;
}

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
  look: stockLook('StockTakingHeader', 'StockTakingDetail', {
    /** What is there is worth less to know than what is missing, and that has documents of its own. */
    complete: async (_app, _tx, paper) => ({
      ...paper,
      StockTakingDetail: (paper.StockTakingDetail as CountedRow[]).filter(({ ItemQty }) => ItemQty !== null),
    }),
    /** As the books had it. */
    inVan: (places) => sumOf(places, ({ VanQty = 0 }) => VanQty),
    about(screen, line) {
      const { utils } = screen;
      const over = line.ItemQty - line.VanQty;
      const inBooks = screen.text(names.wasInVan, utils.unitText(line, line.VanQty) || '0');
      if (over === 0) return inBooks;
      const difference = utils.unitText(line, Math.abs(over));
      return `${inBooks} · ${screen.text(over > 0 ? names.isOver : names.isMissing, difference)}`;
    },
    facts: (screen, header) => [
      [screen.text(names.nextOwner), screen.lan(header, 'ToSalesmanName')],
      [screen.text(names.reason), screen.lan(header, 'ReasonUseACDesc')],
      [screen.text(names.witness), header.CardName as string | null],
    ],
  }),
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
