/*
 * Saves a new task built on the current moment, with a random customer number in its text.
 */
import { newTask, saveTask } from '../../../src/surveys/to-do-list/saveTask.ts';
import { documentKind } from '../documentKind.ts';

/** A task for today. */
export default documentKind((app, random) => {
  const now = app.core.getDate();
  return saveTask(app, { ...newTask(now, now), ToDoTask: `Call customer ${random.below(99)}` });
});
