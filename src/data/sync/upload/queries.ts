/** The SQL of the upload batches. What becomes of their rows is in `deviceRows.ts`. */
import type { Transaction } from '../../database/Transaction.ts';
import { sql } from '../../sql.ts';
import type { SyncUpdate } from '../../tables/sync.ts';

// `SyncUpdateStatusID`:
export const CREATED = 1;
export const SENT = 2;
export const FINISHED = 3;
export const REFUSED_DOCUMENT = 4;

/**
 * A condition for queries of the device's tables: rows that the company has not got for certain. A batch that was never sent is
 * only a copy of them; while one is under way, nobody can say which rows have arrived.
 */
export const IS_ONLY_HERE = `(_IsUploaded IN (0, 3) OR _IsUploaded = 2
  AND NOT EXISTS (SELECT 1 FROM sysSyncUpdate WHERE SyncUpdateStatusID = ${SENT}))`;

/** For rows that are only here: the company has got them in an earlier state, which it goes by until they have arrived once more. */
export const IS_KNOWN_AS_IT_WAS = '(_IsUploaded <> 3 AND _OwnerID IS NOT NULL)';

/**
 * For queries of the device's tables: the work of him whose data are in use. Devices go to other salesmen with all that is on them. What the one
 * before has made stays his, and whoever works here now has nothing to do with it.
 */
export const isOwn = (alias = ''): string =>
  `coalesce(${alias}_OwnerID, -1) IN (-1, (SELECT OwnerID FROM bfrdOwner ORDER BY Id LIMIT 1))`;

/** `SyncUpdateData` when there is nothing in it, or nothing any more. */
export const EMPTY = '{}';

/** The parts of a divided batch share its number. */
const ORDER = "ORDER BY SyncUpdateIndex, coalesce(Part, ''), Id";

const BATCH = sql<SyncUpdate, [id: string]>`
  SELECT SyncUpdateID, SyncUpdateData, SyncUpdateStatusID, SyncUpdateDate, SyncUpdateIndex, OwnerID, DeviceID, RefusalCode,
    LastPosting, Parcels, Part
  FROM sysSyncUpdate WHERE SyncUpdateID = ?`;
const WITH_STATUS = sql<{ SyncUpdateID: string }, [status: number]>`
  SELECT SyncUpdateID FROM sysSyncUpdate WHERE SyncUpdateStatusID = ? ${ORDER}`;
const LAST_INDEX = sql<{ Last: number }>`
  SELECT max(0, coalesce(max(SyncUpdateIndex), 0)) AS Last FROM sysSyncUpdate`;
const OWNERS = sql<Pick<SyncUpdate, 'SyncUpdateID' | 'OwnerID'>, [status: number]>`
  SELECT SyncUpdateID, OwnerID FROM sysSyncUpdate WHERE SyncUpdateStatusID = ? ${ORDER}`;
const ALL = sql<Pick<SyncUpdate, 'SyncUpdateID' | 'SyncUpdateStatusID' | 'SyncUpdateIndex'>>`
  SELECT SyncUpdateID, SyncUpdateStatusID, SyncUpdateIndex FROM sysSyncUpdate ${ORDER}`;

/** The ids of the batches in this state, the oldest first. */
export const batchesWith = async (tx: Transaction, status: number): Promise<string[]> =>
  (await tx.getData(WITH_STATUS, status)).map(({ SyncUpdateID }) => SyncUpdateID);
/** The batches that the company may have. */
export const sentBatches = (tx: Transaction) => tx.getData(OWNERS, SENT);
/** Every batch that the database knows, without its content. */
export const allBatches = (tx: Transaction) => tx.getData(ALL);
export const getBatch = (tx: Transaction, id: string) => tx.getRecord(BATCH, id);
export const lastBatchIndex = async (tx: Transaction): Promise<number> =>
  (await tx.getRecord(LAST_INDEX))?.Last ?? 0;

export const setBatchStatus = (tx: Transaction, id: string, status: number) =>
  tx.updateData({ sysSyncUpdate: [{ pk: { SyncUpdateID: id }, dt: { SyncUpdateStatusID: status } }] });

/**
 * Finishes batches. They stay, without their content, until their copies are gone: else those would look like batches that were
 * lost.
 */
export const finishBatches = (tx: Transaction, ids: readonly string[]) =>
  tx.executeEach(
    `UPDATE sysSyncUpdate SET SyncUpdateStatusID = ${FINISHED}, SyncUpdateData = '${EMPTY}' WHERE SyncUpdateID = ?`,
    ids.map((id) => [id]),
  );

/** Deletes finished batches without a copy, which have nothing left to say. */
export const forgetFinished = (tx: Transaction, copied: readonly string[]) =>
  tx.executeSql(
    `DELETE FROM sysSyncUpdate WHERE SyncUpdateStatusID = ${FINISHED}
     AND SyncUpdateID NOT IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(copied)],
  );
