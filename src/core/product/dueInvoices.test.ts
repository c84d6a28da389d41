/*
 * Checks which unpaid invoices stop the salesman, and whether the answer is overdue (1), due today
 * (2) or none (0). Each case puts its invoices beside three customers who differ in term and
 * payment method, and runs with the setting on and off.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { settings, startRules } from './testRules.ts';

// The hour matters: an invoice due today at midnight counts at 10:30, one due at 18:00 does not
// yet.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 5, 10, 30) }));
afterEach(() => void vi.useRealTimers());

const AT_ONCE = 1;
const IN_30_DAYS = 2;
const ON_CREDIT = 3;

const customer = (CustomerID: number, PaymentTermID: number, PaymentMethodID = ON_CREDIT) => ({
  CustomerID,
  PaymentTermID,
  PaymentMethodID,
});
/**
 * Total less both payments leaves `rest`, but only up to floating point traces, so the cases near
 * 0.001 also test the rounding.
 */
const invoice = (CustomerID: number, InvoiceDueDate: string, rest = 10, PaymentStatusID = 'O') => ({
  CustomerID,
  InvoiceDueDate,
  PaymentStatusID,
  InvoiceTotalVal: 100.001 + rest,
  InvoicePaidVal: 100,
  NewPaymentVal: 0.001,
});
const yesterday = '20260304000000000';
const today = '20260305000000000';

test.each([
  ['one due today', [invoice(1, today)], 2],
  ['one overdue, whichever was read first', [invoice(1, today), invoice(1, yesterday)], 1],
  ['one due later today', [invoice(1, '20260305180000000')], 0],
  ['one paid but for a trace', [invoice(1, yesterday, 0.0004)], 0],
  ['one with a thousandth left', [invoice(1, yesterday, 0.001)], 1],
  ['one paid too much', [invoice(1, yesterday, -5)], 0],
  ['one that is settled', [invoice(1, yesterday, 10, 'T')], 0],
  ['one with a term', [invoice(2, yesterday)], 0],
  ['one of a customer who pays in cash', [invoice(3, yesterday)], 0],
])('invoices that hold the salesman up: %s', async (_, bfrdInvoiceAging, code) => {
  const rows = {
    bfrdInvoiceAging,
    bfrdCustomer: [customer(1, AT_ONCE), customer(2, IN_30_DAYS), customer(3, AT_ONCE, 1)],
    bfrdPaymentTerm: [
      { PaymentTermID: AT_ONCE, StartDueID: 1, PaymentTermDueDays: 0 },
      { PaymentTermID: IN_30_DAYS, StartDueID: 1, PaymentTermDueDays: 30 },
    ],
  };
  for (const MustDueTodayInvoices of [1, 0]) {
    const { data, tolka } = await startRules({ ...rows, bfrdSetting: settings({ MustDueTodayInvoices }) });
    const answer = await data.transaction((tx) => tolka.IsValidDueTodayInvoices(tx));
    // With the setting at 0 the expression is 0, so no invoice may hold him up then; with 1 it is
    // the code of the case.
    expect(answer).toBe(MustDueTodayInvoices && code);
  }
});
