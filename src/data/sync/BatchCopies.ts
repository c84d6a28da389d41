/**
 * A second copy of every batch that the company has not confirmed, kept apart from the database. A batch whose database
 * was lost comes back from here.
 */
import type { App } from '../../app.ts';
import { queue } from '../../platform/storage/queue.ts';
import type { SyncUpdate } from '../tables/sync.ts';
import { FINISHED, getBatch, SENT } from './queries.ts';

const KEY = 'SYNCREC';

interface Copies {
  SYNCREC: typeof KEY;
  data: SyncUpdate[];
}

export class BatchCopies {
  #app: App;
  /** All copies are one record: changes to it follow one another. */
  #inTurn = queue();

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
    const finished = await this.#app.data.transaction(async (tx) => {
      const ids = new Set<string>();
      for (const copy of copies) {
        const batch = await getBatch(tx, copy.SyncUpdateID);
        if (!batch) await tx.insertData({ sysSyncUpdate: [{ ...copy, SyncUpdateStatusID: SENT }] });
        else if (batch.SyncUpdateStatusID === FINISHED) ids.add(copy.SyncUpdateID);
      }
      return ids;
    });
    // The app was stopped before it came to that. The next download would make them look lost.
    await this.remove(finished);
  }

  async #read(): Promise<SyncUpdate[]> {
    return (await this.#app.data.objects.get<Copies>('SyncUpload', KEY))?.data ?? [];
  }

  /** Without room for a copy the work goes on: the batch itself is safe in the database. */
  #change(edit: (copies: SyncUpdate[]) => SyncUpdate[]): Promise<void> {
    const { objects } = this.#app.data;
    return this.#inTurn(async () => {
      const copies = await this.#read();
      const edited = edit(copies);
      if (edited.length === copies.length) return;
      const record: Copies = { SYNCREC: KEY, data: edited };
      await (edited.length > 0 ? objects.put('SyncUpload', record) : objects.delete('SyncUpload', KEY));
    }).catch(() => {});
  }
}
