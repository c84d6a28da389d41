/** What was done about an exception before: by whom, why and what he has said. */
import type { App } from '../../app.ts';
import type { InLanguages } from '../../base/names.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { namesAs, sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import { TaskStatus } from '../../data/tables/exceptions.ts';

export interface Person extends InLanguages<'HHUserDesc'> {
  HHUserID: number;
}
export type People = ReadonlyMap<number, Person>;

/** Salesmen of whom exceptions tell are known by the names that they have there. */
const PEOPLE = sql<Person>`
  SELECT HHUserID, ${namesAs('HHUserDesc', 'HHUserDesc')} FROM bfrdHHUser
  UNION ALL SELECT ToUserID, ${namesAs('ToOwnerDesc', 'HHUserDesc')} FROM bfrdExceptionToOwner`;

export const readPeople = async (tx: Transaction): Promise<People> =>
  new Map((await tx.getData(PEOPLE)).map((one) => [one.HHUserID, one]));

export interface EarlierAction extends InLanguages<'ReasonUseACDesc'> {
  StatusID: number;
  ReasonUseACID: number;
  /** Nobody notes when one was sent back. */
  LogDate: string | null;
  Note: string | null;
  /** Whose device it was done on. */
  ChangeByOwnerID: number | null;
  HHUserID: number | null;
  ToHHUserID: number | null;
}

const LOG = sql<EarlierAction, [exceptionId: number]>`
  SELECT ExceptionStatusID AS StatusID, LogDate, Note, ChangeByOwnerID, HHUserID, ToHHUserID, reason.*
  FROM bfrdExceptionTrackingResultLog JOIN bfrdExceptionTrackingResultReasonLog reason USING (LogID)
  WHERE ExceptionResultID = ? AND ExceptionStatusID <> ${String(TaskStatus.open)} ORDER BY LogID DESC`;

const HERE = sql<EarlierAction, [exceptionId: number]>`
  SELECT TaskStatusID AS StatusID, TaskNote AS Note, OwnerID AS ChangeByOwnerID, TaskHHUserID AS HHUserID, TaskToHHUserID AS ToHHUserID,
    CASE TaskStatusID WHEN ${String(TaskStatus.ignored)} THEN TaskCancelledDate WHEN ${String(TaskStatus.sentBack)} THEN NULL
      ELSE TaskCompletedDate END AS LogDate, reason.*
  FROM bfruExceptionTrackingResultReason given
    JOIN bfrdExceptionTrackingResult USING (ExceptionResultID)
    JOIN (SELECT UserTaskID, RefExceptionResultID FROM bfrdUserTask) ON RefExceptionResultID = ExceptionResultID
    JOIN bfruUserTask USING (UserTaskID)
    JOIN bfrdExceptionReason reason USING (ExceptionID, ReasonUseACID)
    JOIN (SELECT OwnerID FROM bfrdOwner)
  WHERE ExceptionResultID = ? AND StatusID = TaskStatusID AND ${isOwn('given.')}
    AND (given._IsUploaded IS NOT 1 OR ExceptionStatusID = TaskStatusID) ORDER BY UserTaskID DESC LIMIT 1`;

/** What was done on this device last, unless the company knows of something later. */
export const readOwnAction = (tx: Transaction, exceptionId: number): Promise<EarlierAction | undefined> =>
  tx.getRecord(HERE, exceptionId);

/** The latest first. The company may not have heard yet of what was done here. */
export async function readHistory(tx: Transaction, exceptionId: number): Promise<readonly EarlierAction[]> {
  const told = await tx.getData(LOG, exceptionId);
  const own = await readOwnAction(tx, exceptionId);
  const isTold = told.some(
    (one) =>
      own?.ChangeByOwnerID === one.ChangeByOwnerID &&
      own.StatusID === one.StatusID &&
      own.ReasonUseACID === one.ReasonUseACID &&
      own.Note === one.Note,
  );
  return own && !isTold ? [own, ...told] : told;
}

/** An action names a merchandiser and a salesman. Whose device it was done on tells which of them it was. */
export function whoDid({ core }: App, people: People, action: EarlierAction): Person | undefined {
  const { ChangeByOwnerID, HHUserID, ToHHUserID } = action;
  if (ChangeByOwnerID === null) return undefined;
  const isByMerchandiser =
    (ChangeByOwnerID === core.getIntSetting('ownerId', 0)) === (core.hhType === 'KyMerchandising');
  return people.get((isByMerchandiser ? HHUserID : ToHHUserID) ?? 0);
}
