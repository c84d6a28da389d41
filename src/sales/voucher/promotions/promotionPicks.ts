/**
 * Of some promotions a voucher gets only one, and the salesman says which. He is asked as soon as it has earned several of a group,
 * and again when others of them are earned: what he refused once is not lost for a voucher that earns nothing else.
 */
import type { PromotionGroupRow } from '../../../data/tables/promotions.ts';
import type { Promotions } from '../../model/promotions/VoucherPromotions.ts';
import type { Voucher } from '../../model/Voucher.ts';
import type { EarnedPromotion } from '../../promotions/engine/EarnedPromotion.ts';
import type { Picks } from '../../promotions/engine/selectPromotions.ts';

/** The kind of groups of which the salesman picks one. */
export const PICKED = 2;
export const NO_PICKS: Picks = { selectedManualPromotion: [], ignoredManualPromotion: [] };

/** Promotions of one group, of which the voucher has earned several. */
export interface GroupChoice {
  group: PromotionGroupRow;
  promotionDetails: readonly EarnedPromotion[];
  /** The one that is given, once he has said so. */
  picked: number | undefined;
}

/** What the salesman has picked, by all that there was to choose from. */
const answers = new WeakMap<Voucher, Map<string, number>>();
const answersOf = (voucher: Voucher): Map<string, number> => {
  const known = answers.get(voucher) ?? new Map<string, number>();
  answers.set(voucher, known);
  return known;
};

const idsOf = (promotions: readonly EarnedPromotion[]): number[] => [
  ...new Set(promotions.map(({ proData }) => proData.ProID)),
];

/** All that there is to choose between, with what he has picked before. */
export function groupChoices(
  voucher: Voucher,
  groups: readonly PromotionGroupRow[],
  promotions: Promotions,
  /** What holds so far, also since before a restart. */
  before: Picks,
): GroupChoice[] {
  const known = answersOf(voucher);
  return [...groupsOf(groups)].flatMap(([group, members]) => {
    // What is earned by goods that are sold is no alternative to what goes back with others.
    const promotionDetails = Object.values(promotions)
      .map((earned) => earned.filter(({ proData }) => members.has(proData.ProID)))
      .filter((ofPart) => idsOf(ofPart).length > 1)
      .flat();
    const ids = idsOf(promotionDetails);
    if (ids.length === 0) return [];
    return [{ group, promotionDetails, picked: known.get(ids.join()) ?? pickedBefore(ids, before) }];
  });
}

export function keepPicks(voucher: Voucher, choices: readonly GroupChoice[]): void {
  for (const { picked, promotionDetails } of choices) {
    if (picked) answersOf(voucher).set(idsOf(promotionDetails).join(), picked);
  }
}

/** What the engine is told, once the salesman has picked one of each group. */
export function picksOf(choices: readonly GroupChoice[]): Picks {
  const all = choices.flatMap(({ picked, promotionDetails }) =>
    idsOf(promotionDetails).map((ProID) => ({ ProID, isPicked: ProID === picked })),
  );
  const those = (isPicked: boolean) =>
    all.filter((one) => one.isPicked === isPicked).map(({ ProID }) => ({ ProID }));
  return { selectedManualPromotion: those(true), ignoredManualPromotion: those(false) };
}

/** What was picked before a restart, where the choice was between the same promotions. */
function pickedBefore(
  ids: readonly number[],
  { ignoredManualPromotion = [], selectedManualPromotion = [] }: Picks,
): number | undefined {
  const has = (list: readonly { ProID: number }[], id: number) => list.some(({ ProID }) => ProID === id);
  const picked = ids.filter((id) => has(selectedManualPromotion, id));
  const others = ids.filter((id) => has(ignoredManualPromotion, id));
  return picked.length === 1 && others.length === ids.length - 1 ? picked[0] : undefined;
}

function groupsOf(rows: readonly PromotionGroupRow[]): Map<PromotionGroupRow, Set<number>> {
  const groups = new Map<number, [PromotionGroupRow, Set<number>]>();
  for (const row of rows) {
    if (row.PromotionGroupModeID !== PICKED) continue;
    const [first, members] = groups.get(row.GroupID) ?? [row, new Set<number>()];
    groups.set(row.GroupID, [first, members.add(row.ProID)]);
  }
  return new Map(groups.values());
}
