/**
 * Rows made on the device travel in batches. A batch is the JSON text of `{ table: { f: columns, d: rows } }`, bounded
 * so that a bad connection can carry it.
 *
 * A batch is stored and its rows are marked in one transaction: whenever the app is stopped, a row either still waits
 * or lies in a stored batch. A row that is changed while its batch waits is marked as waiting again by whoever changes
 * it, and goes out once more in its new state.
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../database/types.ts';
import type { SyncUpdate } from '../tables/sync.ts';
import { failedBy } from './exceptions.ts';
import { type Done, done } from './outcomes.ts';
import { showStep } from './progress.ts';
import {
  CREATED,
  type DeviceRow,
  lastBatchIndex,
  markInBatch,
  waitingRows,
  waitingTables,
} from './queries.ts';

/** A batch is closed by the row that takes its text beyond so many characters. */
const BATCH_LIMIT = 500_000;

const ROWS_AT_ONCE = 500;

/** Puts every waiting row into batches. */
export function getUploadData(app: App): Promise<Done> {
  return showStep(app, 'PreparingUploadData', async () => {
    try {
      for (;;) {
        const batch = await app.data.transaction((tx) => storeNextBatch(tx, app.core.getDate()));
        if (!batch) return done;
        await app.sync.batchCopies.add(batch);
      }
    } catch (error) {
      return failedBy(app, 'getUploadData', error);
    }
  });
}

async function storeNextBatch(tx: Transaction, now: Date): Promise<SyncUpdate | undefined> {
  const text = new BatchText();
  for (const table of await waitingTables(tx)) {
    const lastId = await collect(tx, table, text);
    await markInBatch(tx, table, lastId);
    if (text.isFull) break;
  }
  if (text.isEmpty) return undefined;
  const batch: SyncUpdate = {
    SyncUpdateID: crypto.randomUUID(),
    SyncUpdateData: text.toString(),
    SyncUpdateStatusID: CREATED,
    SyncUpdateDate: toTolkaString(now),
    SyncUpdateIndex: (await lastBatchIndex(tx)) + 1,
  };
  await tx.insertData({ sysSyncUpdate: [batch] });
  return batch;
}

/** Adds the table's waiting rows as long as there is room; answers the id of the last one added. */
async function collect(tx: Transaction, table: string, text: BatchText): Promise<number> {
  let lastId = 0;
  for (;;) {
    const rows = await waitingRows(tx, table, lastId, ROWS_AT_ONCE);
    for (const row of rows) {
      text.add(table, row);
      lastId = row.Id;
      if (text.isFull) return lastId;
    }
    if (rows.length < ROWS_AT_ONCE) return lastId;
  }
}

/** The batch as it grows. Its length is known after each row without writing the whole text anew. */
class BatchText {
  #parts: string[] = [];
  #length = 0;
  #table = '';
  #columns: string[] = [];

  get isEmpty(): boolean {
    return this.#parts.length === 0;
  }

  get isFull(): boolean {
    return this.#length + END.length > BATCH_LIMIT;
  }

  add(table: string, row: DeviceRow): void {
    if (table !== this.#table) this.#begin(table, row);
    else this.#write(',');
    this.#write(JSON.stringify(this.#columns.map((column) => row[column])));
  }

  toString(): string {
    return this.#parts.join('') + END;
  }

  /** Columns whose names begin with an underscore never leave the device. */
  #begin(table: string, row: DeviceRow): void {
    this.#columns = Object.keys(row).filter((column) => !column.startsWith('_'));
    const opening = `${JSON.stringify(table)}:{"f":${JSON.stringify(this.#columns)},"d":[`;
    this.#write(this.isEmpty ? `{${opening}` : `]},${opening}`);
    this.#table = table;
  }

  #write(part: string): void {
    this.#parts.push(part);
    this.#length += part.length;
  }
}

const END = ']}}';
