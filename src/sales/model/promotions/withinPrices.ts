/**
 * Discounts take off no more than there is to be paid. What comes back has to bear those of its promotions that are
 * lost: where the customer keeps an item with its discount, that comes off the others. The rest is taken back with his next return.
 * Goods from any of his invoices cost what was paid for them, so that promotions take nothing more off.
 */
import { sumOf } from '../../../base/arrays.ts';
import { exact } from '../../../core/utils/numbers.ts';
import {
  EarnedPromotion,
  type OutputItem,
  type PromotionOutput,
} from '../../promotions/engine/EarnedPromotion.ts';
import type { PricedPart } from '../kinds.ts';
import type { Line } from '../lines.ts';
import type { Voucher } from '../Voucher.ts';

/** Before any promotion is on the voucher. What has no room stays only where another one may be switched off for it. */
export function withinPrices(
  promotions: readonly EarnedPromotion[],
  part: PricedPart,
  voucher: Voucher,
): EarnedPromotion[] {
  fitIn(promotions, part, voucher);
  const mayMakeRoom = promotions.some(
    ({ proData, ProDiscount }) => ProDiscount > 0 && proData.ProAllowDisablePromotion,
  );
  return promotions.flatMap((promotion) => {
    const left = promotion.ProOutputList.filter(
      ({ earnedDiscount, ProDiscount, ProQty }) =>
        ProDiscount > 0 || ProQty > 0 || (mayMakeRoom && earnedDiscount > 0),
    );
    return left.length > 0 ? new EarnedPromotion(promotion.proData, left) : [];
  });
}

/** Gives each as much as the others leave. Again when one is switched on or off: without any of them on the voucher. */
export function fitIn(promotions: readonly EarnedPromotion[], part: PricedPart, voucher: Voucher): void {
  let taken = new Map<Line, number>();
  const leftOf = (line: Line): number => {
    const { ItemQtyPriceVal, ItemTotalDiscountVal, sales } = line[part];
    if (sales.length > 0) return 0;
    return Math.max(0, exact(ItemQtyPriceVal - ItemTotalDiscountVal - (taken.get(line) ?? 0)));
  };

  const take = (line: Line, value: number) => taken.set(line, exact((taken.get(line) ?? 0) + value));

  function borne(item: OutputItem): OutputItem[] {
    const own = voucher.line(item.ItemID);
    if (item.ItemDiscount === 0 || !own) return [item];
    const others = part === 'Return' ? voucher.filled.filter((line) => line !== own) : [];
    let rest = item.ItemDiscount;
    const taxed = (line: Line): number => 1 + line[part].ItemTaxPer;
    const shares = [own, ...others].map((line): OutputItem => {
      // The customer had saved the tax on it as well: off goods with another tax it is another amount.
      const factor = taxed(own) / taxed(line);
      const wanted = factor === 1 ? rest : voucher.terms.toMoney(rest * factor);
      const ItemDiscount = Math.min(wanted, leftOf(line));
      rest = ItemDiscount === wanted ? 0 : exact(rest - ItemDiscount / factor);
      take(line, ItemDiscount);
      const share = { ...item, ItemDiscount, ProDiscount: ItemDiscount };
      return line === own ? share : { ...share, ItemQty: 0, ProQty: 0, PaidByItemID: line.ItemID };
    });
    return shares.filter(({ ItemDiscount, ItemQty }) => ItemDiscount > 0 || ItemQty > 0);
  }

  function limit(output: PromotionOutput): void {
    const { earned, earnedDiscount, isChoice, promotionItemList } = output;
    if (earnedDiscount === 0) return;
    if (!isChoice) {
      const items = earned.items.flatMap(borne);
      // Without any room it is still about its goods.
      const without = () => earned.items.map((item) => ({ ...item, ItemDiscount: 0, ProDiscount: 0 }));
      output.fit(
        exact(sumOf(items, ({ ItemDiscount }) => ItemDiscount)),
        items.length > 0 ? items : without(),
      );
      return;
    }
    const lines = promotionItemList.flatMap(({ ItemID }) => voucher.line(ItemID) ?? []);
    const discount = Math.min(earnedDiscount, exact(sumOf(lines, leftOf)));
    let rest = discount;
    for (const line of lines) {
      const share = Math.min(rest, leftOf(line));
      rest = exact(rest - share);
      take(line, share);
    }
    output.fit(discount, promotionItemList);
  }

  // What is given anyhow comes first; what is shared out has to fit in beside it. What is switched off takes nothing from others.
  const byChance = ({ isChoice, ProChecked }: PromotionOutput) => (ProChecked ? 0 : 2) + (isChoice ? 1 : 0);
  const all = promotions.flatMap(({ ProOutputList }) => ProOutputList);
  for (const output of all.sort((a, b) => byChance(a) - byChance(b))) {
    const before = new Map(taken);
    limit(output);
    if (!output.ProChecked) taken = before;
  }
}
