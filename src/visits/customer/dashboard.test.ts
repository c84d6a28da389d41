import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { settings, startRules } from '../../core/product/testRules.ts';
import { sql } from '../../data/sql.ts';
import { rollOver } from './dashboard.ts';

const VALUES = sql<{ DashboardKey: string; DashboardValue: string }>`
  SELECT DashboardKey, DashboardValue FROM bfrdDashboard ORDER BY Id`;

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

const PERIODS = ['PerYear', 'PerMonth', 'PerWeek', 'PerDay'];
const counters = (name: string) =>
  PERIODS.map((period) => ({ DashboardKey: name + period, DashboardValue: '10', CustomerID: null }));
const customersOn = (RouteDate: number, count: number) =>
  Array.from({ length: count }, (_, CustomerID) => ({
    RouteID: 1,
    RouteDate,
    CustomerID,
    CustomerSequence: 1,
  }));
const fixedTarget = { CoverageAndProductivityFormula: 2, NumberOfTargetCustomersPerDay: 14 };

test.each([
  // The counters of visits and of planned customers, each for the year, the month, the week and the day.
  ['the next day', '20260303', '20260304', {}, '10 10 10 0', '13 13 13 3'],
  ['after two days, in the next week', '20260306', '20260308', {}, '10 10 0 0', '15 15 4 4'],
  ['the first of a month', '20260331', '20260401', {}, '10 0 10 0', '10 0 10 0'],
  ['the first of a year', '20261231', '20270101', {}, '0 0 10 0', '0 0 10 0'],
  ['a year later, in the same month', '20250304', '20260304', {}, '0 0 0 0', '5 5 5 3'],
  ['a target of its own', '20260303', '20260304', fixedTarget, '10 10 10 0', '13 13 13 14'],
])('%s', async (_, last, today, rules, visits, planned) => {
  const noon = (day: string) => new Date(+day.slice(0, 4), +day.slice(4, 6) - 1, +day.slice(6), 12);
  vi.setSystemTime(noon(today));
  const ofCustomer = { DashboardKey: 'LastOrderNumber', DashboardValue: 'ORD7', CustomerID: 7 };
  const app = await startRules({
    bfrdDashboard: [...counters('InRouteVisitedCustomers'), ...counters('InRouteCustomers'), ofCustomer],
    bfrdRoute: [
      ...customersOn(20260303, 2),
      ...customersOn(20260304, 3),
      ...customersOn(20260307, 1),
      ...customersOn(20260308, 4),
    ],
    bfrdSetting: settings(rules),
  });
  app.core.setSetting('LastAccessDate', noon(last));
  const values = await app.data.transaction(async (tx) => {
    await rollOver(app, tx);
    return (await tx.getData(VALUES)).map(({ DashboardValue }) => DashboardValue);
  });
  expect([values.slice(0, 4).join(' '), values.slice(4, 8).join(' '), values[8]]).toEqual([
    visits,
    planned,
    'ORD7',
  ]);
});
