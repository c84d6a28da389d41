/**
 * Database files held in memory, cut into blocks. What a commit has changed goes to a store of blocks, all or nothing:
 * IndexedDB in a browser without private file storage, a map in tests.
 */
import type { Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import type { DatabaseFiles } from './Databases.ts';

export type StoredBlock = [file: string, index: number, block: Uint8Array<ArrayBuffer>];
/** Null removes the block. */
export type BlockChange = [file: string, index: number, block: Uint8Array<ArrayBuffer> | null];

export interface BlockStore {
  /** Reads every block, those of one file in their order. */
  load(): Promise<StoredBlock[]>;
  /** Stores changes, all or nothing; answers once they are durable. Blocks are not changed after they were given here. */
  save(changes: BlockChange[]): Promise<void>;
  /** False when somebody has deleted the blocks. Nothing is saved from then on: a few alone would be no database. */
  isThere(): Promise<boolean>;
}

const BLOCK = 16384;

class BlockFile {
  blocks: Uint8Array<ArrayBuffer>[] = [];
  size = 0;
  /** The blocks as they were saved last, of those that have changed since. */
  #saved = new Map<number, Uint8Array<ArrayBuffer> | undefined>();
  #savedSize = 0;

  load(block: Uint8Array<ArrayBuffer>): void {
    // A block that was the last one when it was saved may be short although others have followed.
    this.#savedSize = this.size = this.blocks.length * BLOCK + block.length;
    this.blocks.push(block.length === BLOCK ? block : padded(block));
  }

  read(to: Uint8Array, offset: number): number {
    const length = Math.max(0, Math.min(to.length, this.size - offset));
    for (let done = 0; done < length; ) {
      const start = (offset + done) % BLOCK;
      const part = Math.min(length - done, BLOCK - start);
      to.set(this.blocks[Math.floor((offset + done) / BLOCK)]!.subarray(start, start + part), done);
      done += part;
    }
    return length;
  }

  write(from: Uint8Array, offset: number): void {
    if (offset > this.size) this.truncate(offset);
    for (let done = 0; done < from.length; ) {
      const start = (offset + done) % BLOCK;
      const part = Math.min(from.length - done, BLOCK - start);
      this.#changing(Math.floor((offset + done) / BLOCK)).set(from.subarray(done, done + part), start);
      done += part;
    }
    this.size = Math.max(this.size, offset + from.length);
  }

  truncate(size: number): void {
    const count = Math.ceil(size / BLOCK);
    for (let i = count; i < this.blocks.length; i++) this.#keep(i);
    this.blocks.length = Math.min(count, this.blocks.length);
    while (this.blocks.length < count) this.#changing(this.blocks.length);
    if (size % BLOCK > 0) this.#changing(count - 1).fill(0, size % BLOCK);
    this.size = size;
  }

  content(): Blob {
    return new Blob(this.blocks.map((block, i) => block.subarray(0, Math.min(BLOCK, this.size - i * BLOCK))));
  }

  changes(name: string): BlockChange[] {
    return [...this.#saved.keys()].map((i) => {
      const block = this.blocks[i];
      return [name, i, block ? block.subarray(0, Math.min(BLOCK, this.size - i * BLOCK)) : null];
    });
  }

  saved(): void {
    this.#saved.clear();
    this.#savedSize = this.size;
  }

  /** Back to what was saved last. */
  restore(): void {
    for (const [i, block] of [...this.#saved].sort(([a], [b]) => a - b)) if (block) this.blocks[i] = block;
    this.blocks.length = Math.ceil(this.#savedSize / BLOCK);
    this.size = this.#savedSize;
    this.#saved.clear();
  }

  #keep(index: number): boolean {
    if (this.#saved.has(index)) return false;
    this.#saved.set(index, this.blocks[index]);
    return true;
  }

  /** A block that may be written to: saved blocks stay as they are. */
  #changing(index: number): Uint8Array<ArrayBuffer> {
    if (this.#keep(index)) this.blocks[index] = this.blocks[index]?.slice() ?? new Uint8Array(BLOCK);
    else this.blocks[index] ??= new Uint8Array(BLOCK);
    return this.blocks[index]!;
  }
}

function padded(block: Uint8Array): Uint8Array<ArrayBuffer> {
  const whole = new Uint8Array(BLOCK);
  whole.set(block);
  return whole;
}

const VFS = 'blocks';
/** All block files of this thread, by their full path. Each set of files has a folder of its own. */
const files = new Map<string, BlockFile>();
let folders = 0;

export async function openBlockFiles(sqlite3: Sqlite3Static, store: BlockStore): Promise<DatabaseFiles> {
  if (!sqlite3.capi.sqlite3_vfs_find(VFS)) installVfs(sqlite3);
  const folder = `/${++folders}/`;
  for (const [name, , block] of await store.load()) fileAt(folder + name).load(block);

  const names = () =>
    [...files.keys()].filter((path) => path.startsWith(folder)).map((path) => path.slice(folder.length));
  /** Deleted files, until a commit has removed their blocks from the store. */
  const deleted = new Map<string, BlockFile>();

  return {
    vfs: VFS,
    folder,
    journal: 'MEMORY',
    names,

    async create(name, content) {
      const file = fileAt(folder + name);
      file.truncate(0);
      try {
        for await (const part of content) file.write(part, file.size);
      } catch (error) {
        files.delete(folder + name);
        throw error;
      }
    },

    read: (name) => fileAt(folder + name).content(),

    delete(name) {
      const file = files.get(folder + name);
      if (!file) return;
      file.truncate(0);
      files.delete(folder + name);
      deleted.set(name, file);
    },

    async save() {
      const changed = [...deleted, ...names().map((name) => [name, fileAt(folder + name)] as const)];
      const changes = changed.flatMap(([name, file]) => file.changes(name));
      try {
        if (changes.length > 0) await store.save(changes);
      } catch (error) {
        for (const [name, file] of changed) {
          file.restore();
          files.set(folder + name, file);
        }
        throw error;
      } finally {
        deleted.clear();
      }
      for (const [, file] of changed) file.saved();
    },

    areThere: () => store.isThere(),

    close() {
      for (const name of names()) files.delete(folder + name);
    },
  };
}

function fileAt(path: string): BlockFile {
  let file = files.get(path);
  if (!file) {
    file = new BlockFile();
    files.set(path, file);
  }
  return file;
}

/** Lets SQLite read and write the block files. Its journals stay in memory, so it needs no other kind of file. */
function installVfs(sqlite3: Sqlite3Static): void {
  const { capi, wasm } = sqlite3;
  const open = new Map<number, BlockFile>();
  const memory = (start: number, length: number) =>
    wasm.heap8u().subarray(start, start + length) as Uint8Array<ArrayBuffer>;

  // The library's types leave some of its members out.
  const io = new capi.sqlite3_io_methods() as InstanceType<typeof capi.sqlite3_io_methods> & {
    $iVersion: number;
  };
  io.$iVersion = 1;
  const ioMethods = {
    xClose: (file: number) => {
      open.delete(file);
      return 0;
    },
    xRead: (file: number, to: number, length: number, offset: bigint) => {
      const read = open.get(file)!.read(memory(to, length), Number(offset));
      if (read === length) return 0;
      memory(to + read, length - read).fill(0);
      return capi.SQLITE_IOERR_SHORT_READ;
    },
    xWrite: (file: number, from: number, length: number, offset: bigint) => {
      open.get(file)!.write(memory(from, length), Number(offset));
      return 0;
    },
    xTruncate: (file: number, size: bigint) => {
      open.get(file)!.truncate(Number(size));
      return 0;
    },
    xFileSize: (file: number, out: number) => {
      wasm.poke64(out, BigInt(open.get(file)!.size));
      return 0;
    },
    // One connection at a time, and a commit is made durable by `save`.
    xSync: () => 0,
    xLock: () => 0,
    xUnlock: () => 0,
    xCheckReservedLock: (_file: number, out: number) => {
      wasm.poke32(out, 0);
      return 0;
    },
    xFileControl: () => capi.SQLITE_NOTFOUND,
    xSectorSize: () => 4096,
    xDeviceCharacteristics: () => 0,
  };

  const vfs = new capi.sqlite3_vfs();
  vfs.$iVersion = 1;
  vfs.$szOsFile = new capi.sqlite3_file().structInfo.sizeof;
  vfs.$mxPathname = 512;
  const vfsMethods = {
    xOpen: (_vfs: number, name: number, file: number, flags: number, outFlags: number) => {
      open.set(file, name ? fileAt(wasm.cstrToJs(name)!) : new BlockFile());
      new capi.sqlite3_file(file).$pMethods = io.pointer;
      if (outFlags) wasm.poke32(outFlags, flags);
      return 0;
    },
    xDelete: (_vfs: number, name: number) => {
      files.delete(wasm.cstrToJs(name)!);
      return 0;
    },
    xAccess: (_vfs: number, name: number, _flags: number, out: number) => {
      wasm.poke32(out, files.has(wasm.cstrToJs(name)!) ? 1 : 0);
      return 0;
    },
    xFullPathname: (_vfs: number, name: number, length: number, out: number) =>
      wasm.cstrncpy(out, name, length) < length ? 0 : capi.SQLITE_CANTOPEN,
    xRandomness: (_vfs: number, length: number, out: number) => {
      crypto.getRandomValues(memory(out, length));
      return length;
    },
    xSleep: () => 0,
    xCurrentTime: (_vfs: number, out: number) => {
      wasm.poke(out, 2440587.5 + Date.now() / 86400000, 'double');
      return 0;
    },
    xGetLastError: () => 0,
  };
  const { installVfs } = (sqlite3 as unknown as { vfs: { installVfs(options: object): void } }).vfs;
  installVfs({
    io: { struct: io, methods: ioMethods },
    vfs: { struct: vfs, methods: vfsMethods, name: VFS },
  });
}
