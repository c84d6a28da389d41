/** The browser's private file storage, with the files of the app and those of its databases. */
import type { SAHPoolUtil, Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import type { DatabaseFiles } from './Databases.ts';
import type { FileStore } from './FileStore.ts';
import { isFull, STORAGE_FULL } from './Storage.ts';
import { inLargeParts } from './streams.ts';

const FILES = 'files';
/** Files that are not complete yet. */
const DRAFTS = 'drafts';

export async function hasPrivateFiles(): Promise<boolean> {
  try {
    await navigator.storage.getDirectory();
    return 'createSyncAccessHandle' in FileSystemFileHandle.prototype;
  } catch {
    return false;
  }
}

/** What the compiler's types of a page leave out. */
interface PrivateFile extends FileSystemFileHandle {
  createSyncAccessHandle(): Promise<{
    write(part: Uint8Array, to: { at: number }): number;
    flush(): void;
    close(): void;
  }>;
  move(folder: FileSystemDirectoryHandle, name: string): Promise<void>;
}

/** Called at the start: downloads that were broken off would fill the device in time. */
export async function deleteDrafts(): Promise<void> {
  const root = await navigator.storage.getDirectory();
  // There are none, or a page that is closing still writes to one: then it is the next start's turn.
  await root.removeEntry(DRAFTS, { recursive: true }).catch(() => {});
}

export const privateFiles: FileStore = {
  async open(fileName) {
    try {
      const { folder, name } = await locate(fileName);
      return await (await folder.getFileHandle(name)).getFile();
    } catch (error) {
      return absent(error);
    }
  },

  async create(fileName) {
    const { folder, name } = await locate(fileName, true);
    const root = await navigator.storage.getDirectory();
    const drafts = await root.getDirectoryHandle(DRAFTS, { create: true });
    const draft = crypto.randomUUID();
    const file = (await drafts.getFileHandle(draft, { create: true })) as PrivateFile;
    const access = await file.createSyncAccessHandle();
    let size = 0;
    return {
      write(part) {
        const written = access.write(part, { at: size });
        // A full disk takes what fits and says nothing.
        if (written < part.length) throw new Error(STORAGE_FULL);
        size += written;
      },
      async finish() {
        access.flush();
        access.close();
        await file.move(folder, name);
      },
      async cancel() {
        access.close();
        await drafts.removeEntry(draft);
      },
    };
  },

  async delete(fileName) {
    try {
      const { folder, name } = await locate(fileName);
      await folder.removeEntry(name);
    } catch (error) {
      absent(error);
    }
  },

  async list(folderName) {
    try {
      const { folder } = await locate(`${folderName}/`);
      const names: string[] = [];
      for await (const [name, entry] of folder) if (entry.kind === 'file') names.push(name);
      return names;
    } catch (error) {
      return absent(error) ?? [];
    }
  },
};

async function locate(fileName: string, create = false) {
  const folders = fileName.split('/');
  const name = folders.pop()!;
  let folder = await navigator.storage.getDirectory();
  for (const part of [FILES, ...folders]) folder = await folder.getDirectoryHandle(part, { create });
  return { folder, name };
}

/** A missing file is an answer. Everything else is a failure. */
function absent(error: unknown): undefined {
  if ((error as Error).name !== 'NotFoundError') throw error;
}

// The files of the databases: a pool of files that stay open.

const DATABASES = 'databases';
/** The number of files: two databases, the next one and an outgoing one, their journals, and two for SQLite's own use. */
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

// A reserve: some room that is kept for the day on which the device is full. Without it the app could neither start nor sign
// anybody in, and the documents that wait could not be sent, since all of that writes a little.

const RESERVE = 'reserve';
const RESERVE_SIZE = 4 << 20;
/** What a start and a few documents write. */
const NEEDED = RESERVE_SIZE / 8;

/** Makes the reserve after a download, which has just shown that there is room. */
export async function keepReserve(): Promise<void> {
  if (await privateFiles.open(RESERVE)) return;
  const reserve = await privateFiles.create(RESERVE);
  try {
    reserve.write(new Uint8Array(RESERVE_SIZE));
    await reserve.finish();
  } catch {
    await reserve.cancel();
  }
}

/** Gives up the reserve at the start, before anything has to be written, where there is no other room. */
export async function checkRoom(): Promise<void> {
  try {
    const probe = await privateFiles.create(RESERVE);
    try {
      probe.write(new Uint8Array(NEEDED));
    } finally {
      await probe.cancel();
    }
  } catch {
    await freeReserve();
  }
}

/** Gives up the reserve when something could not be written: the next try finds room. */
export async function freeReserve(): Promise<void> {
  await privateFiles.delete(RESERVE).catch(() => {});
}
