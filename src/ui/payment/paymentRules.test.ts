/*
 * Checks how table rows and settings decide what a customer may pay with, what becomes of cash
 * that nobody types, and how much credit a sale leaves. The small builders fill in the columns
 * that a case does not care about, so that each test names just what it turns on. A test makes its
 * app first; what comes from tables is then read inside `app.data.transaction`, while the rules on
 * settings are called with the app itself.
 */
import { expect, test } from 'vitest';
import { settings, startRules } from '../../core/product/testRules.ts';
import { startVoucher } from '../../sales/model/testVoucher.ts';
import {
  getCustomerBalanceData,
  getCustomerDueDiscount,
  getCustomerInProcessBalanceData,
} from './customerStanding.ts';
import { getPaymentTypes } from './paymentFacts.ts';
import { CASH, CHEQUE, HALA, SPAN } from './paymentKinds.ts';
import { paymentOf } from './paymentOf.ts';
import { cashRuleOf, creditAfter, creditRulesOf } from './paymentRules.ts';

/**
 * `IsDirect` 0 marks a kind that brings its money later. With the default of 1, `creditRulesOf`
 * leaves the kind out of `indirectTypes`.
 */
const type = (PaymentType: number, IsDirect: 0 | 1 = 1) => ({
  PaymentType,
  PaymentTypeLan1: `${PaymentType}`,
  PaymentTypeInReceive: 1,
  PaymentTypeInIssue: 1,
  ApplyCashDiscount: 0,
  IsDirect,
});
/**
 * The number has to follow the code, because the query joins the two matrices on `VouTypeID` and
 * not on the text. Any code but 'CASHINV' gets 2, so a third code would share its number with
 * 'CREDITINV'.
 */
const shown = (PaymentType: number, VouTypeCode: string, IsShow: number) => ({
  PaymentType,
  VouTypeID: VouTypeCode === 'CASHINV' ? 1 : 2,
  VouTypeCode,
  IsShow,
});
const atCustomer = (row: object) => ({ CustomerID: 7, ...row });
const _parameters = (PaymentTypeID: number, values: object) => ({
  PaymentTypeID,
  PaymentTypeParamJsonValue: JSON.stringify(values),
});

test('which kinds of payments a customer is offered', async () => {
  const app = await startRules({
    bfrdPaymentType: [CASH, CHEQUE, HALA, SPAN].map((one) => type(one)),
    bfrdOwnerPaymentVouMatrix: [
      shown(CASH, 'CREDITINV', 0),
      shown(CHEQUE, 'CASHINV', 0),
      shown(CHEQUE, 'CREDITINV', 1),
    ],
    bfrdCustomerPaymentVouMatrix: [
      shown(CHEQUE, 'CASHINV', 1),
      shown(CHEQUE, 'CREDITINV', 0),
      shown(HALA, 'CASHINV', 0),
    ].map(atCustomer),
  });
  // Gives each offered kind with the vouchers it is hidden for. A kind that stands alone, such as
  // `[HALA]`, is hidden for none.
  const hiddenAt = async (customerId: number) => {
    const types = await app.data.transaction((tx) => getPaymentTypes(app, tx, customerId));
    return types.map(({ PaymentType, VouTypeCodes }) => [PaymentType, ...VouTypeCodes]);
  };
  // Customer 7 has rows of his own: his 1 brings the cheque back for 'CASHINV', and his 0 hides it
  // for 'CREDITINV'. His row for HALA changes nothing, since the salesman has none for it to join.
  // SPAN is missing because the device is no desktop yet.
  expect(await hiddenAt(7)).toEqual([[CASH, 'CREDITINV'], [CHEQUE, 'CREDITINV'], [HALA]]);
  // Customer 8 has no rows, so the salesman's values count as they are.
  expect(await hiddenAt(8)).toEqual([[CASH, 'CREDITINV'], [CHEQUE, 'CASHINV'], [HALA]]);
  Object.defineProperty(app.core, 'deviceType', { value: 'Desktop' });
  expect(await hiddenAt(8)).toContainEqual([SPAN]);
});

// Only 5 fills in cash on a credit invoice; 2 does so on a cash invoice alone. Where
// `EnableUserDefineCashDiscount` is 3, `isTaken` follows `isFilled`: false without a default, true
// with 2.
test.each([
  [{}, 'cashInvoice', { isFilled: false, isTaken: true }],
  [{ CashDefaultPayment: 1 }, 'cashInvoice', { isFilled: true, givesWay: false }],
  [{ CashDefaultPayment: 2 }, 'cashInvoice', { isFilled: true, givesWay: true }],
  [{ CashDefaultPayment: 2 }, 'creditInvoice', { isFilled: false }],
  [{ CashDefaultPayment: 5 }, 'creditInvoice', { isFilled: true, givesWay: true }],
  [{ EnableUserDefineCashDiscount: 3 }, 'cashInvoice', { isTaken: false }],
  [{ EnableUserDefineCashDiscount: 3, CashDefaultPayment: 2 }, 'cashInvoice', { isTaken: true }],
] as const)('with %j the cash of a %s', async (values, invoiceType, expected) => {
  const app = await startRules({ bfrdSetting: settings(values) });
  expect(cashRuleOf(app, { invoiceType })).toMatchObject(expected);
});

test('two cartons for cash, then a cheque, by the settings of the company', async () => {
  // 2 fills in the cash and lets it give way to other payments; 5 makes money that comes later
  // count as credit.
  const { app, voucher, lines } = await startVoucher([{ prices: { PListSellPrice1: 2.5 } }], {
    settings: { CashDefaultPayment: 2, DealingWithIndirectPaymentTypes: 5 },
  });
  voucher.enter(lines[0]!, 'Invoice', { ItemQty: 24 });
  // Built after the quantity is entered, because the total is copied here as a plain number and
  // would not follow the voucher.
  const terms = {
    ...creditRulesOf(app, [type(CASH), type(CHEQUE, 0)]),
    cash: cashRuleOf(app, voucher.header),
    InvoiceTotalVal: voucher.totals.InvoiceItemTotalVal,
    InvoiceCustomAllowance: 0,
    CurrencyID: 1,
    pointsSpent: 0,
    CurrentCreditLimit: 100,
    CurrentCheckLimit: 0,
    CurrentOwnerCreditLimitValue: 0,
    ConsiderInSalesmanCreditLimit: 0,
    toMoney: voucher.terms.toMoney,
  };
  // Without a `Value`, the amount is left to the cash rule.
  const cash = { PaymentTypeID: CASH, CurrencyID: 1, Checked: 1 } as const;
  expect(paymentOf([cash], terms).InvoicePaymentVal).toBe(69);
  const payment = paymentOf([cash, { ...cash, PaymentTypeID: CHEQUE, Value: 40 }], terms);
  // The cash gives way to the cheque: 69 - 40 = 29.
  expect(payment.totalOf(CASH)).toBe(29);
  // Cash and cheque still make 69, but the cheque is in `indirectTypes`, so `creditAfter` counts
  // 69 - 40 = 29 as paid. The other 40 comes off the limit of 100.
  expect(payment.InvoicePaymentVal).toBe(69);
  // The cheque is money that comes later.
  expect(creditAfter(payment, terms).NextCreditLimit).toBe(60);
});

test('advance notes, the oldest first, and what is let off for paying early', async () => {
  const note = (AdvanceNoteNumber: string, AdvanceNoteDate: string, WithPendingPayment = 0) => ({
    AdvanceNoteType: 1,
    AdvanceNoteNumber,
    CustomerID: 7,
    AdvanceNotePaymentVal: 10,
    AdvanceNoteRemainingVal: 10,
    AdvanceNoteDate,
    WithPendingPayment,
  });
  // The newer note goes in before the older one, so the order expected below cannot come from the
  // order of the rows.
  const app = await startRules({
    bfrdAdvanceNote: [
      note('new', '20260301000000000'),
      note('old', '20260201000000000'),
      note('pending', '20260101000000000', 1),
    ],
  });
  const numbersOf = async (read: typeof getCustomerBalanceData) =>
    (await app.data.transaction((tx) => read(tx, 7))).map(({ AdvanceNoteNumber }) => AdvanceNoteNumber);
  expect(await numbersOf(getCustomerBalanceData)).toEqual(['old', 'new']);
  expect(await numbersOf(getCustomerInProcessBalanceData)).toEqual(['pending']);

  // Months count from 0, so this is 11 April, at nine in the morning.
  app.core.getDate = () => new Date(2026, 3, 11, 9);
  const terms = [
    { PaymentTermID: 1, PaymentTermFromDay: 0, PaymentTermToDay: 10, PaymentTermDiscount: 0.05 },
    { PaymentTermID: 1, PaymentTermFromDay: 11, PaymentTermToDay: 20, PaymentTermDiscount: 0.02 },
  ];
  // A date still to come gets the first rate, and 1 April is 10 days back. From noon on 31 March
  // fewer than 11 full days have passed, yet 0.02 is expected: calendar days count, not hours. 1
  // March lies beyond the last term and earns nothing.
  const discounts = ['20260501000000000', '20260401235900000', '20260331120000000', '20260301000000000'];
  expect(discounts.map((date) => getCustomerDueDiscount(app, terms, date))).toEqual([0.05, 0.05, 0.02, 0]);
});
