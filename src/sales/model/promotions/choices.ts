/**
 * What the salesman has chosen of his promotions. After a restart they are calculated anew; what is earned as before is then given as
 * he had decided.
 */
import type { OutputChoice, PromotionOutput } from '../../promotions/engine/EarnedPromotion.ts';
import type { PricedPart } from '../kinds.ts';
import type { Promotions } from './promoted.ts';

type KeptOutput = Pick<OutputChoice, 'ProChecked' | 'RequiredProQty' | 'RequiredProDiscount'> & {
  /** As much of the discount as had room. */
  ProDiscount?: number;
  items: readonly Pick<
    PromotionOutput['promotionItemList'][number],
    'ItemID' | 'BatchID' | 'ItemQty' | 'ItemDiscount' | 'ItemCWProQty'
  >[];
};
/** By what was earned. */
export type KeptChoices = Readonly<Record<string, KeptOutput>>;

/** An output is the same when the same promotion gives as much of the same items. */
function outputs(promotions: Promotions): [name: string, output: PromotionOutput][] {
  return Object.entries(promotions).flatMap(([part, earned]) =>
    earned.flatMap(({ proData, ProOutputList }) =>
      ProOutputList.map((output, index): [string, PromotionOutput] => {
        const items = output.earned.items.map(({ BatchID, ItemID }) => `${ItemID}/${BatchID}`);
        const { earnedDiscount, ProQty } = output;
        return [
          [part as PricedPart, proData.ProID, index, ProQty, earnedDiscount, ...items].join(' '),
          output,
        ];
      }),
    ),
  );
}

export const choicesOf = (promotions: Promotions): KeptChoices =>
  Object.fromEntries(
    outputs(promotions).map(([name, output]) => {
      const { ProChecked, ProDiscount, promotionItemList, RequiredProDiscount, RequiredProQty } = output;
      const items = promotionItemList.map(({ BatchID, ItemCWProQty, ItemDiscount, ItemID, ItemQty }) => ({
        ...{ ItemID, BatchID, ItemQty, ItemDiscount },
        ...(ItemCWProQty !== undefined && { ItemCWProQty }),
      }));
      return [name, { ProChecked, ProDiscount, RequiredProQty, RequiredProDiscount, items }];
    }),
  );

/** Comes first, since the discounts that fit in depend on it. */
export function switchAsBefore(promotions: Promotions, choices: KeptChoices): void {
  for (const [name, output] of outputs(promotions)) {
    output.ProChecked = choices[name]?.ProChecked ?? output.ProChecked;
  }
}

/** Answers whether all was earned before. */
export function takeUp(promotions: Promotions, choices: KeptChoices): boolean {
  let isAsBefore = true;
  for (const [name, output] of outputs(promotions)) {
    const { items, ProDiscount = output.ProDiscount, ...choice } = choices[name] ?? {};
    if (!items || ProDiscount !== output.ProDiscount) isAsBefore = false;
    else {
      const promotionItemList = output.promotionItemList.map((item, index) => ({ ...item, ...items[index] }));
      Object.assign(output, { ...choice, promotionItemList });
    }
  }
  return isAsBefore;
}
