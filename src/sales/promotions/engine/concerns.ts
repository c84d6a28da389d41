/** Which promotions an item takes part in. Each program is asked once, however many items there are. */
import { pauses } from '../../../base/async.ts';
import { ProgramError, type Programs } from './Programs.ts';
import type { Promotion } from './promotion.ts';

const ALL_BUT_THESE = 0;
const THESE = 1;

export function concernsOf(
  promotions: readonly Promotion[],
  templates: ReadonlyMap<number, string>,
  programs: Programs,
): (ItemID: number) => readonly Promotion[] {
  const listed = new Map<number, Set<Promotion>>();
  const open = new Set<Promotion>();
  const excepted = new Set<Promotion>();
  for (const promotion of promotions) {
    const concern = concernOf(promotion, templates, programs);
    if (!concern) continue;
    if (concern.mode !== THESE) open.add(promotion);
    if (concern.mode === ALL_BUT_THESE) excepted.add(promotion);
    for (const item of concern.items) listed.set(item, (listed.get(item) ?? new Set()).add(promotion));
  }
  const known = new Map<number, readonly Promotion[]>();
  return (ItemID) => {
    const names = listed.get(ItemID);
    const concerned =
      known.get(ItemID) ?? promotions.filter((one) => (names?.has(one) ? !excepted.has(one) : open.has(one)));
    known.set(ItemID, concerned);
    return concerned;
  };
}

/** Has the programs asked beforehand, a few at a time: meanwhile the user goes on. */
export async function askConcerns(
  promotions: readonly Promotion[],
  templates: ReadonlyMap<number, string>,
  programs: Programs,
): Promise<void> {
  const pause = pauses();
  for (const promotion of promotions) {
    concernOf(promotion, templates, programs);
    await pause();
  }
}

/** What cannot be asked is told when it is to be calculated. */
export function concernOf(promotion: Promotion, templates: ReadonlyMap<number, string>, programs: Programs) {
  const template = templates.get(promotion.ProTemplateID);
  if (template === undefined) return undefined;
  try {
    return programs.concernOf(template, promotion.ProJsonData);
  } catch (error) {
    if (error instanceof ProgramError) return undefined;
    throw error;
  }
}
