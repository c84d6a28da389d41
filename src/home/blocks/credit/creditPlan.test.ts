/*
 * Checks the credit plan twice: as plain arithmetic, by giving `creditPlan` made-up sums and
 * parameters, and as a user meets it, by tapping through the block in a started app. The first
 * part fixes when there is no plan and how amounts are cut; the second that the chips switch
 * between the parts.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import { creditPlan, type OwedByCustomers, readCreditPlan } from './creditPlan.ts';

/**
 * Each case spreads its own sums over these zeros, so what a case leaves out is 0.
 */
const nothing: OwedByCustomers = {
  invoices: 0,
  owed: 0,
  overdue: 0,
  owedToday: 0,
  overdueToday: 0,
  limit: 0,
  limitToday: 0,
  salesmanLimit: 0,
};

// The amounts left are cut, not rounded: 1,000 - 600.129 = 399.871 becomes 399.8 with one decimal,
// and 500 - 600.129 becomes -100.1. Percentages keep their decimals, and a limit of 0 with nothing
// owed gives 0. In the last case 757.31 must not fall to 757.30 through the trace in the sum.
test.each([
  { of: {}, params: {}, shown: undefined },
  { of: {}, params: { ShowKPIIfNoPendingInvoices: 1 }, shown: [0, 0, 0, 0, 0, 0] },
  {
    of: {
      invoices: 3,
      owed: 600.129,
      overdue: 150,
      owedToday: 90,
      limit: 1_000,
      limitToday: 80,
      salesmanLimit: 500,
    },
    params: { NumberOfFractionDigits: '1' },
    shown: [399.8, 60.0129, 15, -10, -100.1, 120.0258],
  },
  // As sums of many invoices are: a trace too large.
  {
    of: { invoices: 9, owed: 5_242.690000000001, limit: 6_000, salesmanLimit: 10_000 },
    params: { NumberOfFractionDigits: 2 },
    shown: [757.31, 87.3781666666667, 0, 0, 4_757.31, 52.4269],
  },
])('of $of with $params it shows $shown', ({ of, params, shown }) => {
  const plan = creditPlan({ ...nothing, ...of }, params);
  expect(
    plan && [
      plan.all.left,
      plan.all.owedPercent,
      plan.all.overduePercent,
      plan.today.left,
      plan.salesman.left,
      plan.salesman.owedPercent,
    ],
  ).toEqual(shown);
});

// The numbers hang together: 100,000.00 - 67,717.50 = 32,282.50. The same debt against the
// salesman's own limit leaves 22,282.50, so his limit is 90,000.00.
test('what customers owe is told at home, for all of them, the route and the salesman, and leads to the invoices', async () => {
  const t = await startTestApp({ user: 'sami' });
  expect(t.shown()).toContain('Credit left 32,282.50 SAR');
  await t.tap('Expand', 'Credit left');
  expect(t.shown()).toContain('Owed 67.7% 67,717.50 SAR Overdue 4.2% 4,202.50 SAR Limit 100,000.00 SAR');
  await t.tap('SalesmanFilter');
  expect(t.shown()).toContain('Left of your limit 22,282.50 SAR');
  await t.tap('TodayCollectionPlan_1');
  const plan = await t.app.data.transaction((tx) => readCreditPlan(t.app, tx));
  expect(t.shown()).toContain(`Credit left on the route ${t.app.utils.moneyText(plan!.today.left)} SAR`);
  await t.tap('ShowOutstandingInvoices');
  expect(t.app.core.activePanel!.type).toBe('outstandinginvoice');
});
