/**
 * The promotions that a voucher earns, part by part:
 *
 *   const earned = await calculatePromotion(app, voucher, promotions);
 *   if (!earned.ok) return core.showMessage(earned.message, earned.params);
 *   if (earned.promotions.Invoice?.length) …       // they are on the voucher: `voucher.promotions`
 *
 * Whatever fails, no promotion is left on the lines.
 */
import type { App } from '../../../app.ts';
import { normalUnits } from '../../../core/utils/units.ts';
import type { CustomerPromotions, PromotionConfig } from '../../promotions/CustomerPromotions.ts';
import {
  type EarnedPromotion,
  outputsOf,
  type PromotionOutput,
  ProType,
} from '../../promotions/engine/EarnedPromotion.ts';
import type { Promised } from '../../promotions/promised.ts';
import type { PricedPart } from '../kinds.ts';
import type { Line } from '../lines.ts';
import type { Voucher } from '../Voucher.ts';
import type { Promotions } from './promoted.ts';
import { runsOf } from './runs.ts';
import { withinPrices } from './withinPrices.ts';

export interface Calculation extends Pick<PromotionConfig, 'ignoredSkipPromotion' | 'isPointOfSale'> {
  /** What the order or the quotation that the voucher is made from has promised. */
  promised?: Promised | undefined;
  /** Offers items that are given and that nobody has looked for, where the catalogue is too large to be held. */
  offer?: (itemIds: number[]) => Promise<unknown>;
}

export type Calculated =
  { ok: true; promotions: Promotions } | { ok: false; message: string; params: readonly unknown[] };

export async function calculatePromotion(
  app: App,
  voucher: Voucher,
  promotions: CustomerPromotions,
  { promised, offer, ...options }: Calculation = {},
): Promise<Calculated> {
  // What was earned before has no part in it.
  voucher.earn(undefined);
  const calculated: Partial<Record<PricedPart, readonly EarnedPromotion[]>> = {};
  for (const { part, config, settle } of runsOf(app, voucher, promised)) {
    const earned = voucher.kind.hasPlainPromotions
      ? await promotions.execPromotionOld(config)
      : await promotions.execPromotion({ ...options, ...config });
    if (!earned.ok) return earned;
    const settled = settle ? settle(earned.promotions) : earned.promotions;
    await offer?.(outputsOf(settled).flatMap(({ output }) => output.flatMap(({ Items }) => Items)));
    for (const promotion of settled) {
      const message = problemWith(promotion, part, voucher, promotions);
      if (message) return { ok: false, message, params: [app.core.lan(promotion.proData, 'ProDesc')] };
    }
    calculated[part] = withinPrices(settled, part, voucher);
  }
  voucher.earn(calculated);
  return { ok: true, promotions: calculated };
}

/**
 * Why a promotion cannot be given on this voucher. Of a choice only the items that are on the voucher are left; a discount is
 * taken off those that the customer buys.
 */
function problemWith(
  promotion: EarnedPromotion,
  part: PricedPart,
  voucher: Voucher,
  { programmes }: CustomerPromotions,
): string | undefined {
  for (const output of promotion.ProOutputList) {
    if (!output.isChoice) continue;
    output.promotionItemList = output.promotionItemList.filter(({ ItemID }) => {
      const line = voucher.line(ItemID);
      return line && (output.ProQty > 0 || line[part].ItemQty > 0);
    });
    const isGiven = output.ProChecked && (output.ProQty > 0 || output.ProDiscount > 0);
    if (isGiven && output.promotionItemList.length === 0) return 'PromotionItemNotDefined';
  }
  for (const output of outputsOf([promotion])) {
    // Points are taken back from former members too.
    const isMember = (programme: number) => part === 'Return' || programmes.has(programme);
    const isKnown = output.promotionItemList.every(({ ItemID, LoyaltyProgramID }) =>
      output.ProType === ProType.Points ? isMember(LoyaltyProgramID) : voucher.line(ItemID),
    );
    if (part !== 'Order' && !canBeGiven(output, voucher)) return 'ProbleminPromotionDefinition';
    if (part !== 'Return' && !isPaidFor(output, part, voucher)) return 'ProbleminPromotionDefinition';
    if (!isKnown) return 'PromotionItemNotDefined';
  }
  return undefined;
}

/** What is sold by weight is not given away, nor is any item in a unit that it does not have. */
function canBeGiven({ output, ProQty, promotionItemList }: PromotionOutput, voucher: Voucher): boolean {
  const lines = promotionItemList.flatMap(({ ItemID }) => voucher.line(ItemID) ?? []);
  if (ProQty > 0 && lines.some(({ IsCWItem }) => IsCWItem)) return false;
  const unit = promotionItemList.length === 1 ? output[0]?.OutputPackingUnit : null;
  return !unit || lines.every((line) => hasUnit(line, unit));
}

/** A discount is taken off what the customer buys. */
const isPaidFor = ({ promotionItemList }: PromotionOutput, part: PricedPart, voucher: Voucher): boolean =>
  promotionItemList.every(({ ItemID, ItemDiscount }) => {
    const line = ItemDiscount > 0 ? voucher.line(ItemID) : undefined;
    return !line || line[part].ItemQty > 0;
  });

const hasUnit = (line: Line, unit: number): boolean => {
  const { count, ids } = normalUnits(line);
  return ids.slice(0, count).includes(unit);
};
