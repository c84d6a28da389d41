/** Tasks that were planned, done or ignored. The exceptions behind them are settled with them. */
import type { ChangedUserTask, ExceptionResult, UserTask } from '../../src/data/tables/exceptions.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

export default effect((data, { uploaded }) => {
  const tasks = tableOf<UserTask>(data, 'bfrdUserTask');
  const exceptions = tableOf<ExceptionResult>(data, 'bfrdExceptionTrackingResult');
  for (const change of uploaded<ChangedUserTask>('bfruUserTask')) {
    const task = tasks.find(({ UserTaskID }) => UserTaskID === change.UserTaskID);
    if (!task) continue;
    const { TaskCancelledDate, TaskCompletedDate, TaskNote, TaskScheduleDate, TaskStatusID } = change;
    Object.assign(task, { TaskCancelledDate, TaskCompletedDate, TaskNote, TaskScheduleDate, TaskStatusID });
    const behind = exceptions.find(
      ({ ExceptionResultID }) => ExceptionResultID === task.RefExceptionResultID,
    );
    if (behind) behind.ExceptionStatusID = TaskStatusID;
  }
});
