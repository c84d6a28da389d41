/** What the company's settings say about the payment of a voucher. */
import type { App } from '../../app.ts';
import type { CreditTerms } from './credit.ts';
import type { CashRule } from './payment.ts';
import type { OfferedPaymentType } from './paymentTypes.ts';

/** How an invoice is meant to be paid: now, later, or not at all. */
export type InvoiceType = 'cashInvoice' | 'creditInvoice' | 'freeInvoice';

/** The values of `CashDefaultPayment` with which the app fills in the cash, and what it then does. */
const cashDefaults: Readonly<Record<number, { givesWay: boolean; onCredit?: true }>> = {
  1: { givesWay: false },
  2: { givesWay: true },
  3: { givesWay: true },
  4: { givesWay: true },
  5: { givesWay: true, onCredit: true },
};

/** The value of `EnableUserDefineCashDiscount` with which cash is only taken where it was the way to pay from the start. */
const ONLY_AS_DEFAULT = 3;

export function cashRuleOf(
  { tolka }: App,
  { invoiceType }: { invoiceType: InvoiceType },
  isHidden = false,
): CashRule {
  if (isHidden) return { isFilled: false, givesWay: false, isTaken: false };
  const rule = cashDefaults[tolka.getSetting('CashDefaultPayment', 0)];
  const isFilled = Boolean(
    rule && (invoiceType === 'cashInvoice' || (rule.onCredit && invoiceType === 'creditInvoice')),
  );
  const isRestricted =
    invoiceType !== 'freeInvoice' && tolka.getSetting('EnableUserDefineCashDiscount', 0) === ONLY_AS_DEFAULT;
  return { isFilled, givesWay: rule?.givesWay ?? false, isTaken: isFilled || !isRestricted };
}

/** Whether the company makes a difference between money and what brings it later, such as cheques. */
export const waitsForMoney = ({ tolka }: App): boolean =>
  tolka.getSetting('DealingWithIndirectPaymentTypes', 0) !== 0;

/** The values of the same setting with which money that comes later relieves no credit. */
const INDIRECT_IS_CREDIT = [4, 5, 6];

export const isIndirectCredit = ({ tolka }: App): boolean =>
  INDIRECT_IS_CREDIT.includes(tolka.getSetting('DealingWithIndirectPaymentTypes', 0));

export function creditRulesOf(
  app: App,
  types: readonly Pick<OfferedPaymentType, 'PaymentType' | 'IsDirect'>[],
): Pick<CreditTerms, 'CheckAffectCredit' | 'AllowExceedSalesmanCreditLimit' | 'indirectTypes'> {
  const { tolka } = app;
  const indirect = isIndirectCredit(app) ? types.filter(({ IsDirect }) => IsDirect === 0) : [];
  return {
    CheckAffectCredit: tolka.getSetting('CheckAffectCredit', 0),
    AllowExceedSalesmanCreditLimit: tolka.getSetting('AllowExceedSalesmanCreditLimit', 0),
    indirectTypes: new Set(indirect.map(({ PaymentType }) => PaymentType)),
  };
}
