/**
 * Sends the stored batches and makes sure that the company has them.
 *
 * Whether a batch arrived is never guessed: one that was on its way when the connection or the app ended is asked for
 * before anything is sent again. It leaves the list only when the company has confirmed it.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../database/types.ts';
import type { SqlValue } from '../sql.ts';
import { tableByName } from '../tables/index.ts';
import { post, readAnswer } from './companyService.ts';
import { failedBy } from './exceptions.ts';
import { type Done, done, endedBy, failed } from './outcomes.ts';
import { showStep } from './progress.ts';
import {
  FINISHED,
  getBatch,
  markUploaded,
  openBatches,
  releaseStrandedRows,
  SENT,
  sentBatches,
  setBatchData,
  setBatchStatus,
} from './queries.ts';

export interface UploadOptions {
  /** Names the run for the company service. */
  syncUploadGuid?: string;
  /** What the caller uploads: "orders", "OwnerUsers". */
  batchName?: string;
}

export async function fullUpload(app: App): Promise<Done> {
  const { core, sync } = app;
  sync.isSync = true;
  sync.isSyncStarted = true;
  sync.startSync = core.getDate();
  const abort = () => {
    sync.isSync = false;
  };
  try {
    const result = await core.busy('synchronization', () => newFullUpload(app), { abort });
    if (result.ok) sync.isSyncStarted = false;
    return result;
  } finally {
    sync.isSync = false;
  }
}

async function newFullUpload(app: App): Promise<Done> {
  const { core, data, sync } = app;
  for (const step of [sync.getUploadData, sync.InsertUploadRecords, sync.checkUploadRecord]) {
    const result = await step.call(sync);
    if (!sync.isSync) return { ok: false };
    if (!result.ok) return result;
  }
  const refused = await data.transaction(sentBatches);
  if (refused.length > 0) return failed('uploadNotTaken');
  core.setSetting('lastUpload', core.getDate());
  return done;
}

/** In characters per millisecond. A line that needs longer for a batch than requests may take would never get it out. */
const SLOWEST_LINE = 2;

/** Sends every batch that the company does not have, the oldest first. */
export function insertUploadRecords(app: App): Promise<Done> {
  const { data, sync } = app;
  return showStep(app, 'InsertingUploadRecords', async () => {
    try {
      await sync.batchCopies.restore();
      if ((await data.transaction(sentBatches)).length > 0) {
        const connected = await sync.connect({ silent: true });
        if (!connected.ok) return endedBy(connected);
        const checked = await sync.checkUploadRecord();
        if (!checked.ok) return checked;
      }
      const isRun = sync.isSync;
      for (const { SyncUpdateID } of await data.transaction(openBatches)) {
        const sent = await send(app, SyncUpdateID);
        if (!sent.ok) return sent;
        if (isRun && !sync.isSync) return { ok: false };
      }
      return done;
    } catch (error) {
      return failedBy(app, 'InsertUploadRecords', error);
    }
  });
}

async function send(app: App, id: string): Promise<Done> {
  const { data, sync } = app;
  const connected = await sync.connect({ silent: true });
  if (!connected.ok)
    return connected.reason === 'noConnection' ? failed('ServerNotAvailable') : endedBy(connected);
  // From here on the company may have it, whatever becomes of the answer.
  const batch = await data.transaction(async (tx) => {
    const stored = await getBatch(tx, id);
    await setBatchStatus(tx, [id], SENT);
    return stored;
  });
  const dataJson = JSON.stringify([batch]);
  const timeout = app.core.getIntSetting('UrlTimeout', 30_000) + Math.round(dataJson.length / SLOWEST_LINE);
  const answer = await post(app, 'InsertUploadRecords', { dataJson }, { timeout });
  // A batch that the company stumbles over must not hold up those behind it.
  return answer.ok || answer.isRefused ? done : failed('ServerNotAvailable');
}

/** Asks the company which of the sent batches it has. Those are finished; the others are sent again by the next run. */
export async function checkUploadRecord(app: App): Promise<Done> {
  const { data, sync } = app;
  try {
    const sent = await data.transaction(sentBatches);
    if (sent.length === 0) return done;
    const syncUpdateIds = JSON.stringify(sent.map((batch) => batch.SyncUpdateID));
    const outcome = readAnswer<{ data: string[] }>(await post(app, 'CheckUploadRecords', { syncUpdateIds }));
    if (!outcome.ok) return endedBy(outcome);
    // Databases write the letters of such ids as they like.
    const confirmed = new Set((outcome.reply.data ?? []).map((id) => String(id).toLowerCase()));
    await sync.batchCopies.remove(await data.transaction((tx) => finishBatches(tx, confirmed)));
    return done;
  } catch (error) {
    return failedBy(app, 'checkUploadRecord', error);
  }
}

/**
 * The newest state of a row counts. A confirmed batch marks its rows as uploaded unless a later batch still carries
 * them, and takes them out of earlier batches, which would bring back an old state. Answers the batches that have
 * nothing more to deliver.
 */
async function finishBatches(tx: Transaction, confirmed: ReadonlySet<string>): Promise<Set<string>> {
  const finishedBatches = new Set<string>();
  /** For each row that a later batch carries: whether the company has taken its newest state. */
  const isNewestTaken = new Map<string, boolean>();
  for (const { SyncUpdateID: id } of (await openBatches(tx)).toReversed()) {
    const tables = JSON.parse((await getBatch(tx, id))!.SyncUpdateData) as BatchTables;
    const isTaken = confirmed.has(id.toLowerCase());
    let isOutdated = false;
    for (const [name, table] of Object.entries(tables)) {
      const keys = keyColumns(name);
      const places = keys.map((column) => table.f.indexOf(column));
      const keyOf = (row: SqlValue[]) => JSON.stringify([name, ...places.map((place) => row[place])]);
      const current = table.d.filter((row) => (isNewestTaken.get(keyOf(row)) ?? isTaken) === isTaken);
      for (const row of current) isNewestTaken.set(keyOf(row), isTaken);
      if (isTaken) {
        const idPlace = table.f.indexOf('Id');
        const rows = current.map((row) => [row[idPlace]!, ...places.map((place) => row[place]!)]);
        await markUploaded(tx, name, keys, rows);
      } else if (current.length < table.d.length) {
        isOutdated = true;
        table.d = current;
        if (current.length === 0) delete tables[name];
      }
    }
    if (isOutdated) await setBatchData(tx, id, JSON.stringify(tables));
    if (isTaken || Object.keys(tables).length === 0) finishedBatches.add(id);
  }
  await setBatchStatus(tx, [...finishedBatches], FINISHED);
  await releaseStrandedRows(tx);
  return finishedBatches;
}

type BatchTables = Record<string, { f: string[]; d: SqlValue[][] }>;

/** What names a row for the company, which replaces by it; the row's number on this device where there is no such key. */
function keyColumns(table: string): readonly string[] {
  const key = tableByName(table)?.key ?? [];
  return key.length > 0 ? key : ['Id'];
}
