/** The thread in which the databases and files live, so that the screen never waits for the disk. */
import sqlite3InitModule from '@sqlite.org/sqlite-wasm';
import { openBlockFiles } from './blocks.ts';
import { Databases } from './Databases.ts';
import { filesIn } from './FileStore.ts';
import { browserBlocks, browserFiles } from './indexedDb.ts';
import type { Call, Reply } from './openStorage.ts';
import { hasPrivateFiles, openDatabaseFiles, privateFiles } from './privateFiles.ts';
import { buffersOf, isPacked } from './rows.ts';
import type { StorageStart } from './StorageClient.ts';
import { StorageHost } from './StorageHost.ts';

const reply = (message: Reply, transfer: Transferable[] = []) => postMessage(message, { transfer });

async function open(): Promise<{ host: StorageHost; start: StorageStart }> {
  const [sqlite3, hasFiles] = await Promise.all([sqlite3InitModule(), hasPrivateFiles()]);
  const databaseFiles = await (hasFiles
    ? openDatabaseFiles(sqlite3)
    : openBlockFiles(sqlite3, browserBlocks));
  const databases = new Databases(sqlite3, databaseFiles);
  const host = new StorageHost(databases, databaseFiles, hasFiles ? privateFiles : filesIn(browserFiles));
  return { host, start: { hasFiles, settings: databases.settings } };
}

/** The first call opens everything. Calls are answered in any order, each by its number. */
const opened = open();
opened.then(
  ({ start }) => reply({ id: 0, value: start }),
  (error) => reply({ id: 0, error }),
);

addEventListener('message', async ({ data: { id, method, args } }: MessageEvent<Call>) => {
  try {
    const { host } = await opened;
    const value = await (host[method] as (...args: unknown[]) => Promise<unknown>)(...args);
    reply({ id, value }, Array.isArray(value) ? value.filter(isPacked).flatMap(buffersOf) : []);
  } catch (error) {
    reply({ id, error });
  }
});
