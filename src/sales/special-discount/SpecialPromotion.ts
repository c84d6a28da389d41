/** A promotion for which there are better variants: which one the customer gets for how much, what it costs, and what covers that. */
import { sumOf } from '../../base/arrays.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { PromotionVariant } from '../../data/tables/specialDiscounts.ts';
import type { Promotion } from '../promotions/engine/promotion.ts';
import type { CountedItem } from './CountedItem.ts';

export class SpecialPromotion {
  readonly standard: Promotion;
  readonly specialProList: readonly PromotionVariant[];
  readonly proItemsList: readonly CountedItem[];
  specialProData: PromotionVariant;
  /** Of the item that the promotion is about, in its smallest unit. */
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

  /** Goods cover what is granted, and nothing else. */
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
