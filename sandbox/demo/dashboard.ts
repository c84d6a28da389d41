/** The counters of the salesman's year, month and week so far; the day's begin at nothing. */
import { sumOf } from '../../src/base/arrays.ts';
import {
  addDays,
  getDateMonth,
  getDateWeek,
  getDateYear,
  toToday,
  toTolkaDate,
} from '../../src/base/dates.ts';
import { bfrdDashboard } from '../../src/data/tables/dashboard.ts';
import { TODAY_ONLY } from '../../src/visits/customer/dashboard.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';
import { owners } from './owners.ts';
import { salesDays, VOUCHER } from './salesDays.ts';

/**
 * Builds the dashboard counters for four periods, each with the same five figures, under names
 * joined from figure and period, such as InRouteCustomersPerWeek. A period is known only by its
 * first day: coverage sums the practice history from there until yesterday, and each sum becomes a
 * row whose value is text. The figures that exist for today alone follow as zeros.
 */
const counter = (DashboardKey: string, value: number) => ({
  DashboardKey,
  DashboardValue: String(value),
  DashboardValueType: 'decimal',
});

/** Of the days from the first one until yesterday, and the route of today. */
function coverage(ownerId: number, first: Date, today: Date) {
  // A period that begins today, as Day does, has no yesterday in it: the list stays empty and the
  // sums are 0, so only today's route is left in the planned customers.
  const past = first < today ? salesDays(ownerId, first, addDays(today, -1), today) : [];
  const visits = sumOf(past, (day) => day.visits.length);
  // Customers are distinct per day, not per period: two invoices for one customer count once on
  // the same day, but twice on two days.
  const productive = sumOf(
    past,
    ({ vouchers }) =>
      new Set(vouchers.filter(({ type }) => type === VOUCHER.invoice).map((one) => one.CustomerID)).size,
  );
  return {
    InRouteCustomers: sumOf(past, ({ planned }) => planned) + ROUTE_OF_DAY,
    InRouteVisitedCustomers: visits,
    OutRouteVisitedCustomers: 0,
    InRouteVisitedProductiveCustomers: productive,
    OutRouteVisitedProductiveCustomers: 0,
  };
}
const ROUTE_OF_DAY = 14;

export default demo(({ days, role }) => {
  const today = toToday(toTolkaDate(days.at(0))!);
  const periods = {
    Year: getDateYear(today),
    Month: getDateMonth(today),
    Week: getDateWeek(today),
    Day: today,
  };
  return [
    rows(bfrdDashboard, [
      ...Object.entries(periods).flatMap(([period, first]) =>
        Object.entries(coverage(owners[role].OwnerID, first, today)).map(([name, value]) =>
          counter(`${name}Per${period}`, value),
        ),
      ),
      ...TODAY_ONLY.map((name) => counter(name, 0)),
    ]),
  ];
});
