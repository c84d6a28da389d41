/**
 * Work made on the device travels in batches. A batch is the JSON text of `{ table: { f: columns, d: rows } }`, bounded so
 * that a bad connection can carry it; a document is never cut in two.
 *
 * A batch is stored and its rows are marked in one transaction: whenever the app is stopped, a row either still waits or
 * lies in a stored batch. As long as a batch has not been sent it is only a second copy of work that may go on changing:
 * the next upload makes it anew. From the moment it is sent it stays as it is until the company has confirmed it.
 */
import type { App } from '../../../app.ts';
import { grouped } from '../../../base/arrays.ts';
import { toTolkaString } from '../../../base/dates.ts';
import type { Transaction } from '../../database/Transaction.ts';
import type { Maker, SyncUpdate } from '../../tables/sync.ts';
import { failedBy } from '../exceptions.ts';
import { type Done, done } from '../outcomes.ts';
import { showStep } from '../progress.ts';
import {
  changeFlags,
  forgetUnknownRows,
  IN_BATCH,
  markRows,
  openRows,
  presentMaker,
  REFUSED,
  replaceDeletedRows,
  type StoredRow,
  settleBatch,
  UPLOADED,
  WAITING,
} from './deviceRows.ts';
import {
  type BatchContent,
  contentOf,
  documentsIn,
  makerOf,
  nameOfDocument,
  nameOfRow,
} from './documents.ts';
import {
  batchesWith,
  CREATED,
  EMPTY,
  finishBatches,
  getBatch,
  lastBatchIndex,
  REFUSED_DOCUMENT,
  SENT,
} from './queries.ts';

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
 * Right before the upload: what was put into batches and never sent goes out as it is now, without what has been deleted
 * since, and in as few batches as it needs. Nothing may be under way.
 */
export async function renewBatches(app: App, tx: Transaction): Promise<void> {
  await releaseBatches(tx);
  await storeBatches(app, tx);
}

/** What was put into batches and never sent waits again. Nothing may be under way. */
export async function releaseBatches(tx: Transaction): Promise<void> {
  await changeFlags(tx, IN_BATCH, WAITING);
  await forgetUnknownRows(tx);
  await finishBatches(tx, await batchesWith(tx, CREATED));
}

/** What the company should get now, document by document. */
export async function waitingDocuments(tx: Transaction): Promise<StoredRow[][]> {
  await replaceDeletedRows(tx);
  const documents = grouped(await openRows(tx), nameOfDocument);
  const refused = new Set<string>();
  for (const [name, rows] of documents) {
    // A refused document waits for the user. As soon as he changes anything, all of it goes out again.
    if (rows.every(({ row }) => row._IsUploaded === REFUSED)) refused.add(name);
  }
  await forgetRefusals(tx, refused);
  return [...documents].filter(([name]) => !refused.has(name)).map(([, rows]) => rows);
}

async function storeBatches(app: App, tx: Transaction): Promise<void> {
  const batches = new Batches();
  const present = await presentMaker(app, tx);
  for (const rows of await waitingDocuments(tx)) batches.add(rows, makerOf(rows, present));

  const first = (await lastBatchIndex(tx)) + 1;
  const date = toTolkaString(app.core.getDate());
  const stored = batches.all.map(
    ({ maker, rows }, index): SyncUpdate => ({
      SyncUpdateID: crypto.randomUUID(),
      SyncUpdateData: JSON.stringify(contentOf(rows)),
      SyncUpdateStatusID: CREATED,
      SyncUpdateDate: date,
      SyncUpdateIndex: first + index,
      ...maker,
      RefusalCode: null,
    }),
  );
  await tx.insertData({ sysSyncUpdate: stored });
  for (const { rows } of batches.all) await markRows(tx, rows, IN_BATCH);
  await markRows(tx, batches.outdated, UPLOADED);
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

/** Refusals of documents that have gone out again, or that are gone. */
async function forgetRefusals(tx: Transaction, stillRefused: ReadonlySet<string>): Promise<void> {
  const outdated: string[] = [];
  for (const id of await batchesWith(tx, REFUSED_DOCUMENT)) {
    const { SyncUpdateData, SyncUpdateIndex } = (await getBatch(tx, id))!;
    const [[row] = []] = documentsIn(JSON.parse(SyncUpdateData));
    // Nobody can change a document of a lost database any more.
    if (SyncUpdateIndex > 0 && row && !stillRefused.has(nameOfDocument(row))) outdated.push(id);
  }
  await finishBatches(tx, outdated);
}

/**
 * The company has not taken a batch. Its documents go on in two halves, until the one that is to blame stands alone. When
 * that is refused once more, it is laid aside with the company's reason.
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
  if (isToBlame) await settleBatch(tx, batch, REFUSED);
  await tx.updateData({
    sysSyncUpdate: [{ pk: { SyncUpdateID: batch.SyncUpdateID }, dt: { SyncUpdateData: EMPTY } }],
  });
}
