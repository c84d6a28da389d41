/** What the synchronisation keeps for itself: versions, upload batches, its schedule and its failures. */
import { dateTime, guid, int, type Row, table, text } from './table.ts';

/** One row: the version of the table definitions that the database was last brought to. */
export const sysVersion = table('sysVersion', { Version: text });
export type Version = Row<typeof sysVersion>;

/** One row for each upload batch. */
export const sysSyncUpdate = table('sysSyncUpdate', {
  SyncUpdateID: guid,
  SyncUpdateData: text,
  /** 1 created, 2 sent, 3 not to be sent again. */
  SyncUpdateStatusID: int,
  SyncUpdateDate: dateTime,
  SyncUpdateIndex: int,
});
export type SyncUpdate = Row<typeof sysSyncUpdate>;

export const bfrdSynchSchedule = table('bfrdSynchSchedule', {
  ScheduleSynchID: int,
  SynchScopeID: int,
  /** Only the time of day counts. */
  SynchTime: dateTime,
  SynchScopeDescLan1: text.null,
  SyncViolationModeID: int.null,
});
export type SynchSchedule = Row<typeof bfrdSynchSchedule>;

export const bfruhhExceptionLog = table(
  'bfruhhExceptionLog',
  {
    HHExceptionFunction: text,
    HHExceptionMessage: text,
    HHExceptionTrack: text,
    HHExceptionExtraInfo: text.null,
    HHExceptionDate: dateTime,
  },
  ['HHExceptionDate', 'HHExceptionFunction', 'HHExceptionMessage'],
);
export type ExceptionLog = Row<typeof bfruhhExceptionLog>;
