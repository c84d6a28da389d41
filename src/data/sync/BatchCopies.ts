/**
 * A second copy of every batch that the company has not confirmed, kept apart from the database. A batch whose database
 * was lost comes back from here.
 */
import type { App } from '../../app.ts';
import type { SyncUpdate } from '../tables/sync.ts';
import { getBatch, SENT } from './queries.ts';

const KEY = 'SYNCREC';

interface Copies {
  SYNCREC: typeof KEY;
  data: SyncUpdate[];
}

export class BatchCopies {
  #app: App;
  /** All copies are one record: changes to it follow one another. */
  #lastChange: Promise<void> = Promise.resolve();

  constructor(app: App) {
    this.#app = app;
  }

  add(batch: SyncUpdate): Promise<void> {
    return this.#change((copies) => [...copies, batch]);
  }

  remove(ids: ReadonlySet<string>): Promise<void> {
    return this.#change((copies) => copies.filter(({ SyncUpdateID }) => !ids.has(SyncUpdateID)));
  }

  /** Batches that only their copies know go back among the others. The company may have them: they count as sent. */
  async restore(): Promise<void> {
    const copies = await this.#read();
    if (copies.length === 0) return;
    await this.#app.data.transaction(async (tx) => {
      for (const copy of copies) {
        if (await getBatch(tx, copy.SyncUpdateID)) continue;
        await tx.insertData({ sysSyncUpdate: [{ ...copy, SyncUpdateStatusID: SENT }] });
      }
    });
  }

  async #read(): Promise<SyncUpdate[]> {
    return (await this.#app.data.objects.get<Copies>('SyncUpload', KEY))?.data ?? [];
  }

  /** Without room for a copy the work goes on: the batch itself is safe in the database. */
  #change(edit: (copies: SyncUpdate[]) => SyncUpdate[]): Promise<void> {
    const { objects } = this.#app.data;
    this.#lastChange = this.#lastChange
      .then(async () => {
        const copies = await this.#read();
        const edited = edit(copies);
        if (edited.length === copies.length) return;
        const record: Copies = { SYNCREC: KEY, data: edited };
        await (edited.length > 0 ? objects.put('SyncUpload', record) : objects.delete('SyncUpload', KEY));
      })
      .catch(() => {});
    return this.#lastChange;
  }
}
