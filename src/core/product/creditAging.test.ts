/*
 * Checks into which intervals an invoice falls, first at the edges of single intervals with a
 * fixed time, then through the sums that are read from the test app's data. The first test needs
 * no app, since belongsTo() gets interval, calculation and time from its caller.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { addDays, toTolkaString } from '../../base/dates.ts';
import type { SmartKpi } from '../../data/tables/dashboard.ts';
import { type AgingInterval, belongsTo, OVERDUE, readCreditAging } from './creditAging.ts';

const NOW = new Date(2026, 2, 2, 8, 0);
/**
 * A ToDays of -1 leaves the first interval without end. The last is known as overdue by its
 * IntervalID, not by its FromDays.
 */
const intervals: AgingInterval[] = [
  { IntervalID: 0, FromDays: 61, ToDays: -1 },
  { IntervalID: 1, FromDays: 31, ToDays: 60 },
  { IntervalID: 2, FromDays: 0, ToDays: 30 },
  { IntervalID: OVERDUE, FromDays: -1, ToDays: null },
];

const HOUR = 1 / 24;
// By age an invoice may be in two intervals: one of 45 days is in that of 31 to 60, and overdue
// for 15 days. By due date the overdue ones are in no other.
test.each([
  // By the days since the invoice, which is due after 30 of them.
  { calculation: 1, age: 45, within: [1, OVERDUE] },
  { calculation: 1, age: 30 + 5 * HOUR, within: [2, OVERDUE] },
  { calculation: 1, age: 31, within: [1, OVERDUE] },
  { calculation: 1, age: 400, within: [0, OVERDUE] },
  { calculation: 1, age: 0, within: [2] },
  // Made since the sums were read.
  { calculation: 1, age: -HOUR / 2, within: [2] },
  // By the days until it is due.
  { calculation: 2, age: 30 - 10 * HOUR, within: [2] },
  { calculation: 2, age: 30 + HOUR, within: [OVERDUE] },
  { calculation: 2, age: -2, within: [1] },
  // Due this morning.
  { calculation: 2, age: 30 + HOUR / 10, within: [OVERDUE] },
])('an invoice of $age days belongs to the intervals $within', ({ age, calculation, within }) => {
  const date = new Date(NOW.getTime() - age * 86_400_000);
  const invoice = { InvoiceDate: toTolkaString(date), InvoiceDueDate: toTolkaString(addDays(date, 30)) };
  const found = intervals.filter((interval) => belongsTo(interval, calculation, NOW)(invoice));
  expect(found.map(({ IntervalID }) => IntervalID)).toEqual(within);
});

test('the intervals begin with the longest and end with what is overdue, for all customers or one', async () => {
  const t = await startTestApp({ user: 'sami' });
  const aging = (customerId?: number) =>
    t.app.data.transaction((tx) => readCreditAging(t.app, tx, customerId));
  const all = await aging();
  expect(
    all!.intervals.map(({ count, FromDays, IntervalValue }) => [FromDays, count, IntervalValue]),
  ).toEqual([
    [31, 0, 0],
    [8, 20, 46_215],
    [0, 20, 17_300],
    [-1, 5, 4_202.5],
  ]);
  // The overdue sum is part of the total: 46,215 + 17,300 + 4,202.5.
  expect(all!.totalCreditAging).toBe(67_717.5);

  // Days that the company has written as texts are the same days.
  const texts = [
    { FromDays: '0', ToDays: '7' },
    { FromDays: '8', ToDays: '-1' },
  ];
  // Unless they are read as numbers, "7" + 1 would end the interval at day 71. The shorter
  // interval is named first here, yet the longer has to come first in the answer.
  const ParamJson = JSON.stringify({ AgingCalculation: 2, IntervalPeriod: texts });
  // Holds for one reading only, so the last check below uses the app's own intervals again.
  vi.spyOn(t.app.tolka, 'getSmartKpiDetails').mockReturnValueOnce({ ParamJson } as SmartKpi);
  expect((await aging())!.intervals.map(({ IntervalValue }) => IntervalValue)).toEqual([
    46_215, 17_300, 4_202.5,
  ]);

  const [debtor] = await t.rows<{ CustomerID: number; CustomerBalance: number }>(
    'SELECT CustomerID, CustomerBalance FROM bfrdCustomer WHERE CustomerBalance > 0',
  );
  // The invoices of a single customer, overdue ones included, must add up to his balance.
  expect((await aging(debtor!.CustomerID))!.totalCreditAging).toBe(debtor!.CustomerBalance);
});
