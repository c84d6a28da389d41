/*
 * Makes blank tasks and writes tasks to the table from which they go to the company. A task has no
 * number until its first save, which draws one in the same transaction that writes the row. Later
 * saves keep the number and replace the row.
 */
import type { App } from '../../app.ts';
import { dayNumber, toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import {
  bfruSupervisorSurveyToDoList,
  type ChangedTask,
  TaskState,
  type ToDoTask,
} from '../../data/tables/toDoTasks.ts';
import { nextTaskNumber } from './queries.ts';

/** A task without a number yet. */
export type TaskValues = Omit<ToDoTask, 'ToDoTaskID'> & { ToDoTaskID?: number };

/**
 * The year is that of `now`, not of the planned day: a task written on the last of December for
 * the next day gets the old year.
 */
export const newTask = (day: Date, now: Date): TaskValues => ({
  YearID: now.getFullYear(),
  ToDoDateInt: dayNumber(day),
  ToDoCreateDate: toTolkaString(day),
  ToDoTask: '',
  ToDoTaskNote: null,
  ToDoTaskIsCompleted: TaskState.open,
  ToDoTaskIsRemoved: 0,
  ToDoLastUpdateDate: toTolkaString(now),
});

/** Saves a task as it is now. A new one gets its number. */
export const saveTask = (
  { tolka }: Pick<App, 'tolka'>,
  task: TaskValues,
  whenSaved?: (tx: Transaction) => void,
): Promise<true | undefined> =>
  tolka.saveDocument(async (tx, save) => {
    const changed: ChangedTask = {
      ...task,
      HHUserID: save.madeBy.HHUserID,
      ToDoTaskID: task.ToDoTaskID ?? (await nextTaskNumber(tx)),
      ToDoLastUpdateDate: save.date,
    };
    await save.replace(bfruSupervisorSurveyToDoList, [changed]);
    // Runs inside the transaction, so what the caller does with `tx` belongs to the same save.
    whenSaved?.(tx);
    return true;
  });
