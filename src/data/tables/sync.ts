/** What the synchronisation keeps for itself: versions, upload batches, its schedule and its failures. */
import { type Column, dateTime, decimal, guid, int, type Row, table, text } from './table.ts';

/** One row: the version of the table definitions that the database was last brought to. */
export const sysVersion = table('sysVersion', { Version: text });
export type Version = Row<typeof sysVersion>;

/** One row for each upload batch; `src/data/sync/upload/uploadBatches.ts` tells how they are used. */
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
  /** The device on which it was made; this one when nobody has noted it. */
  DeviceID: text.null,
  /** Why the company has refused what is in it, as a message key. Empty when it has not said. */
  RefusalCode: text.null,
  /** The last posting that was there when its documents were packed: what they have posted since the company does not hear with it. */
  LastPosting: int.null,
  /** For each table in it the parcels of its rows, which travel together: see `parcels.ts`. Those of earlier versions have none. */
  Parcels: text.null,
  /** The part of a divided batch: "0" is its first half, "01" the second half of that. They are sent in this order. */
  Part: text.null,
});
export type SyncUpdate = Row<typeof sysSyncUpdate>;

/** What the company has refused of the owner's work, from whatever device it came. */
export const bfrdRefusedDocument = table(
  'bfrdRefusedDocument',
  {
    VouTypeID: int,
    VouNumber: text,
    VouDate: dateTime.null,
    VouTotalVal: decimal.null,
    CustomerID: int.null,
    /** Why, as a message key. */
    RefusalCode: text,
    /** The device on which it was made, and where it still is. */
    DeviceID: text,
  },
  ['VouTypeID', 'VouNumber'],
);
export type RefusedWork = Row<typeof bfrdRefusedDocument>;

/** The salesman and the device under whose names the company knows a document, or will. */
export type Maker = Pick<SyncUpdate, 'OwnerID' | 'DeviceID'>;

/** How much the company wants: everything, or the work alone; or the same with pictures, and with the company's files. */
export const Scope = { Sync: 1, Upload: 2, SyncWithMedia: 3, UploadWithPictures: 4 } as const;
export type Scope = (typeof Scope)[keyof typeof Scope];
const scope = int as Column<Scope>;

/** What it wants at fixed times of the day. */
export const bfrdSynchSchedule = table('bfrdSynchSchedule', {
  ScheduleSynchID: int,
  SynchScopeID: scope,
  /** Only the time of day counts. */
  SynchTime: dateTime,
  SynchScopeDescLan1: text.null,
  /** What becomes of one that failed: 1 it is skipped only with an approval, 2 never, else as the user likes. */
  SyncViolationModeID: int.null,
});
export type SynchSchedule = Row<typeof bfrdSynchSchedule>;

/** Synchronisations that the company wants at named moments of the working day. */
export const bfrdSynchEvent = table('bfrdSynchEvent', {
  SynchEventCode: text,
  SynchScopeID: scope,
  /** 3 when the work may not go on without it. */
  SynchEventModeID: int.null,
});
export type SynchEvent = Row<typeof bfrdSynchEvent>;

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
  { isEntered: false },
);
export type ExceptionLog = Row<typeof bfruhhExceptionLog>;
