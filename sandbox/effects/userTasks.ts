/**
 * Tasks that were planned, done or ignored, by whomever. The exceptions behind them are settled with them. One that was sent back is new to the
 * other one who looks after the shop.
 */
import {
  type ChangedUserTask,
  type ExceptionResult,
  TaskStatus,
  type UserTask,
} from '../../src/data/tables/exceptions.ts';
import { tableOf } from '../data.ts';
import { daysFrom } from '../demo/days.ts';
import { exceptionRows } from '../demo/exceptions.ts';
import { owners } from '../demo/owners.ts';
import { users } from '../demo/users.ts';
import { effect, type Work } from '../effect.ts';

const isSentBack = ({ TaskStatusID }: ChangedUserTask): boolean => TaskStatusID === TaskStatus.sentBack;
const settledAt = ({ TaskCancelledDate, TaskCompletedDate }: ChangedUserTask): string =>
  [TaskCancelledDate ?? '', TaskCompletedDate ?? ''].sort().at(-1)!;

/** What everybody has done, the latest last. What was sent back knows when it was settled before that. */
export const changedTasks = ({ uploadedBy }: Work) =>
  Object.values(owners)
    .flatMap(({ OwnerID }) =>
      uploadedBy<ChangedUserTask>(OwnerID, 'bfruUserTask').map((change) => ({ ...change, OwnerID })),
    )
    .sort(
      (a, b) => settledAt(a).localeCompare(settledAt(b)) || Number(isSentBack(a)) - Number(isSentBack(b)),
    );

export default effect((data, work) => {
  const tasks = tableOf<UserTask>(data, 'bfrdUserTask');
  const exceptions = tableOf<ExceptionResult>(data, 'bfrdExceptionTrackingResult');
  const user = users.find(({ role }) => role === work.owner.role)?.HHUserID;
  for (const change of changedTasks(work)) {
    const { TaskCancelledDate, TaskCompletedDate, TaskHHUserID, TaskNote, TaskScheduleDate } = change;
    const { OwnerID, TaskToHHUserID, UserTaskID } = change;
    const isForHim =
      isSentBack(change) &&
      OwnerID !== work.owner.id &&
      user !== undefined &&
      [TaskHHUserID, TaskToHHUserID].includes(user);
    if (isForHim && !tasks.some((task) => task.UserTaskID === UserTaskID)) {
      const sent = exceptionRows(daysFrom(work.now)).find(({ task }) => task.UserTaskID === UserTaskID);
      if (sent) tasks.push(sent.task as UserTask);
      if (sent) exceptions.push(sent.result as ExceptionResult);
    }
    const task = tasks.find((task) => task.UserTaskID === UserTaskID);
    if (!task) continue;
    const TaskStatusID = isForHim ? TaskStatus.open : change.TaskStatusID;
    Object.assign(task, { TaskCancelledDate, TaskCompletedDate, TaskNote, TaskScheduleDate, TaskStatusID });
    if (isForHim) task.HHUserID = user;
    const behind = exceptions.find(
      ({ ExceptionResultID }) => ExceptionResultID === task.RefExceptionResultID,
    );
    if (!behind) continue;
    behind.ExceptionStatusID = TaskStatusID;
    behind.HHUserID = TaskHHUserID ?? behind.HHUserID ?? null;
    behind.ToHHUserID = TaskToHHUserID ?? behind.ToHHUserID ?? null;
  }
});
