import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { ToDoTask } from '../../data/tables/toDoTasks.ts';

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
