/*
 * Checks the rules for entered payments at three levels: faults of single lines and whole pages,
 * the limits worked out from settings and customer, and the arithmetic between two currencies. The
 * page tests start from a payment that passes and change a field or a limit, so the expected
 * message can be traced to that change. The limit tests go through an app started with chosen
 * settings, and compare only the limits that a row names. Dates are fixed around 2 March 2026, so
 * results do not depend on the day of the run.
 */
import { expect, test } from 'vitest';
import { settings, startRules } from '../../core/product/testRules.ts';
import { round } from '../../core/utils/numbers.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { EditedPayment } from './EditedPayment.ts';
import {
  isPaymentComplete,
  type PaymentLimits,
  type PaymentPage,
  pageFault,
  paymentLimitsOf,
} from './paymentChecks.ts';
import { ATM, CASH, CHEQUE, CREDIT_CARD, WIRE_TRANSFER } from './paymentKinds.ts';
import type { PaymentLine } from './paymentOf.ts';

/**
 * Limits that a plain cheque of 500 passes. The two bounds in each list differ, so the rows can
 * show that the second one counts too: 110 clears 100 but not 120, and 10001 clears 20000 but not
 * 10000. The engagement is below the cheque limit, so a row must lift it to reach OverCheckLimit.
 */
const rules: PaymentLimits = {
  needsDepositBank: true,
  needsDrawer: true,
  leastOfCheque: [100, 120],
  mostOfCheque: [20_000, 10_000],
  daysOfCheque: [30],
  daysCountFrom: undefined,
  chequesFallDue: undefined,
  chequesOfReceipt: 2,
  chequeLimit: 3000,
  engagementLeft: 2500,
  lettersOfCardNumber: 12,
  hasCardDetails: false,
};
/**
 * Months of Date count from zero, so today is 2 March at 15:00. The hour differs from that of the
 * cheques on purpose of the test: only whole days may matter.
 */
const page = (
  PaymentTypeID: number,
  lines: PaymentLine[],
  own: Partial<PaymentLimits> = {},
): PaymentPage => ({
  PaymentTypeID,
  lines,
  rules: { ...rules, ...own },
  today: new Date(2026, 2, 2, 15),
  moneyText: (value) => value.toFixed(2),
});
/**
 * A moment in March 2026 at 08:00, written as year, month, day, hour, minute, second and
 * milliseconds.
 */
const day = (date: string) => `202603${date}080000000`;
/**
 * A complete, ticked payment of its kind. The changes are spread last, so a field given as
 * undefined takes away the value that was filled in.
 */
const paid = (PaymentTypeID: number, more: Partial<PaymentLine>): PaymentLine => ({
  PaymentTypeID,
  CurrencyID: 1,
  Checked: 1,
  Value: 500,
  Number: '881',
  CheckDate: day('02'),
  ...(PaymentTypeID === CHEQUE
    ? { BankID: 1, BankBranchID: 10, DepositBankID: 2, DrawerID: 7 }
    : { BankAccountID: 3 }),
  ...more,
});

// Rows with two gaps fix the order of the checks, since only the first fault is reported. For the
// period, 1 April is 30 days ahead and passes even at 23:59, while 2 April is 31. Counted from 2
// February, 28 days have gone by, so 4 March makes 30 and 5 March makes 31.
test.each<[number, Partial<PaymentLine>, string | undefined, Partial<PaymentLimits>?]>([
  [CHEQUE, {}, undefined],
  [CHEQUE, { Checked: 0, Number: '' }, undefined],
  // The first thing that is missing is told.
  [CHEQUE, { CheckDate: undefined, Value: 0 }, 'SelectCheckDate'],
  [CHEQUE, { Value: 0, Number: '' }, 'ZeroCashValue'],
  [CHEQUE, { Number: '', BankID: undefined }, 'EmptyCheckNo'],
  [CHEQUE, { BankID: undefined, DepositBankID: undefined }, 'SelectBank'],
  [CHEQUE, { DepositBankID: undefined, BankBranchID: undefined }, 'SelectDeposit'],
  [CHEQUE, { DepositBankID: undefined }, undefined, { needsDepositBank: false }],
  [CHEQUE, { BankBranchID: undefined, DrawerID: undefined }, 'SelectBankBranch'],
  [CHEQUE, { DrawerID: undefined, Value: 50 }, 'SelectDrawer'],
  [CHEQUE, { Value: 110 }, 'LessMinChecksAmount'],
  [CHEQUE, { Value: 10_001 }, 'OverMaxChecksAmount'],
  [CHEQUE, { CheckDate: '20260401235900000' }, undefined],
  [CHEQUE, { CheckDate: '20260402000000000' }, 'OverMaxChecksPeriod'],
  [CHEQUE, { CheckDate: '20290402000000000' }, undefined, { daysOfCheque: [] }],
  // The days count from an invoice that is older than that, but a cheque of today is money.
  [CHEQUE, { CheckDate: day('04') }, undefined, { daysCountFrom: new Date(2026, 1, 2) }],
  [CHEQUE, { CheckDate: day('05') }, 'OverMaxChecksPeriod', { daysCountFrom: new Date(2026, 1, 2) }],
  [CHEQUE, {}, undefined, { daysCountFrom: new Date(2025, 1, 2) }],
  [CHEQUE, { CheckDate: day('03') }, 'DelayedChecksNotAllowed', { chequesFallDue: 'today' }],
  [CHEQUE, {}, 'TodayChecksNotAllowed', { chequesFallDue: 'later' }],
  [CHEQUE, { Value: 2600 }, 'OverEngagementLimit'],
  [CHEQUE, { Value: 3100 }, 'OverCheckLimit', { engagementLeft: undefined }],
  [CREDIT_CARD, { BankAccountID: undefined, Number: '' }, 'EmptyCardNo'],
  [CREDIT_CARD, { BankAccountID: undefined }, 'SelectBankAccount'],
  [CREDIT_CARD, { Number: '1234567890123' }, 'InvalidCCNumber'],
  [ATM, { Number: '' }, 'EmptyPaymentNo'],
  [ATM, { ExchangeRate: 0 }, 'ZeroExchangeRate'],
  [WIRE_TRANSFER, { CheckDate: undefined }, 'SelectWTDate'],
  [WIRE_TRANSFER, { CheckDate: day('03') }, 'OverMaxDatewireTransfer'],
  [WIRE_TRANSFER, { CheckDate: '20260102000000000' }, undefined],
])('a payment of kind %i with %o: %s', (type, more, message, own) => {
  // Where no fault is expected, pageFault gives undefined and the optional chain passes it on.
  expect(pageFault(page(type, [paid(type, more)], own))?.fault.message).toBe(message);
});

test('what all payments of a page must be together', () => {
  const cheque = (number: string, BankID = 1) => paid(CHEQUE, { Number: number, BankID });
  const messageOf = (...lines: PaymentLine[]) =>
    pageFault(page(lines[0]!.PaymentTypeID, lines))?.fault.message;
  // The number alone decides: the same number at another bank is still a repeat.
  expect(messageOf(cheque('1'), cheque('1', 2))).toBe('RepeatCheckNumber');
  // The cheque that is not ticked is left out before numbers are compared.
  expect(messageOf(cheque('1'), { ...cheque('1'), Checked: 0 })).toBeUndefined();
  // Three cheques of 500 come to 1500, below both limits on the sum, so only the count of two is
  // exceeded.
  expect(messageOf(cheque('1'), cheque('2'), cheque('3'))).toBe('OverMaxChecksPerReceipt');
  expect(messageOf(paid(CREDIT_CARD, {}), paid(CREDIT_CARD, {}))).toBe('RepeatCardNumber');
  // What computers lose of a sum is no money.
  const cheques = [cheque('1'), cheque('2')].map((line, index) => ({
    ...line,
    Value: [130.3, 130.4][index]!,
  }));
  // The sum passes through exact before it is compared, so 130.3 and 130.4 fit a limit of 260.7.
  expect(pageFault(page(CHEQUE, cheques, { chequeLimit: 260.7 }))).toBeUndefined();
  // What is filled in whole counts, although there is too much of it.
  expect(isPaymentComplete(cheque('1'), page(CHEQUE, [], { chequeLimit: 0 }))).toBe(true);
  // An empty number is a missing field, unlike the limit above, which belongs to the checks of the
  // page.
  expect(isPaymentComplete(cheque(''), page(CHEQUE, []))).toBe(false);
});

/**
 * Has no CustomerMaxCheck, which is why mostOfCheque is empty in the first row, and no permission
 * to go over a limit unless a row adds it.
 */
const customer = {
  CustomerID: 7,
  PaymentMethodID: 1,
  CustomerCreditLimit: 5000,
  CustomerMinCheck: 50,
  CustomerEngagementLimit: 900,
} as Customer;
/**
 * No credit is left, which the rule on when cheques fall due requires. The whole 5000 of credit
 * therefore counts as used, and sharing it raises the cheque limit from 1000 to 6000.
 */
const standing = {
  CurrentCreditLimit: 0,
  CurrentCheckLimit: 1000,
  OutstandingCredit: 0,
  OutstandingCheck: 0,
};

/**
 * Having allowDelayedChecks at all marks a sale; false makes cheques fall due today. The other two
 * documents lack it, so the discount rule passes them by.
 */
const sale = { code: 'CASHINV', allowDelayedChecks: false };
const debt = { code: 'RECEIPT', oldestInvoiceDate: '20260202000000000' };
const advance = { code: 'ADVANCENOTE' };

// The company's bound stands before the customer's. Card number lengths are held between 1 and 12,
// so settings of 20 and 0 give 12 and 1.
test.each<
  [Record<string, number>, Partial<PaymentLimits>, Partial<Customer>?, (typeof debt | typeof advance)?]
>([
  [{}, { leastOfCheque: [50], mostOfCheque: [], chequesOfReceipt: undefined, chequeLimit: 1000 }],
  [
    { MinCheckAmount: 100, MaxLengthForCreditCardNumber: 20 },
    { leastOfCheque: [100, 50], lettersOfCardNumber: 12 },
  ],
  [{ MaxLengthForCreditCardNumber: 0 }, { lettersOfCardNumber: 1 }],
  [{ CheckAffectCredit: 2 }, { chequeLimit: 6000 }],
  [{ CheckAffectCredit: 2 }, { chequeLimit: undefined }, { AllowOverCheckLimit: 1 }],
  [{ ApplyNoOutstandingDiscount: 1 }, { chequesFallDue: 'today' }],
  [{ ApplyNoOutstandingDiscount: 1 }, { chequesFallDue: undefined }, { PaymentMethodID: 3 }],
  [{ ApplyNoOutstandingDiscount: 1 }, { chequesFallDue: undefined, engagementLeft: 900 }, {}, debt],
  [{}, { daysCountFrom: undefined }, {}, debt],
  [{ StartCheckPeriod: 2 }, { daysCountFrom: new Date(2026, 1, 2) }, {}, debt],
  [{}, { engagementLeft: undefined }, {}, advance],
])('with %j the rules are %o', async (values, expected, own, document = sale) => {
  const app = await startRules({ bfrdSetting: settings(values) });
  const found = paymentLimitsOf(app, { ...customer, ...own }, standing, document);
  // An expected undefined is compared as well, so those rows prove that no limit is set.
  expect(found).toMatchObject(expected);
});

// The steps build on each other. At 3.75, 375 is worth 100; the new rate of 3.8 keeps the 375 and
// makes the value 98.684, rounded to three decimals. Setting the value to 10 then turns the other
// amount into 38.
test('two amounts of one payment, and the rate between them', () => {
  const line = { PaymentTypeID: CASH, CurrencyID: 2, Checked: 1, ExchangeRate: 3.75, Value: 0 } as const;
  const edited = new EditedPayment(line, (value) => round(value, 3));
  edited.ValueInSelected = 375;
  expect(edited.Value).toBe(100);
  edited.exchangeAt(3.8);
  expect([edited.Value, edited.ValueInSelected]).toEqual([98.684, 375]);
  edited.Value = 10;
  expect(edited.ValueInSelected).toBe(38);
});
