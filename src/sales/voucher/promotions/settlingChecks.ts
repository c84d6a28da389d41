/** What has to be in order before a page of promotions is left for the next one. */
import { sumOf } from '../../../base/arrays.ts';
import type { Check, Objection } from '../../../ui/asking/agree.ts';
import { stockText } from '../../model/entries/quantityChecks.ts';
import type { Line } from '../../model/lines.ts';
import { sellsOnline } from '../../model/onlineSales.ts';
import { returnableQty } from '../../model/returns/soldBefore.ts';
import { isRequested } from '../../model/sources/customerRequests.ts';
import { isLocked, mayBeInPart } from '../../model/sources/orderDelivery.ts';
import type { Voucher } from '../../model/Voucher.ts';
import { isOverVan } from '../../model/vanLimits.ts';
import type { PricedPart } from '../../model/voucherKinds.ts';
import {
  completionOf,
  type EarnedPromotion,
  outputsOf,
  type PromotionOutput,
} from '../../promotions/engine/EarnedPromotion.ts';
import { isStillThere } from '../stock/onlineStock.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

export interface Settling {
  screen: VoucherScreen;
  earned: readonly EarnedPromotion[];
  /** The user knows that the customer pays the full price, and gets a credit note. */
  isCreditConfirmed?: boolean;
  /** The warehouse has told that it still has the goods. */
  isInWarehouse?: boolean;
}
export type SettlingCheck = Check<Settling>;

/** The customer pays an order later, and there is no invoice yet that a credit note could refer to. */
const isNotCredited: SettlingCheck = ({ earned }) =>
  outputsOf(earned).some(({ parentData }) => parentData.proData.ProApplyDiscountAsCreditNote)
    ? { message: 'cannotApply' }
    : undefined;

const isFilled: SettlingCheck = ({ earned, screen }) => {
  const { unfilled } = completionOf(earned);
  return unfilled && { message: 'PromotionMustFilled', params: [screen.lan(unfilled.proData, 'ProDesc')] };
};

/** Lines of which the van has too little: what is sold and what is given leave the same van. */
const overVan = ({ voucher }: VoucherScreen): Line[] =>
  voucher.filled.filter((line) => line.InvoiceProQty > 0 && isOverVan(line));

/** Whether no less can be sold, since it was ordered or requested. */
const isSoldAsAsked = (voucher: Voucher): boolean => isLocked(voucher) || isRequested(voucher);

const mayGiveLess = ({ app, voucher }: VoucherScreen): boolean =>
  !voucher.delivery || mayBeInPart(app, voucher.delivery.order);

/**
 * Whether the van has too little of what a promotion gives, and no less can be sold. Then less may be given than was earned, whatever the
 * promotion says: else the sale would come to nothing.
 */
export function isTooMuchForVan(screen: VoucherScreen, output: PromotionOutput): boolean {
  const { voucher } = screen;
  if (!isSoldAsAsked(voucher) || !mayGiveLess(screen)) return false;
  const leftOf = (ItemID: number): number => {
    const line = voucher.line(ItemID);
    if (!line || line.ItemIsService) return Number.POSITIVE_INFINITY;
    return Math.max(0, line.VanQty - line.InvoiceItemQty - line.InvoiceBonusQty);
  };
  const items = output.promotionItemList;
  return output.isChoice
    ? sumOf(items, ({ ItemID }) => leftOf(ItemID)) < output.ProQty
    : items.some(({ ItemID, ProQty = 0 }) => ProQty > leftOf(ItemID));
}

/** What is sold online is still in the warehouse: others sell from there too. */
const isInWarehouse: SettlingCheck = (settling) => {
  const { screen } = settling;
  if (!sellsOnline(screen.voucher) || settling.isInWarehouse) return undefined;
  return {
    message: 'overOnlineStock',
    fetch: async () => {
      settling.isInWarehouse = await isStillThere(screen);
      return settling.isInWarehouse;
    },
  };
};

const isInVan: SettlingCheck = ({ screen }): Objection | undefined => {
  const lines = overVan(screen);
  if (lines.length === 0 || screen.voucher.terms.counter?.sellsBelowZero) return undefined;
  if (screen.voucher.terms.AllowOnlineInvoice) {
    const there = lines.map(
      (line) => `${screen.lan(line, 'ItemName')} ${stockText(screen.app, line, line.VanQty)}`,
    );
    return { message: 'QtyOverOnlineWHQty', params: [screen.utils.series(there)] };
  }
  const message = 'exceedAvailableQtyStockTplMessage';
  const names = screen.utils.series(lines.map((line) => screen.lan(line, 'ItemName')));
  if (isSoldAsAsked(screen.voucher)) {
    return {
      message: mayGiveLess(screen) ? 'PromisedNotInVan' : 'OrderDeliveryQtyNotAvailable',
      params: [names],
    };
  }
  return {
    message,
    fetch: async () => {
      if (await screen.core.showConfirmMessage(message, [names])) await sellLess(screen, lines[0]!);
      return false;
    },
  };
};

/** Back to the items. Once another quantity is entered, the promotions are calculated anew. */
async function sellLess(screen: VoucherScreen, line: Line): Promise<void> {
  screen.voucher.earn(undefined);
  await screen.lead('items');
  await screen.keypad.show(line);
}

export const isComplete: SettlingCheck = ({ earned }) =>
  completionOf(earned).isComplete ? undefined : { message: 'PromotionNotCompleted', isQuestion: true };

/** The user knows of a credit note. Whoever gives less than was earned has confirmed enough already. */
const isCreditConfirmed: SettlingCheck = (settling) => {
  const { earned, screen } = settling;
  const { totals } = screen.voucher;
  if (settling.isCreditConfirmed || totals.InvoiceCNDiscount === 0 || !completionOf(earned).isComplete) {
    return undefined;
  }
  return {
    message: 'Loading',
    fetch: async () => {
      const answer = await screen.core.addPanelModal('sales-creditnotediscount', { totalItems: totals });
      settling.isCreditConfirmed = answer === true;
      return settling.isCreditConfirmed;
    },
  };
};

/** At a counter a discount comes back with all goods that it was given on: else some would have to be paid for once more. */
const hasDiscountedGoods: SettlingCheck = ({ earned, screen: { core, utils, voucher } }) => {
  if (!voucher.kind.isPointOfSale || !voucher.rfi) return undefined;
  const discounted = outputsOf(earned)
    .flatMap(({ promotionItemList }) => promotionItemList)
    .filter(({ ItemDiscount }) => ItemDiscount > 0);
  const missing = new Set(discounted.flatMap(({ ItemID }) => voucher.line(ItemID) ?? []));
  const names = [...missing]
    .filter(({ ReturnTotalQty, rfi }) => ReturnTotalQty === 0 && rfi && returnableQty(rfi) > 0)
    .map((line) => core.lan(line, 'ItemName'));
  return names.length > 0
    ? { message: 'TotalInvoiceLessThanZero', params: [utils.series(names)] }
    : undefined;
};

export const settlingChecks: Record<PricedPart, readonly SettlingCheck[]> = {
  Order: [isNotCredited, isFilled, isComplete],
  Invoice: [isFilled, isInWarehouse, isInVan, isComplete, isCreditConfirmed],
  Return: [isFilled, hasDiscountedGoods, isComplete],
};
