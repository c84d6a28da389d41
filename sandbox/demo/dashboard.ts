/** The counters of the salesman's year, month and week so far; the day's begin at nothing. */
import { bfrdDashboard } from '../../src/data/tables/dashboard.ts';
import { TODAY_ONLY } from '../../src/visits/customer/dashboard.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';

const coverage = {
  InRouteCustomers: { PerYear: 2_142, PerMonth: 182, PerWeek: 42, PerDay: 14 },
  InRouteVisitedCustomers: { PerYear: 1_987, PerMonth: 171, PerWeek: 39, PerDay: 0 },
  OutRouteVisitedCustomers: { PerYear: 214, PerMonth: 16, PerWeek: 3, PerDay: 0 },
  InRouteVisitedProductiveCustomers: { PerYear: 1_604, PerMonth: 139, PerWeek: 31, PerDay: 0 },
  OutRouteVisitedProductiveCustomers: { PerYear: 131, PerMonth: 9, PerWeek: 2, PerDay: 0 },
};

const counter = (DashboardKey: string, value: number) => ({
  DashboardKey,
  DashboardValue: String(value),
  DashboardValueType: 'decimal',
});

export default demo(() => [
  rows(bfrdDashboard, [
    ...Object.entries(coverage).flatMap(([name, periods]) =>
      Object.entries(periods).map(([period, value]) => counter(name + period, value)),
    ),
    ...TODAY_ONLY.map((name) => counter(name, 0)),
  ]),
]);
