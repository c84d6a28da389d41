/** What an earlier document has given, as outputs of the voucher that keeps its word or takes it back. */
import { PromotionOutput, ProType } from './engine/EarnedPromotion.ts';
import type { OutputEntry } from './engine/evaluate.ts';
import type { StoredOutput, StoredPoints } from './engine/promotion.ts';

/**
 * Turns stored rows into a `PromotionOutput` whose entries and items come from the same rows in
 * the same order. A missing batch counts as 0 throughout, so rows can be compared and listed
 * alike.
 */
type Given = Pick<StoredOutput, 'ItemID' | 'BatchID'>;
/**
 * A stored `BatchID` of null matches 0, but not 5.
 */
export const isSame = (stored: Given, { ItemID, BatchID }: Given): boolean =>
  stored.ItemID === ItemID && (stored.BatchID ?? 0) === (BatchID ?? 0);

export const itemOf = ({ ItemID, BatchID }: StoredOutput) => ({
  ItemID,
  BatchID: BatchID ?? 0,
  LoyaltyProgramID: 0,
});

export const amountsOf = ({ TotalBonusQty, TotalDiscountVal }: StoredOutput) => ({
  ProQty: TotalBonusQty,
  ProDiscount: TotalDiscountVal,
  ItemQty: TotalBonusQty,
  ItemDiscount: TotalDiscountVal,
});

/**
 * Spreading this copies only the top level: entries that don't replace `Items` or `Batchs` share
 * these arrays, so they must not be changed in place.
 */
export const NO_ENTRY: OutputEntry = {
  Items: [],
  Batchs: [],
  Quantity: 0,
  Discount: 0,
  LoyaltyProgramID: 0,
  OutputPackingUnit: null,
  CanMix: true,
};
export const ONCE = { input: [], ratio: 1 };

/**
 * `Batchs` stays empty in the entry; the batch is found in the item list and in `ExistItems`.
 */
export const storedGoods = (given: readonly StoredOutput[]): PromotionOutput =>
  new PromotionOutput(
    ProType.Items,
    given.map((stored) => ({
      ...NO_ENTRY,
      Items: [stored.ItemID],
      Quantity: stored.TotalBonusQty,
      Discount: stored.TotalDiscountVal,
      ExistItems: [stored],
    })),
    given.map((stored) => ({ ...itemOf(stored), ...amountsOf(stored) })),
    ONCE,
  );

/**
 * 50 points of programme 3 become an entry with `Quantity` 50 and an item with `ItemID` 0,
 * `ProQty` and `ItemQty` 50 and no discount.
 */
type Points = Pick<StoredPoints, 'LoyaltyProgramID' | 'PointQty'>;

/** By what they were earned is told where it is known. */
export const storedPoints = (
  given: readonly Points[],
  earned: Pick<PromotionOutput, 'input' | 'ratio'> = ONCE,
): PromotionOutput =>
  new PromotionOutput(
    ProType.Points,
    given.map(({ LoyaltyProgramID, PointQty }) => ({ ...NO_ENTRY, LoyaltyProgramID, Quantity: PointQty })),
    given.map(({ LoyaltyProgramID, PointQty }) => ({
      ...{ ItemID: 0, BatchID: 0, LoyaltyProgramID },
      ...{ ProQty: PointQty, ProDiscount: 0, ItemQty: PointQty, ItemDiscount: 0 },
    })),
    earned,
  );
