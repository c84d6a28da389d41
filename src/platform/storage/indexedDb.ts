/**
 * The browser's key-value store. It always holds the records, and in a browser without private file storage the files
 * and the blocks of the databases as well.
 */
import { type IDBPDatabase, openDB } from 'idb';
import type { BlockStore } from './blocks.ts';
import type { FileRecords } from './FileStore.ts';
import type { Records } from './Storage.ts';

const STORES = ['records', 'files', 'blocks'] as const;

/** "strict": an answer means that the data are on the disk. */
const DURABLE = { durability: 'strict' } as const;

let opened: Promise<IDBPDatabase> | undefined;

/** The record that names this store, from its making on. Stores of earlier versions have none. */
const NAME = '#store';

/** What the store was called when it was opened first. */
let first: { name: unknown } | undefined;
/** The user has deleted it while the app is open, and somebody has made another one: the page, or the worker with the databases. */
let isDeleted = false;

/** The browser may close it at any time, as when it runs out of memory. The next use opens it again. */
const forget = () => {
  opened = undefined;
};

async function openStore(): Promise<IDBPDatabase> {
  const db = await openDB('tolka', 1, {
    upgrade(made, _from, _to, tx) {
      for (const store of STORES) made.createObjectStore(store);
      tx.objectStore('records').put(crypto.randomUUID(), NAME);
    },
    terminated: forget,
  });
  const name: unknown = await db.get('records', NAME);
  first ??= { name };
  isDeleted ||= name !== first.name;
  return db;
}

const open = () => {
  if (!opened) {
    opened = openStore();
    opened.catch(forget);
  }
  return opened;
};

async function write(store: (typeof STORES)[number], change: (to: IDBObjectStore) => void): Promise<void> {
  const tx = (await open()).transaction(store, 'readwrite', DURABLE);
  change(tx.store as unknown as IDBObjectStore);
  await tx.done;
}

const recordsIn = (store: 'records' | 'files') => ({
  get: async (name: string) => (await open()).get(store, name),
  set: (name: string, value: unknown) => write(store, (to) => to.put(value, name)),
  delete: (name: string) => write(store, (to) => to.delete(name)),
  keys: async () => (await (await open()).getAllKeys(store)) as string[],
});

export const browserRecords: Records = recordsIn('records');
export const browserFiles: FileRecords = recordsIn('files');

export const browserBlocks: BlockStore = {
  async load() {
    const tx = (await open()).transaction('blocks');
    const [keys, blocks] = await Promise.all([tx.store.getAllKeys(), tx.store.getAll()]);
    // Keys are ordered by file, then by number.
    return (keys as [string, number][]).map(([file, index], i) => [file, index, blocks[i]]);
  },
  save: (changes) =>
    write('blocks', (to) => {
      if (isDeleted) return;
      for (const [file, index, block] of changes) {
        if (block) to.put(block, [file, index]);
        else to.delete([file, index]);
      }
    }),
  async isThere() {
    await open();
    return !isDeleted;
  },
};
