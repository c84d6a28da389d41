/** What people have done about exceptions, told to whoever sees to them next. */
import type { ExceptionReason } from '../../src/data/tables/exceptionActions.ts';
import { type ChangedUserTask, TaskStatus, type UserTask } from '../../src/data/tables/exceptions.ts';
import { tableOf } from '../data.ts';
import { owners } from '../demo/owners.ts';
import { effect } from '../effect.ts';

/** Entries of the demo data have smaller numbers. */
const numberOf = (ownerId: number, exceptionId: number): number => ownerId * 1_000_000 + exceptionId;

/**
 * Starts from the reasons that an owner has sent, not from his changes. Each leads by its
 * exception to the task, by the task to the change of the same owner, and by ReasonUseACID to the
 * wording. What comes out is a row in the log and one in the reason log, tied by their LogID.
 */
export default effect((data, { uploadedBy }) => {
  const tasks = tableOf<UserTask>(data, 'bfrdUserTask');
  const reasons = tableOf<ExceptionReason>(data, 'bfrdExceptionReason');
  const log = tableOf(data, 'bfrdExceptionTrackingResultLog');
  const reasonLog = tableOf(data, 'bfrdExceptionTrackingResultReasonLog');
  for (const { OwnerID } of Object.values(owners)) {
    const changes = uploadedBy<ChangedUserTask>(OwnerID, 'bfruUserTask');
    const given = uploadedBy<{ ExceptionResultID: number; ReasonUseACID: number }>(
      OwnerID,
      'bfruExceptionTrackingResultReason',
    );
    for (const { ExceptionResultID, ReasonUseACID } of given) {
      // Only the task knows both ids: the reason names the exception, the change names the task.
      const task = tasks.find(({ RefExceptionResultID }) => RefExceptionResultID === ExceptionResultID);
      const change = changes.find(({ UserTaskID }) => UserTaskID === task?.UserTaskID);
      const reason = reasons.find((one) => one.ReasonUseACID === ReasonUseACID);
      // Without both a change and a known reason nothing is logged, so that no log row stands
      // there without its reason.
      if (!change || !reason) continue;
      // Owner 7 and exception 42 give 7000042. Ids of different owners stay apart as long as
      // exception ids are below a million.
      const LogID = numberOf(OwnerID, ExceptionResultID);
      const { TaskCancelledDate, TaskCompletedDate, TaskStatusID } = change;
      // When one was sent back nobody notes.
      const dates: Record<number, string | null> = {
        [TaskStatus.completed]: TaskCompletedDate,
        [TaskStatus.closed]: TaskCompletedDate,
        [TaskStatus.ignored]: TaskCancelledDate,
      };
      // A status that has no entry in the dates gets null as its LogDate.
      log.push({
        LogID,
        ExceptionResultID,
        ExceptionStatusID: TaskStatusID,
        LogDate: dates[TaskStatusID] ?? null,
        ChangeByOwnerID: OwnerID,
        HHUserID: change.TaskHHUserID,
        ToHHUserID: change.TaskToHHUserID,
        Note: change.TaskNote,
      });
      const { ReasonUseACDescLan1, ReasonUseACDescLan2, ReasonUseACDescLan3 } = reason;
      reasonLog.push({ LogID, ReasonUseACID, ReasonUseACDescLan1, ReasonUseACDescLan2, ReasonUseACDescLan3 });
    }
  }
});
