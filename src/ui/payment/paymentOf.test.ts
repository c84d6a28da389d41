/*
 * Checks the payment arithmetic against fixed tables and against a long random run. Each case
 * starts from one shared set of terms, overrides a few of them, and feeds entered lines to
 * `paymentOf`. Its result is then read directly, turned into receipt lines, or handed on to
 * `creditAfter`. The random run also sends its lines through `changePayments`, and compares the
 * outcome with a separate count in whole cents. Nothing changes the shared terms and lines; cases
 * spread them into copies.
 */
import { expect, test } from 'vitest';
import { round } from '../../core/utils/numbers.ts';
import { ADVANCE_NOTE, CASH, CHEQUE, LOYALTY_POINTS, WIRE_TRANSFER } from './paymentKinds.ts';
import { changePayments, type PaymentLine, type PaymentTerms, paymentOf, receiptLines } from './paymentOf.ts';
import { type CreditTerms, creditAfter } from './paymentRules.ts';

const terms: PaymentTerms & CreditTerms = {
  InvoiceTotalVal: 69,
  InvoiceCustomAllowance: 0,
  CurrencyID: 1,
  cash: { isTaken: true, isFilled: true, givesWay: true },
  pointsSpent: 0,
  CurrentCreditLimit: 1000,
  CurrentCheckLimit: 500,
  CurrentOwnerCreditLimitValue: 2000,
  ConsiderInSalesmanCreditLimit: 0,
  CheckAffectCredit: 0,
  AllowExceedSalesmanCreditLimit: 0,
  indirectTypes: new Set(),
  // Rounding here lets the tables compare decimals exactly: 18.7 + 10.1 has to come out as 28.8.
  toMoney: (value) => round(value, 3),
};
/**
 * Without an amount the `Value` key is left out, so own cash counts as untyped and is computed. An
 * explicit 0 is kept, and then means that the salesman typed nothing as the amount.
 */
const paid = (PaymentTypeID: number, Value?: number, more: Partial<PaymentLine> = {}): PaymentLine => ({
  PaymentTypeID,
  CurrencyID: 1,
  Checked: 1,
  ...(Value === undefined ? {} : { Value }),
  ...more,
});
const cash = paid(CASH);
const dollars = paid(CASH, 10.1, { CurrencyID: 2 });
const keeps = { ...terms.cash, givesWay: false };
const notFilled = { ...terms.cash, isFilled: false };

// The third number leaves out cash that only the app filled in, so it can exceed what
// InvoicePaymentVal seems to leave. With 10.1 in dollars and a cheque of 40.2, 50.3 of 69 is
// covered: own cash is filled with 18.7, cash totals 28.8, 69 is paid, and 18.7 may still be paid
// otherwise.
test.each<[string, PaymentLine[], Partial<PaymentTerms>, [cash: number, paid: number, remaining: number]]>([
  ['all is cash', [cash], {}, [69, 69, 69]],
  ['a cheque takes its part', [cash, paid(CHEQUE, 40)], {}, [29, 69, 29]],
  ['a cheque that does not count', [cash, paid(CHEQUE, 40, { Checked: 0 })], {}, [69, 69, 69]],
  ['cash in two currencies', [cash, dollars, paid(CHEQUE, 40.2)], {}, [28.8, 69, 18.7]],
  ['an allowance', [cash], { InvoiceCustomAllowance: 10 }, [59, 59, 59]],
  ['more than there is to pay', [cash, paid(CHEQUE, 80)], {}, [0, 80, 0]],
  ['cash that was typed stays', [paid(CASH, 50), paid(CHEQUE, 40)], {}, [50, 90, 0]],
  ['even when it is nothing', [paid(CASH, 0), paid(CHEQUE, 40)], {}, [0, 40, 29]],
  ['cash that was taken off', [{ ...cash, Checked: 0 }, paid(CHEQUE, 40)], {}, [0, 40, 29]],
  ['cash that does not give way', [cash, paid(CHEQUE, 40)], { cash: keeps }, [69, 109, 29]],
  ['cash that nobody fills in', [cash, paid(CHEQUE, 40)], { cash: notFilled }, [0, 40, 29]],
  ['no cash is taken', [paid(CASH, 69)], { cash: { ...notFilled, isTaken: false } }, [0, 0, 69]],
])('what is paid: %s', (_, lines, more, expected) => {
  const payment = paymentOf(lines, { ...terms, ...more });
  expect([payment.totalOf(CASH), payment.InvoicePaymentVal, payment.RemainingPayValue]).toEqual(expected);
});

/**
 * Has `Received` but no `Value`, since a typed value would win over what was handed over.
 */
const handed = (Received: number): PaymentLine => ({ ...cash, Received });

// Cash handed over pays only what the other lines leave, whatever the cash rule says about filling
// in or giving way. With 100 handed over beside a cheque of 60, 9 of the 69 is left to pay, so 91
// goes back.
test.each<[string, PaymentLine[], Partial<PaymentTerms>, [cash: number, unpaid: number, change: number]]>([
  ['more than it costs', [handed(100)], {}, [69, 0, 31]],
  ['less than it costs', [handed(50)], {}, [50, 19, 0]],
  ['all of it, and a part by cheque', [handed(100), paid(CHEQUE, 60)], {}, [9, 0, 91]],
  ['something for what a cheque has paid', [handed(20), paid(CHEQUE, 69)], {}, [0, 0, 20]],
  ['more, with an allowance', [handed(100)], { InvoiceCustomAllowance: 10 }, [59, 0, 41]],
  ['something beside dollars', [handed(100), dollars], {}, [69, 0, 41.1]],
  ['money where none is filled in', [handed(100)], { cash: notFilled }, [69, 0, 31]],
  ['money where cash does not give way', [handed(100), paid(CHEQUE, 40)], { cash: keeps }, [29, 0, 71]],
])('who hands over %s', (_, lines, more, expected) => {
  const payment = paymentOf(lines, { ...terms, ...more });
  expect([payment.totalOf(CASH), payment.unpaid, payment.change]).toEqual(expected);
  expect(payment.excess).toBe(0);
});

/** Small and repeatable. */
function* numbers(seed: number): Generator<number, never> {
  // The seed must not be 0, or every number would be 0. The products stay far below 2^53, so the
  // sequence is exact and a failing sale comes up again on the next run.
  for (let state = seed; ; ) {
    state = (state * 48_271) % 2_147_483_647;
    yield state;
  }
}

test('whatever a customer pays in whatever order, the receipt comes to the total, and he gets back what is over', () => {
  const random = numbers(20_270_102);
  const below = (most: number): number => random.next().value % most;
  const money = { ...terms, toMoney: (value: number) => round(value, 2) };
  for (let sale = 0; sale < 5000; sale++) {
    // Counted in cents by hand, beside the payments that the app keeps.
    const total = 1 + below(100_000);
    // Holds one amount for each kind other than cash; entering a kind again replaces its amount,
    // just as `changePayments` replaces its lines.
    const otherwise = new Map<number, number>();
    let received: number | undefined;
    let lines: PaymentLine[] = [cash];
    for (let step = 0; step < 6; step++) {
      const type = [CASH, CHEQUE, ADVANCE_NOTE, WIRE_TRANSFER][below(4)]!;
      const others = [...otherwise].reduce((sum, [one, value]) => (one === type ? sum : sum + value), 0);
      // Cash may be up to nearly twice the total, so that change occurs. Other kinds get at most
      // what their fellows leave, which is why the excess expected below is always 0.
      const value = type === CASH ? below(2 * total) : below(total - others + 1);
      if (type === CASH) received = value;
      else otherwise.set(type, value);
      const entered = type === CASH ? handed(value / 100) : paid(type, value / 100);
      lines = changePayments(lines, { type, lines: [entered], cash, isAlone: () => false });

      const rest = total - [...otherwise.values()].reduce((sum, one) => sum + one, 0);
      // Until cash has been handed over, the app's own cash fills the whole rest. For a total of
      // 6900 cents, 4000 by cheque and 10000 received, the rest is 2900: all of it is paid in cash
      // and 7100 goes back.
      const inCash = Math.min(received ?? rest, rest);
      const payment = paymentOf(lines, { ...money, InvoiceTotalVal: total / 100 });
      const told = [payment.totalOf(CASH), payment.unpaid, payment.change, payment.excess];
      const expected = [inCash, rest - inCash, (received ?? inCash) - inCash, 0];
      expect(told.map((one) => Math.round(one * 100))).toEqual(expected);
      const receipt = receiptLines(payment, 'REC1', 1).map(({ PaymentVal }) => Math.round(PaymentVal * 100));
      // Lines worth 0 get no receipt line, yet the sum must still be the total less what is
      // unpaid.
      expect(receipt.reduce((sum, one) => sum + one, 0)).toBe(total - (rest - inCash));
    }
  }
});

/**
 * The amount equals the customer's credit limit of 1000, so the first expected number is simply
 * what the payments give back: 0 when nothing is paid, 400 after 400 in cash.
 */
const sale = { InvoiceTotalVal: 1000, cash: notFilled };
const later = { indirectTypes: new Set([WIRE_TRANSFER]) };

test.each<[string, PaymentLine[], Partial<PaymentTerms & CreditTerms>, [customer: number, salesman: number]]>(
  [
    ['nothing is paid', [], {}, [0, 2000]],
    ['cheques are money', [paid(CHEQUE, 700)], {}, [700, 2000]],
    ['cheques are credit', [paid(CHEQUE, 700)], { CheckAffectCredit: 1 }, [0, 2000]],
    ['cheques within their limit', [paid(CHEQUE, 300)], { CheckAffectCredit: 2 }, [300, 2000]],
    ['cheques beyond their limit', [paid(CHEQUE, 700)], { CheckAffectCredit: 2 }, [500, 2000]],
    ['an allowance', [paid(CASH, 100)], { InvoiceCustomAllowance: 50 }, [150, 2000]],
    [
      'money that comes later',
      [paid(WIRE_TRANSFER, 400), paid(CASH, 100)],
      { ...later, AllowExceedSalesmanCreditLimit: 4 },
      [100, 1100],
    ],
    ['the salesman for the unpaid', [paid(CASH, 400)], { AllowExceedSalesmanCreditLimit: 1 }, [400, 1400]],
    ['the salesman for all', [paid(CASH, 400)], { AllowExceedSalesmanCreditLimit: 5 }, [400, 1000]],
    ['not for this customer', [], { AllowExceedSalesmanCreditLimit: 3 }, [0, 2000]],
    [
      'for this customer',
      [],
      { AllowExceedSalesmanCreditLimit: 6, ConsiderInSalesmanCreditLimit: 1 },
      [0, 1000],
    ],
  ],
)('what is left of the credit: %s', (_, lines, more, expected) => {
  // Later spreads win, so a case can override the sale as well as the terms. Both functions get
  // the same object, which keeps the payment and the credit on the same rules.
  const all = { ...terms, ...sale, ...more };
  const { NextCreditLimit, NextOwnerCreditLimitValue } = creditAfter(paymentOf(lines, all), all);
  expect([NextCreditLimit, NextOwnerCreditLimitValue]).toEqual(expected);
});

test('advance notes and points that are in use', () => {
  const lines = [paid(ADVANCE_NOTE, 10), paid(ADVANCE_NOTE, 5.5), paid(LOYALTY_POINTS, 20), cash];
  const payment = paymentOf(lines, { ...terms, pointsSpent: 7 });
  expect(payment).toMatchObject({
    customerAllowedRemainingBalance: 15.5,
    customerLoyaltyRemainingBalance: 27,
    InvoicePaymentVal: 69,
  });
});

test('a receipt has a line for each payment that counts, each with a number of its own', () => {
  const cheque = paid(CHEQUE, 40, { Number: '881', CheckDate: '20270301093000000', BankID: 4, DrawerID: 2 });
  // The unchecked transfer must vanish from the rows, and it takes nothing from the cash either:
  // 69 - 10.1 - 40 leaves 18.9.
  const lines = [cash, { ...dollars, ExchangeRate: 3.75 }, cheque, paid(WIRE_TRANSFER, 5, { Checked: 0 })];
  const rows = receiptLines(paymentOf(lines, terms), 'REC1', 1);
  expect(rows).toMatchObject([
    { PaymentType: CASH, PaymentNumber: 'REC1', PaymentVal: 18.9, CurrencyID: 1, CurrConvRate: 1 },
    { PaymentType: CASH, PaymentNumber: 'REC1_2', PaymentVal: 10.1, CurrencyID: 2, CurrConvRate: 3.75 },
    {
      PaymentType: CHEQUE,
      PaymentNumber: '881',
      BankID: 4,
      DrawerId: 2,
      CheckDueDate: '20270301093000000',
      CheckDueFiscDate: '20270301000000000',
    },
  ]);
  // Even a typed amount stops counting where cash is not taken, so no line is left.
  const noCash = { ...terms, cash: { ...notFilled, isTaken: false } };
  expect(receiptLines(paymentOf([paid(CASH, 69)], noCash), 'REC1', 1)).toEqual([]);
  const all = rows.reduce((sum, { PaymentVal }) => sum + PaymentVal, 0);
  expect(all).toBeCloseTo(terms.InvoiceTotalVal, 9);
});
