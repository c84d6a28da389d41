/**
 * What the company has noticed in its figures, such as a customer who returns too much, and the tasks that it has given its people, mostly
 * because of that.
 */
import { dateTime, decimal, index, inLanguages, int, type Row, table, text } from './table.ts';

/** The states of tasks, and of the exceptions that they follow. */
export const TaskStatus = { open: 1, completed: 2, ignored: 3, sentBack: 4, closed: 5 } as const;

export const bfrdTaskStatus = table('bfrdTaskStatus', { TaskStatusID: int, ...inLanguages('TaskStatus') });

/** The values of `ExceptionImportanceID`. */
export const Importance = { high: 1, medium: 2, low: 3 } as const;

/** A rule whose breaches are noticed. */
export const bfrdException = table('bfrdException', {
  ExceptionID: int,
  ...inLanguages('ExceptionDesc'),
  ...inLanguages('ExceptionAdminDesc'),
  ...inLanguages('ExceptionShortDesc'),
  /** Which figures it tells: 1 and 2 returns by item, 3 a target, 4 and 5 returns by customer, 6 none. */
  ExceptionTemplateID: int,
  ExceptionImportanceID: int,
  /** So many days, of those that are worked, remain to settle it. */
  ExceptionResolutionPeriod: int,
  ExceptionOccurrence: int.null,
  ExceptionStartDate: dateTime.null,
  ExceptionEndDate: dateTime.null,
});
export type ExceptionRule = Row<typeof bfrdException>;

/** A breach. Its state follows that of the task that was given for it. */
export const bfrdExceptionTrackingResult = table('bfrdExceptionTrackingResult', {
  ExceptionResultID: int,
  ExceptionID: int,
  /** 4 for what a month is scored by. */
  ExceptionTrackingPeriodID: int,
  /** The customer or the user that it is about. */
  CustomerID: int.null,
  UserID: int.null,
  ExecutionDate: dateTime,
  /** A share of 1, and how many points of 100 all of it brings. */
  ExceptionScore: decimal.null,
  ExceptionScoreWeight: decimal.null,
  ExceptionStatusID: int,
  /** Who has acted on it last, with the app of the merchandisers or that of the salesmen. */
  HHUserID: int.null,
  ToHHUserID: int.null,
  ExceptionParameterExtraInfoJson: text.null,
});
export type ExceptionResult = Row<typeof bfrdExceptionTrackingResult>;

/** The salesmen that exceptions may be about, by their users. */
export const bfrdExceptionToOwner = table('bfrdExceptionToOwner', {
  ToUserID: int,
  ToOwnerID: int,
  ...inLanguages('ToOwnerDesc'),
});

export const bfrdUserTask = table('bfrdUserTask', {
  UserTaskID: int,
  /** Who has to do it. */
  HHUserID: int,
  /** 1: a survey is to be answered, the group `MSGroupID`. */
  TaskTypeID: int,
  MSGroupID: int.null,
  /** 1 is the most urgent. */
  PriorityID: int,
  ...inLanguages('TaskDesc'),
  TaskStatusID: int,
  TaskCreationDate: dateTime,
  /** When it has to be done, and when nobody needs it any more. */
  TaskToDate: dateTime,
  TaskExpiryDate: dateTime.null,
  /** For when he has planned it. */
  TaskScheduleDate: dateTime.null,
  TaskCompletedDate: dateTime.null,
  TaskCancelledDate: dateTime.null,
  TaskNote: text.null,
  /** The customer or the user that it is about. */
  TargetCustomerID: int.null,
  TargetUserID: int.null,
  /** The exception that it was given for. */
  RefExceptionResultID: int.null,
  TaskMoreInfoJson: text.null,
  /** The survey report that it was answered with, as the company knows it. */
  MSReportID: int.null,
});
export type UserTask = Row<typeof bfrdUserTask>;

/** A task that was planned, done or ignored on this device, as it is now. */
export const bfruUserTask = table(
  'bfruUserTask',
  {
    UserTaskID: int,
    TaskStatusID: int,
    TaskScheduleDate: dateTime.null,
    TaskCompletedDate: dateTime.null,
    TaskCancelledDate: dateTime.null,
    TaskNote: text.null,
    /** Who has acted on its exception, with the app of the merchandisers or that of the salesmen. */
    TaskHHUserID: int.null,
    TaskToHHUserID: int.null,
  },
  ['UserTaskID'],
);
export type ChangedUserTask = Row<typeof bfruUserTask>;

export const indexes = [index(bfrdUserTask, 'RefExceptionResultID')];
