/**
 * A second copy of every batch that the company has not confirmed, kept apart from the database. Work whose database was
 * lost comes back from here.
 */
import type { App } from '../../../app.ts';
import { queue } from '../../../base/async.ts';
import type { Transaction } from '../../database/Transaction.ts';
import type { SyncUpdate } from '../../tables/sync.ts';
import { allBatches, FINISHED, forgetFinished, getBatch, SENT } from './queries.ts';

const KEY = 'SYNCREC';

interface Copies {
  SYNCREC: typeof KEY;
  data: SyncUpdate[];
}

export class BatchCopies {
  #app: App;
  /** Lets changes to the copies follow one another: all of them are one record. */
  #inTurn = queue();

  constructor(app: App) {
    this.#app = app;
  }

  /**
   * Brings the copies into line with the batches. Those that only their copies know go back among the others. Without room
   * for a copy the work goes on: the batch itself is safe in the database.
   */
  align(): Promise<void> {
    return this.#inTurn(() => this.#align()).catch(() => {});
  }

  async #align(): Promise<void> {
    const { data } = this.#app;
    const copies = (await data.objects.get<Copies>('SyncUpload', KEY))?.data ?? [];
    const open = await data.transaction((tx) => alignBatches(tx, copies));
    const ids = new Set(copies.map(({ SyncUpdateID }) => SyncUpdateID));
    if (open.length === ids.size && open.every(({ SyncUpdateID }) => ids.has(SyncUpdateID))) return;
    const record: Copies = { SYNCREC: KEY, data: open };
    await (open.length > 0 ? data.objects.put('SyncUpload', record) : data.objects.delete('SyncUpload', KEY));
  }
}

/** Takes back batches that only their copies know. Answers those that need a copy. */
async function alignBatches(tx: Transaction, copies: readonly SyncUpdate[]): Promise<SyncUpdate[]> {
  const known = await allBatches(tx);
  const knownIds = new Set(known.map(({ SyncUpdateID }) => SyncUpdateID));
  const lost = copies.filter(({ SyncUpdateID }) => !knownIds.has(SyncUpdateID));
  // They are older than all that this database has made. The company may have them: they count as sent.
  const first = Math.min(1, ...known.map(({ SyncUpdateIndex }) => SyncUpdateIndex)) - lost.length;
  const restored = lost.map(
    (copy, index): SyncUpdate => ({
      ...copy,
      SyncUpdateStatusID: SENT,
      SyncUpdateIndex: first + index,
      OwnerID: copy.OwnerID ?? null,
      DeviceID: copy.DeviceID ?? null,
      RefusalCode: null,
      LastPosting: null,
      Parcels: copy.Parcels ?? null,
      Part: copy.Part ?? null,
    }),
  );
  await tx.insertData({ sysSyncUpdate: restored });

  const copied = new Map(copies.map((copy) => [copy.SyncUpdateID, copy]));
  await forgetFinished(tx, [...copied.keys()]);
  const open = known.filter(({ SyncUpdateStatusID }) => SyncUpdateStatusID !== FINISHED);
  const all: SyncUpdate[] = restored;
  for (const { SyncUpdateID: id } of open) all.push(copied.get(id) ?? (await getBatch(tx, id))!);
  return all;
}
