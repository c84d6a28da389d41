/*
 * Reads the user's counters of the day from the dashboard table with one query, so that they
 * arrive together as one record.
 */
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';

export interface Day {
  /** Numbers of customers. Some may have been visited although they were not planned. */
  planned: number;
  visited: number;
  sales: number;
  collected: number;
}

/**
 * Rows of single customers are left out. A sum over no rows is NULL, hence coalesce, which makes a
 * missing counter 0. Visits on and off the route are added: 4 and 1 give 5, even if 4 were
 * planned.
 */
const DAY = sql<Day>`
  WITH Counter AS (SELECT DashboardKey, CAST(DashboardValue AS REAL) AS Value FROM bfrdDashboard WHERE CustomerID IS NULL)
  SELECT
    (SELECT coalesce(sum(Value), 0) FROM Counter WHERE DashboardKey = 'InRouteCustomersPerDay') AS planned,
    (SELECT coalesce(sum(Value), 0) FROM Counter
      WHERE DashboardKey IN ('InRouteVisitedCustomersPerDay', 'OutRouteVisitedCustomersPerDay')) AS visited,
    (SELECT coalesce(sum(Value), 0) FROM Counter WHERE DashboardKey = 'TodayTotalNetSales') AS sales,
    (SELECT coalesce(sum(Value), 0) FROM Counter WHERE DashboardKey = 'TodayTotalCollection') AS collected`;

/** What the user has achieved today. */
export const dayOf = (tx: Transaction): Promise<Day | undefined> => tx.getRecord(DAY);
