/** Tasks that were planned, done or ignored, by whomever. The exceptions behind them are settled with them. */
import type { ChangedUserTask, ExceptionResult, UserTask } from '../../src/data/tables/exceptions.ts';
import { tableOf } from '../data.ts';
import { owners } from '../demo/owners.ts';
import { effect } from '../effect.ts';

export default effect((data, { uploadedBy }) => {
  const tasks = tableOf<UserTask>(data, 'bfrdUserTask');
  const exceptions = tableOf<ExceptionResult>(data, 'bfrdExceptionTrackingResult');
  const changes = Object.values(owners).flatMap(({ OwnerID }) =>
    uploadedBy<ChangedUserTask>(OwnerID, 'bfruUserTask'),
  );
  for (const change of changes) {
    const task = tasks.find(({ UserTaskID }) => UserTaskID === change.UserTaskID);
    if (!task) continue;
    const { TaskCancelledDate, TaskCompletedDate, TaskNote, TaskScheduleDate, TaskStatusID } = change;
    Object.assign(task, { TaskCancelledDate, TaskCompletedDate, TaskNote, TaskScheduleDate, TaskStatusID });
    const behind = exceptions.find(
      ({ ExceptionResultID }) => ExceptionResultID === task.RefExceptionResultID,
    );
    if (!behind) continue;
    behind.ExceptionStatusID = TaskStatusID;
    behind.HHUserID = change.TaskHHUserID ?? behind.HHUserID ?? null;
    behind.ToHHUserID = change.TaskToHHUserID ?? behind.ToHHUserID ?? null;
  }
});
