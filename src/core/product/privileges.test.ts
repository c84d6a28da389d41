/*
 * Checks what a signed-in user may do at a fixed moment: his rights to kinds of vouchers, the
 * order in which those kinds are listed, and whether an unpaid invoice holds him up. Rows given to
 * `startRules` stand for what the company sent, and the answers come from `tolka`. The expected
 * values depend on the faked clock, since weekdays off, holidays, working hours and due dates are
 * measured against it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { settings, startRules } from './testRules.ts';

/** A Thursday. */
const now = new Date(2026, 2, 5, 10, 30);
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now }));
afterEach(() => void vi.useRealTimers());

/**
 * Privileges are bits of one number: `VIEW + PRINT` is 18, and 18 & 8 is 0, so it does not include
 * `CANCEL`.
 */
const VIEW = 2;
const CANCEL = 8;
const PRINT = 16;
/**
 * The hours of the day count here, not the date of 1900 they are stored with.
 */
const workHours = { StartTime: '19000101080000000', EndTime: '19000101170000000' };
const kind = (VouTypeID: number, VouTypeCode: string) => ({ VouTypeID, VouTypeCode, CurrentSerial: 1 });

// Answers stand in the order `VIEW`, `CANCEL`, `PRINT`. The row grants the first and last on
// working days and `CANCEL` on days off, so a swapped answer shows which set was applied. A
// holiday at noon on 5 February is 27 days and 22.5 hours past and still counts; one at ten
// o'clock is half an hour beyond the 28 days. A user without a row of his own is refused nothing.
test.each([
  ['within the window', {}, {}, [], [true, false, true]],
  ['outside of it', { EndTime: '19000101100000000' }, {}, [], [false, false, false]],
  [
    'on a weekday off, although it is worked',
    {},
    { WeekEnd2: 'Thursday', CanWorkInWeekEnds: 1 },
    [],
    [false, true, false],
  ],
  ['four weeks after a holiday', {}, {}, ['20260205120000000'], [false, true, false]],
  ['later', {}, {}, ['20260205100000000'], [true, false, true]],
  ['before a holiday', {}, {}, ['20260306000000000'], [true, false, true]],
  ['of another user', { HHUserID: 6 }, {}, [], [true, true, true]],
])('privileges %s', async (_, changes, rules, holidays, allowed) => {
  const app = await startRules({
    bfrdSetting: settings(rules),
    bfrdHoliday: holidays.map((HolidayDate) => ({ HolidayDate })),
    bfrdOwnerVou: [kind(4, 'CASHINV')],
    bfrdHHUserPrivilegeVou: [
      {
        HHUserID: 5,
        VouType: 4,
        Privilege: VIEW + PRINT,
        HolidayPrivilege: CANCEL,
        ...workHours,
        ...changes,
      },
    ],
  });
  app.core.setSetting('HHUserID', 5);
  const answers = [VIEW, CANCEL, PRINT].map((privilege) => app.tolka.getVouPri('CASHINV', privilege));
  expect(await Promise.all(answers)).toEqual(allowed);
});

test('papers list the kinds of vouchers in the order of their privileges, each once', async () => {
  // User 0 is the one looked up while no `HHUserID` is set.
  const privilege = { HHUserID: 0, Privilege: 1, HolidayPrivilege: 1, ...workHours };
  const { tolka } = await startRules({
    bfrdOwnerVou: [kind(4, 'CASHINV'), kind(5, 'RETURN'), kind(6, 'RECEIPT'), kind(7, 'ORDER')],
    bfrdHHUserPrivilegeVou: [
      { VouType: 4, Sequence: 2, ...privilege },
      { VouType: 5, Sequence: 1, ...privilege },
      { VouType: 6, Sequence: null, ...privilege },
    ],
  });
  // Asking for a right is what fills the list. `ORDER` has no privilege row and so gets no place,
  // while the second `CASHINV` replaces the first. A missing `Sequence` counts as 0 and puts
  // `RECEIPT` in front.
  for (const code of ['CASHINV', 'RETURN', 'RECEIPT', 'ORDER', 'CASHINV']) await tolka.getVouPri(code, 1);
  expect(tolka.VoucherSequence).toEqual([
    { VoucherType: 'RECEIPT', Sequence: 0, VouType: 6 },
    { VoucherType: 'RETURN', Sequence: 1, VouType: 5 },
    { VoucherType: 'CASHINV', Sequence: 2, VouType: 4 },
  ]);
});

const AT_ONCE = 1;
const IN_30_DAYS = 2;
const ON_CREDIT = 3;

const customer = (CustomerID: number, PaymentTermID: number, PaymentMethodID = ON_CREDIT) => ({
  CustomerID,
  PaymentTermID,
  PaymentMethodID,
});
/**
 * `rest` is what remains to be paid: 110.001 − 100 − 0.001 = 10 by default. The odd thousandth
 * makes both kinds of payment count and brings in the traces of binary fractions.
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

// The code is 0 for none, 1 for overdue and 2 for due today. An invoice due at 18:00 is not yet
// due at 10:30. What is left counts by the decimals of `MoneyRound`: 0.001 holds him up with
// three, but not with two.
test.each([
  ['one due today', [invoice(1, today)], 2],
  ['one overdue, whichever was read first', [invoice(1, today), invoice(1, yesterday)], 1],
  ['one due later today', [invoice(1, '20260305180000000')], 0],
  ['one paid but for a trace', [invoice(1, yesterday, 0.0004)], 0],
  ['one with a thousandth left', [invoice(1, yesterday, 0.001)], 1],
  ['one with a thousandth left, where there are cents only', [invoice(1, yesterday, 0.001)], 0, 2],
  ['one with less than half a dinar left, where there are no coins', [invoice(1, yesterday, 0.4)], 0, 0],
  ['one paid too much', [invoice(1, yesterday, -5)], 0],
  ['one that is settled', [invoice(1, yesterday, 10, 'T')], 0],
  ['one with a term', [invoice(2, yesterday)], 0],
  ['one of a customer who pays in cash', [invoice(3, yesterday)], 0],
])('invoices that hold the salesman up: %s', async (_, bfrdInvoiceAging, code, MoneyRound = 3) => {
  const rows = {
    bfrdInvoiceAging,
    bfrdCustomer: [customer(1, AT_ONCE), customer(2, IN_30_DAYS), customer(3, AT_ONCE, 1)],
    bfrdPaymentTerm: [
      { PaymentTermID: AT_ONCE, StartDueID: 1, PaymentTermDueDays: 0 },
      { PaymentTermID: IN_30_DAYS, StartDueID: 1, PaymentTermDueDays: 30 },
    ],
  };
  // With the setting at 0 the same rows must give 0, whatever is due.
  for (const MustDueTodayInvoices of [1, 0]) {
    const { data, tolka } = await startRules({
      ...rows,
      bfrdSetting: settings({ MustDueTodayInvoices, MoneyRound }),
    });
    const answer = await data.transaction((tx) => tolka.IsValidDueTodayInvoices(tx));
    expect(answer).toBe(MustDueTodayInvoices && code);
  }
});
