/**
 * Promotions can stand in groups of which a voucher gets one: the first that it has earned, or the one that the salesman has
 * picked. He may also pick and refuse single promotions.
 */
import type { PromotionGroupRow } from '../../../data/tables/promotions.ts';
import type { EarnedPromotion } from './earned.ts';

/** What the salesman has picked. */
export interface Picks {
  proSelectedGroupID?: number | undefined;
  /** What he refuses counts only once he has picked something. */
  selectedManualPromotion?: readonly { ProID: number }[] | undefined;
  ignoredManualPromotion?: readonly { ProID: number }[] | undefined;
}

type Group = Pick<PromotionGroupRow, 'GroupID' | 'ProID' | 'PromotionGroupModeID'>;

const FIRST_COUNTS = 1;

/** The groups come with their promotions in order, one group after the other. */
export function select(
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
