/** How a voucher is paid: `voucherPayment(voucher).InvoicePaymentVal`. Computed from what was entered, like all of its values. */
import {
  type CashRule,
  ownCash,
  type Payment,
  type PaymentTerms,
  paymentOf,
} from '../../ui/payment/paymentOf.ts';
import { type Settlement, settleRefund } from '../../ui/payment/settlement.ts';
import { GiftMode } from './header.ts';
import type { Voucher } from './Voucher.ts';

/** What the customer pays for what he buys. What he gives back with it is taken off, but not what he only asks to give back. */
export function dueOf({ kind, totals }: Voucher): number {
  if (kind.isGiftDelivery) return 0;
  if (kind.isReturnRequest) return totals.InvoiceItemTotalVal;
  return Math.max(0, Math.min(totals.InvoiceItemTotalVal, totals.TotaLValue));
}

/** What becomes of the value of goods that came back; nothing where the company settles that itself. */
export function settlementOf({ kind, rfi, settlesBy, terms, totals }: Voucher): Settlement | undefined {
  if (!settlesBy || kind.isReturnRequest || totals.ReturnTotalQty === 0) return undefined;
  const { toMoney } = terms;
  return settleRefund(-totals.TotaLValue, { ...settlesBy, sold: rfi?.InvoiceHeader, toMoney });
}

/** A cash invoice that nothing is paid for yet. Goods that came back may have paid for it already. */
export const isPaidLater = (voucher: Voucher): boolean =>
  voucher.header.invoiceType === 'cashInvoice' && voucher.header.UnpaidInvoice === 1 && dueOf(voucher) > 0;

/** What he is let off as he pays. Who is paid, or pays later, is let off nothing. */
export const allowanceOf = (voucher: Voucher): number =>
  settlementOf(voucher) || isPaidLater(voucher) ? 0 : voucher.header.InvoiceCustomAllowance;

const ALL_IN_CASH: CashRule = { isTaken: true, isFilled: true, givesWay: true };

/** At a counter a sale is paid on the spot: what is not paid otherwise is cash, whatever is proposed on the road. */
function cashRuleAt({ header, kind, terms }: Voucher): CashRule {
  const rule = terms.cashRuleOf(header);
  const isPaidHere = kind.isPointOfSale && header.invoiceType === 'cashInvoice' && rule.isTaken;
  return isPaidHere ? ALL_IN_CASH : rule;
}

const giftsOf = ({ terms, totals }: Voucher): number =>
  terms.toMoney(totals.InvoiceItemQtyPriceVal + totals.InvoiceItemTotalVal);

export function paymentTerms(voucher: Voucher): PaymentTerms {
  const { header, terms, totals } = voucher;
  const costsPoints = terms.giftsCostPoints || header.SelectedGiftModeID === GiftMode.forPoints;
  const isInPoints = voucher.kind.isGiftIssue && costsPoints;
  const settlement = settlementOf(voucher);
  return {
    InvoiceTotalVal: settlement ? settlement.toPayOut : dueOf(voucher),
    InvoiceCustomAllowance: allowanceOf(voucher),
    CurrencyID: terms.CurrencyID,
    cash: header.payments && !settlement ? cashRuleAt(voucher) : ALL_IN_CASH,
    // Gifts may be paid with points, as if they were bought. Else these may have earned a discount.
    pointsSpent: isInPoints ? giftsOf(voucher) : totals.InvoiceLoyaltyDiscountVal,
    toMoney: terms.toMoney,
  };
}

export function voucherPayment(voucher: Voucher): Payment {
  const { header, terms } = voucher;
  const isForCash = header.invoiceType === 'cashInvoice' || settlementOf(voucher) !== undefined;
  const untold = isForCash ? [ownCash(terms)] : [];
  return paymentOf(isPaidLater(voucher) ? [] : (header.payments ?? untold), paymentTerms(voucher));
}

/** What the customer owes when the voucher is saved. */
export const debtOf = (voucher: Voucher): number =>
  settlementOf(voucher) ? 0 : voucherPayment(voucher).unpaid;
