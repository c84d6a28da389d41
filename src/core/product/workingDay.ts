/**
 * The salesman's business day: which one is open, how it is opened and closed, and what some work asks of it. A day that was opened is written
 * down twice: for the company, and among the days that it has sent, where everybody looks.
 */
import type { App } from '../../app.ts';
import { toDateTolkaString, toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import * as tables from '../../data/tables/workingDay.ts';
import { byKey, type Counter, readCounters } from './dayCounters.ts';
import { OPEN_WORKING_DAY } from './queries.ts';
import type { DocumentSave } from './saveDocument.ts';

type WorkingDay = tables.WorkingDay;

/** The values of `WorkingDayStatusID`. */
export const DayStatus = { open: 'O', closed: 'C', closedBySystem: 'R' } as const;

// Which there are -------------------------------------------------------------------------------------------------------

const OF_DATE = sql<WorkingDay, [status: string, day: string]>`
  SELECT * FROM bfrdOwnerWorkingDay WHERE WorkingDayStatusID = ? AND substr(WorkingDayDate, 1, 8) = ?
  ORDER BY WorkingDayOpenDate DESC`;
const OPEN_BEFORE = sql<WorkingDay, [day: string]>`
  SELECT * FROM bfrdOwnerWorkingDay WHERE WorkingDayStatusID = 'O' AND substr(WorkingDayDate, 1, 8) < ?
  ORDER BY WorkingDayOpenDate`;

const COUNTED = sql<Pick<WorkingDay, 'WorkingDayID'>, [day: string]>`
  SELECT WorkingDayID FROM bfrdOwnerWorkingDay WHERE WorkingDayStatusID = 'C' AND substr(WorkingDayCloseDate, 1, 8) = ?
    AND NOT EXISTS (SELECT 1 FROM bfrdOwnerWorkingDay WHERE WorkingDayStatusID = 'O')
  ORDER BY WorkingDayCloseDate DESC`;

export const getOpenWorkingDay = (tx: Transaction, date: Date): Promise<WorkingDay | undefined> =>
  tx.getRecord(OF_DATE, DayStatus.open, toDateTolkaString(date));
export const getCloseWorkingDay = (tx: Transaction, date: Date): Promise<WorkingDay | undefined> =>
  tx.getRecord(OF_DATE, DayStatus.closed, toDateTolkaString(date));
export const getNonClosedWorkingDays = (tx: Transaction, date: Date): Promise<WorkingDay[]> =>
  tx.getData(OPEN_BEFORE, toDateTolkaString(date));

/** The day that was closed last on this date, with its money counted, as long as no other one is open. */
export const getCountedDay = (
  tx: Transaction,
  date: Date,
): Promise<Pick<WorkingDay, 'WorkingDayID'> | undefined> => tx.getRecord(COUNTED, toDateTolkaString(date));

/** Of several open days the oldest is closed first. */
export const getDayToClose = async (tx: Transaction, date: Date): Promise<WorkingDay | undefined> =>
  (await getNonClosedWorkingDays(tx, date))[0] ?? getOpenWorkingDay(tx, date);

// What work asks of it --------------------------------------------------------------------------------------------------

/** Today's working day is closed, which he is told. */
export async function isDayOver({ core, data }: App): Promise<boolean> {
  const closed = await data.transaction((tx) => getCloseWorkingDay(tx, core.getDate()));
  if (closed) await core.showMessage('closedWorkingDay');
  return closed !== undefined;
}

/** An earlier day is still open. He is told, and led to where he closes it. */
export async function hasEarlierDay({ core, data }: App): Promise<boolean> {
  const [earlier] = await data.transaction((tx) => getNonClosedWorkingDays(tx, core.getDate()));
  if (!earlier) return false;
  await core.showMessage('closeOpenDays');
  core.run(() => core.addPanel('sales-closeworkingday'));
  return true;
}

/** For work that wants an open day. Where there is none, he knows why. */
export async function isInWorkingDay(app: App): Promise<boolean> {
  const { core, data } = app;
  if ((await isDayOver(app)) || (await hasEarlierDay(app))) return false;
  const open = await data.transaction((tx) => getOpenWorkingDay(tx, core.getDate()));
  if (!open) await core.showMessage('openWorkingDay');
  return open !== undefined;
}

// What it came to -------------------------------------------------------------------------------------------------------

/** The documents that move the counters of a day. */
const DOCUMENTS = ['Invoice', 'Return', 'CashTransfer', 'ItemExchange']
  .map(
    (
      name,
    ) => `SELECT 'bfru${name}Header' AS SourceTable, ${name}Type AS SourceType, ${name}Number AS SourceNumber
      FROM bfru${name}Header WHERE ${name}Date BETWEEN ?2 AND ?3`,
  )
  .join(' UNION ALL ');
const POSTED = sql<Counter, [keys: string, from: string, to: string]>`
  SELECT RecordKey ->> '$.DashboardKey' AS DashboardKey, TOTAL(Amount) AS Value
  FROM (${DOCUMENTS}) JOIN sysPosting p USING (SourceNumber, SourceType, SourceTable)
  WHERE TableName = 'bfrdDashboard' AND ${isOwn('p.')}
    AND RecordKey ->> '$.DashboardKey' IN (SELECT value FROM json_each(?1)) GROUP BY 1`;

/**
 * What a working day came to. The counters begin anew at midnight, when a shop may still be open: after that it is what the documents of this device
 * have added since the day was opened.
 */
export async function countersOfDay<Key extends string>(
  { core }: App,
  tx: Transaction,
  keys: readonly Key[],
  day: WorkingDay,
): Promise<Partial<Record<Key, number>>> {
  const now = toTolkaString(core.getDate());
  if (day.WorkingDayDate.slice(0, 8) === now.slice(0, 8)) return readCounters(tx, keys);
  const { WorkingDayCloseDate: closed, WorkingDayOpenDate: opened } = day;
  const found = await tx.getData(POSTED, JSON.stringify(keys), opened, closed ?? now);
  return byKey([...keys.map((DashboardKey) => ({ DashboardKey, Value: 0 })), ...found]);
}

// How it changes --------------------------------------------------------------------------------------------------------

/** Opens or closes a day. */
export async function saveWorkingDay<Saved extends object>(
  app: App,
  write: (tx: Transaction, save: DocumentSave) => Promise<Saved>,
): Promise<Saved | undefined> {
  return app.tolka.saveDocument(write).finally(() =>
    // It may have come to nothing.
    app.data.transaction((tx) => followWorkingDay(app, tx)),
  );
}

/** What is done from now on is dated by the day that is open. */
export async function followWorkingDay({ tolka }: App, tx: Transaction): Promise<void> {
  tolka.workingDay = await tx.getRecord(OPEN_WORKING_DAY);
}

/** A day as it is from now on. */
export async function writeWorkingDay(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  day: WorkingDay,
): Promise<void> {
  await save.replace(tables.bfruOwnerWorkingDay, [day]);
  await followWorkingDay(app, tx);
}
