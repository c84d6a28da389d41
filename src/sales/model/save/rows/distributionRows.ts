/** What was found in a customer's shop: a row for each item, or for each of its serials or dates. */
import { madeInVisit } from '../../../../core/product/saveDocument.ts';
import type { FoundCount, Line } from '../../lines.ts';
import type { RowsOf } from '../draft.ts';

/**
 * Makes one header, and for each filled line the rows that `countsOf` gives.
 */
export const distributionRows: RowsOf = (voucher, stamp) => {
  const vou = stamp.numbers.distribution;
  if (!vou) return undefined;
  // `YearID` is taken out because the detail rows need it in their key, but none of the other
  // columns in `made`.
  const { YearID, ...made } = madeInVisit(stamp);
  // A count that is being edited keeps the date on which it was found.
  const { date, fiscDate } = voucher.header.edited?.found ?? stamp;
  const key = { DistType: vou.VouTypeID, DistNumber: vou.VouNumber, YearID };
  return {
    bfruDistributionHeader: [
      {
        ...key,
        ...made,
        DistDate: date,
        DistFiscDate: fiscDate,
        DistSerial: vou.CurrentSerial,
        ACID: null,
        CustomerID: voucher.terms.CustomerID,
        DistStatusID: 'A',
        DistNote: voucher.header.Notes,
        DistributionIsDateBatched: voucher.header.DistItemIsBatch,
      },
    ],
    bfruDistributionDetail: voucher.filled.flatMap((line) =>
      countsOf(line, stamp.noBatch).map(({ ItemBatch, ShelfQty, StoreQty }) => ({
        ...key,
        ItemID: line.ItemID,
        ItemBatch,
        ItemUnitListID: line.ItemUnitListID,
        DistShelfQty: ShelfQty,
        DistStoreQty: StoreQty,
        MustStockItem: line.MustStockItem,
        PictureID: line.Distribution.PictureID,
      })),
    ),
  };
};

type Count = Omit<FoundCount, 'isDated'>;

/** What was not told by serial or date is a row of its own. */
function countsOf({ Distribution }: Line, noBatch: string): Count[] {
  const { counts, IsExist, SelectedShelfQty, SelectedStoreQty, ShelfQty, StoreQty } = Distribution;
  // Counts of nothing are dropped, unless the item is marked as existing: then each serial or date
  // is kept, even at zero.
  const told = counts.filter((count) => count.ShelfQty > 0 || count.StoreQty > 0 || IsExist === 1);
  const rest = {
    ItemBatch: noBatch,
    ShelfQty: ShelfQty - SelectedShelfQty,
    StoreQty: StoreQty - SelectedStoreQty,
  };
  // With 10 on the shelf and 6 of them told by date, a row without batch holds the other 4. If
  // nothing was told, that row is written even with zeros, so each filled line has at least one.
  return told.length === 0 || rest.ShelfQty > 0 || rest.StoreQty > 0 ? [...told, rest] : told;
}
