/** What was promised with a quotation or an order is given as it was promised: today's promotions have no say in it. */
import { type EarnedPromotion, type OutputItem, ProType } from '../engine/earned.ts';
import type { Promotion } from '../engine/promotion.ts';
import type { StoredOutput } from '../engine/result.ts';

export interface Promised {
  definitions: readonly Promotion[];
  outputs: readonly StoredOutput[];
  /** A quotation that may still be changed earns its own promotions anew. */
  isEditable?: boolean;
}

/** Gives each item what the document says, whatever the programs would give today. */
export function asPromised(
  earned: readonly EarnedPromotion[],
  { outputs: stored }: Promised,
): EarnedPromotion[] {
  for (const { proData, ProOutputList } of earned) {
    const left = stored.filter(({ ProID }) => ProID === proData.ProID);
    for (const output of ProOutputList) {
      output.ProChecked = true;
      if (output.ProType === ProType.Points) continue;
      output.promotionItemList = output.promotionItemList.flatMap((item) => {
        const index = left.findIndex((one) => isSame(one, item));
        // Where two outputs are about the same item, the first one has it all.
        const [promised] = index < 0 ? [] : left.splice(index, 1);
        return promised ? { ...item, ...amountsOf(promised) } : [];
      });
      output.RequiredProQty = output.EnteredProQty;
      output.RequiredProDiscount = output.EnteredProDiscount;
    }
  }
  return [...earned];
}

export const isSame = (stored: StoredOutput, { ItemID, BatchID }: OutputItem): boolean =>
  stored.ItemID === ItemID && (stored.BatchID ?? 0) === BatchID;

export const amountsOf = ({ TotalBonusQty, TotalDiscountVal }: StoredOutput) => ({
  ProQty: TotalBonusQty,
  ProDiscount: TotalDiscountVal,
  ItemQty: TotalBonusQty,
  ItemDiscount: TotalDiscountVal,
});
