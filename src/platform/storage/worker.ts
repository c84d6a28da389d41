/** The thread in which the databases and files live, so that the screen never waits for the disk. */
import sqlite3InitModule from '@sqlite.org/sqlite-wasm';
import { openBlockFiles } from './blocks.ts';
import { Databases } from './Databases.ts';
import { filesIn } from './FileStore.ts';
import { browserBlocks, browserFiles, browserRecords } from './indexedDb.ts';
import type { WorkerMessage, WorkerReply } from './openStorage.ts';
import { buffersOf, isPacked, type TakePart } from './packedRows.ts';
import {
  checkRoom,
  deleteDrafts,
  freeReserve,
  hasPrivateFiles,
  keepReserve,
  openDatabaseFiles,
  privateFiles,
} from './privateFiles.ts';
import { isFull, storageFailure } from './Storage.ts';
import type { StorageStart } from './StorageClient.ts';
import { StorageHost } from './StorageHost.ts';

const reply = (message: WorkerReply, transfer: Transferable[] = []) => postMessage(message, { transfer });

const engine = sqlite3InitModule();
// Told when the databases are opened.
engine.catch(() => {});

async function open(): Promise<{ host: StorageHost; start: StorageStart }> {
  const [sqlite3, hasFiles] = await Promise.all([engine, usesPrivateFiles()]);
  const databaseFiles = await (hasFiles
    ? openDatabaseFiles(sqlite3)
    : openBlockFiles(sqlite3, browserBlocks));
  if (hasFiles) await deleteDrafts().then(checkRoom);
  const databases = new Databases(sqlite3, databaseFiles);
  const host = new StorageHost(databases, databaseFiles, hasFiles ? privateFiles : filesIn(browserFiles));
  return { host, start: { hasFiles, settings: databases.settings } };
}

/**
 * A device keeps to the storage that it began with, since its documents lie there: also when an update of the browser
 * brings private files, and when these cannot be reached for once.
 */
async function usesPrivateFiles(): Promise<boolean> {
  const name = 'storage';
  const nothing = () => undefined;
  const [isPossible, noted] = await Promise.all([
    hasPrivateFiles(),
    // Private files may work where the note cannot be read or written.
    browserRecords.get(name).catch(nothing),
  ]);
  const hadFiles = (noted as { hasFiles: boolean } | undefined)?.hasFiles;
  if (hadFiles && !isPossible) throw new Error('The private files cannot be reached');
  if (hadFiles === undefined) await browserRecords.set(name, { hasFiles: isPossible }).catch(nothing);
  return hadFiles ?? isPossible;
}

let opened: ReturnType<typeof open>;

/** Opens everything at first. Then calls are answered in any order, each by its number. */
addEventListener('message', async ({ data }: MessageEvent<WorkerMessage>) => {
  if (data === 'open') {
    opened = open();
    opened.then(
      ({ start }) => reply({ id: 0, value: start }),
      (error) => reply({ id: 0, error }),
    );
    return;
  }
  const { id, method, args } = data;
  try {
    const { host } = await opened;
    const takePart: TakePart = (step, part) => reply({ id, step, part }, buffersOf(part));
    if (method === 'run') args.push(takePart);
    const value = await (host[method] as (...args: unknown[]) => Promise<unknown>)(...args);
    reply({ id, value }, Array.isArray(value) ? value.filter(isPacked).flatMap(buffersOf) : []);
    if (method === 'importPackage') keepReserve().catch(() => {});
  } catch (error) {
    if (isFull(error)) await freeReserve();
    reply({ id, error: storageFailure(error) });
  }
});
