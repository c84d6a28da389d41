/** What a collection has to be before it counts. */
import { sumOf } from '../../base/arrays.ts';
import type { Check } from '../../ui/asking/agree.ts';
import { CASH, paymentForms } from '../../ui/payment/paymentKinds.ts';
import { onlinePayments } from '../../ui/payment/paymentOf.ts';
import { type Collection, nameOf } from './Collection.ts';
import { isFilled } from './promotions/offers.ts';
import './promotions/texts.ts';

interface Facts {
  collection: Collection;
}

const isChosen: Check<Facts> = ({ collection }) =>
  collection.ticked.length > 0 ? undefined : { message: 'selectInvoice' };

const hasReference: Check<Facts> = ({ collection: { app, entered } }) =>
  app.tolka.getSetting('CollectionCheckRefNo', 0) === 1 && !entered.ReceiptRefNumber
    ? { message: 'EmptyRefNumber' }
    : undefined;

const NEVER_MIXED = 0;

/** The company may have changed its mind since the payments were entered. */
const isOneKind: Check<Facts> = ({ collection: { app, payment } }) => {
  const counted = payment.lines.filter(({ Checked, Value }) => Checked === 1 && Value > 0);
  const kinds = new Set(counted.map(({ PaymentTypeID }) => PaymentTypeID));
  return app.tolka.getSetting('AllowMixPaymentType', 1) === NEVER_MIXED && kinds.size > 1
    ? { message: 'MixPaymentTypeNotAllowed' }
    : undefined;
};

const isWorthSomething: Check<Facts> = ({ collection: { receipt } }) =>
  receipt.ReceiptTotalVal > 0 ? undefined : { message: 'TotalRecieptLessThanZero' };

const isPaid: Check<Facts> = ({ collection: { payment } }) =>
  payment.InvoicePaymentVal > 0 ? undefined : { message: 'TotalPaymentLessThanZero' };

/** A promotion takes no more off an invoice than is left of it. */
export const isDiscountSmall: Check<Facts> = ({ collection: { app, ticked } }) => {
  const over = ticked.find(({ promotionDiscount, RemainingVal }) => promotionDiscount > RemainingVal);
  return (
    over && {
      message: 'InvoiceDiscountOverRemaining',
      params: [over.InvoiceNumber, app.utils.moneyText(over.RemainingVal)],
    }
  );
};

/** New data may have brought other promotions since he chose. */
const isRewardChosen: Check<Facts> = ({ collection: { app, taken } }) => {
  const open = taken.find((one) => one.choice.CheckedBonus && !isFilled(one));
  return open && { message: 'SelectPromotion', params: [app.core.lan(open.offer, 'ProDesc')] };
};

/** Where the money is used up before an invoice, its promotions are for another day. */
const isRewardPaid: Check<Facts> = ({ collection: { rewards, taken } }) => {
  const unpaid = taken.find(({ offer }) => !rewards.some((reward) => nameOf(reward) === nameOf(offer)));
  return unpaid && { message: 'PromotionsStay', params: [unpaid.offer.InvoiceNumber], isQuestion: true };
};

/** Of two, one could fail after the other had charged the customer. */
const isChargedOnce: Check<Facts> = ({ collection: { payment } }) =>
  onlinePayments(payment).length > 1 ? { message: 'OneOnlinePaymentOnly' } : undefined;

const NO_LIMIT = -1;

const isAllowanceSmall: Check<Facts> = ({ collection: { app, entered, terms } }) => {
  const most = app.tolka.getSetting('MaxAllowancePerReceipt', NO_LIMIT);
  // Fewer invoices may be chosen since it was typed.
  if (entered.InvoiceCustomAllowance > terms.InvoiceTotalVal)
    return { message: 'ExceedTotalSelectedInvoices', params: [app.utils.moneyText(terms.InvoiceTotalVal)] };
  return most !== NO_LIMIT && entered.InvoiceCustomAllowance > most
    ? { message: 'CustomAllowanceOverMax', params: [app.utils.moneyText(most)] }
    : undefined;
};

/** The value of `AllowExtraPaymentWhileCollection` with which the customer may pay more than he owes: the rest is kept for him. */
const KEEPS_MORE = 1;

const isNotTooMuch: Check<Facts> = ({ collection: { app, receipt } }) =>
  receipt.excess > 0 && app.tolka.getSetting('AllowExtraPaymentWhileCollection', 0) !== KEEPS_MORE
    ? { message: 'TotalPaymentOverTotalReceipt', params: [app.utils.moneyText(receipt.excess)] }
    : undefined;

/** More money than he owes may be there. But points, and what is taken of him by a gateway or of what he has paid in advance, pay debts alone. */
const isTakenForDebts: Check<Facts> = ({ collection: { app, payment, pointsValue, toMoney } }) => {
  const { InvoicePaymentVal, lines, toPay } = payment;
  const taken = sumOf(lines, ({ attempt, Checked, PaymentTypeID, Value }) =>
    attempt || isMoney(PaymentTypeID) ? 0 : Checked * Value,
  );
  const restForPoints = Math.max(0, toMoney(toPay - InvoicePaymentVal + pointsValue));
  const most = pointsValue > restForPoints ? restForPoints : toPay;
  return pointsValue > restForPoints || toMoney(taken) > toPay
    ? { message: 'ExceedTotalSelectedInvoices', params: [app.utils.moneyText(most)] }
    : undefined;
};
const isMoney = (type: number): boolean => type === CASH || paymentForms[type]?.hasLines === true;

/** So much of a receipt the salesman may forgive by himself. */
export const isAllowanceApproved: Check<Facts> = ({ collection }) => {
  const { app, customer, entered, payment, receipt } = collection;
  const { InvoiceCustomAllowance: allowance } = entered;
  const most = app.tolka.getCustomerSetting('MaxAllowancePercentagePerReceipt', customer.CustomerID, 0);
  const part = allowance / receipt.ReceiptTotalVal;
  if (allowance === 0 || part <= most) return undefined;
  const maxAllowedValue = collection.toMoney((most * payment.InvoicePaymentVal) / (1 - most));
  const details = {
    receiptTotalValue: receipt.ReceiptTotalVal,
    customAllowanceValue: allowance,
    allowancePercent: app.utils.percentText(part),
    maxAllowancePercentagePerReceipt: app.utils.percentText(most),
    maxAllowedValue,
    difference: collection.toMoney(allowance - maxAllowedValue),
  };
  return {
    message: 'Allow exceed max allowance percentage per receipt',
    params: [app.utils.moneyText(allowance)],
    approval: 'EXDMAXCSTMRALL',
    covers: { allowance, part },
    details: { ACCustomField3: customer.CustomerID, ACCustomField9: JSON.stringify(details) },
  };
};

/** What the receipt settles is what was paid and forgiven, to the cent: whatever goes wrong here, it is not saved. */
const isWhole: Check<Facts> = ({ collection: { app, receipt, toMoney } }) => {
  const settled = sumOf(receipt.invoices, ({ InvoiceTotalPaidVal }) => InvoiceTotalPaidVal);
  return toMoney(settled + receipt.excess) === receipt.ReceiptTotalVal
    ? undefined
    : { message: 'CollectedExceedInvoiceSelection', params: [app.utils.moneyText(receipt.ReceiptTotalVal)] };
};

export const collectionChecks: readonly Check<Facts>[] = [
  isChosen,
  isOneKind,
  hasReference,
  isWorthSomething,
  isPaid,
  isChargedOnce,
  isAllowanceSmall,
  isDiscountSmall,
  isNotTooMuch,
  isTakenForDebts,
  isWhole,
  isRewardChosen,
  isRewardPaid,
];
