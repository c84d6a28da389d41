/**
 * Of some promotions a voucher gets only one, and the salesman says which. He is asked as soon as it has earned several of a group,
 * and again when others of them are earned: what he refused once is not lost for a voucher that earns nothing else.
 */
import { messages } from '../../../base/texts.ts';
import type { PromotionGroupRow } from '../../../data/tables/promotions.ts';
import type { Promotions } from '../../model/promoted.ts';
import type { Voucher } from '../../model/Voucher.ts';
import type { EarnedPromotion } from '../../promotions/engine/earned.ts';
import type { Picks } from '../../promotions/engine/select.ts';
import { givenText, unitsOf } from '../../promotions/given.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import texts from './texts.ts';

messages({
  SelectOnePromotion: [
    'Only one of these is given: {0}',
    'يُمنح واحد فقط من هذه العروض: {0}',
    "Une seule de ces promotions s'applique : {0}",
  ],
});

const PICKED = 2;
export const NO_PICKS: Picks = { selectedManualPromotion: [], ignoredManualPromotion: [] };

/** What he has picked, by all that there was to choose from. */
const answers = new WeakMap<Voucher, Map<string, number>>();

/** Nothing when he has not answered. */
export async function pickOfGroups(
  screen: InvoiceController,
  groups: readonly PromotionGroupRow[],
  promotions: Promotions,
  /** What holds so far, also since before a restart. */
  before: Picks,
): Promise<Picks | undefined> {
  const known = answers.get(screen.voucher) ?? new Map<string, number>();
  answers.set(screen.voucher, known);
  const selected: EarnedPromotion[] = [];
  const ignored: EarnedPromotion[] = [];
  const earned = Object.values(promotions).flat();
  for (const [group, members] of groupsOf(groups)) {
    const alternatives = earned.filter(({ proData }) => members.has(proData.ProID));
    const ids = [...new Set(alternatives.map(({ proData }) => proData.ProID))];
    if (ids.length < 2) continue;
    const picked =
      known.get(ids.join()) ?? pickedBefore(ids, before) ?? (await ask(screen, group, alternatives));
    if (!picked) return undefined;
    known.set(ids.join(), picked);
    for (const one of alternatives) (one.proData.ProID === picked ? selected : ignored).push(one);
  }
  const idsOf = (list: readonly EarnedPromotion[]) => list.map(({ proData }) => ({ ProID: proData.ProID }));
  return { selectedManualPromotion: idsOf(selected), ignoredManualPromotion: idsOf(ignored) };
}

/** Only where he had all of these to choose from. */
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

async function ask(
  screen: InvoiceController,
  group: PromotionGroupRow,
  alternatives: readonly EarnedPromotion[],
): Promise<number | undefined> {
  const chosen = await screen.core.showMenuList({
    title: screen.text('SelectOnePromotion', screen.lan(group, 'GroupDesc')),
    rows: alternatives.map((promotion) => ({ ...promotion.proData, gives: gives(screen, promotion) })),
    valueField: 'ProID',
    displayField: 'ProDesc',
    more: (promotion) => promotion.gives,
  });
  return chosen?.ProID;
}

/** Goods, of which some may be left to choose, points, and what is taken off. */
function gives(screen: InvoiceController, { ProDiscount, ProOutputList }: EarnedPromotion): string {
  const { app, utils, voucher } = screen;
  const goods = ProOutputList.filter(({ ProQty }) => ProQty > 0).map((output) => {
    const lines = new Set(output.promotionItemList.map(({ ItemID }) => voucher.line(ItemID)));
    const names = [...lines].map((line) => (line ? screen.lan(line, 'ItemName') : ''));
    return `${givenText(app, unitsOf(voucher, output), output.ProQty)} ${names.join(' / ')}`.trim();
  });
  const off = ProDiscount > 0 ? [`${screen.text(texts.discount)} ${utils.moneyText(ProDiscount)}`] : [];
  return [...goods, ...off].join(' · ');
}
