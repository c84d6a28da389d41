/** What supervisors plan to do, day by day. */
import { bit, dateTime, int, type Row, table, text } from './table.ts';

/** The values of `ToDoTaskIsCompleted`. */
export const TaskState = { open: -1, notDone: 0, done: 1 } as const;

const task = {
  /** Counted over the tasks of all days. */
  ToDoTaskID: int,
  YearID: int,
  /** Its day as the number yyyyMMdd. */
  ToDoDateInt: int,
  ToDoCreateDate: dateTime,
  ToDoTask: text,
  ToDoTaskNote: text.null,
  ToDoTaskIsCompleted: int,
  /** 1 for one that was deleted: it keeps its number. */
  ToDoTaskIsRemoved: bit,
  ToDoLastUpdateDate: dateTime,
};

export const bfrdSupervisorSurveyToDoList = table('bfrdSupervisorSurveyToDoList', task);
export type ToDoTask = Row<typeof bfrdSupervisorSurveyToDoList>;

/** A task that was made or changed on this device. */
export const bfruSupervisorSurveyToDoList = table(
  'bfruSupervisorSurveyToDoList',
  { HHUserID: int, ...task },
  // Each supervisor counts her own.
  ['HHUserID', 'ToDoTaskID'],
  { among: bfrdSupervisorSurveyToDoList },
);
export type ChangedTask = Row<typeof bfruSupervisorSurveyToDoList>;
