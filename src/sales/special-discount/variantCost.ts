/** What a better variant of a promotion costs the company: the goods that it gives beyond the promotion, at their worth. */
import type { PromotionVariant } from '../../data/tables/specialDiscounts.ts';
import { basketOf } from '../model/promotions/basket.ts';
import type { Voucher } from '../model/Voucher.ts';
import type { CustomerPromotions, Earned } from '../promotions/CustomerPromotions.ts';
import type { EarnedPromotion } from '../promotions/engine/EarnedPromotion.ts';
import type { Promotion } from '../promotions/engine/promotion.ts';

type Cost = { ok: true; cost: number } | Extract<Earned, { ok: false }>;

/** By the prices of the voucher, which stays as it was. */
export async function calculatePromotion(
  promotions: CustomerPromotions,
  voucher: Voucher,
  { standard, variant, quantity }: { standard: Promotion; variant: PromotionVariant; quantity: number },
): Promise<Cost> {
  if (quantity <= 0) return { ok: true, cost: 0 };
  const given: number[] = [];
  let worth = 0;
  for (const promotion of [standard, { ...variant, ProID: variant.SpecialDiscountPromotionID }]) {
    const line = voucher.line(promotions.itemsOf(promotion)[0] ?? 0);
    if (!line) return { ok: true, cost: 0 };
    voucher.enter(line, 'Invoice', { ItemQty: quantity });
    const { ItemList } = basketOf(voucher, 'Invoice');
    voucher.enter(line, 'Invoice', { ItemQty: 0 });
    const earned = await promotions.execPromotion({
      VouType: 'INVOICE',
      ignoreValidation: true,
      promotionList: [promotion],
      ItemList,
    });
    if (!earned.ok) return earned;
    const output = outputsOf(earned.promotions).at(-1);
    given.push(output?.ProQty ?? 0);
    const free = output?.promotionItemList[0]?.ItemID;
    worth = Math.max(0, voucher.line(free ?? 0)?.InvoiceItemPriceUnit1 ?? 0);
  }
  const [before = 0, after = 0] = given;
  // With free goods the customer pays less for each piece: what he gets beyond them is worth that much.
  const price = (quantity * worth) / (quantity + before);
  return { ok: true, cost: voucher.terms.toMoney((after - before) * price) };
}

const outputsOf = (promotions: readonly EarnedPromotion[]) =>
  promotions.flatMap(({ ProOutputList }) => ProOutputList);
