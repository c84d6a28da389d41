/**
 * Work made on the device travels in batches, one after another, each until the company has confirmed it.
 *
 * Whether a batch arrived is never guessed: one that was on its way when the connection or the app ended is asked for
 * before it is sent again, and nothing newer leaves the device before it is settled. So the company always ends with the
 * last state of a document, in whatever order answers are lost or late.
 *
 * A batch is the JSON text of `{ table: { f: columns, d: rows } }`, bounded so that a bad connection can carry it; a document
 * is never cut in two. It is stored and its rows are marked in one transaction: whenever the app is stopped, a row either still
 * waits or lies in a stored batch. As long as a batch has not been sent it is only a second copy of work that may go on
 * changing: the next upload makes it anew. From the moment it is sent it stays as it is until the company has confirmed it.
 */
import type { App } from '../../../app.ts';
import { grouped } from '../../../base/arrays.ts';
import { toTolkaString } from '../../../base/dates.ts';
import type { Transaction } from '../../database/Transaction.ts';
import { timeToSend } from '../../device/files.ts';
import { type Done, done, endedBy, failed, percentOf, type Reply, showStep } from '../../outcomes.ts';
import type { Maker, SyncUpdate } from '../../tables/sync.ts';
import { outcomeOf, parseReply, postRequest, type ServiceAnswer } from '../companyService.ts';
import { failedBy } from '../failures.ts';
import {
  type BatchContent,
  changeFlags,
  contentOf,
  documentsIn,
  forgetUnknownRows,
  lastPosting,
  makerOf,
  markRows,
  nameOfDocument,
  nameOfRow,
  openRows,
  presentMaker,
  ROW_IN_BATCH,
  ROW_REFUSED,
  ROW_UPLOADED,
  ROW_WAITING,
  replaceDeletedRows,
  type StoredRow,
  settleBatch,
  type TableRow,
  withoutGone,
} from './deviceRows.ts';
import {
  batchesWith,
  CREATED,
  EMPTY,
  finishBatches,
  getBatch,
  lastBatchIndex,
  REFUSED_DOCUMENT,
  SENT,
  sentBatches,
  setBatchStatus,
} from './queries.ts';

/**
 * How much the company has refused in this upload, if nothing else went wrong. What it refused before and was not offered
 * again does not count.
 */
export type UploadEnd = { ok: true; refused: number } | (Done & { ok: false });

export const uploadBatches = (app: App): Promise<UploadEnd> =>
  countRefused(app, () => app.sync.InsertUploadRecords());

export async function countRefused({ data }: App, send: () => Promise<Done>): Promise<UploadEnd> {
  const refusedBefore = new Set(await data.transaction((tx) => batchesWith(tx, REFUSED_DOCUMENT)));
  const sent = await send();
  if (!sent.ok) return sent;
  const refused = await data.transaction((tx) => batchesWith(tx, REFUSED_DOCUMENT));
  return { ok: true, refused: refused.filter((id) => !refusedBefore.has(id)).length };
}

/** Sends everything that the company does not have. */
export function insertUploadRecords(app: App): Promise<Done> {
  const { data, sync } = app;
  return showStep(app, 'InsertingUploadRecords', async () => {
    try {
      const settled = await settleSentBatches(app);
      if (!settled.ok) return settled;
      await data.transaction((tx) => renewBatches(app, tx));
      await sync.batchCopies.align();
      return await sendBatches(app, [SENT, CREATED]);
    } catch (error) {
      return failedBy(app, 'InsertUploadRecords', error);
    } finally {
      await sync.batchCopies.align();
    }
  });
}

/** Makes sure of everything that was sent before, also by an earlier installation whose database was lost. */
export async function settleSentBatches(app: App): Promise<Done> {
  const { data, sync } = app;
  await sync.batchCopies.align();
  if ((await data.transaction(sentBatches)).length === 0) return done;
  const connected = await sync.connect({ silent: true });
  if (!connected.ok) return endedBy(connected);
  const checked = await sync.checkUploadRecord();
  const settled = checked.ok ? await sendBatches(app, [SENT]) : checked;
  await sync.batchCopies.align();
  return settled;
}

/** Sends the batches in these states, a state after the other, until there are none. */
async function sendBatches(app: App, states: readonly number[]): Promise<Done> {
  const { core, data, sync } = app;
  for (let sentCount = 0; ; sentCount++) {
    const left = await data.transaction(async (tx) => {
      const all = [];
      for (const state of states) all.push(...(await batchesWith(tx, state)));
      return all;
    });
    const [id] = left;
    if (!id) return done;
    // Of a single batch nobody can say how far it is.
    if (sentCount + left.length > 1)
      core.setMask('InsertingUploadRecords', [percentOf(sentCount, sentCount + left.length)]);
    const sent = await send(app, id);
    if (!sent.ok) return sent;
    if (sync.isStopped) return { ok: false };
  }
}

/** Sends one batch. Afterwards the company has it, or has refused it for certain; or else the answer says why that cannot be known. */
async function send(app: App, id: string): Promise<Done> {
  const { data, device, sync } = app;
  const connected = await sync.connect({ silent: true });
  if (!connected.ok)
    return connected.reason === 'noConnection' ? failed('ServerNotAvailable') : endedBy(connected);
  // From here on the company may have it, whatever becomes of the answer.
  const { OwnerID, DeviceID, RefusalCode, LastPosting, ...batch } = await data.transaction(async (tx) => {
    await setBatchStatus(tx, id, SENT);
    return (await getBatch(tx, id))!;
  });
  const dataJson = JSON.stringify([batch]);
  const options = { timeout: timeToSend(app, dataJson.length) };
  // The company keeps the numbers apart that two devices of one salesman have given out.
  const fields = { ...under(OwnerID), deviceId: DeviceID ?? device.getDeviceId(), dataJson };
  const answer = await postRequest(app, 'InsertUploadRecords', fields, options);
  if (!answer.ok && !answer.isRefused) return failed('ServerNotAvailable');

  const checked = await sync.checkUploadRecord();
  if (!checked.ok) return checked;
  return data.transaction(async (tx) => {
    const left = (await getBatch(tx, id))!;
    if (left.SyncUpdateStatusID !== SENT) return done;
    // It is not the content that the company dislikes: it takes nothing at all.
    if (left.SyncUpdateData === EMPTY) return failed('uploadNotTaken');
    await divideBatch(tx, left, reasonIn(answer));
    return done;
  });
}

/** The field that names whose work it is: that of the salesman who had the device before goes out under his name. */
const under = (ownerId: number | null) => (ownerId ? { ownerId } : {});

const reasonIn = (answer: ServiceAnswer): string =>
  (answer.ok && parseReply<Reply>(answer.text)?.messageCode) || '';

/** Asks the company which of the sent batches it has. Those are finished; the others are sent again by the next run. */
export async function checkUploadRecord(app: App): Promise<Done> {
  const { data } = app;
  try {
    const sent = await data.transaction(sentBatches);
    for (const batches of grouped(sent, ({ OwnerID }) => String(OwnerID)).values()) {
      const syncUpdateIds = JSON.stringify(batches.map(({ SyncUpdateID }) => SyncUpdateID));
      const fields = { ...under(batches[0]!.OwnerID), syncUpdateIds };
      const outcome = outcomeOf<{ data: string[] }>(await postRequest(app, 'CheckUploadRecords', fields));
      if (!outcome.ok) return endedBy(outcome);
      // Databases write the letters of such ids as they like.
      const confirmed = new Set((outcome.reply.data ?? []).map((id) => String(id).toLowerCase()));
      for (const { SyncUpdateID: id } of batches) {
        if (!confirmed.has(id.toLowerCase())) continue;
        await data.transaction(async (tx) => {
          await settleBatch(tx, (await getBatch(tx, id))!, ROW_UPLOADED);
          await finishBatches(tx, [id]);
        });
      }
    }
    return done;
  } catch (error) {
    return failedBy(app, 'checkUploadRecord', error);
  }
}

// The batches ---------------------------------------------------------------------------------------------------------

/** A batch is closed by the document that takes its text beyond so many characters. */
const BATCH_LIMIT = 500_000;

/** Puts everything that waits into batches. */
export function getUploadData(app: App): Promise<Done> {
  return showStep(app, 'PreparingUploadData', async () => {
    try {
      await app.data.transaction((tx) => storeBatches(app, tx));
      await app.sync.batchCopies.align();
      return done;
    } catch (error) {
      return failedBy(app, 'getUploadData', error);
    }
  });
}

/**
 * Makes the batches anew right before the upload: what was put into batches and never sent goes out as it is now, without what has
 * been deleted since, and in as few batches as it needs. Nothing may be under way.
 */
export async function renewBatches(app: App, tx: Transaction): Promise<void> {
  await releaseBatches(tx);
  await storeBatches(app, tx);
}

/** Lets what was put into batches and never sent wait again. Nothing may be under way. */
export async function releaseBatches(tx: Transaction): Promise<void> {
  await changeFlags(tx, ROW_IN_BATCH, ROW_WAITING);
  await forgetUnknownRows(tx);
  await finishBatches(tx, await batchesWith(tx, CREATED));
}

/** What the company should get now, document by document. Two salesmen may have answered the same order, each with a document of his own. */
export async function waitingDocuments(tx: Transaction, present: Maker): Promise<StoredRow[][]> {
  await replaceDeletedRows(tx, present);
  const nameOf = (row: TableRow) => `${row.row._OwnerID ?? present.OwnerID} ${nameOfDocument(row)}`;
  const documents = grouped(await openRows(tx), nameOf);
  const refused = new Set<string>();
  for (const [name, rows] of documents) {
    // A refused document waits for the user. As soon as he changes anything, all of it goes out again.
    if (rows.every((one) => one.row._IsUploaded === ROW_REFUSED && !one.isGone)) refused.add(name);
  }
  await forgetRefusals(tx, refused);
  const waiting: StoredRow[][] = [];
  for (const [name, rows] of documents) if (!refused.has(name)) waiting.push(await withoutGone(tx, rows));
  return waiting.filter(({ length }) => length > 0);
}

async function storeBatches(app: App, tx: Transaction): Promise<void> {
  const batches = new Batches();
  const present = await presentMaker(app, tx);
  for (const rows of await waitingDocuments(tx, present)) batches.add(rows, makerOf(rows, present));

  const first = (await lastBatchIndex(tx)) + 1;
  const date = toTolkaString(app.core.getDate());
  const LastPosting = await lastPosting(tx);
  const stored = batches.all.map(
    ({ maker, rows }, index): SyncUpdate => ({
      SyncUpdateID: crypto.randomUUID(),
      SyncUpdateData: JSON.stringify(contentOf(rows)),
      SyncUpdateStatusID: CREATED,
      SyncUpdateDate: date,
      SyncUpdateIndex: first + index,
      ...maker,
      RefusalCode: null,
      LastPosting,
    }),
  );
  await tx.insertData({ sysSyncUpdate: stored });
  for (const { rows } of batches.all) await markRows(tx, rows, ROW_IN_BATCH);
  await markRows(tx, batches.outdated, ROW_UPLOADED);
}

/** Documents put together to batches, each with the work of one salesman on one device. */
class Batches {
  all: { maker: Maker; rows: StoredRow[] }[] = [];
  /** Rows that others with the same key have followed. The company has room for one of them, and gets the newest. */
  outdated: StoredRow[] = [];
  /** The batch that has room, and how long its text is. */
  #open = new Map<string, { rows: StoredRow[]; length: number }>();

  add(document: StoredRow[], maker: Maker): void {
    const newest = [...new Map(document.map((row) => [nameOfRow(row), row])).values()];
    if (newest.length < document.length) {
      const kept = new Set(newest);
      this.outdated.push(...document.filter((row) => !kept.has(row)));
    }
    const name = JSON.stringify(maker);
    let batch = this.#open.get(name);
    if (!batch) {
      batch = { rows: [], length: 0 };
      this.#open.set(name, batch);
      this.all.push({ maker, rows: batch.rows });
    }
    for (const row of newest) {
      batch.rows.push(row);
      batch.length += JSON.stringify(Object.values(row.row)).length;
    }
    if (batch.length > BATCH_LIMIT) this.#open.delete(name);
  }
}

/** Ends the refusals of documents that have gone out again, or that are gone. */
async function forgetRefusals(tx: Transaction, stillRefused: ReadonlySet<string>): Promise<void> {
  const outdated: string[] = [];
  for (const id of await batchesWith(tx, REFUSED_DOCUMENT)) {
    const { OwnerID, SyncUpdateData, SyncUpdateIndex } = (await getBatch(tx, id))!;
    const [[row] = []] = documentsIn(JSON.parse(SyncUpdateData));
    // Nobody can change a document of a lost database any more.
    if (SyncUpdateIndex > 0 && row && !stillRefused.has(`${OwnerID} ${nameOfDocument(row)}`))
      outdated.push(id);
  }
  await finishBatches(tx, outdated);
}

/**
 * Divides a batch that the company has not taken. Its documents go on in two halves, until the one that is to blame stands alone.
 * When that is refused once more, it is laid aside with the company's reason.
 *
 * The batch itself stays, empty. Once the company has taken it as such, it can no longer take what was in it, however late
 * that may arrive: it takes each batch once.
 */
export async function divideBatch(tx: Transaction, batch: SyncUpdate, reason: string): Promise<void> {
  const documents = documentsIn(JSON.parse(batch.SyncUpdateData) as BatchContent);
  const middle = Math.ceil(documents.length / 2);
  const halves = [documents.slice(0, middle), documents.slice(middle)].filter(({ length }) => length > 0);
  const isToBlame = documents.length === 1 && batch.RefusalCode !== null;
  await tx.insertData({
    sysSyncUpdate: halves.map(
      (half): SyncUpdate => ({
        ...batch,
        SyncUpdateID: crypto.randomUUID(),
        SyncUpdateData: JSON.stringify(contentOf(half.flat())),
        SyncUpdateStatusID: isToBlame ? REFUSED_DOCUMENT : SENT,
        RefusalCode: reason,
      }),
    ),
  });
  if (isToBlame) await settleBatch(tx, batch, ROW_REFUSED);
  await tx.updateData({
    sysSyncUpdate: [{ pk: { SyncUpdateID: batch.SyncUpdateID }, dt: { SyncUpdateData: EMPTY } }],
  });
}
