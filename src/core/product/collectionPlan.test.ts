/*
 * Checks whose debts are summed for a supervisor: isOf() picks the rows of a plan, and owedIn()
 * adds them up with each customer counted once.
 */
import { expect, test } from 'vitest';
import { round } from '../utils/numbers.ts';
import { isOf, owedIn, type PlanCustomer, type Whose } from './collectionPlan.ts';

const row = (OwnerID: number, CustomerID: number, owed: number, InTodayRoute = 0) =>
  ({
    OwnerID,
    CustomerID,
    InTodayRoute,
    CustomerCreditLimit: 100,
    CustomerOutstandingInvoice: owed,
    CustomerOverdueInovice: owed / 2,
  }) as PlanCustomer;

/** Customer 2 has two salesmen, who tell different things of him. */
const plan = [row(101, 1, 10.006), row(101, 2, 20), row(106, 2, 30, 1), row(106, 3, 40, 1)];

// For all customers, customer 2 counts with the 20 of his first row: 10.01 + 20 + 40 = 70.01.
test.each<[what: string, whose: Whose, isToday: boolean, sums: number[]]>([
  ['all customers, each once', {}, false, [300, 70.01, 35]],
  ['those of today, as they are on that route', {}, true, [200, 70, 35]],
  ['those of a salesman', { owners: [106] }, false, [200, 70, 35]],
  ['a customer of a salesman', { owners: [101], customers: [2, 3] }, false, [100, 20, 10]],
  ['nobody', { owners: [] }, false, [0, 0, 0]],
])('what is owed by %s', (_, whose, isToday, sums) => {
  // Today's rows are picked before customers are counted once. So customer 2 counts with the 30 of
  // his second row, and 30 + 40 = 70.
  const seen = plan.filter(isOf(whose)).filter(({ InTodayRoute }) => !isToday || InTodayRoute === 1);
  const { limit, overdue, owed } = owedIn(seen, (value) => round(value, 2));
  expect([limit, owed, overdue]).toEqual(sums);
});
