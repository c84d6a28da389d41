/**
 * What a page of payments must hold before it is left. The first fault is told, in the order in which these lists name them.
 * Payments that are not ticked do not count.
 */
import { sumOf } from '../../../base/arrays.ts';
import { toToday, toTolkaDate } from '../../../base/dates.ts';
import type { Objection } from '../../asking/agree.ts';
import type { PaymentLine } from '../payment.ts';
import { ATM, CHEQUE, CREDIT_CARD, WIRE_TRANSFER } from '../paymentKinds.ts';
import type { EntryRules } from './entryRules.ts';
import './messages.ts';

/**
 * `lines` holds unticked payments as well; `faultOf` leaves them out. `PaymentTypeID` chooses the
 * checks, and a kind without an entry in `pages` has none.
 */
export interface Page {
  PaymentTypeID: number;
  lines: readonly PaymentLine[];
  rules: EntryRules;
  /** The day by which cheques and transfers are judged. */
  today: Date;
  moneyText(value: number): string;
}

type Fault = Objection | false | undefined;
type LineCheck = (line: PaymentLine, page: Page) => Fault;
type PageCheck = (counted: readonly PaymentLine[], page: Page) => Fault;

// One payment -------------------------------------------------------------------------------------------------------------

/** Fields that have to be filled in. What they may hold is another matter. */
const needed = new Set<LineCheck>();

/**
 * Missing is whatever is falsy: undefined, null, an empty text, and also 0, so an amount of 0
 * counts as not filled in. `isNeeded` is asked anew at each check, since it depends on the rules
 * of the page.
 */
function needs(field: keyof PaymentLine, message: string, isNeeded = (_: Page): boolean => true): LineCheck {
  const check: LineCheck = (line, page) => !line[field] && isNeeded(page) && { message };
  // `isComplete` finds these checks by identity, so the very function that is returned must go
  // into `pages`. A wrapped copy would pass for a limit, and a payment that lacks the field would
  // count as complete.
  needed.add(check);
  return check;
}

const DAY = 24 * 60 * 60 * 1000;

/** Whole days from today on. */
function daysUntil(moment: string | undefined, today: Date): number {
  const date = toTolkaDate(moment);
  // Rounding takes up the odd hour where the clocks change between the two days: 23 / 24 becomes
  // 1. Past dates give negative days. Without a date the answer is 0, as for today, so the lists
  // ask for `CheckDate` before they judge it.
  return date ? Math.round((toToday(date).getTime() - toToday(today).getTime()) / DAY) : 0;
}

/**
 * Fails where the amount is too small, and tells the first limit that it misses. With limits of
 * 100 and 250, 80 is told 100 and 150 is told 250; 250 itself passes.
 */
const isLarge: LineCheck = ({ Value = 0 }, { moneyText, rules }) => {
  const least = rules.leastOfCheque.find((limit) => Value < limit);
  return least !== undefined && { message: 'LessMinChecksAmount', params: [moneyText(least)] };
};
const isSmall: LineCheck = ({ Value = 0 }, { moneyText, rules }) => {
  const most = rules.mostOfCheque.find((limit) => Value > limit);
  // Compared with undefined because a limit of 0 is falsy and would otherwise be taken for none
  // found.
  return most !== undefined && { message: 'OverMaxChecksAmount', params: [moneyText(most)] };
};
const isSoon: LineCheck = ({ CheckDate }, { rules, today }) => {
  const days = rules.daysOfCheque.find((limit) => daysUntil(CheckDate, today) > limit);
  return days !== undefined && { message: 'OverMaxChecksPeriod', params: [days] };
};
const suitsDiscount: LineCheck = ({ CheckDate }, { rules: { chequesFallDue }, today }) => {
  const isToday = daysUntil(CheckDate, today) === 0;
  // An earlier date is refused here like a later one: yesterday gives -1, which is not 0.
  if (chequesFallDue === 'today' && !isToday) return { message: 'DelayedChecksNotAllowed' };
  return chequesFallDue === 'later' && isToday && { message: 'TodayChecksNotAllowed' };
};
const isMade: LineCheck = ({ CheckDate }, { today }) =>
  daysUntil(CheckDate, today) > 0 && { message: 'OverMaxDatewireTransfer' };
const fitsCardNumber: LineCheck = ({ Number: typed = '' }, { rules: { lettersOfCardNumber: most } }) =>
  typed.length > most && { message: 'InvalidCCNumber', params: [most] };

const hasValue = needs('Value', 'ZeroCashValue');
const hasAccount = needs('BankAccountID', 'SelectBankAccount');

// All of them -------------------------------------------------------------------------------------------------------------

const areDifferent =
  (message: string): PageCheck =>
  (counted) => {
    const numbers = counted.map((line) => line.Number);
    // `indexOf` finds the first place of a number, so 7, 8, 7 fails at the third with 7. Two
    // missing numbers would go unnoticed, but the line checks have asked for `Number` by then.
    const repeated = numbers.find((number, index) => numbers.indexOf(number) < index);
    return repeated !== undefined && { message, params: [repeated] };
  };

const paidBy = (counted: readonly PaymentLine[]) => sumOf(counted, ({ Value = 0 }) => Value);

const areFew: PageCheck = ({ length }, { rules: { chequesOfReceipt: most } }) =>
  most !== undefined && length > most && { message: 'OverMaxChecksPerReceipt', params: [most] };
/**
 * `left` is negative where he already owes more than his limit. A page without ticked cheques
 * still passes then. With -200 left, a cheque of 50 is refused, and the message says 0 instead of
 * a negative amount.
 */
const staysEngaged: PageCheck = (counted, { moneyText, rules: { engagementLeft: left } }) =>
  left !== undefined &&
  counted.length > 0 &&
  paidBy(counted) > left && { message: 'OverEngagementLimit', params: [moneyText(Math.max(0, left))] };
/**
 * Comes after `staysEngaged` in the list, so where both limits are passed, the engagement is told.
 */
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
      isLarge,
      isSmall,
      isSoon,
      suitsDiscount,
    ],
    page: [areDifferent('RepeatCheckNumber'), areFew, staysEngaged, staysInLimit],
  },
  [CREDIT_CARD]: {
    line: [hasValue, needs('Number', 'EmptyCardNo'), hasAccount, fitsCardNumber],
    page: [areDifferent('RepeatCardNumber')],
  },
  [ATM]: {
    line: [hasValue, needs('Number', 'EmptyPaymentNo'), hasAccount],
    page: [areDifferent('RepeatNumber')],
  },
  [WIRE_TRANSFER]: {
    line: [
      needs('CheckDate', 'SelectWTDate'),
      isMade,
      hasValue,
      needs('Number', 'EmptyTransferNo'),
      hasAccount,
    ],
    page: [areDifferent('RepeatNumber')],
  },
};

/** What is wrong with the page, and on which payment. */
export function faultOf(page: Page): { fault: Objection; line?: PaymentLine } | undefined {
  const checks = pages[page.PaymentTypeID];
  if (!checks) return undefined;
  const counted = page.lines.filter(({ Checked }) => Checked === 1);
  // One payment goes through all its checks before the next is looked at, so an earlier payment's
  // last fault comes before a later one's first.
  for (const line of counted) {
    for (const check of checks.line) {
      const fault = check(line, page);
      if (fault) return { fault, line };
    }
  }
  // Reached only when each ticked payment has passed its own checks, which `areDifferent` relies
  // on. A fault found here belongs to no single line.
  for (const check of checks.page) {
    const fault = check(counted, page);
    if (fault) return { fault };
  }
  return undefined;
}

/** A payment that lacks nothing: it counts, and another one may follow it. */
export const isComplete = (line: PaymentLine, page: Page): boolean =>
  (pages[page.PaymentTypeID]?.line ?? []).every((check) => !needed.has(check) || !check(line, page));
