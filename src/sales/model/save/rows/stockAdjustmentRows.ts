/** Goods for sale that are given away as gifts leave the stock as what they were, and come into it as gifts. */
import { adjustmentRows } from '../../../../documents/adjustmentRows.ts';
import type { ConvertedPart } from '../../sources/giftDelivery.ts';
import type { RowsOf } from '../draft.ts';

/**
 * Books sale goods that become gifts as a stock adjustment. Each converted part adds the gift item
 * with a positive quantity and the selling item with a negative one, both at the same state and
 * batch. The lines are collected in a map before adjustmentRows makes rows of them, so nothing is
 * handed over until all conversions are merged. Without an adjustment number there are no rows.
 */
export const giftAdjustmentRows: RowsOf = (voucher, stamp) => {
  const { adjustment: vou, invoice } = stamp.numbers;
  if (!vou) return undefined;
  const lines = new Map<string, AdjustedLine>();
  const add = (line: AdjustedLine) => {
    const key = `${line.ItemID}/${line.ItemStatusID}/${line.ItemBatch}`;
    const before = lines.get(key);
    // Only the quantities are added up: -3 and then -2 leave -5, while the other fields stay those
    // of the first line.
    lines.set(key, before ? { ...before, ItemQty: before.ItemQty + line.ItemQty } : line);
  };
  for (const { giftStock, mapping, parts } of voucher.delivery?.conversions ?? []) {
    for (const { from, giftQty, sellingQty } of parts) {
      const place = placeOf(from, stamp.noBatch);
      const gift = { ItemID: mapping.GiftItemID, ItemUnitListID: mapping.GiftItemUnitListID };
      const sold = { ItemID: mapping.SellingItemID, ItemUnitListID: mapping.SellingItemUnitListID };
      add({ ...gift, ...place, ItemQty: giftQty, OriginalItemQty: giftStock });
      add({ ...sold, ...place, ItemQty: -sellingQty, OriginalItemQty: from.ExistQty });
    }
  }
  return adjustmentRows(vou, stamp, [...lines.values()], {
    StoreID: stamp.StoreID,
    DocumentType: invoice?.VouTypeID ?? null,
    DocumentNumber: invoice?.VouNumber ?? null,
  });
};

interface AdjustedLine extends ReturnType<typeof placeOf> {
  ItemID: number;
  ItemUnitListID: number;
  ItemQty: number;
  OriginalItemQty: number;
}

/** Batches of one state are one place here. */
const placeOf = ({ BatchID, ItemBatch, ItemStatusID }: ConvertedPart['from'], noBatch: string) => ({
  ItemStatusID,
  ItemBatch: BatchID === 0 ? ItemBatch : noBatch,
});
