/** Counts of the van. A cancelled one counts no more; what was settled with it stays, since goods and money have moved. */
import { grouped, sumOf } from '../../../base/arrays.ts';
import { texts } from '../../../base/translations.ts';
import { CANCELLED, savedKind } from '../../../documents/saved/savedKind.ts';
import count from '../../count/texts.ts';
import { type StockRow, stockLook } from '../stockLook.ts';

const names = texts({
  nextOwner: ['Van goes to', 'يستلم الشاحنة', 'Véhicule remis à'],
  reason: ['Reason', 'السبب', 'Motif'],
  witness: ['Witness', 'الشاهد', 'Témoin'],
  wasInVan: ['{0} in the books', 'في الدفاتر {0}', 'Prévu : {0}'],
});

/**
 * Null is not the same as 0 here: 0 means that somebody looked and found none.
 */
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
    async complete(_app, _tx, paper) {
      // Goods that nobody counted go first; otherwise their whole book quantity would appear as
      // missing.
      const counted = (paper.StockTakingDetail as CountedRow[]).filter(({ ItemQty }) => ItemQty !== null);
      // The difference is taken per item, over all its states and batches. If 10 of 12 are found
      // in one state and 2 unexpected ones in another, -2 and 2 make 0, and the item is neither
      // missing nor over.
      const over = [...grouped(counted, ({ ItemID }) => ItemID).values()].map((places) =>
        sumOf(places, ({ ItemQtyInt, VanQty = 0 }) => ItemQtyInt - VanQty),
      );
      // These are numbers of items, not of pieces: differences of -2, 0 and 5 give one missing and
      // one over. They travel in the header because sums reads them from there.
      const header = {
        ...paper.StockTakingHeader![0],
        missing: over.filter((quantity) => quantity < 0).length,
        over: over.filter((quantity) => quantity > 0).length,
      };
      return { ...paper, StockTakingHeader: [header], StockTakingDetail: counted };
    },
    // A count of 0 gives null instead of a text about no items.
    sums: (screen, { missing, over }) => [
      [screen.text(count.missing), missing ? screen.text('itemCount', missing) : null],
      [screen.text(count.over), over ? screen.text('itemCount', over) : null],
    ],
    /** As the books had it. */
    inVan: (places) => sumOf(places, ({ VanQty = 0 }) => VanQty),
    // The sign decides only the word, and the quantity is told without it: 7 counted against 10 in
    // the books gives -3, told as 3 missing. Where the books had none, unitText may be empty, so a
    // plain 0 is put in.
    about(screen, line) {
      const { utils } = screen;
      const over = line.ItemQty - line.VanQty;
      const inBooks = screen.text(names.wasInVan, utils.unitText(line, line.VanQty) || '0');
      if (over === 0) return inBooks;
      const difference = utils.unitText(line, Math.abs(over));
      return `${inBooks} · ${screen.text(over > 0 ? count.isOver : count.isMissing, difference)}`;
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
    // Sets only the state of the count and its lines, by one change for both tables, since they
    // share the column names. No quantity is written back, so what was settled from the count is
    // left as it is. The action follows in the same transaction, with the date of this save.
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
