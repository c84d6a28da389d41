/**
 * Which of its earned promotions a voucher gets: `selectPromotions` looks at groups and wishes, `withinLimits` at how much may be given.
 */
import { sumOf } from '../../../base/arrays.ts';
import { exact } from '../../../core/utils/numbers.ts';
import type { IssuedBonus, PromotionGroupRow, PromotionRow } from '../../../data/tables/promotions.ts';
import { EarnedPromotion, type PromotionOutput } from './EarnedPromotion.ts';
import type { OutputEntry } from './evaluate.ts';

/** What the salesman has picked. */
export interface Picks {
  proSelectedGroupID?: number | undefined;
  /** What he refuses counts only once he has picked something. */
  selectedManualPromotion?: readonly { ProID: number }[] | undefined;
  ignoredManualPromotion?: readonly { ProID: number }[] | undefined;
}

type Group = Pick<PromotionGroupRow, 'GroupID' | 'ProID' | 'PromotionGroupModeID'>;

const FIRST_COUNTS = 1;

/**
 * Promotions can stand in groups of which a voucher gets one: the first that it has earned, or the one that the salesman has picked. He
 * may also pick and refuse single promotions. The groups come with their promotions in order, one group after the other.
 */
export function selectPromotions(
  earned: readonly EarnedPromotion[],
  groups: readonly Group[],
  picks: Picks,
): EarnedPromotion[] {
  const isPicked = pickedBy(picks, groups);
  const isEarned = new Set(earned.map(({ proData }) => proData.ProID));
  const dropped = new Set([...isPicked].filter(([, picked]) => !picked).map(([ProID]) => ProID));
  const served = new Set<number>();
  for (const { GroupID, ProID, PromotionGroupModeID } of groups) {
    if (PromotionGroupModeID !== FIRST_COUNTS || !isEarned.has(ProID) || dropped.has(ProID)) continue;
    if (served.has(GroupID) && !isPicked.get(ProID)) dropped.add(ProID);
    served.add(GroupID);
  }
  return earned.filter(({ proData }) => !dropped.has(proData.ProID));
}

/** True for what is picked, false for what is refused; of all others nothing is said. */
function pickedBy(picks: Picks, groups: readonly Group[]): Map<number, boolean> {
  const { proSelectedGroupID, selectedManualPromotion = [], ignoredManualPromotion = [] } = picks;
  const picked = new Map<number, boolean>();
  if (proSelectedGroupID) {
    // In several groups, the first one decides.
    for (const { GroupID, ProID } of groups) {
      if (!picked.has(ProID)) picked.set(ProID, GroupID === proSelectedGroupID);
    }
  }
  if (selectedManualPromotion.length === 0) return picked;
  for (const { ProID } of selectedManualPromotion) picked.set(ProID, true);
  for (const { ProID } of ignoredManualPromotion) if (!picked.has(ProID)) picked.set(ProID, false);
  return picked;
}

// Limits -------------------------------------------------------------------------------------------------------------

/** How much a promotion may give; -1 for no limit. */
export type Limits = Pick<PromotionRow, 'MaxBonusQty' | 'MaxValue' | 'MaxBonusAndValue'>;
/** What it has given already. */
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

/**
 * Promotions have limits on one voucher, and in a period by one salesman, to one customer and to his group. What would go beyond a limit is
 * not given at all. Each output is judged by itself, and what is left of its promotion stays.
 */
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

/** Whether there is room for more. What was taken back beyond what was given makes no more of it on one voucher. */
const fits = (more: number, given: number, limit: number): boolean =>
  limit === NO_LIMIT || exact(more + Math.max(0, given)) <= limit;
