/** What was promised with a quotation or an order is given as it was promised: today's promotions have no say in it. */
import { EarnedPromotion, PromotionOutput, ProType } from '../engine/earned.ts';
import type { Promotion } from '../engine/promotion.ts';
import type { StoredOutput } from '../engine/result.ts';

export interface Promised {
  definitions: readonly Promotion[];
  outputs: readonly StoredOutput[];
  /** A quotation that may still be changed earns its own promotions anew. */
  isEditable?: boolean;
}

/** Gives each item what the document says, whatever the programs would give today. */
export const asPromised = (
  earned: readonly EarnedPromotion[],
  { outputs: stored }: Promised,
): EarnedPromotion[] =>
  earned.map(({ proData, ProOutputList }) => {
    const left = stored.filter(({ ProID }) => ProID === proData.ProID);
    return new EarnedPromotion(
      proData,
      ProOutputList.map((output) => (output.ProType === ProType.Points ? output : given(output, left))),
    );
  });

/** Where two outputs are about the same item, the first one has it all. */
function given(output: PromotionOutput, left: StoredOutput[]): PromotionOutput {
  const items = output.promotionItemList.flatMap((item) => {
    const index = left.findIndex((one) => isSame(one, item));
    const [promised] = index < 0 ? [] : left.splice(index, 1);
    return promised ? { ...item, ...amountsOf(promised) } : [];
  });
  const sum = (name: 'ItemQty' | 'ItemDiscount') => items.reduce((total, item) => total + item[name], 0);
  // That is what has been earned.
  const entries = output.output.map((entry, index) => ({
    ...entry,
    Quantity: index === 0 ? sum('ItemQty') : 0,
    Discount: index === 0 ? sum('ItemDiscount') : 0,
  }));
  return new PromotionOutput(output.ProType, entries, items, output);
}

type Given = Pick<StoredOutput, 'ItemID' | 'BatchID'>;
export const isSame = (stored: Given, { ItemID, BatchID }: Given): boolean =>
  stored.ItemID === ItemID && (stored.BatchID ?? 0) === (BatchID ?? 0);

export const amountsOf = ({ TotalBonusQty, TotalDiscountVal }: StoredOutput) => ({
  ProQty: TotalBonusQty,
  ProDiscount: TotalDiscountVal,
  ItemQty: TotalBonusQty,
  ItemDiscount: TotalDiscountVal,
});
