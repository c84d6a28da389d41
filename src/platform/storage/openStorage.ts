/** Starts the storage thread of the browser and speaks with it. */
import { browserRecords } from './indexedDb.ts';
import type { PackedRows, TakePart } from './packedRows.ts';
import type { Storage } from './Storage.ts';
import { type StorageStart, storageClient } from './StorageClient.ts';
import type { StorageHost } from './StorageHost.ts';

export interface WorkerCall {
  id: number;
  method: keyof StorageHost;
  args: unknown[];
}

export type WorkerMessage = 'open' | WorkerCall;

/** What the thread answers to the call of this number; 0 tells that the databases are open. Parts come before the value. */
export type WorkerReply =
  | { id: number; step: number; part: PackedRows }
  | { id: number; value: unknown }
  | { id: number; error: unknown };

interface Waiting {
  resolve(value: unknown): void;
  reject(error: unknown): void;
  takePart?: TakePart | undefined;
}

/** Loads the database engine from the first moment on, beside the app's own modules: nothing else takes as long. */
const worker = new Worker(new URL('./worker.ts', import.meta.url), { type: 'module', name: 'storage' });
const failure = new Promise<never>((_, reject) => {
  worker.onerror = (event) => reject(new Error(event.message || 'The storage could not be started'));
});
// Told when the storage is opened.
failure.catch(() => {});

/** Once for each page, and only when no other window has the data. */
export async function openStorage(): Promise<Storage> {
  const waiting = new Map<number, Waiting>();
  let lastId = 0;

  worker.onmessage = ({ data }: MessageEvent<WorkerReply>) => {
    const { resolve, reject, takePart } = waiting.get(data.id)!;
    if ('part' in data) return takePart!(data.step, data.part);
    waiting.delete(data.id);
    if ('error' in data) reject(data.error);
    else resolve(data.value);
  };
  const answerTo = (id: number, takePart?: TakePart) =>
    new Promise<unknown>((resolve, reject) => waiting.set(id, { resolve, reject, takePart }));

  const host = new Proxy({} as StorageHost, {
    get:
      (_, method: keyof StorageHost) =>
      (...args: unknown[]) => {
        const id = ++lastId;
        // A function cannot cross: it stays here, and the thread has one of its own.
        const takePart = method === 'run' ? (args.pop() as TakePart) : undefined;
        worker.postMessage({ id, method, args } satisfies WorkerCall);
        return answerTo(id, takePart);
      },
  });
  worker.postMessage('open' satisfies WorkerMessage);
  const start = await Promise.race([answerTo(0), failure]);
  return storageClient(host, start as StorageStart, browserRecords);
}
