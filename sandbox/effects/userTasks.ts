/**
 * Tasks that were planned, done or ignored, by whomever. The exceptions behind them are settled with them. One that was sent back is new to the
 * other one who looks after the shop.
 */
import { type ExceptionResult, TaskStatus, type UserTask } from '../../src/data/tables/exceptions.ts';
import { tableOf } from '../data.ts';
import { daysFrom } from '../demo/days.ts';
import { exceptionRows } from '../demo/exceptions.ts';
import { users } from '../demo/users.ts';
import { effect } from '../effect.ts';

/**
 * Applies each change to its task and then to the exception behind it. A task that was sent back
 * to this user may have to be fetched from the demo data first, along with its exception, because
 * the steps after it look both up in the tables.
 */
export default effect((data, work) => {
  const tasks = tableOf<UserTask>(data, 'bfrdUserTask');
  const exceptions = tableOf<ExceptionResult>(data, 'bfrdExceptionTrackingResult');
  const user = users.find(({ role }) => role === work.owner.role)?.HHUserID;
  for (const change of work.changedTasks()) {
    const { TaskCancelledDate, TaskCompletedDate, TaskHHUserID, TaskNote, TaskScheduleDate } = change;
    const { OwnerID, TaskToHHUserID, UserTaskID } = change;
    // It has come back from another owner, and this user is one of the two people it names.
    const isForHim =
      change.TaskStatusID === TaskStatus.sentBack &&
      OwnerID !== work.owner.id &&
      user !== undefined &&
      [TaskHHUserID, TaskToHHUserID].includes(user);
    // Added only when it is not there yet, so a second change to the same task finds the first
    // copy.
    if (isForHim && !tasks.some((task) => task.UserTaskID === UserTaskID)) {
      const sent = exceptionRows(daysFrom(work.now)).find(({ task }) => task.UserTaskID === UserTaskID);
      if (sent) tasks.push(sent.task as UserTask);
      if (sent) exceptions.push(sent.result as ExceptionResult);
    }
    const task = tasks.find((task) => task.UserTaskID === UserTaskID);
    if (!task) continue;
    // He who sent it back still sees it as sent back, while for the other one it is open again.
    const TaskStatusID = isForHim ? TaskStatus.open : change.TaskStatusID;
    Object.assign(task, { TaskCancelledDate, TaskCompletedDate, TaskNote, TaskScheduleDate, TaskStatusID });
    if (isForHim) task.HHUserID = user;
    const behind = exceptions.find(
      ({ ExceptionResultID }) => ExceptionResultID === task.RefExceptionResultID,
    );
    // The task keeps its changes even if its exception is not in the table.
    if (!behind) continue;
    behind.ExceptionStatusID = TaskStatusID;
    // A change that names nobody leaves the people of the exception as they were.
    behind.HHUserID = TaskHHUserID ?? behind.HHUserID ?? null;
    behind.ToHHUserID = TaskToHHUserID ?? behind.ToHHUserID ?? null;
  }
});
