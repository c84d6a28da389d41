/**
 * The counters of the salesman's day, week, month and year (`bfrdDashboard`), which the home screen shows. The company
 * sends them with each download; the device counts on. Rows that belong to single customers are left alone.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { dayNumber, getDateMonth, getDateWeek, getDateYear } from '../../base/dates.ts';
import { addToCounter } from '../../core/product/dayCounters.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';

/** How many customers were planned and visited in each period. The first counter of each is that of the planned ones. */
const COVERAGE = {
  year: [
    'InRouteCustomersPerYear',
    'InRouteVisitedCustomersPerYear',
    'OutRouteVisitedCustomersPerYear',
    'InRouteVisitedProductiveCustomersPerYear',
    'OutRouteVisitedProductiveCustomersPerYear',
  ],
  month: [
    'InRouteCustomersPerMonth',
    'InRouteVisitedCustomersPerMonth',
    'OutRouteVisitedCustomersPerMonth',
    'InRouteVisitedProductiveCustomersPerMonth',
    'OutRouteVisitedProductiveCustomersPerMonth',
  ],
  week: [
    'InRouteCustomersPerWeek',
    'InRouteVisitedCustomersPerWeek',
    'OutRouteVisitedCustomersPerWeek',
    'InRouteVisitedProductiveCustomersPerWeek',
    'OutRouteVisitedProductiveCustomersPerWeek',
  ],
  day: [
    'InRouteCustomersPerDay',
    'InRouteVisitedCustomersPerDay',
    'OutRouteVisitedCustomersPerDay',
    'InRouteVisitedProductiveCustomersPerDay',
    'OutRouteVisitedProductiveCustomersPerDay',
  ],
} as const;

/** Counters that only the day has. */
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
  'NumberOfSalesTrans',
  'CashTransferIn',
  'CashTransferOut',
  'StockTransferIn',
  'StockTransferOut',
  'TotalCoverageProductivityVal',
];

export const countVisit = (
  tx: Transaction,
  { InTodayRoute }: Pick<Customer, 'InTodayRoute'>,
): Promise<void> =>
  addToCounter(tx, InTodayRoute ? 'InRouteVisitedCustomersPerDay' : 'OutRouteVisitedCustomersPerDay', 1);

/**
 * The value of `CoverageAndProductivityFormula` with which a day's target is a number of customers, whatever the route holds.
 */
const FIXED_TARGET = 2;

/** The customers planned on each day after the first one given, up to the last. Days are numbers yyyyMMdd. */
const PLANNED_CUSTOMERS = sql<{ RouteDate: number; Customers: number }, [after: number, upTo: number]>`
  SELECT RouteDate, COUNT(*) AS Customers FROM bfrdRoute WHERE RouteDate > ? AND RouteDate <= ? GROUP BY RouteDate`;
const RESET = `UPDATE bfrdDashboard SET DashboardValue = '0' WHERE DashboardKey = ?`;
const RESET_ORDERS = `UPDATE bfrdCustomer SET TodayOutstandingOrdersValue = 0`;
const RESET_SCORES = `UPDATE bfrdScoreCardScoreElementKPI SET ScoreFactor = 0`;

/**
 * A new day begins: what counted for the day before starts again, as does each week, month or year that has ended. The
 * customers planned since the last day of work are added to the periods they fall into.
 */
export async function rollOver({ core, tolka }: App, tx: Transaction): Promise<void> {
  const today = core.getDate();
  const lastDay = core.getDateSetting('LastAccessDate', today);
  const days = await tx.getData(PLANNED_CUSTOMERS, dayNumber(lastDay), dayNumber(today));
  const plannedFrom = (day: Date): number =>
    sumOf(
      days.filter(({ RouteDate }) => RouteDate >= dayNumber(day)),
      ({ Customers }) => Customers,
    );
  const reset = (counters: readonly string[]) =>
    tx.executeEach(
      RESET,
      counters.map((key) => [key]),
    );

  const startingDay = tolka.getSetting('StartingDayOfWeek', 0);
  const periods = [
    [COVERAGE.year, getDateYear],
    [COVERAGE.month, getDateMonth],
    [COVERAGE.week, (day: Date) => getDateWeek(day, startingDay)],
  ] as const;
  for (const [counters, firstDayOf] of periods) {
    const hasEnded = dayNumber(firstDayOf(lastDay)) !== dayNumber(firstDayOf(today));
    if (hasEnded) await reset(counters);
    await addToCounter(tx, counters[0], plannedFrom(firstDayOf(today)));
  }

  const hasFixedTarget = tolka.getSetting('CoverageAndProductivityFormula', 1) === FIXED_TARGET;
  const target = hasFixedTarget ? tolka.getSetting('NumberOfTargetCustomersPerDay', 0) : plannedFrom(today);
  await reset([...COVERAGE.day, ...TODAY_ONLY]);
  await addToCounter(tx, COVERAGE.day[0], target);
  await tx.executeSql(RESET_ORDERS);
  await tx.executeSql(RESET_SCORES);
}
