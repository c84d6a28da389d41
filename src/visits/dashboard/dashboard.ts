/**
 * The counters of the salesman's day, week, month and year (`bfrdDashboard`), which the home screen shows. The company
 * sends them with each download; the device counts on. Rows that belong to single customers are left alone.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { getDateMonth, getDateWeek, getDateYear } from '../../base/dates.ts';
import { addToCounter } from '../../core/product/dayCounters.ts';
import { toInt } from '../../core/utils/numbers.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { plannedCustomers, resetCounters, resetDayOfCustomers } from './queries.ts';

/** Kept for each period: their keys end in `PerYear`, `PerMonth`, `PerWeek` and `PerDay`. */
const COVERAGE = [
  'InRouteCustomers',
  'InRouteVisitedCustomers',
  'OutRouteVisitedCustomers',
  'InRouteVisitedProductiveCustomers',
  'OutRouteVisitedProductiveCustomers',
];

export const TODAY_ONLY = [
  'CustomerLocationsItemFilledCount',
  'FilledQtyTodayAllCount',
  'FilledQtyTodayCount',
  'FilledSurveysTodayActualCount',
  'OutOfStockStoreTodayAllCount',
  'OutOfStockStoreTodayCount',
  'TodayTotalNetSales',
  'TodayTotalCollection',
  'TodayReturn',
  'TodaySales',
  'TotalCoverageProductivityVal',
];

/** The target of the day is a fixed number of customers, whatever the route holds. */
const FIXED_TARGET = 2;

export const countVisit = (
  tx: Transaction,
  { InTodayRoute }: Pick<Customer, 'InTodayRoute'>,
): Promise<void> =>
  addToCounter(tx, InTodayRoute ? 'InRouteVisitedCustomersPerDay' : 'OutRouteVisitedCustomersPerDay', 1);

/**
 * A new day begins: what counted for the day before starts again, as does each week, month or year that has ended. The
 * customers planned since the last day of work are added to the periods they fall into.
 */
export async function rollOver({ core, tolka }: App, tx: Transaction): Promise<void> {
  const today = core.getDate();
  const lastDay = core.getDateSetting('LastAccessDate', today);
  const days = await plannedCustomers(tx, toInt(lastDay), toInt(today));
  const plannedFrom = (day: Date): number =>
    sumOf(
      days.filter(({ RouteDate }) => RouteDate >= toInt(day)),
      ({ Customers }) => Customers,
    );

  const startingDay = tolka.getSetting('StartingDayOfWeek', 0);
  const periods = {
    PerYear: getDateYear,
    PerMonth: getDateMonth,
    PerWeek: (day: Date) => getDateWeek(day, startingDay),
  };
  for (const [ending, firstDayOf] of Object.entries(periods)) {
    const hasEnded = toInt(firstDayOf(lastDay)) !== toInt(firstDayOf(today));
    if (hasEnded) await resetCounters(tx, keysOf(ending));
    await addToCounter(tx, `InRouteCustomers${ending}`, plannedFrom(firstDayOf(today)));
  }

  const hasFixedTarget = tolka.getSetting('CoverageAndProductivityFormula', 1) === FIXED_TARGET;
  const target = hasFixedTarget ? tolka.getSetting('NumberOfTargetCustomersPerDay', 0) : plannedFrom(today);
  await resetCounters(tx, [...keysOf('PerDay'), ...TODAY_ONLY]);
  await addToCounter(tx, 'InRouteCustomersPerDay', target);
  await resetDayOfCustomers(tx);
}

const keysOf = (ending: string): string[] => COVERAGE.map((name) => name + ending);
