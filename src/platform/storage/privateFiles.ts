/** The browser's private file storage. */
import type { FileStore } from './FileStore.ts';
import { STORAGE_FULL } from './failures.ts';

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

/** At the start: downloads that were broken off would fill the device in time. */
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
