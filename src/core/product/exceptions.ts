/**
 * What the company has noticed in its figures, and the tasks that it has given its people, mostly because of that. Both are read as one
 * row for each, with whom it is about:
 *
 *   const exceptions = await readExceptions(app, tx); // or those of a customer: readExceptions(app, tx, CustomerID)
 *   const tasks = await readTasks(app, tx); // of who is signed in
 */
import type { App } from '../../app.ts';
import { toDateTolkaString, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { type InLanguages, LANGUAGES } from '../../base/names.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { namesAs, sql } from '../../data/sql.ts';
import {
  type ExceptionResult,
  type ExceptionRule,
  Importance,
  TaskStatus,
  type UserTask,
} from '../../data/tables/exceptions.ts';
import { addWorkingDays } from './daysOff.ts';

/** Whom it is about: a customer or a salesman, who have one name here, so that lists need not tell them apart. */
export interface AboutSomebody
  extends InLanguages<'TargetDesc'>,
    InLanguages<'GeoDesc'>,
    /** Who has to see to it. */
    InLanguages<'DoerDesc'> {
  /** `C101` for a customer and `S106` for a salesman, by his owner. */
  Target: string;
  TargetCustomerID: number | null;
  ToOwnerID: number | null;
  /** A customer's number, as people know it. */
  CustomerNumber: string | null;
  /** Where the customer is. */
  GeoID: number | null;
}

/** A value of `TaskStatus`, and its name. */
interface WithStatus extends InLanguages<'Status'> {
  StatusID: number;
}

type Noticed = Omit<ExceptionRule, 'ExceptionOccurrence' | 'ExceptionStartDate' | 'ExceptionEndDate'> &
  Pick<
    ExceptionResult,
    'ExceptionResultID' | 'ExecutionDate' | 'ExceptionScoreWeight' | 'ExceptionParameterExtraInfoJson'
  > & {
    /** Who has acted on it last, with the app of the merchandisers or that of the salesmen. */
    ExceptionHHUserID: number | null;
    ExceptionToHHUserID: number | null;
  };

/** A task, with the exception behind it where there is one. Its state is that of the task. */
export type TrackedTask = UserTask &
  AboutSomebody &
  WithStatus & { [Field in keyof Noticed]: Noticed[Field] | null };

/** An exception with its task: the user's own where several people see to it, else the last one. Its state is its own. */
export type TrackedException = UserTask &
  AboutSomebody &
  WithStatus &
  Noticed & {
    /** When it should be settled. */
    ExceptionDueDate: string;
    /** Nobody has settled it until then. */
    isOverdue: boolean;
  };

const inLanguages = (column: (language: string) => string): string =>
  LANGUAGES.map((n) => column(`Lan${n}`)).join(', ');

/** Customers of others may not be on this device. */
const TARGET = (
  lan: string,
): string => `CASE WHEN COALESCE(t.TargetCustomerID, 0) = 0 THEN o.ToOwnerDesc${lan}
  WHEN c.CustomerID IS NULL THEN '#' || t.TargetCustomerID ELSE c.CustomerDesc${lan} END`;

const ROWS = (status: string): string => `
  SELECT t.*, ${status} AS StatusID, ${namesAs('s.TaskStatus', 'Status')},
    CASE WHEN t.TargetCustomerID > 0 THEN 'C' || t.TargetCustomerID ELSE 'S' || COALESCE(o.ToOwnerID, t.TargetUserID, 0) END AS Target,
    ${inLanguages((lan) => `${TARGET(lan)} AS TargetDesc${lan}`)},
    ${inLanguages((lan) => `COALESCE(d.ToOwnerDesc${lan}, u.HHUserDesc${lan}) AS DoerDesc${lan}`)},
    o.ToOwnerID, c.CustomerNumber, c.GeoID, ${inLanguages((lan) => `g.GeoDesc${lan}`)},
    e.ExceptionID, e.ExceptionTemplateID, e.ExceptionImportanceID, e.ExceptionResolutionPeriod,
    ${inLanguages((lan) => `e.ExceptionDesc${lan}, e.ExceptionAdminDesc${lan}, e.ExceptionShortDesc${lan}`)},
    r.ExceptionResultID, r.ExecutionDate, r.ExceptionScoreWeight, r.ExceptionParameterExtraInfoJson,
    r.HHUserID AS ExceptionHHUserID, r.ToHHUserID AS ExceptionToHHUserID
  FROM bfrdUserTask t
    LEFT JOIN bfrdExceptionTrackingResult r ON r.ExceptionResultID = t.RefExceptionResultID
    LEFT JOIN bfrdException e ON e.ExceptionID = r.ExceptionID
    LEFT JOIN bfrdCustomer c ON c.CustomerID = t.TargetCustomerID
    LEFT JOIN bfrdGeo g ON g.GeoID = c.GeoID
    LEFT JOIN bfrdExceptionToOwner o ON o.ToUserID = t.TargetUserID
    LEFT JOIN bfrdExceptionToOwner d ON d.ToUserID = t.HHUserID
    LEFT JOIN bfrdHHUser u ON u.HHUserID = t.HHUserID
    LEFT JOIN bfrdTaskStatus s ON s.TaskStatusID = ${status}`;

type Noted = Omit<TrackedException, 'ExceptionDueDate' | 'isOverdue'>;
const EXCEPTIONS = sql<Noted, [customerId: number, user: number]>`
  ${ROWS('r.ExceptionStatusID')}
  WHERE e.ExceptionID IS NOT NULL AND ?1 IN (0, t.TargetCustomerID)
    AND t.UserTaskID = (SELECT UserTaskID FROM bfrdUserTask WHERE RefExceptionResultID = r.ExceptionResultID
      ORDER BY HHUserID = ?2 DESC, UserTaskID DESC LIMIT 1)
  ORDER BY r.ExecutionDate DESC, t.TargetUserID DESC, t.TargetCustomerID DESC`;

const TASKS = sql<TrackedTask, [user: number]>`
  ${ROWS('t.TaskStatusID')} WHERE t.HHUserID = ? ORDER BY t.TaskToDate, t.PriorityID, t.UserTaskID`;

/** All that was noticed, the newest first. What nobody was asked to see to is left out. */
export async function readExceptions(app: App, tx: Transaction, customerId = 0): Promise<TrackedException[]> {
  const now = toTolkaString(app.core.getDate());
  const dueDateOf = dueDates(app);
  const user = app.core.getIntSetting('HHUserID', 0);
  return (await tx.getData(EXCEPTIONS, customerId, user)).map((row) => {
    const ExceptionDueDate = dueDateOf(row.ExecutionDate, row.ExceptionResolutionPeriod ?? 0);
    return {
      ...row,
      ExceptionDueDate,
      isOverdue: row.StatusID === TaskStatus.open && ExceptionDueDate <= now,
    };
  });
}

/** Thousands are noticed on few days: the calendar is asked once for each. What is due keeps the time of day. */
function dueDates(app: App): (noticed: string, days: number) => string {
  const known = new Map<string, string>();
  return (noticed, days) => {
    const day = noticed.slice(0, 8);
    const key = `${day} ${days}`;
    const due = known.get(key) ?? toDateTolkaString(addWorkingDays(app, toTolkaDate(noticed)!, days));
    known.set(key, due);
    return due + noticed.slice(day.length);
  };
}

/** Of who is signed in, the most urgent first. */
export const readTasks = ({ core }: App, tx: Transaction): Promise<TrackedTask[]> =>
  tx.getData(TASKS, core.getIntSetting('HHUserID', 0));

// How many there are ---------------------------------------------------------------------------------------------------

export interface OpenExceptions {
  all: number;
  high: number;
  medium: number;
  low: number;
  overdue: number;
}

/** Those that nobody has settled yet: all of them, or those of a customer. */
export async function readOpenExceptions(
  app: App,
  tx: Transaction,
  customerId?: number,
): Promise<OpenExceptions> {
  const open = (await readExceptions(app, tx, customerId)).filter(
    ({ StatusID }) => StatusID === TaskStatus.open,
  );
  const ofImportance = (importance: number): number =>
    open.filter(({ ExceptionImportanceID }) => ExceptionImportanceID === importance).length;
  return {
    all: open.length,
    high: ofImportance(Importance.high),
    medium: ofImportance(Importance.medium),
    low: ofImportance(Importance.low),
    overdue: open.filter(({ isOverdue }) => isOverdue).length,
  };
}

export interface OpenTasks {
  all: number;
  due: number;
}

const OPEN_TASKS = sql<OpenTasks, [now: string, user: number]>`
  SELECT COUNT(*) AS "all", COUNT(*) FILTER (WHERE TaskToDate <= ?1) AS due
  FROM bfrdUserTask WHERE HHUserID = ?2 AND TaskStatusID = ${String(TaskStatus.open)}`;

export const readOpenTasks = async ({ core }: App, tx: Transaction): Promise<OpenTasks> =>
  (await tx.getRecord(OPEN_TASKS, toTolkaString(core.getDate()), core.getIntSetting('HHUserID', 0)))!;
