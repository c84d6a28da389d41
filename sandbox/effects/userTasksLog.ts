/** What people have done about exceptions, and why, told to whoever sees to them next. */
import type { ExceptionReason } from '../../src/data/tables/exceptionActions.ts';
import { TaskStatus, type UserTask } from '../../src/data/tables/exceptions.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

/** Entries of the demo data have smaller numbers. */
const FIRST_ID = 1_001;

interface GivenReason {
  ExceptionResultID: number;
  ReasonUseACID: number;
}

/**
 * Goes through the changed tasks and looks up the reason that the same owner gave for the
 * exception behind each. A change with a known reason yields two rows, one for what was done and
 * one for why, which share a LogID. The task must be in the table, since the change itself is not
 * asked for its exception.
 */
export default effect((data, work) => {
  const tasks = tableOf<UserTask>(data, 'bfrdUserTask');
  const reasons = tableOf<ExceptionReason>(data, 'bfrdExceptionReason');
  for (const [index, change] of work.changedTasks().entries()) {
    const task = tasks.find(({ UserTaskID }) => UserTaskID === change.UserTaskID);
    // Searched among the uploads of him who made the change, so that another owner's reason for
    // the same exception is not taken for his.
    const given = work
      .uploadedBy<GivenReason>(change.OwnerID, 'bfruExceptionTrackingResultReason')
      .find(({ ExceptionResultID }) => ExceptionResultID === task?.RefExceptionResultID);
    const reason = reasons.find(({ ReasonUseACID }) => ReasonUseACID === given?.ReasonUseACID);
    // A change without a reason, or with one that the table does not have, is not logged.
    if (!given || !reason) continue;
    const { TaskCancelledDate, TaskCompletedDate, TaskStatusID } = change;
    // When one was sent back nobody notes.
    const dates: Record<number, string | null> = {
      [TaskStatus.completed]: TaskCompletedDate,
      [TaskStatus.closed]: TaskCompletedDate,
      [TaskStatus.ignored]: TaskCancelledDate,
    };
    // The index counts skipped changes too: the third change gets 1003 even if the first two had
    // no reason. Ids may thus have gaps, but none comes twice within a run.
    const LogID = FIRST_ID + index;
    tableOf(data, 'bfrdExceptionTrackingResultLog').push({
      LogID,
      ExceptionResultID: given.ExceptionResultID,
      ExceptionStatusID: TaskStatusID,
      LogDate: dates[TaskStatusID] ?? null,
      ChangeByOwnerID: change.OwnerID,
      HHUserID: change.TaskHHUserID,
      ToHHUserID: change.TaskToHHUserID,
      Note: change.TaskNote,
    });
    const { ReasonUseACDescLan1, ReasonUseACDescLan2, ReasonUseACDescLan3, ReasonUseACID } = reason;
    const names = { ReasonUseACDescLan1, ReasonUseACDescLan2, ReasonUseACDescLan3 };
    tableOf(data, 'bfrdExceptionTrackingResultReasonLog').push({ LogID, ReasonUseACID, ...names });
  }
});
