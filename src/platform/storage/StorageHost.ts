/**
 * Everything that happens where the databases are: in a worker of the browser, or in the same thread under Node. What
 * comes in and goes out can be sent from thread to thread. The other end is `StorageClient.ts`.
 */
import { queue } from '../../base/async.ts';
import type { DatabaseFiles, Databases } from './Databases.ts';
import type { FileStore, FileWriter } from './FileStore.ts';
import type { TakePart } from './packedRows.ts';
import {
  DAMAGED_PACKAGE,
  FOREIGN_PACKAGE,
  type ImportOptions,
  type SettingChanges,
  type Step,
  storageFailure,
  type TableContent,
} from './Storage.ts';
import { partsOf } from './streams.ts';
import { unzip, zip } from './zip.ts';

export class StorageHost {
  #databases: Databases;
  #databaseFiles: DatabaseFiles;
  #files: FileStore;
  /**
   * Files being written, by the number that `createFile` gave out. A number can be sent from
   * thread to thread, while the writer stays here until `finishFile` or `cancelFile` takes it.
   */
  #writers = new Map<number, FileWriter>();
  #lastWriter = 0;
  /** Lets the tasks that need the databases follow each other. */
  #queue = queue();
  #isClosed = false;

  constructor(databases: Databases, databaseFiles: DatabaseFiles, files: FileStore) {
    this.#databases = databases;
    this.#databaseFiles = databaseFiles;
    this.#files = files;
  }

  run = (steps: Step[], takePart: TakePart) => this.#inTurn(() => this.#databases.run(steps, takePart));
  commit = (settings: SettingChanges) => this.#inTurn(() => this.#databases.commit(settings));
  rollback = () => this.#inTurn(() => this.#databases.rollback());
  closeDatabase = () => this.#inTurn(() => this.#databases.close());

  importPackage = (fileName: string, options: ImportOptions) =>
    this.#inTurn(async () => {
      const archive = await this.#files.open(fileName);
      if (!archive) throw new Error(DAMAGED_PACKAGE);
      // `databaseIn` does nothing until its first part is asked for, so unzipping and its failures
      // happen inside `replaceMain`, while this task holds the queue.
      await this.#databases.replaceMain(databaseIn(archive), options);
    });

  exportPackage = (fileName: string, rows?: TableContent, secrets: readonly string[] = []) =>
    this.#inTurn(async () => {
      // The archive is ready before `#write` creates the file, so a failure while packing leaves
      // no file begun.
      const archive = await zip('KyData.db', await this.#databases.packRows(rows, secrets));
      await this.#write(fileName, archive);
    });

  createFile = async (fileName: string) => {
    // Others may be created meanwhile.
    const writer = ++this.#lastWriter;
    this.#writers.set(writer, await this.#files.create(fileName));
    return writer;
  };
  appendToFile = async (writer: number, part: Uint8Array<ArrayBuffer>) =>
    this.#writers.get(writer)!.write(part);
  finishFile = (writer: number) => this.#takeWriter(writer).finish();
  cancelFile = (writer: number) => this.#takeWriter(writer).cancel();

  openFile = (fileName: string) => this.#files.open(fileName);
  deleteFile = (fileName: string) => this.#files.delete(fileName);
  listFiles = (folder: string) => this.#files.list(folder);
  copyFile = async (from: string, to: string) => {
    const content = await this.#files.open(from);
    if (!content) throw new Error(`No file ${from}`);
    await this.#write(to, content);
  };

  isThere = () => this.#databaseFiles.areThere();

  /** Ends the commit at hand and lets go of all files. */
  close = () =>
    this.#inTurn(() => {
      this.#databases.close();
      this.#databaseFiles.close();
      this.#isClosed = true;
    });

  async #inTurn<Result>(task: () => Result | Promise<Result>): Promise<Result> {
    try {
      // Without `await`, a rejected task would get past the `catch`, and a full device would not
      // become a message for the user.
      return await this.#queue(() => {
        // Checked when the turn comes and not when the task is queued, so that one that waited
        // behind `close` is refused too.
        if (this.#isClosed) throw new Error('Another window works with the data');
        return task();
      });
    } catch (error) {
      throw storageFailure(error);
    }
  }

  /**
   * The number must come from `createFile` and can be taken once: after that the map holds nothing
   * for it, and calling `finish` or `cancel` on the result throws.
   */
  #takeWriter(id: number): FileWriter {
    const writer = this.#writers.get(id)!;
    this.#writers.delete(id);
    return writer;
  }

  async #write(fileName: string, content: Blob): Promise<void> {
    const writer = await this.#files.create(fileName);
    try {
      for await (const part of partsOf(content.stream())) writer.write(part);
    } catch (error) {
      await writer.cancel();
      throw error;
    }
    await writer.finish();
  }
}

/** What a database file begins with. */
const DATABASE = 'SQLite format 3\0';

async function* databaseIn(archive: Blob): AsyncGenerator<Uint8Array<ArrayBuffer>> {
  const parts = partsOf(await unzip(archive).catch(damaged));
  const first = await parts.next().catch(damaged);
  // All 16 characters must lie in the first part. When there is no first part, the archive counts
  // as foreign, not as damaged.
  const start = new TextDecoder().decode(first.value?.subarray(0, DATABASE.length));
  if (start !== DATABASE) throw new Error(FOREIGN_PACKAGE);
  // `first` was taken for the check, so it is handed on before the rest. The `catch` covers just
  // the reading: an error of whoever takes the parts is not reported as damage.
  for (let part = first; !part.done; part = await parts.next().catch(damaged)) yield part.value;
}

/**
 * As it returns `never`, `.catch(damaged)` leaves the type of a promise as it was.
 * `storageFailure` passes the new error on unchanged, and the first one stays in `cause`.
 */
function damaged(cause: unknown): never {
  throw new Error(DAMAGED_PACKAGE, { cause });
}
