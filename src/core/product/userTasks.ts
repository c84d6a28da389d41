/** Tasks that the company has given its people, mostly because of an exception, as they are settled here. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import {
  type bfrdExceptionToOwner,
  bfruUserTask,
  type ChangedUserTask,
  TaskStatus,
  type UserTask,
} from '../../data/tables/exceptions.ts';
import type { Row } from '../../data/tables/table.ts';
import type { DocumentSave } from './saveDocument.ts';

type TaskChange = Partial<Omit<ChangedUserTask, 'UserTaskID'>>;

type Changed = UserTask & Pick<ChangedUserTask, 'TaskHHUserID' | 'TaskToHHUserID'>;
const TASKS = sql<Changed, [ids: string]>`
  SELECT t.*, c.TaskHHUserID, c.TaskToHHUserID FROM bfrdUserTask t LEFT JOIN bfruUserTask c ON c.UserTaskID = t.UserTaskID
  WHERE t.UserTaskID IN (SELECT value FROM json_each(?))`;

type Salesman = Row<typeof bfrdExceptionToOwner>;
const SALESMAN = sql<Salesman, [taskId: number]>`
  SELECT o.* FROM bfrdUserTask t JOIN bfrdExceptionToOwner o ON o.ToUserID = t.TargetUserID WHERE t.UserTaskID = ?`;

/** Whom a task is about; not every task is about somebody. */
export const salesmanOfTask = (tx: Transaction, id: number): Promise<Salesman | undefined> =>
  tx.getRecord(SALESMAN, id);

/** Changes tasks for the lists here and for the company. The exceptions behind them are settled with them, and know who has acted on them. */
export async function changeUserTasks(
  tx: Transaction,
  save: DocumentSave,
  ids: readonly number[],
  change: TaskChange,
): Promise<void> {
  const tasks = await tx.getData(TASKS, JSON.stringify(ids));
  await save.replace(
    bfruUserTask,
    tasks.map((task) => ({ ...task, ...change })),
  );
  await putChangedTasks(tx);
}

const OPEN_TASK = sql<Pick<UserTask, 'UserTaskID'>, [id: number]>`
  SELECT UserTaskID FROM bfrdUserTask WHERE UserTaskID = ? AND TaskStatusID = ${String(TaskStatus.open)}`;

/** A download may have settled it while its questions were open: then that holds. */
async function endUserTask(
  tx: Transaction,
  save: DocumentSave,
  id: number,
  change: TaskChange,
): Promise<void> {
  if (await tx.getRecord(OPEN_TASK, id)) await changeUserTasks(tx, save, [id], change);
}

/** Its questions were answered. */
export const completeUserTask = (tx: Transaction, save: DocumentSave, id: number): Promise<void> =>
  endUserTask(tx, save, id, { TaskStatusID: TaskStatus.completed, TaskCompletedDate: save.date });

export const ignoreUserTask = (tx: Transaction, save: DocumentSave, id: number): Promise<void> =>
  endUserTask(tx, save, id, { TaskStatusID: TaskStatus.ignored, TaskCancelledDate: save.date });

/** After a change, and after a download that may not know of it yet. */
async function putChangedTasks(tx: Transaction): Promise<void> {
  await tx.executeSql(`UPDATE bfrdUserTask SET TaskStatusID = c.TaskStatusID, TaskScheduleDate = c.TaskScheduleDate,
      TaskCompletedDate = c.TaskCompletedDate, TaskCancelledDate = c.TaskCancelledDate, TaskNote = c.TaskNote
    FROM bfruUserTask c WHERE c.UserTaskID = bfrdUserTask.UserTaskID AND c._IsUploaded IS NOT 1`);
  // One that was only planned says nothing about its exception, which a colleague may have settled.
  await tx.executeSql(`UPDATE bfrdExceptionTrackingResult SET ExceptionStatusID = t.TaskStatusID,
      HHUserID = coalesce(c.TaskHHUserID, bfrdExceptionTrackingResult.HHUserID),
      ToHHUserID = coalesce(c.TaskToHHUserID, bfrdExceptionTrackingResult.ToHHUserID)
    FROM bfrdUserTask t JOIN bfruUserTask c ON c.UserTaskID = t.UserTaskID
    WHERE t.RefExceptionResultID = bfrdExceptionTrackingResult.ExceptionResultID AND c._IsUploaded IS NOT 1
      AND c.TaskStatusID <> ${TaskStatus.open}`);
}

export const putChangedTasksBack = (_: unknown, tx: Transaction): Promise<void> => putChangedTasks(tx);
