/** What was decided for an order when it was saved counts on when it is changed: what a supervisor has allowed, and which promotions it gives. */
import { exact } from '../../../core/utils/numbers.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type { ACReason, ACTransaction } from '../../../data/tables/accessCards.ts';
import type { Approval } from '../../../ui/access-card/Approvals.ts';
import { discountFigures, voucherDiscount } from '../../model/entries/discountRules.ts';
import { lineFigures } from '../../model/entries/lineEntry.ts';
import { type PartEntries, untouched } from '../../model/lines.ts';
import { calculatePromotion } from '../../model/promotions/calculatePromotion.ts';
import { PRICES, startPrices } from '../../model/unitPrices.ts';
import type { OutputChoice, OutputItem, PromotionOutput } from '../../promotions/engine/EarnedPromotion.ts';
import type { StoredOutput, StoredPoints } from '../../promotions/engine/promotion.ts';
import { PICKED } from '../promotions/promotionPicks.ts';
import { promotionsOf } from '../promotions/promotionsOf.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

// What a supervisor has allowed -----------------------------------------------------------------------------------

type Allowed = ACTransaction & Pick<ACReason, 'ACUserID' | 'IsOnline'>;

const ALLOWED = sql<Allowed, [type: number, number: string]>`
  SELECT DISTINCT o.*, r.ACUserID, r.IsOnline FROM bfruACReason r JOIN bfrdACTransaction o ON o.ACTransID = r.ACTransID
  WHERE r.ACReasonTransType = ? AND r.ACReasonTransNumber = ? AND r.IsUsingAC = 1`;

export function readAllowed(tx: Transaction, type: number, number: string): Promise<Allowed[]> {
  return tx.getData(ALLOWED, type, number);
}

/** The values of a line that each operation of a supervisor allows to be changed. */
const changedFields: Readonly<Record<string, readonly (keyof PartEntries)[]>> = {
  CHNGITMPRICE: PRICES,
  EXDITMPRCMINMAX: PRICES,
  CHNGITMDISCOUNT: ['ItemDiscountPer'],
  CHNGCSHDISCOUNT: ['CashDiscountPer'],
  CHNITMCHARGE: ['ExtrachargePer'],
  CHNITMTAX: ['ItemTaxPer'],
  BONUSQTY: ['BonusQty', 'ItemBonusCWQty'],
};

/** Called once the order is filled again: an approval holds for as much as was saved. */
export function recallApprovals(
  { app, asker: { approvals }, voucher }: VoucherScreen,
  allowed: readonly Allowed[],
): void {
  const { CustomerID: ACCustomField3 } = voucher.terms;
  for (const one of allowed) {
    const approval = approvalOf(one);
    if (one.ACTransCode === 'CHNGINVDISCOUNT') {
      const { amount, rate } = voucherDiscount(voucher, 'Order');
      const covers = { ...discountFigures('Order', rate, false), ...discountFigures('Order', amount, true) };
      approvals.add(approval, undefined, { covers, ACCustomField3 });
    }
    const fields = changedFields[one.ACTransCode] ?? [];
    for (const line of voucher.filled) {
      const start = { ...untouched, ...startPrices(line, 'Order', voucher.terms) };
      if (fields.every((field) => line.Order[field] === start[field])) continue;
      const values = Object.fromEntries(fields.map((field) => [field, line.Order[field]]));
      const covers = lineFigures({ app, line, part: 'Order', voucher }, values);
      approvals.add(approval, line.ItemID, { covers, ACCustomField3 });
    }
  }
}

function approvalOf({ ACUserID, IsOnline, TransACKey, ...operation }: Allowed): Approval {
  return {
    IsUsingAC: 1,
    ACMessage: operation.ACTransCode,
    ACTransRecord: operation,
    ACCode: String(ACUserID ?? ''),
    ACRecord: { ACID: 0, ACBarcode: '' },
    UserID: ACUserID,
    IsOnline,
    ReasonList: [],
    CustomReason: '',
    isSaved: true,
  };
}

// What its promotions give ----------------------------------------------------------------------------------------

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

/**
 * The order gives what the salesman had decided, as long as it earns the same: which goods, how much of them, and nothing that the customer did
 * not want.
 */
export async function recallChoices(screen: VoucherScreen, before: GivenBefore): Promise<void> {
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

function givenBy({ outputs, points }: GivenBefore): Given[] {
  return [
    ...outputs.map(({ BatchID, ItemID, ProID, TotalBonusQty, TotalDiscountVal }) => ({
      ProID,
      ItemID,
      BatchID: BatchID ?? 0,
      LoyaltyProgramID: 0,
      ItemQty: TotalBonusQty,
      ItemDiscount: TotalDiscountVal,
    })),
    ...points.map(({ LoyaltyProgramID, PointQty, ProID }) => ({
      ProID,
      ItemID: 0,
      BatchID: 0,
      LoyaltyProgramID,
      ItemQty: PointQty,
      ItemDiscount: 0,
    })),
  ];
}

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
