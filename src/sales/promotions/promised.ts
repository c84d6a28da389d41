/**
 * What an earlier document has given, as outputs of the voucher that keeps its word or takes it back. What was promised with a quotation or
 * an order is given as it was promised: today's promotions have no say in it.
 */
import { sumOf } from '../../base/arrays.ts';
import { EarnedPromotion, PromotionOutput, ProType } from './engine/EarnedPromotion.ts';
import type { OutputEntry } from './engine/evaluate.ts';
import type { Promotion, StoredOutput, StoredPoints } from './engine/promotion.ts';

export interface Promised {
  definitions: readonly Promotion[];
  outputs: readonly StoredOutput[];
  /** Where nobody has kept them, they are what the programs say. */
  points?: readonly StoredPoints[] | undefined;
  /** A quotation that may still be changed earns its own promotions anew. */
  isEditable?: boolean;
}

/** Gives what the document says, whatever the programs would give today: they only know what is a choice, and what earned it. */
export const asPromised = (earned: readonly EarnedPromotion[], promised: Promised): EarnedPromotion[] =>
  promised.definitions.map((definition) => {
    const { ProID } = definition;
    const today = earned.find(({ proData }) => proData.ProID === ProID)?.ProOutputList ?? [];
    const left = promised.outputs.filter((stored) => stored.ProID === ProID);
    const points = promised.points?.filter((stored) => stored.ProID === ProID);
    const isPoints = (output: PromotionOutput) => output.ProType === ProType.Points;
    return new EarnedPromotion(definition, [
      ...today.filter((output) => !isPoints(output)).map((output) => given(output, left)),
      ...(left.length > 0 ? [storedGoods(left)] : []),
      ...(points ? [storedPoints(points, today.find(isPoints))] : today.filter(isPoints)),
    ]);
  });

/** Where two outputs are about the same item, the first one has it all. */
function given(output: PromotionOutput, left: StoredOutput[]): PromotionOutput {
  const items = output.promotionItemList.flatMap((item) => {
    const index = left.findIndex((one) => isSame(one, item));
    const [promised] = index < 0 ? [] : left.splice(index, 1);
    return promised ? { ...item, ...amountsOf(promised) } : [];
  });
  const sum = (name: 'ItemQty' | 'ItemDiscount') => sumOf(items, (item) => item[name]);
  // That is what has been earned.
  const entries = output.output.map((entry, index) => ({
    ...entry,
    Quantity: index === 0 ? sum('ItemQty') : 0,
    Discount: index === 0 ? sum('ItemDiscount') : 0,
  }));
  return new PromotionOutput(output.ProType, entries, items, output);
}

// Stored outputs --------------------------------------------------------------------------------------------------------

type Given = Pick<StoredOutput, 'ItemID' | 'BatchID'>;
/** About the same item, or the same batch of it. */
export const isSame = (stored: Given, { ItemID, BatchID }: Given): boolean =>
  stored.ItemID === ItemID && (stored.BatchID ?? 0) === (BatchID ?? 0);

export const itemOf = ({ ItemID, BatchID }: StoredOutput) => ({
  ItemID,
  BatchID: BatchID ?? 0,
  LoyaltyProgramID: 0,
});

const amountsOf = ({ TotalBonusQty, TotalDiscountVal }: StoredOutput) => ({
  ProQty: TotalBonusQty,
  ProDiscount: TotalDiscountVal,
  ItemQty: TotalBonusQty,
  ItemDiscount: TotalDiscountVal,
});

/** An entry of an output that gives nothing yet. */
export const NO_ENTRY: OutputEntry = {
  Items: [],
  Batchs: [],
  Quantity: 0,
  Discount: 0,
  LoyaltyProgramID: 0,
  OutputPackingUnit: null,
  CanMix: true,
};
/** What was earned without anybody knowing by what. */
export const ONCE = { input: [], ratio: 1 };

/** Goods and discounts that a document has given. */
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

type Points = Pick<StoredPoints, 'LoyaltyProgramID' | 'PointQty'>;

/** Points that it has given. By what they were earned is told where it is known. */
export const storedPoints = (
  given: readonly Points[],
  earned: Pick<PromotionOutput, 'input' | 'ratio'> = ONCE,
): PromotionOutput =>
  new PromotionOutput(
    ProType.Points,
    given.map(({ LoyaltyProgramID, PointQty }) => ({ ...NO_ENTRY, LoyaltyProgramID, Quantity: PointQty })),
    given.map(({ LoyaltyProgramID, PointQty }) => ({
      ItemID: 0,
      BatchID: 0,
      LoyaltyProgramID,
      ProQty: PointQty,
      ProDiscount: 0,
      ItemQty: PointQty,
      ItemDiscount: 0,
    })),
    earned,
  );
