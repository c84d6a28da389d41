/** SQLite's files in the browser's private file storage: a pool of files that stay open. */
import type { SAHPoolUtil, Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import type { DatabaseFiles } from './DatabaseFiles.ts';
import { isFull, STORAGE_FULL } from './failures.ts';
import { inLargeParts } from './parts.ts';
import { freeReserve } from './reserve.ts';

const DATABASES = 'databases';
/** Two databases, the next one and an outgoing one, their journals, and two for SQLite's own use. */
const POOL_SIZE = 10;
/**
 * A page that was closed a moment ago may still hold the files, and a browser takes some seconds to see that a full
 * device has room again. Each pause is twice as long as the one before.
 */
const LONGEST_PAUSE_MS = 8_000;

export async function openDatabaseFiles(sqlite3: Sqlite3Static): Promise<DatabaseFiles> {
  const pool = await openPool(sqlite3);
  const folder = '/';
  return {
    vfs: pool.vfsName,
    folder,
    journal: 'TRUNCATE',
    names: () => pool.getFileNames().map((name) => name.slice(folder.length)),
    async create(name, content) {
      // Each write that makes a file longer has to ask the browser for room.
      const parts = inLargeParts(content);
      // The library's types leave the function out, its documentation does not.
      const next = (async () => (await parts.next()).value) as unknown as Uint8Array;
      try {
        await pool.importDb(folder + name, next);
      } catch (error) {
        // The library's words for a full disk, which takes what fits.
        const isCut = error instanceof Error && error.message.startsWith('Expected to write');
        throw isCut ? new Error(STORAGE_FULL, { cause: error }) : error;
      }
    },
    read: (name) => new Blob([pool.exportFile(folder + name) as Uint8Array<ArrayBuffer>]),
    delete: (name) => void pool.unlink(folder + name),
    // SQLite has written and flushed everything on its own.
    save: async () => {},
    areThere,
    close: () => void pool.pauseVfs(),
  };
}

async function areThere(): Promise<boolean> {
  const root = await navigator.storage.getDirectory();
  return root.getDirectoryHandle(DATABASES).then(
    () => true,
    (error) => error.name !== 'NotFoundError',
  );
}

async function openPool(sqlite3: Sqlite3Static): Promise<SAHPoolUtil> {
  const options = {
    name: DATABASES,
    directory: `/${DATABASES}`,
    initialCapacity: POOL_SIZE,
    // Without this the library deletes all databases when another page holds them.
    preserveOnInitFailure: true,
    forceReinitIfPreviouslyFailed: true,
  };
  for (let pause = 50; ; pause *= 2) {
    try {
      const pool = await sqlite3.installOpfsSAHPoolVfs(options);
      // A first start that was broken off has left a smaller pool.
      await pool.reserveMinimumCapacity(POOL_SIZE);
      return pool;
    } catch (error) {
      if (pause > LONGEST_PAUSE_MS) throw error;
      if (isFull(error)) await freeReserve();
      await new Promise((resolve) => setTimeout(resolve, pause));
    }
  }
}
