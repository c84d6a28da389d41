/** What the company has noticed in its figures and nobody has settled yet, and the tasks of who is signed in. */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { Importance, TaskStatus } from '../../data/tables/exceptions.ts';

export interface OpenExceptions {
  all: number;
  high: number;
  medium: number;
  low: number;
  overdue: number;
}

export interface OpenTasks {
  all: number;
  due: number;
}

const IS_OPEN = `StatusID = ${TaskStatus.open}`;
const ofImportance = (importance: number): string =>
  `COUNT(*) FILTER (WHERE ExceptionImportanceID = ${importance})`;

const EXCEPTIONS = sql<OpenExceptions, [now: string, customerId: number]>`
  SELECT COUNT(*) AS "all", ${ofImportance(Importance.high)} AS high, ${ofImportance(Importance.medium)} AS medium,
    ${ofImportance(Importance.low)} AS low,
    COUNT(*) FILTER (WHERE EXISTS (SELECT 1 FROM bfrdUserTask
      WHERE RefExceptionResultID = ExceptionResultID AND Task${IS_OPEN} AND TaskToDate <= ?1)) AS overdue
  FROM bfrdExceptionTrackingResult JOIN bfrdException USING (ExceptionID)
  WHERE Exception${IS_OPEN} AND ?2 IN (0, CustomerID)`;

const TASKS = sql<OpenTasks, [now: string, user: number]>`
  SELECT COUNT(*) AS "all", COUNT(*) FILTER (WHERE TaskToDate <= ?1) AS due
  FROM bfrdUserTask WHERE HHUserID = ?2 AND Task${IS_OPEN}`;

/** All of them, or those of a customer. One is overdue when a task that was given for it is. */
export const readOpenExceptions = async (
  { core }: App,
  tx: Transaction,
  customerId = 0,
): Promise<OpenExceptions> => (await tx.getRecord(EXCEPTIONS, toTolkaString(core.getDate()), customerId))!;

export const readOpenTasks = async ({ core }: App, tx: Transaction): Promise<OpenTasks> =>
  (await tx.getRecord(TASKS, toTolkaString(core.getDate()), core.getIntSetting('HHUserID', 0)))!;
