/**
 * An order that is changed gives what the salesman had decided, as long as it earns the same: which goods, how much of them, and
 * nothing that the customer did not want.
 */
import { exact } from '../../../core/utils/numbers.ts';
import { calculatePromotion } from '../../model/promotions/calculatePromotion.ts';
import type { OutputChoice, OutputItem, PromotionOutput } from '../../promotions/engine/EarnedPromotion.ts';
import type { StoredOutput, StoredPoints } from '../../promotions/engine/promotion.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { PICKED } from './groups.ts';
import { promotionsOf } from './known.ts';

/** What an order has given by promotions. */
export interface GivenBefore {
  date: string;
  outputs: readonly StoredOutput[];
  points: readonly StoredPoints[];
}

interface Given extends Pick<OutputItem, 'ItemID' | 'BatchID' | 'LoyaltyProgramID'> {
  ProID: number;
  ItemQty: number;
  ItemDiscount: number;
}

export async function recallChoices(screen: InvoiceController, before: GivenBefore): Promise<void> {
  const { app, voucher } = screen;
  if (!voucher.kind.hasPromotions || voucher.filled.length === 0) return;
  const left = givenBy(before);
  const promotions = await promotionsOf(screen);
  const isGiven = ({ ProID }: { ProID: number }) => left.some((one) => one.ProID === ProID);
  const alternatives = promotions.promotionGroupData
    .filter(({ PromotionGroupModeID }) => PromotionGroupModeID === PICKED)
    .map(({ ProID }) => ({ ProID }));
  voucher.change({
    selectedManualPromotion: alternatives.filter(isGiven),
    ignoredManualPromotion: alternatives.filter((one) => !isGiven(one)),
  });
  const earned = await calculatePromotion(app, voucher, promotions);
  // What is wrong he hears on the way to the summary, where all is calculated once more.
  if (!earned.ok) return;
  // Of what began since then nothing was decided.
  const known = earned.promotions.Order?.filter(
    ({ proData: { ProActiveFromDate = '' } }) => ProActiveFromDate <= before.date,
  );
  for (const output of known?.flatMap(({ ProOutputList }) => ProOutputList) ?? []) {
    voucher.choose(output, chosenOf(output, left));
  }
  voucher.recall(voucher.kept.choices);
}

const givenBy = ({ outputs, points }: GivenBefore): Given[] => [
  ...outputs.map(({ BatchID, ItemID, ProID, TotalBonusQty, TotalDiscountVal }) => ({
    ...{ ProID, ItemID, BatchID: BatchID ?? 0, LoyaltyProgramID: 0 },
    ...{ ItemQty: TotalBonusQty, ItemDiscount: TotalDiscountVal },
  })),
  ...points.map(({ LoyaltyProgramID, PointQty, ProID }) => ({
    ...{ ProID, ItemID: 0, BatchID: 0, LoyaltyProgramID, ItemQty: PointQty, ItemDiscount: 0 },
  })),
];

/** Several outputs of a promotion may be about one item: each takes its share of what was given. */
function chosenOf(output: PromotionOutput, left: Given[]): Partial<OutputChoice> {
  const { ProAllowDecreaseOutput, ProAllowDisablePromotion, ProID } = output.parentData.proData;
  const rest = { ItemQty: output.ProQty, ItemDiscount: output.ProDiscount };
  const promotionItemList = output.promotionItemList.map((item) => {
    const given = left.find(
      (one) =>
        one.ProID === ProID &&
        one.ItemID === item.ItemID &&
        one.BatchID === item.BatchID &&
        one.LoyaltyProgramID === item.LoyaltyProgramID,
    );
    const ItemQty = Math.min(given?.ItemQty ?? 0, item.ProQty ?? rest.ItemQty);
    const ItemDiscount = Math.min(given?.ItemDiscount ?? 0, item.ProDiscount ?? rest.ItemDiscount);
    for (const one of given ? [given, rest] : []) {
      one.ItemQty = exact(one.ItemQty - ItemQty);
      one.ItemDiscount = exact(one.ItemDiscount - ItemDiscount);
    }
    return { ...item, ItemQty, ItemDiscount };
  });
  const isRefused = promotionItemList.every(({ ItemDiscount, ItemQty }) => ItemQty + ItemDiscount === 0);
  if (isRefused && ProAllowDisablePromotion) return { ProChecked: false };
  if (!output.isChoice && !ProAllowDecreaseOutput) return { ProChecked: true };
  const required = {
    RequiredProQty: exact(output.ProQty - rest.ItemQty),
    RequiredProDiscount: exact(output.ProDiscount - rest.ItemDiscount),
  };
  return { ProChecked: true, promotionItemList, ...(ProAllowDecreaseOutput && required) };
}
