/**
 * Discounts take off no more than there is to be paid. What comes back from an invoice has to bear those of its promotions that are
 * lost: where the customer keeps an item with its discount, that comes off the others. The rest is taken back with his next return.
 * Goods from any of his invoices cost what was paid for them, so what promotions took off there is not taken off again.
 */
import { sumOf } from '../../../base/sumOf.ts';
import { exact } from '../../../core/utils/numbers.ts';
import { EarnedPromotion, type OutputItem, PromotionOutput } from '../../promotions/engine/earned.ts';
import type { PricedPart } from '../kinds.ts';
import type { Line } from '../lines.ts';
import type { Voucher } from '../Voucher.ts';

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

  const sales = part === 'Return' ? voucher.filled.flatMap(({ Return }) => Return.sales) : [];
  let inPrices = voucher.terms.toMoney(
    sumOf(sales, ({ ItemQty, promotionVal = 0 }) => ItemQty * promotionVal),
  );
  const beyondPrices = (discount: number): number => {
    const known = Math.min(discount, inPrices);
    inPrices = exact(inPrices - known);
    return exact(discount - known);
  };

  const take = (line: Line, value: number) => taken.set(line, exact((taken.get(line) ?? 0) + value));

  function borne(item: OutputItem): OutputItem[] {
    const own = voucher.line(item.ItemID);
    if (item.ItemDiscount === 0 || !own) return [item];
    const others = part === 'Return' && voucher.rfi ? voucher.filled.filter((line) => line !== own) : [];
    let rest = beyondPrices(item.ItemDiscount);
    const shares = [own, ...others].map((line): OutputItem => {
      const ItemDiscount = Math.min(rest, leftOf(line));
      rest = exact(rest - ItemDiscount);
      take(line, ItemDiscount);
      const share = { ...item, ItemDiscount, ProDiscount: ItemDiscount };
      return line === own ? share : { ...share, ItemQty: 0, ProQty: 0, PaidByItemID: line.ItemID };
    });
    return shares.filter(({ ItemDiscount, ItemQty }) => ItemDiscount > 0 || ItemQty > 0);
  }

  function limited(output: PromotionOutput): PromotionOutput {
    const { isChoice, ProDiscount, promotionItemList } = output;
    if (ProDiscount === 0) return output;
    if (!isChoice) {
      const items = promotionItemList.flatMap(borne);
      return withDiscount(output, items, exact(sumOf(items, ({ ItemDiscount }) => ItemDiscount)));
    }
    const lines = promotionItemList.flatMap(({ ItemID }) => voucher.line(ItemID) ?? []);
    const discount = Math.min(beyondPrices(ProDiscount), exact(sumOf(lines, leftOf)));
    let rest = discount;
    for (const line of lines) {
      const share = Math.min(rest, leftOf(line));
      rest = exact(rest - share);
      take(line, share);
    }
    return withDiscount(output, promotionItemList, discount);
  }

  // What is given anyhow comes first. What can still be switched on, or is shared out, has to fit in beside it.
  const byChance = ({ isChoice, ProChecked }: PromotionOutput) => (isChoice ? 2 : ProChecked ? 0 : 1);
  const all = promotions.flatMap(({ ProOutputList }) => ProOutputList);
  const fitting = new Map(
    [...all].sort((a, b) => byChance(a) - byChance(b)).map((output) => [output, limited(output)]),
  );

  return promotions.flatMap((promotion) => {
    const outputs = promotion.ProOutputList.map((output) => fitting.get(output)!);
    const left = outputs.filter(({ ProDiscount, ProQty }) => ProDiscount > 0 || ProQty > 0);
    return left.length > 0 ? new EarnedPromotion(promotion.proData, left) : [];
  });
}

function withDiscount(
  output: PromotionOutput,
  items: readonly OutputItem[],
  discount: number,
): PromotionOutput {
  const entries = output.output.map((entry, index) => ({ ...entry, Discount: index === 0 ? discount : 0 }));
  const { ProChecked } = output;
  return Object.assign(new PromotionOutput(output.ProType, entries, items, output), { ProChecked });
}
