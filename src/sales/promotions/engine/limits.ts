/**
 * How much a promotion may give: on one voucher, and in a period by one salesman, to one customer and to his group. What would
 * go beyond a limit is not given at all. Each output is judged by itself, and what is left of its promotion stays.
 */
import { sumOf } from '../../../base/arrays.ts';
import { exact } from '../../../core/utils/numbers.ts';
import type { IssuedBonus, PromotionRow } from '../../../data/tables/promotions.ts';
import { EarnedPromotion, type PromotionOutput } from './earned.ts';
import type { OutputEntry } from './result.ts';

/** -1 for no limit. */
export type Limits = Pick<PromotionRow, 'MaxBonusQty' | 'MaxValue' | 'MaxBonusAndValue'>;
export type Given = Pick<IssuedBonus, 'TotalBonusQty' | 'TotalValue' | 'TotalBonusAndValue'>;

/** What was given in the present period, by promotion; to a customer and to his group with the limits that hold for them. */
export interface Issued {
  byOwner: ReadonlyMap<number, Given>;
  toCustomer: ReadonlyMap<number, Given & Limits>;
  toCustomerGroup: ReadonlyMap<number, Given & Limits>;
}

/** The highest price among the items of an output, each of its smallest unit. */
type PriceOf = (entry: OutputEntry) => number;

const NOTHING: Given = { TotalBonusQty: 0, TotalValue: 0, TotalBonusAndValue: 0 };
const NO_LIMIT = -1;

export function withinLimits(
  earned: readonly EarnedPromotion[],
  issued: Issued,
  priceOf: PriceOf,
): EarnedPromotion[] {
  return earned.flatMap((promotion) => {
    const { proData, ProOutputList } = promotion;
    const { ProID, MaxBonusQty = NO_LIMIT, MaxValue = NO_LIMIT, MaxBonusAndValue = NO_LIMIT } = proData;
    const limits = [
      { ...(issued.byOwner.get(ProID) ?? NOTHING), MaxBonusQty, MaxValue, MaxBonusAndValue },
      issued.toCustomer.get(ProID),
      issued.toCustomerGroup.get(ProID),
    ].filter((one) => one !== undefined);
    const left = ProOutputList.filter((output) => {
      const measured = measure(output, priceOf);
      return limits.every((limit) => isWithin(measured, limit));
    });
    if (left.length === ProOutputList.length) return promotion;
    return left.length > 0 ? new EarnedPromotion(proData, left) : [];
  });
}

function measure({ output }: PromotionOutput, priceOf: PriceOf): Given {
  const sum = (amount: (entry: OutputEntry) => number): number => sumOf(output, amount);
  return {
    TotalBonusQty: sum(({ Quantity }) => Quantity),
    TotalValue: sum(({ Discount }) => Discount),
    TotalBonusAndValue: sum((entry) => priceOf(entry) * entry.Quantity + entry.Discount),
  };
}

const isWithin = (more: Given, limit: Given & Limits): boolean =>
  fits(more.TotalBonusQty, limit.TotalBonusQty, limit.MaxBonusQty) &&
  fits(more.TotalValue, limit.TotalValue, limit.MaxValue) &&
  fits(more.TotalBonusAndValue, limit.TotalBonusAndValue, limit.MaxBonusAndValue);

/** What was taken back beyond what was given makes no more room on one voucher. */
const fits = (more: number, given: number, limit: number): boolean =>
  limit === NO_LIMIT || exact(more + Math.max(0, given)) <= limit;
