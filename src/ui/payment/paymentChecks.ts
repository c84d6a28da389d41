/**
 * What is demanded of payments that are entered: what a page of them must hold before it is left, within which limits, and at which rates
 * currencies are exchanged.
 */
import './texts.ts';
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { toToday, toTolkaDate } from '../../base/dates.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { Currency } from '../../data/tables/settings.ts';
import type { Check, Objection, SlowCheck } from '../asking/agree.ts';
import { turned } from './exchangeRates.ts';
import type { PaidDocument } from './paymentFacts.ts';
import { ATM, CHEQUE, CREDIT_CARD, WIRE_TRANSFER } from './paymentKinds.ts';
import type { PaymentLine } from './paymentOf.ts';
import { isIndirectCredit } from './paymentRules.ts';

/** The payments of one kind, on their page. */
export interface PaymentPage {
  PaymentTypeID: number;
  lines: readonly PaymentLine[];
  rules: PaymentLimits;
  /** The day by which cheques and transfers are judged. */
  today: Date;
  moneyText(value: number): string;
}

/** What is wrong, and in which field of a payment where it is one of them. */
interface Fault extends Objection {
  field?: keyof PaymentLine;
}
type LineCheck = (line: PaymentLine, page: PaymentPage) => Fault | false;
type PageCheck = (counted: readonly PaymentLine[], page: PaymentPage) => Fault | false;

// One payment -------------------------------------------------------------------------------------------------------------

/** Checks for fields that have to be filled in. The other checks say what they may hold. */
const needed = new Set<LineCheck>();

function needs(
  field: keyof PaymentLine,
  message: string,
  isNeeded = (_: PaymentPage): boolean => true,
): LineCheck {
  const check: LineCheck = (line, page) => !line[field] && isNeeded(page) && { message, field };
  needed.add(check);
  return check;
}

const DAY = 24 * 60 * 60 * 1000;

/** Whole days from one date to the other. */
const daysBetween = (from: Date, to: Date): number =>
  Math.round((toToday(to).getTime() - toToday(from).getTime()) / DAY);

function daysUntil(moment: string | undefined, today: Date): number {
  const date = toTolkaDate(moment);
  return date ? daysBetween(today, date) : 0;
}

const isLarge: LineCheck = ({ Value = 0 }, { moneyText, rules }) => {
  const least = rules.leastOfCheque.find((limit) => Value < limit);
  return (
    least !== undefined && { message: 'LessMinChecksAmount', params: [moneyText(least)], field: 'Value' }
  );
};
const isSmall: LineCheck = ({ Value = 0 }, { moneyText, rules }) => {
  const most = rules.mostOfCheque.find((limit) => Value > limit);
  return most !== undefined && { message: 'OverMaxChecksAmount', params: [moneyText(most)], field: 'Value' };
};
/** However old the invoice is from which the days count: a cheque of today is money. */
const isSoon: LineCheck = ({ CheckDate }, { rules, today }) => {
  const ahead = daysUntil(CheckDate, today);
  const before = rules.daysCountFrom ? daysBetween(rules.daysCountFrom, today) : 0;
  const days = ahead > 0 && rules.daysOfCheque.find((limit) => before + ahead > limit);
  return typeof days === 'number' && { message: 'OverMaxChecksPeriod', params: [days], field: 'CheckDate' };
};
const suitsDiscount: LineCheck = ({ CheckDate }, { rules: { chequesFallDue }, today }) => {
  const isToday = daysUntil(CheckDate, today) === 0;
  if (chequesFallDue === 'today' && !isToday)
    return { message: 'DelayedChecksNotAllowed', field: 'CheckDate' };
  return chequesFallDue === 'later' && isToday && { message: 'TodayChecksNotAllowed', field: 'CheckDate' };
};
const isMade: LineCheck = ({ CheckDate }, { today }) =>
  daysUntil(CheckDate, today) > 0 && { message: 'OverMaxDatewireTransfer', field: 'CheckDate' };
const fitsCardNumber: LineCheck = ({ Number: typed = '' }, { rules: { lettersOfCardNumber: most } }) =>
  typed.length > most && { message: 'InvalidCCNumber', params: [most], field: 'Number' };

/** The company may have a currency whose rate nobody has told it yet. */
const hasRate: LineCheck = ({ ExchangeRate }) =>
  ExchangeRate === 0 && { message: 'ZeroExchangeRate', field: 'ExchangeRate' };

const hasValue = needs('Value', 'ZeroCashValue');
const hasAccount = needs('BankAccountID', 'SelectBankAccount');

// All of them -------------------------------------------------------------------------------------------------------------

const areDifferent =
  (message: string): PageCheck =>
  (counted) => {
    const numbers = counted.map((line) => line.Number);
    const repeated = numbers.find((number, index) => numbers.indexOf(number) < index);
    return repeated !== undefined && { message, params: [repeated] };
  };

const paidBy = (counted: readonly PaymentLine[]) => exact(sumOf(counted, ({ Value = 0 }) => Value));

const areFew: PageCheck = ({ length }, { rules: { chequesOfReceipt: most } }) =>
  most !== undefined && length > most && { message: 'OverMaxChecksPerReceipt', params: [most] };
const staysEngaged: PageCheck = (counted, { moneyText, rules: { engagementLeft: left } }) =>
  left !== undefined &&
  counted.length > 0 &&
  paidBy(counted) > left && { message: 'OverEngagementLimit', params: [moneyText(Math.max(0, left))] };
const staysInLimit: PageCheck = (counted, { moneyText, rules: { chequeLimit: left } }) =>
  left !== undefined &&
  counted.length > 0 &&
  paidBy(counted) > left && { message: 'OverCheckLimit', params: [moneyText(Math.max(0, left))] };

// By their kinds ----------------------------------------------------------------------------------------------------------

const pages: Readonly<Record<number, { line: readonly LineCheck[]; page: readonly PageCheck[] }>> = {
  [CHEQUE]: {
    line: [
      needs('CheckDate', 'SelectCheckDate'),
      hasValue,
      needs('Number', 'EmptyCheckNo'),
      needs('BankID', 'SelectBank'),
      needs('DepositBankID', 'SelectDeposit', ({ rules }) => rules.needsDepositBank),
      needs('BankBranchID', 'SelectBankBranch'),
      needs('DrawerID', 'SelectDrawer', ({ rules }) => rules.needsDrawer),
      hasRate,
      isLarge,
      isSmall,
      isSoon,
      suitsDiscount,
    ],
    page: [areDifferent('RepeatCheckNumber'), areFew, staysEngaged, staysInLimit],
  },
  [CREDIT_CARD]: {
    line: [hasValue, needs('Number', 'EmptyCardNo'), hasAccount, hasRate, fitsCardNumber],
    page: [areDifferent('RepeatCardNumber')],
  },
  [ATM]: {
    line: [hasValue, needs('Number', 'EmptyPaymentNo'), hasAccount, hasRate],
    page: [areDifferent('RepeatNumber')],
  },
  [WIRE_TRANSFER]: {
    line: [
      needs('CheckDate', 'SelectWTDate'),
      isMade,
      hasValue,
      needs('Number', 'EmptyTransferNo'),
      hasAccount,
      hasRate,
    ],
    page: [areDifferent('RepeatNumber')],
  },
};

/**
 * What is wrong with the page, and on which payment: the first fault, in the order of the lists above. Payments that are not ticked do not
 * count.
 */
export function pageFault(page: PaymentPage): { fault: Fault; line?: PaymentLine } | undefined {
  const checks = pages[page.PaymentTypeID];
  if (!checks) return undefined;
  const counted = page.lines.filter(({ Checked }) => Checked === 1);
  for (const line of counted) {
    for (const check of checks.line) {
      const fault = check(line, page);
      if (fault) return { fault, line };
    }
  }
  for (const check of checks.page) {
    const fault = check(counted, page);
    if (fault) return { fault };
  }
  return undefined;
}

/** Whether a payment lacks nothing: then it counts, and another one may follow it. */
export const isPaymentComplete = (line: PaymentLine, page: PaymentPage): boolean =>
  (pages[page.PaymentTypeID]?.line ?? []).every((check) => !needed.has(check) || !check(line, page));

// Limits ---------------------------------------------------------------------------------------------------------------

/** What holds for the payments of one customer, by the company and by his own record. What is missing sets no limit. */
export interface PaymentLimits {
  needsDepositBank: boolean;
  needsDrawer: boolean;
  /** Amounts that one cheque may have: the company's limit first, then the customer's. */
  leastOfCheque: readonly number[];
  mostOfCheque: readonly number[];
  /** How many days ahead a cheque may be dated; from another day than today where it says so. */
  daysOfCheque: readonly number[];
  daysCountFrom: Date | undefined;
  /** Where he has no credit left, the discount that he was given says when his cheques fall due. */
  chequesFallDue: 'today' | 'later' | undefined;
  chequesOfReceipt: number | undefined;
  /** What all his cheques of this payment may come to. */
  chequeLimit: number | undefined;
  engagementLeft: number | undefined;
  lettersOfCardNumber: number;
  /** Receipts for earlier invoices tell of cards when they expire, and who has authorised the payment. */
  hasCardDetails: boolean;
}

/** How the customer stands before this payment. */
interface CreditStanding {
  CurrentCreditLimit: number;
  CurrentCheckLimit: number;
  OutstandingCredit: number;
  OutstandingCheck: number;
}

const PAYS_ON_CREDIT = 3;
const IS_NEEDED = 2;
/** The value of `CheckAffectCredit` with which cheques may use the credit that is left as well. */
const SHARES_CREDIT = 2;
const MOST_LETTERS = 12;
/** The value of `StartCheckPeriod` with which the days of cheques count from the oldest invoice that they pay. */
const FROM_INVOICE = 2;

/** What differs between documents. Who pays in advance engages himself to nothing. */
type LimitedDocument = Pick<PaidDocument, 'allowDelayedChecks' | 'code' | 'oldestInvoiceDate'>;

export function paymentLimitsOf(
  app: App,
  customer: Customer,
  standing: CreditStanding,
  { allowDelayedChecks, code, oldestInvoiceDate }: LimitedDocument,
  /** Whether cheques count as money at once. */
  areChequesDirect = true,
): PaymentLimits {
  const { tolka } = app;
  const { CustomerID } = customer;
  const own = (code: string, otherwise: number) => tolka.getCustomerSetting(code, CustomerID, otherwise);
  const limits = (code: string, ofCustomer: number | null) =>
    [tolka.getSetting<number>(code), ofCustomer].filter((limit) => typeof limit === 'number');
  const isSale = allowDelayedChecks !== undefined;
  const isByDiscount =
    isSale &&
    tolka.getSetting('ApplyNoOutstandingDiscount', 0) === 1 &&
    standing.CurrentCreditLimit === 0 &&
    customer.PaymentMethodID !== PAYS_ON_CREDIT;
  const isLeftToCredit = isSale && !areChequesDirect && isIndirectCredit(app);
  const sharesCredit = tolka.getSetting('CheckAffectCredit', 0) === SHARES_CREDIT;
  const creditUsed = customer.CustomerCreditLimit - standing.CurrentCreditLimit;
  const { CustomerEngagementLimit: engagement } = customer;
  return {
    needsDepositBank: own('CheckBankDepositField', 1) === IS_NEEDED,
    needsDrawer: own('MustSelectDrawer', 0) !== 0,
    leastOfCheque: limits('MinCheckAmount', customer.CustomerMinCheck),
    mostOfCheque: limits('MaxCheckAmount', customer.CustomerMaxCheck),
    daysOfCheque: limits('MaxCheckPeriod', customer.CustomerCheckPeriod),
    daysCountFrom: own('StartCheckPeriod', 1) === FROM_INVOICE ? toTolkaDate(oldestInvoiceDate) : undefined,
    chequesFallDue: isByDiscount ? (allowDelayedChecks ? 'later' : 'today') : undefined,
    chequesOfReceipt: tolka.getSetting<number>('MaxChecksPerReceipt'),
    chequeLimit:
      customer.AllowOverCheckLimit || (sharesCredit && isLeftToCredit)
        ? undefined
        : exact(standing.CurrentCheckLimit + (sharesCredit ? creditUsed : 0)),
    engagementLeft:
      customer.AllowOverEngagementLimit || engagement === null || code === 'ADVANCENOTE'
        ? undefined
        : exact(engagement - standing.OutstandingCredit - standing.OutstandingCheck),
    lettersOfCardNumber: Math.min(
      MOST_LETTERS,
      Math.max(1, own('MaxLengthForCreditCardNumber', MOST_LETTERS)),
    ),
    hasCardDetails: code === 'RECEIPT',
  };
}

// Exchange rates -------------------------------------------------------------------------------------------------------

/** The salesman wants to exchange a currency at another rate. */
export interface RateChange {
  app: App;
  customer: { CustomerID: number };
  /** The document that is paid, whose number the supervisor sees. */
  document: Pick<PaidDocument, 'code' | 'LOBID' | 'paidInvoice'>;
  payment: { readonly ExchangeRate: number; readonly Value: number };
  /** None for the company's own currency, whose rate changes nothing. */
  currency: Currency | undefined;
  rate: number;
}

/** The values of `ChangeCurrencyRate`. */
const Change = { forbidden: 1, approved: 3 };

const mayChange: Check<RateChange> = ({ app: { tolka } }) =>
  tolka.getSetting('ChangeCurrencyRate', Change.forbidden) === Change.forbidden
    ? { message: 'ChangeCurrencyRate' }
    : undefined;

const isUsual: Check<RateChange> = ({ app: { utils }, currency, rate }) => {
  if (!currency) return undefined;
  if (rate === 0) return { message: 'ZeroExchangeRate' };
  const { CurrencyLastConvRate: usual, MaximumAllowedDecrease, MaximumAllowedIncrease } = currency;
  const least = usual - (MaximumAllowedDecrease ?? 0);
  const most = usual + (MaximumAllowedIncrease ?? 0);
  if (rate >= least && rate <= most) return undefined;
  // Of what he reads each bound is still allowed.
  const text = (bound: number, round: (value: number) => number) => {
    const digits = 10 ** RATE_DECIMALS;
    return utils.numberText(round(Number((bound * digits).toFixed(4))) / digits, RATE_DECIMALS);
  };
  const [from, to] = usual < 1 ? [turned(most, usual), turned(least, usual)] : [least, most];
  return { message: 'OverMaximumIncreaseDecrease', params: [text(from, Math.ceil), text(to, Math.floor)] };
};

/** How many decimals of a rate are told. That of a strong currency begins with zeros: two would not tell the bounds apart. */
const RATE_DECIMALS = 4;

/** The approval of another rate. */
export const OTHER_RATE = 'CHNCRNCYRAT';

const isApproved: SlowCheck<RateChange> = async ({ app, currency, customer, document, payment, rate }) => {
  const { data, tolka } = app;
  if (tolka.getSetting('ChangeCurrencyRate', Change.forbidden) !== Change.approved) return undefined;
  const next = await data.transaction((tx) => tolka.getOwnerVou(tx, document.code, document.LOBID));
  const about = document.paidInvoice ?? (next.ok ? next.vou : undefined);
  return {
    message: OTHER_RATE,
    approval: OTHER_RATE,
    covers: 'all',
    details: {
      ACCustomField3: customer.CustomerID,
      ACCustomField4: about?.VouNumber ?? null,
      ACCustomField5: about?.VouTypeID ?? null,
      ACCustomField6: rate,
      ACCustomField9: JSON.stringify({
        originalRate: currency?.CurrencyLastConvRate ?? payment.ExchangeRate,
        paymentValueInBaseCurrency: payment.Value,
      }),
    },
  };
};

/** What is looked at before a rate is taken, in this order. */
export const rateChecks = [mayChange, isUsual, isApproved] as const;
