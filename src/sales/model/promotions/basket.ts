/** What the engine sees of a voucher: the lines of one part that something was entered on, as it is paid for. */
import type { Basket, BasketItem } from '../../promotions/engine/promotion.ts';
import type { PricedPart } from '../kinds.ts';
import type { Line } from '../lines.ts';
import type { Voucher } from '../Voucher.ts';

/**
 * Required makes both lists mandatory here, so a caller gets an empty list where nothing qualifies
 * and need not check for undefined.
 */
type Contents = Required<Pick<Basket, 'ItemList' | 'BatchList'>>;

/** What is bought of an item, and what it costs. */
export type Bought = Pick<
  BasketItem,
  'ItemQty' | 'ItemQtyPriceVal' | 'ItemDiscountVal' | 'ItemTaxVal' | 'ItemTaxPer'
>;

/**
 * Gives the engine a fresh basket for one part. The batches are flattened into their own list, so
 * ItemId is what ties a batch back to its item.
 */
export function basketOf(voucher: Voucher, part: PricedPart): Contents {
  // A line may be filled in another part while this one holds nothing.
  const lines = voucher.filled.filter((line) => line[part].ItemQty > 0);
  return {
    ItemList: lines.map((line) => {
      // The basket has one field for both discounts: 2 in cash and 3 on the item are passed on as
      // 5.
      const { CashDiscountVal, ItemDiscountVal, ...bought } = line[part];
      return basketItem(line, { ...bought, ItemDiscountVal: CashDiscountVal + ItemDiscountVal });
    }),
    BatchList: lines.flatMap((line) =>
      line[part].places
        .filter(({ BatchID, ItemQty }) => BatchID && ItemQty > 0)
        .map(({ BatchID, ItemQty }) => ({ BatchId: BatchID, BatchItemQty: ItemQty, ItemId: line.ItemID })),
    ),
  };
}

/**
 * ItemPrice is derived: 10 pieces for 12.50 give 1.25. A quantity of 0 gives a price of 0, where
 * dividing would give NaN or Infinity.
 */
export const basketItem = (line: Line, bought: Bought): BasketItem => ({
  ItemId: line.ItemID,
  ItemQty: bought.ItemQty,
  ItemQtyPriceVal: bought.ItemQtyPriceVal,
  ItemDiscountVal: bought.ItemDiscountVal,
  ItemTaxVal: bought.ItemTaxVal,
  ItemTaxPer: bought.ItemTaxPer,
  ItemPrice: bought.ItemQty ? bought.ItemQtyPriceVal / bought.ItemQty : 0,
  ItemUnitListID: line.ItemUnitListID,
  NumberOfUnits: line.NumberOfUnits,
  ItemUnitID1: line.ItemUnitID1,
  ItemUnitID2: line.ItemUnitID2,
  ItemUnitID3: line.ItemUnitID3,
  ItemUnitID4: line.ItemUnitID4,
  ItemPackSize12: line.ItemPackSize12,
  ItemPackSize23: line.ItemPackSize23,
  ItemPackSize34: line.ItemPackSize34,
});
