import { putOwnRows } from '../../core/product/ownRows.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { ownerOfData } from '../../data/sync/upload/deviceRows.ts';
import {
  bfrdSupervisorSurveyToDoList,
  bfruSupervisorSurveyToDoList,
  type ToDoTask,
} from '../../data/tables/toDoTasks.ts';

const TASKS = sql<ToDoTask>`
  SELECT * FROM bfrdSupervisorSurveyToDoList WHERE ToDoTaskIsRemoved = 0 ORDER BY ToDoDateInt, ToDoTaskID`;
/** Deleted ones count as well, and those that the company sends no longer. */
const LAST_NUMBER = sql<{ last: number }>`
  SELECT coalesce(max(ToDoTaskID), 0) AS last FROM (
    SELECT ToDoTaskID FROM bfrdSupervisorSurveyToDoList UNION ALL SELECT ToDoTaskID FROM bfruSupervisorSurveyToDoList)`;

/** The tasks of all days. */
export const toDoTasks = (tx: Transaction) => tx.getData(TASKS);

export const nextTaskNumber = async (tx: Transaction): Promise<number> =>
  (await tx.getRecord(LAST_NUMBER))!.last + 1;

/** What was saved here of a task; not of one with the same number by whom the device belonged to before. */
const SAVED = sql<{ Id: number }, [task: number, owner: number]>`
  SELECT Id FROM bfruSupervisorSurveyToDoList WHERE ToDoTaskID = ?1 AND coalesce(_OwnerID, ?2) = ?2`;

export const savedBefore = async (tx: Transaction, ToDoTaskID: number) =>
  tx.getData(SAVED, ToDoTaskID, await ownerOfData(tx));

/** Puts what was changed on this device into the list. A download that does not know of it yet does not take it away. */
export const putOwnTasks = (tx: Transaction): Promise<void> =>
  putOwnRows(tx, bfruSupervisorSurveyToDoList, bfrdSupervisorSurveyToDoList);
