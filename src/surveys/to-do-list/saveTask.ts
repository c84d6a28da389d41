import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { toInt } from '../../core/utils/numbers.ts';
import { bfruSupervisorSurveyToDoList, TaskState, type ToDoTask } from '../../data/tables/toDoTasks.ts';
import { nextTaskNumber, putOwnTasks, savedBefore } from './queries.ts';

/** A task without a number yet. */
export type TaskValues = Omit<ToDoTask, 'ToDoTaskID'> & { ToDoTaskID?: number };

export const newTask = (day: Date, now: Date): TaskValues => ({
  YearID: now.getFullYear(),
  ToDoDateInt: toInt(day),
  ToDoCreateDate: toTolkaString(day),
  ToDoTask: '',
  ToDoTaskNote: null,
  ToDoTaskIsCompleted: TaskState.open,
  ToDoTaskIsRemoved: 0,
  ToDoLastUpdateDate: toTolkaString(now),
});

/** Saves a task as it is now, in place of what was saved of it before. A new one gets its number. */
export const saveTask = ({ tolka }: Pick<App, 'tolka'>, task: TaskValues): Promise<true | undefined> =>
  tolka.saveDocument(async (tx, save) => {
    const ToDoTaskID = task.ToDoTaskID ?? (await nextTaskNumber(tx));
    for (const { Id } of await savedBefore(tx, ToDoTaskID))
      await tx.deleteData({ bfruSupervisorSurveyToDoList: { Id } });
    await save.insert(bfruSupervisorSurveyToDoList, [
      {
        HHUserID: save.madeBy.HHUserID,
        ToDoTaskID,
        YearID: task.YearID,
        ToDoDateInt: task.ToDoDateInt,
        ToDoCreateDate: task.ToDoCreateDate,
        ToDoTask: task.ToDoTask,
        ToDoTaskNote: task.ToDoTaskNote,
        ToDoTaskIsCompleted: task.ToDoTaskIsCompleted,
        ToDoTaskIsRemoved: task.ToDoTaskIsRemoved,
        ToDoLastUpdateDate: save.date,
      },
    ]);
    await putOwnTasks(tx);
    return true;
  });
