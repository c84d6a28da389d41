/** The browser's private file storage: for files as they are, and for SQLite's through its pool of open files. */
import type { SAHPoolUtil, Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import type { DatabaseFiles } from './DatabaseFiles.ts';
import type { FileStore } from './FileStore.ts';
import { inLargeParts } from './parts.ts';

const DATABASES = 'databases';
const FILES = 'files';
/** Two databases, the next one and an outgoing one, their journals, and two for SQLite's own use. */
const POOL_SIZE = 10;
/** A page that was closed a moment ago may still hold the files. Each pause is twice as long as the one before. */
const LONGEST_PAUSE_MS = 5_000;

export async function hasPrivateFiles(): Promise<boolean> {
  try {
    await navigator.storage.getDirectory();
    return 'createSyncAccessHandle' in FileSystemFileHandle.prototype;
  } catch {
    return false;
  }
}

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
      await pool.importDb(folder + name, next);
    },
    read: (name) => new Blob([pool.exportFile(folder + name) as Uint8Array<ArrayBuffer>]),
    delete: (name) => void pool.unlink(folder + name),
    // SQLite has written and flushed everything on its own.
    save: async () => {},
    close: () => void pool.pauseVfs(),
  };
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
      return await sqlite3.installOpfsSAHPoolVfs(options);
    } catch (error) {
      if (pause > LONGEST_PAUSE_MS) throw error;
      await new Promise((resolve) => setTimeout(resolve, pause));
    }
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
    // Under another name until it is complete.
    const draft = `${name}.${crypto.randomUUID()}`;
    const file = (await folder.getFileHandle(draft, { create: true })) as PrivateFile;
    const access = await file.createSyncAccessHandle();
    let size = 0;
    return {
      write(part) {
        size += access.write(part, { at: size });
      },
      async finish() {
        access.flush();
        access.close();
        await file.move(folder, name);
      },
      async cancel() {
        access.close();
        await folder.removeEntry(draft);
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
