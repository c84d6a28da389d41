/** What the synchronisation keeps for itself: versions, upload batches, its schedule and its failures. */
import { dateTime, guid, int, type Row, table, text } from './table.ts';

/** One row: the version of the table definitions that the database was last brought to. */
export const sysVersion = table('sysVersion', { Version: text });
export type Version = Row<typeof sysVersion>;

/** One row for each upload batch; `src/data/sync/batches.ts` tells how they are used. */
export const sysSyncUpdate = table('sysSyncUpdate', {
  SyncUpdateID: guid,
  SyncUpdateData: text,
  /** 1 created, 2 sent, 3 not to be sent again, 4 a document that the company has refused. */
  SyncUpdateStatusID: int,
  SyncUpdateDate: dateTime,
  /** The running number. Up to 0 for batches that were made before the database was lost. */
  SyncUpdateIndex: int,
  /** Whose work it is. */
  OwnerID: int.null,
  /** Why the company has refused what is in it, as a message key. Empty when it has not said. */
  RefusalCode: text.null,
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
