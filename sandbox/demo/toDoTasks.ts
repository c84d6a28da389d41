/** What the supervisors want to do these days. */
import { bfrdSupervisorSurveyToDoList, TaskState } from '../../src/data/tables/toDoTasks.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';

const TASKS = [
  { day: -1, text: 'Count the fridges of the branch', state: TaskState.done, note: null },
  {
    day: -1,
    text: 'Talk to Al Hilal Grocery',
    state: TaskState.notDone,
    note: 'The owner was away until Thursday',
  },
  { day: 0, text: 'Look at the van of Sami before he leaves', state: TaskState.done, note: null },
  {
    day: 0,
    text: 'Call the customers with overdue invoices',
    state: TaskState.open,
    note: 'Begin with the oldest ones',
  },
  { day: 0, text: 'Agree on the shelf plan for next month', state: TaskState.open, note: null },
  { day: 1, text: 'Accompany Omar on his route', state: TaskState.open, note: null },
] as const;

/**
 * Other roles get an empty list, not a missing table. Dividing by 10,000 cuts month and day off
 * the date number: 20240315 gives 2024. Math.min keeps the last update from lying ahead: day 1
 * becomes 0, day -1 stays.
 */
export default demo(({ days, role }) => [
  rows(
    bfrdSupervisorSurveyToDoList,
    (role === 'supervisor' || role === 'surveyor' ? TASKS : []).map(({ day, note, state, text }, index) => ({
      ToDoTaskID: index + 1,
      YearID: Math.trunc(days.number(day) / 10_000),
      ToDoDateInt: days.number(day),
      ToDoCreateDate: days.at(day, 8),
      ToDoTask: text,
      ToDoTaskNote: note,
      ToDoTaskIsCompleted: state,
      ToDoTaskIsRemoved: 0,
      ToDoLastUpdateDate: days.at(Math.min(day, 0), 8),
    })),
  ),
]);
