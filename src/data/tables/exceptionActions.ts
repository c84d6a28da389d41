/** How exceptions are settled in the field: for which reasons, with which pictures, and what others have done about them before. */
import { dateTime, guid, index, inLanguages, int, type Row, table, text } from './table.ts';

/** Why an exception may get a state. */
export const bfrdExceptionReason = table('bfrdExceptionReason', {
  ExceptionID: int,
  /** The state that it gives, one of `TaskStatus`. */
  StatusID: int,
  ReasonUseACID: int,
  ...inLanguages('ReasonUseACDesc'),
});
export type ExceptionReason = Row<typeof bfrdExceptionReason>;

/** What was done about an exception, the latest last. */
export const bfrdExceptionTrackingResultLog = table('bfrdExceptionTrackingResultLog', {
  LogID: int,
  ExceptionResultID: int,
  ExceptionStatusID: int,
  LogDate: dateTime.null,
  /** Whose device it was done on. */
  ChangeByOwnerID: int.null,
  /** Who has acted on it until then, with the app of the merchandisers and with that of the salesmen. */
  HHUserID: int.null,
  ToHHUserID: int.null,
  Note: text.null,
});
export const bfrdExceptionTrackingResultReasonLog = table('bfrdExceptionTrackingResultReasonLog', {
  LogID: int,
  ReasonUseACID: int,
  ...inLanguages('ReasonUseACDesc'),
});

/** Why it was settled on this device. The state, the note and the time stand in the changed task. */
export const bfruExceptionTrackingResultReason = table(
  'bfruExceptionTrackingResultReason',
  { ExceptionResultID: int, ReasonUseACID: int },
  ['ExceptionResultID'],
  { isEntered: false },
);

/** What shows that it is settled. */
export const bfruExceptionTrackingResultPictures = table(
  'bfruExceptionTrackingResultPictures',
  { ExceptionResultID: int, ExceptionStatusID: int, PictureID: guid },
  ['ExceptionResultID', 'PictureID'],
  { isEntered: false },
);

export const indexes = [index(bfrdExceptionTrackingResultLog, 'ExceptionResultID')];
