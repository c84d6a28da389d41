/** What the company's settings say about payments: what the app does with cash, which kinds go together, and what becomes of credit. */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { OfferedPaymentType } from './paymentFacts.ts';
import { CHEQUE, ONLINE } from './paymentKinds.ts';
import type { CashRule, Payment, PaymentTerms } from './paymentOf.ts';

// Cash -----------------------------------------------------------------------------------------------------------------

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

/** What the app does with cash that nobody types. */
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

// Receipts on paper ----------------------------------------------------------------------------------------------------

/** The value of `PaperReceiptNumberInSmart` with which each payment of the customer has one. */
const ON_PAPER = 2;

export const hasPaperReceipt = ({ tolka }: App, { CustomerID }: Pick<Customer, 'CustomerID'>): boolean =>
  tolka.getCustomerSetting('PaperReceiptNumberInSmart', CustomerID, 1) === ON_PAPER;

// Credit ---------------------------------------------------------------------------------------------------------------

/** Whether the company makes a difference between money and what brings it later, such as cheques. */
export const waitsForMoney = ({ tolka }: App): boolean =>
  tolka.getSetting('DealingWithIndirectPaymentTypes', 0) !== 0;

/** The values of `DealingWithIndirectPaymentTypes` with which money that comes later relieves no credit. */
const INDIRECT_IS_CREDIT = [4, 5, 6];

export const isIndirectCredit = ({ tolka }: App): boolean =>
  INDIRECT_IS_CREDIT.includes(tolka.getSetting('DealingWithIndirectPaymentTypes', 0));

/** What holds for the credit of a customer, and for that of the salesman. */
export interface CreditTerms {
  /** What is left before this voucher. */
  CurrentCreditLimit: number;
  CurrentCheckLimit: number;
  CurrentOwnerCreditLimitValue: number;
  /** 1: what this customer buys counts against the credit of the salesman. */
  ConsiderInSalesmanCreditLimit: number;
  /** Settings of the company, by which the tables below are read. */
  CheckAffectCredit: number;
  AllowExceedSalesmanCreditLimit: number;
  /** Kinds of payments that bring the money later, and so relieve nobody's credit; none where the company does not care. */
  indirectTypes: ReadonlySet<number>;
}

/** The company's part of these terms. */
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

interface Sale extends CreditTerms, PaymentTerms {
  /** What is paid with money that relieves the credit. */
  paid: number;
  cheques: number;
}

/** How much of the credit a sale takes. */
type Charge = (sale: Sale) => number;

const unpaid: Charge = (sale) => sale.InvoiceTotalVal - sale.paid - sale.InvoiceCustomAllowance;
const whole: Charge = (sale) => sale.InvoiceTotalVal;
const wholeWhereCounted: Charge = (sale) =>
  sale.ConsiderInSalesmanCreditLimit === 1 ? sale.InvoiceTotalVal : 0;

/** What a sale takes of the salesman's credit, by `AllowExceedSalesmanCreditLimit`. */
const salesmanCharges: Readonly<Record<number, Charge>> = {
  1: unpaid,
  2: whole,
  3: wholeWhereCounted,
  4: unpaid,
  5: whole,
  6: wholeWhereCounted,
};

/**
 * What cheques take of the customer's credit, by `CheckAffectCredit`: they are credit until they are cashed, all of them or those beyond their
 * own limit.
 */
const chequeCharges: Readonly<Record<number, Charge>> = {
  1: ({ cheques }) => cheques,
  2: ({ cheques, CurrentCheckLimit }) => Math.max(0, cheques - CurrentCheckLimit),
};

export interface NextLimits {
  /** Below 0 where the voucher goes beyond the limit. They are shown, and refuse nothing. */
  NextCreditLimit: number;
  NextOwnerCreditLimitValue: number;
}

/** What a voucher leaves of both. */
export function creditAfter(payment: Payment, terms: PaymentTerms & CreditTerms): NextLimits {
  const later = sumOf([...terms.indirectTypes], (type) => payment.totalOf(type));
  const sale = { ...terms, paid: payment.InvoicePaymentVal - later, cheques: payment.totalOf(CHEQUE) };
  const cheques = chequeCharges[terms.CheckAffectCredit]?.(sale) ?? 0;
  const salesman = salesmanCharges[terms.AllowExceedSalesmanCreditLimit]?.(sale) ?? 0;
  return {
    NextCreditLimit: exact(terms.CurrentCreditLimit - unpaid(sale) - cheques),
    NextOwnerCreditLimitValue: terms.toMoney(terms.CurrentOwnerCreditLimitValue - salesman),
  };
}

// Kinds that go together -----------------------------------------------------------------------------------------------

/** The values of `AllowMixPaymentType`. */
const Mix = { never: 0, always: 1, notOnline: 2 };
export const MIXES_ALWAYS = Mix.always;

/** Why a payment of this kind cannot be added to those of others. */
export function mixingFault(mode: number, type: number, others: readonly number[]): string | undefined {
  if (mode === Mix.never && others.length > 0) return 'MixPaymentTypeNotAllowed';
  const hasOnline = [type, ...others].some((one) => ONLINE.includes(one));
  return mode === Mix.notOnline && others.length > 0 && hasOnline
    ? 'MixWithOnlinePaymentTypeNotAllowed'
    : undefined;
}

const PAYS_IN_CASH = 1;

/** Who pays in cash writes no cheques before there is an invoice, and for none that he should have paid already. */
export const chequeFault = (
  { PaymentMethodID }: Pick<Customer, 'PaymentMethodID'>,
  type: number,
): string | undefined =>
  type === CHEQUE && PaymentMethodID === PAYS_IN_CASH ? 'CustomerCanNotPayCheck' : undefined;

/** Whether nothing may be paid beside this kind: cash that only the app has filled in makes room for it. */
export const isAlone = (mode: number, type: number): boolean =>
  mode === Mix.never || (mode === Mix.notOnline && ONLINE.includes(type));
