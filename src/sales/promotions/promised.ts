/** What was promised with a quotation or an order is given as it was promised: today's promotions have no say in it. */
import { sumOf } from '../../base/arrays.ts';
import { EarnedPromotion, PromotionOutput, ProType } from './engine/EarnedPromotion.ts';
import type { Promotion, StoredOutput, StoredPoints } from './engine/promotion.ts';
import { amountsOf, isSame, storedGoods, storedPoints } from './stored.ts';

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
