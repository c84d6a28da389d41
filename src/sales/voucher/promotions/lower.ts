import { spread } from '../../../base/spread.ts';
import type { OutputChoice, PromotionOutput } from '../../promotions/engine/EarnedPromotion.ts';

/**
 * Less is asked of an output. Where its items are fixed they follow at once: goods from the first one on, discounts by their
 * shares. Of a choice the salesman says himself what he takes back.
 */
export function lower(
  { isChoice, promotionItemList }: PromotionOutput,
  what: 'ProQty' | 'ProDiscount',
  value: number,
  toMoney: (value: number) => number,
): Partial<OutputChoice> {
  const required = what === 'ProQty' ? { RequiredProQty: value } : { RequiredProDiscount: value };
  if (isChoice) return required;
  if (what === 'ProDiscount') {
    const shares = spread(
      value,
      promotionItemList.map(({ ProDiscount = 0 }) => ProDiscount),
      toMoney,
    );
    const ofItem = (index: number) => ({ ItemDiscount: shares[index]! });
    return {
      ...required,
      promotionItemList: promotionItemList.map((item, index) => ({ ...item, ...ofItem(index) })),
    };
  }
  let left = value;
  const items = promotionItemList.map((item) => {
    const ItemQty = Math.min(item.ProQty ?? 0, left);
    left -= ItemQty;
    return { ...item, ItemQty };
  });
  return { ...required, promotionItemList: items };
}
