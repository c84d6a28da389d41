/*
 * Runs the payment rules on small sets of rows, from what a customer is offered to the credit that
 * is left after he has paid. The gateway tests follow one path: serviceFor picks the service,
 * openingOf builds what its screen is told, and readReply reads the answer. The others start the
 * rules or a voucher with their own settings and check the cash rule, the split between cash and
 * cheque, advance notes and early discounts. The helpers at the top build rows with just the
 * columns that matter here.
 */
import { expect, test } from 'vitest';
import { settings, startRules } from '../../core/product/testRules.ts';
import { startVoucher } from '../model/testVoucher.ts';
import { getCustomerBalanceData, getCustomerDueDiscount } from './balances.ts';
import { creditAfter } from './credit.ts';
import { paymentOf } from './payment.ts';
import { CASH, CHEQUE, GEIDEA, HALA, SPAN, TAMARA } from './paymentKinds.ts';
import { cashRuleOf, creditRulesOf } from './paymentRules.ts';
import { getPaymentParameters, getPaymentTypes } from './paymentTypes.ts';
import { type Charge, openingOf, readReply, serviceFor } from './services.ts';

/**
 * Needs an arrow function inside map: handed over directly, it would take the array index for
 * IsDirect.
 */
const type = (PaymentType: number, IsDirect: 0 | 1 = 1) => ({
  PaymentType,
  PaymentTypeLan1: `${PaymentType}`,
  PaymentTypeInReceive: 1,
  PaymentTypeInIssue: 1,
  ApplyCashDiscount: 0,
  IsDirect,
});
const shown = (PaymentType: number, VouTypeCode: string, IsShow: number) => ({
  PaymentType,
  VouTypeID: VouTypeCode === 'CASHINV' ? 1 : 2,
  VouTypeCode,
  IsShow,
});
/**
 * Makes a row of the owner's matrix one of customer 7; customer 8 stays without rows of his own.
 */
const atCustomer = (row: object) => ({ CustomerID: 7, ...row });
/**
 * The values are stored as JSON text, so getPaymentParameters has to parse them before it can
 * merge the rows.
 */
const parameters = (PaymentTypeID: number, values: object) => ({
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
  // Gives each offered type followed by the voucher types it is hidden for; a type that stands
  // alone is hidden for none.
  const hiddenAt = async (customerId: number) => {
    const types = await app.data.transaction((tx) => getPaymentTypes(app, tx, customerId));
    return types.map(({ PaymentType, VouTypeCodes }) => [PaymentType, ...VouTypeCodes]);
  };
  // For the cheque, the customer's rows win over the owner's: shown on cash invoices, hidden on
  // credit invoices. His row for HALA has no owner's row beside it and hides nothing.
  expect(await hiddenAt(7)).toEqual([[CASH, 'CREDITINV'], [CHEQUE, 'CREDITINV'], [HALA]]);
  // Without rows of his own the owner's hold, so here the cheque is hidden for cash invoices
  // instead.
  expect(await hiddenAt(8)).toEqual([[CASH, 'CREDITINV'], [CHEQUE, 'CASHINV'], [HALA]]);
  // SPAN is in neither list above and is offered once the device is a desktop.
  Object.defineProperty(app.core, 'deviceType', { value: 'Desktop' });
  expect(await hiddenAt(8)).toContainEqual([SPAN]);
});

/**
 * Invoice and receipt have different numbers, so that a test can tell which one a request took:
 * INV1 for gateways, REC1 for terminals.
 */
const charge: Charge = {
  CustomerID: 7,
  paymentAmount: 40,
  transactionAmount: 69,
  transactionDate: '20270101100000000',
  invoice: { VouNumber: 'INV1', VouTypeID: 1 },
  receipt: { VouNumber: 'REC1', VouTypeID: 9 },
  transactionPaymentUniqueID: 'attempt',
};
const paidWith = (...types: number[]) =>
  serviceFor({ totalOf: (paymentType) => (types.includes(paymentType) ? 40 : 0) });
/**
 * Cash is paid as well, to show that it does not count as an online payment. The check also
 * catches a type without a service, for which serviceFor answers ok with undefined.
 */
function serviceOf(paymentType: number) {
  const choice = paidWith(CASH, paymentType);
  if (!choice.ok || !choice.service) throw new Error('Nobody takes the money');
  return choice.service;
}

test('a gateway is told where to go by the salesman first, then by the company', async () => {
  const { data } = await startRules({
    bfrdPaymentType: [type(HALA), type(TAMARA)],
    bfrdPaymentTypeConfig: [parameters(HALA, { URL: 'company', Token: 'secret' })],
    bfrdOwnerPaymentTypeConfig: [parameters(HALA, { URL: 'own' })],
  });
  const found = await data.transaction((tx) => getPaymentParameters(tx, HALA));
  // The rows are merged value by value: the URL comes from the owner's row, while the token, which
  // that row lacks, remains the company's. Neither names a PaymentGatewayID, so it becomes 1.
  expect(openingOf(serviceOf(HALA), charge, found)).toMatchObject({
    ok: true,
    info: { paymentUrl: 'own', token: 'secret', paymentGatewayID: 1, transactionNumber: 'INV1' },
  });
  // A type without any rows gives an empty object, which the request functions can still take
  // apart.
  expect(await data.transaction((tx) => getPaymentParameters(tx, TAMARA))).toEqual({});
});

test.each([
  ['1', true],
  [1, true],
  ['0', false],
  ['', false],
  [undefined, false],
])('a terminal whose IsActive is %j', (IsActive, ok) => {
  // IsActive may come as text or as a number, so openingOf turns it into text and then into an
  // integer; only 1 opens the terminal.
  const opening = openingOf(serviceOf(GEIDEA), charge, { TID: 'T1', IsActive });
  expect(opening).toMatchObject(
    ok
      ? { info: { TID: 'T1', transactionNumber: 'REC1', transactionPaymentUniqueID: 'attempt' } }
      : { message: 'IncorrectGeideaRegistration' },
  );
});

test('one online payment at most, and only a reply that names what was paid', () => {
  expect(paidWith(CASH)).toEqual({ ok: true, service: undefined });
  expect(paidWith(HALA, GEIDEA)).toEqual({ ok: false, message: 'OneOnlinePaymentOnly' });
  const read = (json?: string) => readReply(serviceOf(GEIDEA), json);
  // Both values change their type: the amount "40.5" becomes a number, and the reference 123
  // becomes text.
  expect(read('{"amount":"40.5","rrn":123}')).toEqual({ amount: 40.5, reference: '123' });
  // None of these has an rrn, and text that is no JSON counts the same: the answer is undefined,
  // not a payment of 0.
  for (const silence of [undefined, '', 'null', '{"ORDER_ID":"9"}', 'no JSON']) {
    expect(read(silence)).toBeUndefined();
  }
});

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
  // Only the named properties are compared, so each row of the table states just what its settings
  // decide.
  expect(cashRuleOf(app, { invoiceType })).toMatchObject(expected);
});

test('two cartons for cash, then a cheque, by the settings of the company', async () => {
  const { app, voucher, lines } = await startVoucher([{ prices: { PListSellPrice1: 2.5 } }], {
    settings: { CashDefaultPayment: 2, DealingWithIndirectPaymentTypes: 5 },
  });
  voucher.enter(lines[0]!, 'Invoice', { ItemQty: 24 });
  // The 0 makes the cheque an indirect payment. Of the limit of 100 its 40 are used up, which
  // leaves 60; the cash takes nothing from it.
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
  const cash = { PaymentTypeID: CASH, CurrencyID: 1, Checked: 1 } as const;
  // Cash that is checked without a Value takes the whole total of 69.
  expect(paymentOf([cash], terms).InvoicePaymentVal).toBe(69);
  const payment = paymentOf([cash, { ...cash, PaymentTypeID: CHEQUE, Value: 40 }], terms);
  // With CashDefaultPayment 2 the cash gives way to the cheque: 69 - 40 = 29.
  expect(payment.totalOf(CASH)).toBe(29);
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
  const app = await startRules({
    bfrdAdvanceNote: [
      note('new', '20260301000000000'),
      note('old', '20260201000000000'),
      note('pending', '20260101000000000', 1),
    ],
  });
  // The pending note is the oldest, yet it is left out; the other two come back by date, not in
  // the order they were stored.
  const notes = await app.data.transaction((tx) => getCustomerBalanceData(tx, 7));
  expect(notes.map(({ AdvanceNoteNumber }) => AdvanceNoteNumber)).toEqual(['old', 'new']);

  // Months count from 0, so this is 11 April 2026, nine in the morning.
  app.core.getDate = () => new Date(2026, 3, 11, 9);
  const terms = [
    { PaymentTermID: 1, PaymentTermFromDay: 0, PaymentTermToDay: 10, PaymentTermDiscount: 0.05 },
    { PaymentTermID: 1, PaymentTermFromDay: 11, PaymentTermToDay: 20, PaymentTermDiscount: 0.02 },
  ];
  // From 11 April these lie 20 days ahead, then 10, 11 and 41 days back. A date still to come gets
  // the first discount, 10 is the last day of the first term, and 41 is beyond both. Noon of 31
  // March is not quite 11 full days ago but counts as 11.
  const discounts = ['20260501000000000', '20260401235900000', '20260331120000000', '20260301000000000'];
  expect(discounts.map((date) => getCustomerDueDiscount(app, terms, date))).toEqual([0.05, 0.05, 0.02, 0]);
});
