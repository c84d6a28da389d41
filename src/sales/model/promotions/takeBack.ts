/**
 * When goods come back from an invoice, so does what they had earned: free goods, discounts and points, as far as the goods that
 * the customer keeps do not earn them any more.
 */
import { sumOf } from '../../../base/arrays.ts';
import { exact } from '../../../core/utils/numbers.ts';
import type { EarlierLine } from '../../../data/tables/earlierInvoices.ts';
import { EarnedPromotion, PromotionOutput, ProType } from '../../promotions/engine/EarnedPromotion.ts';
import type { BasketItem, Promotion, StoredOutput } from '../../promotions/engine/promotion.ts';
import { isSame, itemOf, NO_ENTRY, ONCE, storedGoods, storedPoints } from '../../promotions/stored.ts';
import type { Line } from '../lines.ts';
import type { ReferencedInvoice } from '../returns/earlierInvoice.ts';
import type { Voucher } from '../Voucher.ts';
import { basketItem } from './basket.ts';

/** What the customer keeps of an invoice when the lines of the voucher have come back. */
export function keptOf(invoice: readonly EarlierLine[], voucher: Voucher): BasketItem[] {
  const { toMoney } = voucher.terms;
  const items = new Map<Line, EarlierLine[]>();
  for (const row of invoice) {
    const line = voucher.line(row.ItemID);
    if (line) items.set(line, [...(items.get(line) ?? []), row]);
  }
  return [...items].flatMap(([line, rows]) => {
    const sum = (amount: (row: EarlierLine) => number) => sumOf(rows, amount);
    const { Return } = line;
    const ItemQty = sum((row) => row.InvoiceItemQty) - Return.ItemQty;
    if (ItemQty <= 0) return [];
    return basketItem(line, {
      ItemQty,
      ItemQtyPriceVal: toMoney(sum((row) => row.InvoiceItemQtyPriceVal) - Return.ItemQtyPriceVal),
      ItemDiscountVal: toMoney(
        sum((row) => row.InvoiceCashDiscountVal + row.InvoiceItemDiscountVal) -
          (Return.CashDiscountVal + Return.ItemDiscountVal),
      ),
      ItemTaxVal: toMoney(sum((row) => row.InvoiceItemTaxVal) - Return.ItemTaxVal),
      ItemTaxPer: rows[0]!.InvoiceItemTaxPer,
    });
  });
}

/** What the invoice gave beyond what the goods that are kept still earn. Of a discount they keep no more than they cost. */
export function takenBack(
  earned: readonly EarnedPromotion[],
  invoice: ReferencedInvoice,
  kept: readonly BasketItem[],
  toMoney: (value: number) => number,
): EarnedPromotion[] {
  const costs = new Map(
    kept.map((item) => [item.ItemId, exact(item.ItemQtyPriceVal - item.ItemDiscountVal)]),
  );
  return (invoice.InvoicePromotionDefinition ?? []).flatMap((definition) => {
    const still = earned.find(({ proData }) => proData.ProID === definition.ProID);
    const outputs = [
      // What was paid back by a credit note is settled by one.
      ...(definition.ProApplyDiscountAsCreditNote
        ? []
        : goodsBack(definition, still, invoice, costs, toMoney)),
      ...pointsBack(definition, still, invoice),
    ];
    return outputs.length > 0
      ? new EarnedPromotion({ ...definition, ProAllowDisablePromotion: 0 }, outputs)
      : [];
  });
}

function goodsBack(
  { ProID }: Promotion,
  still: EarnedPromotion | undefined,
  { InvoicePromotionOutput = [] }: ReferencedInvoice,
  costs: Map<number, number>,
  toMoney: (value: number) => number,
): PromotionOutput[] {
  const given = InvoicePromotionOutput.filter((stored) => stored.ProID === ProID).map((stored) => ({
    ...stored,
  }));
  const back: PromotionOutput[] = [];
  /** So much of its discount stays with the item, if it costs as much. */
  const keep = (stored: StoredOutput, earned: number): number => {
    const cost = costs.get(stored.ItemID) ?? 0;
    const discount = Math.min(earned, cost, Math.max(0, stored.TotalDiscountVal));
    costs.set(stored.ItemID, exact(cost - discount));
    stored.TotalDiscountVal = toMoney(stored.TotalDiscountVal - discount);
    return discount;
  };
  const kept = still?.ProOutputList.filter(({ ProType: type }) => type !== ProType.Points) ?? [];
  for (const output of kept.filter(({ isChoice }) => isChoice)) {
    const chosen = given.filter((stored) => output.promotionItemList.some((item) => isSame(stored, item)));
    const quantity = sumOf(chosen, ({ TotalBonusQty }) => TotalBonusQty) - output.ProQty;
    if (chosen.length > 1 && quantity > 0) back.push(choiceBack(output.ProType, chosen, quantity));
    // Of a single item it is clear which one comes back.
    for (const stored of chosen) stored.TotalBonusQty = chosen.length === 1 ? quantity : 0;
    // What is earned still may have come off any of them.
    let left = output.earnedDiscount;
    for (const stored of chosen) left = exact(left - keep(stored, left));
  }
  for (const item of kept.filter(({ isChoice }) => !isChoice).flatMap((output) => output.promotionItemList)) {
    const stored = given.find((one) => isSame(one, item));
    if (!stored) continue;
    stored.TotalBonusQty -= item.ItemQty;
    keep(stored, item.ItemDiscount);
  }
  const rest = given
    .map((stored) => ({
      ...stored,
      TotalBonusQty: Math.max(0, stored.TotalBonusQty),
      TotalDiscountVal: Math.max(0, stored.TotalDiscountVal),
    }))
    .filter(({ TotalBonusQty, TotalDiscountVal }) => TotalBonusQty > 0 || TotalDiscountVal > 0);
  return rest.length > 0 ? [storedGoods(rest), ...back] : back;
}

const choiceBack = (type: ProType, chosen: readonly StoredOutput[], Quantity: number): PromotionOutput =>
  new PromotionOutput(
    type,
    [
      {
        ...NO_ENTRY,
        Items: chosen.map(({ ItemID }) => ItemID),
        Quantity,
        ExistItems: chosen.map((stored) => ({ ...stored })),
      },
    ],
    chosen.map((stored) => ({ ...itemOf(stored), ItemQty: 0, ItemDiscount: 0 })),
    ONCE,
  );

function pointsBack(
  { ProID }: Promotion,
  still: EarnedPromotion | undefined,
  { InvoiceLoyaltyPointPromotionOutput = [] }: ReferencedInvoice,
): PromotionOutput[] {
  const back = new Map<number, number>();
  for (const { LoyaltyProgramID, PointQty, ...stored } of InvoiceLoyaltyPointPromotionOutput) {
    if (stored.ProID !== ProID || stored.AccumulatedPeriodID) continue;
    back.set(LoyaltyProgramID, (back.get(LoyaltyProgramID) ?? 0) + PointQty);
  }
  for (const { LoyaltyProgramID, ItemQty } of still?.ProOutputList.flatMap((one) => one.promotionItemList) ??
    []) {
    const points = back.get(LoyaltyProgramID);
    if (points !== undefined) back.set(LoyaltyProgramID, points - ItemQty);
  }
  const lost = [...back].filter(([, points]) => points > 0);
  return lost.length > 0
    ? [storedPoints(lost.map(([LoyaltyProgramID, PointQty]) => ({ LoyaltyProgramID, PointQty })))]
    : [];
}
