/**
 * A device's storage without a device: the real database engine over a disk in memory. Tests restart an app by opening
 * the same disk again, and kill one by going on with a copy of its disk.
 */
import sqlite3InitModule from '@sqlite.org/sqlite-wasm';
import { type BlockChange, type BlockStore, openBlockFiles, type StoredBlock } from './blocks.ts';
import { Databases } from './Databases.ts';
import { filesIn } from './FileStore.ts';
import type { Storage } from './Storage.ts';
import { storageClient } from './StorageClient.ts';
import { StorageHost } from './StorageHost.ts';

export class MemoryDisk implements BlockStore {
  readonly files: MapRecords<ArrayBuffer | Blob>;
  readonly records: MapRecords<unknown>;
  /** Set as when the user deletes the browser's data while the app is open. */
  isDeleted = false;
  #blocks: Map<string, StoredBlock>;

  /** A copy holds what the other disk holds now. */
  constructor(from?: MemoryDisk) {
    this.files = new MapRecords(from?.files);
    this.records = new MapRecords(from?.records);
    this.#blocks = new Map(from ? from.#blocks : []);
  }

  async load() {
    return [...this.#blocks.values()].sort(([, a], [, b]) => a - b);
  }

  isThere = async () => !this.isDeleted;

  async save(changes: BlockChange[]) {
    if (this.isDeleted) return;
    for (const [file, index, block] of changes) {
      if (block) this.#blocks.set(`${file}/${index}`, [file, index, block]);
      else this.#blocks.delete(`${file}/${index}`);
    }
  }
}

/** Keeps copies, as a browser's store does: what is changed later is not stored. */
class MapRecords<Value> {
  #values: Map<string, Value>;

  constructor(from?: MapRecords<Value>) {
    this.#values = new Map(from ? from.#values : []);
  }

  get = async (name: string) => structuredClone(this.#values.get(name));
  set = async (name: string, value: Value) => void this.#values.set(name, structuredClone(value));
  delete = async (name: string) => void this.#values.delete(name);
  keys = async () => [...this.#values.keys()];
}

let engine: ReturnType<typeof sqlite3InitModule> | undefined;

/** `hasFiles` false stands for a browser without private file storage, which has no package step. */
export async function memoryStorage(disk = new MemoryDisk(), hasFiles = true): Promise<Storage> {
  engine ??= sqlite3InitModule();
  const sqlite3 = await engine;
  const databaseFiles = await openBlockFiles(sqlite3, disk);
  const databases = new Databases(sqlite3, databaseFiles);
  const host = new StorageHost(databases, databaseFiles, filesIn(disk.files));
  return storageClient(host, { hasFiles, settings: databases.settings }, disk.records);
}
