/**
 * Discounts take off no more than there is to be paid. What comes back from an invoice has to bear those of its promotions that are
 * lost: where the customer keeps an item with its discount, that comes off the others. The rest is taken back with his next return.
 */
import { exact } from '../../../core/utils/numbers.ts';
import type { PricedPart } from '../../model/kinds.ts';
import type { Line } from '../../model/lines.ts';
import type { Voucher } from '../../model/Voucher.ts';
import { EarnedPromotion, type OutputItem, PromotionOutput } from '../../promotions/engine/earned.ts';

/** Before any promotion is on the voucher. */
export function withinPrices(
  promotions: readonly EarnedPromotion[],
  part: PricedPart,
  voucher: Voucher,
): EarnedPromotion[] {
  const taken = new Map<Line, number>();
  const leftOf = (line: Line): number => {
    const { ItemQtyPriceVal, ItemTotalDiscountVal } = line[part];
    return Math.max(0, exact(ItemQtyPriceVal - ItemTotalDiscountVal - (taken.get(line) ?? 0)));
  };

  function borne(item: OutputItem, isGiven: boolean): OutputItem[] {
    const own = voucher.line(item.ItemID);
    if (item.ItemDiscount === 0 || !own) return [item];
    const others = part === 'Return' ? voucher.filled.filter((line) => line !== own) : [];
    let rest = item.ItemDiscount;
    const shares = [own, ...others].map((line): OutputItem => {
      const ItemDiscount = Math.min(rest, leftOf(line));
      rest = exact(rest - ItemDiscount);
      if (isGiven) taken.set(line, (taken.get(line) ?? 0) + ItemDiscount);
      const share = { ...item, ItemDiscount, ProDiscount: ItemDiscount };
      return line === own ? share : { ...share, ItemQty: 0, ProQty: 0, PaidByItemID: line.ItemID };
    });
    return shares.filter(({ ItemDiscount, ItemQty }) => ItemDiscount > 0 || ItemQty > 0);
  }

  function limited(output: PromotionOutput): PromotionOutput {
    const { isChoice, ProChecked, ProDiscount, promotionItemList } = output;
    if (ProDiscount === 0) return output;
    if (!isChoice) {
      const items = promotionItemList.flatMap((item) => borne(item, ProChecked));
      return withDiscount(output, items, sumOf(items.map(({ ItemDiscount }) => ItemDiscount)));
    }
    const lines = promotionItemList.flatMap(({ ItemID }) => voucher.line(ItemID) ?? []);
    return withDiscount(output, promotionItemList, Math.min(ProDiscount, sumOf(lines.map(leftOf))));
  }

  return promotions.flatMap((promotion) => {
    const outputs = promotion.ProOutputList.map(limited);
    const left = outputs.filter(({ ProDiscount, ProQty }) => ProDiscount > 0 || ProQty > 0);
    return left.length > 0 ? new EarnedPromotion(promotion.proData, left) : [];
  });
}

const sumOf = (values: readonly number[]): number => exact(values.reduce((sum, value) => sum + value, 0));

function withDiscount(
  output: PromotionOutput,
  items: readonly OutputItem[],
  discount: number,
): PromotionOutput {
  const entries = output.output.map((entry, index) => ({ ...entry, Discount: index === 0 ? discount : 0 }));
  const { ProChecked } = output;
  return Object.assign(new PromotionOutput(output.ProType, entries, items, output), { ProChecked });
}
