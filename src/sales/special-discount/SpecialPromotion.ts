/** A promotion for which there are better variants: which one the customer gets for how much, what it costs, and what covers that. */
import { sumOf } from '../../base/arrays.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { PromotionVariant } from '../../data/tables/specialDiscounts.ts';
import { basketOf } from '../model/promotions/calculatePromotion.ts';
import type { Voucher } from '../model/Voucher.ts';
import type { CustomerPromotions, Earned } from '../promotions/CustomerPromotions.ts';
import type { Promotion } from '../promotions/engine/promotion.ts';
import type { CountedItem } from './ItemQuantities.ts';

export class SpecialPromotion {
  readonly standard: Promotion;
  readonly specialProList: readonly PromotionVariant[];
  readonly proItemsList: readonly CountedItem[];
  specialProData: PromotionVariant;
  /** How much the customer buys of the item that the promotion is about, in its smallest unit. */
  ProQty = 0;
  /** What the variant gives beyond the promotion, in money. */
  ProCost = 0;
  /** The quantity for which the cost is known. */
  reckonedQty = 0;
  /** Whether the items that cover the cost are listed. */
  IsExpand = false;

  constructor(
    standard: Promotion,
    variants: readonly [PromotionVariant, ...PromotionVariant[]],
    items: readonly CountedItem[],
  ) {
    this.standard = standard;
    this.specialProList = variants;
    this.specialProData = variants[0];
    this.proItemsList = items;
  }

  /** What the items cover of the cost. Where nothing is granted there is nothing to cover. */
  get CoveringPoint(): number {
    if (this.ProQty === 0) return 0;
    return exact(sumOf(this.proItemsList, ({ rateValue }) => rateValue));
  }
  /** The customer would get it without a special discount. */
  get isWorthless(): boolean {
    return this.ProQty > 0 && this.reckonedQty === this.ProQty && this.ProCost <= 0;
  }
  get isModified(): boolean {
    return this.ProQty > 0 || this.proItemsList.some(({ ItemQty }) => ItemQty > 0);
  }

  reset(): void {
    this.specialProData = this.specialProList[0]!;
    this.ProQty = 0;
    this.ProCost = 0;
    this.IsExpand = false;
    for (const item of this.proItemsList) item.ItemQty = 0;
  }
}

export type VariantCost = { ok: true; cost: number } | Extract<Earned, { ok: false }>;

/**
 * What a better variant of a promotion costs the company: the goods that it gives beyond the promotion, at their worth. They are priced by
 * the voucher, which stays as it was.
 */
export async function costOfVariant(
  promotions: CustomerPromotions,
  voucher: Voucher,
  { standard, variant, quantity }: { standard: Promotion; variant: PromotionVariant; quantity: number },
): Promise<VariantCost> {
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
    const output = earned.promotions.flatMap(({ ProOutputList }) => ProOutputList).at(-1);
    given.push(output?.ProQty ?? 0);
    const free = output?.promotionItemList[0]?.ItemID;
    worth = Math.max(0, voucher.line(free ?? 0)?.InvoiceItemPriceUnit1 ?? 0);
  }
  const [before = 0, after = 0] = given;
  // With free goods the customer pays less for each piece: what he gets beyond them is worth that much.
  const price = (quantity * worth) / (quantity + before);
  return { ok: true, cost: voucher.terms.toMoney((after - before) * price) };
}
