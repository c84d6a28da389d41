/**
 * The two databases on one connection: `main` is the company's, `local` the device's own. One commit covers both.
 *
 * A download comes as a new file. The local database names the file in use, so that one commit puts the new file in
 * the place of the old, together with the rows that go over from one to the other.
 */
import type { Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import { Connection } from './Connection.ts';
import { carryOver, carryOverDates, checkContent, MARK_UNCOUNTED } from './carryOver.ts';
import type { PackedRows, TakePart } from './packedRows.ts';
import {
  DAMAGED_PACKAGE,
  type ImportOptions,
  type SettingChanges,
  type Step,
  type TableContent,
} from './Storage.ts';

/** Where SQLite's files lie: in the browser's private file storage, or as blocks in memory. */
export interface DatabaseFiles {
  /** The name under which SQLite finds them. */
  readonly vfs: string;
  /** What stands before their names there. */
  readonly folder: string;
  /** How a transaction can be undone on these files. */
  readonly journal: 'TRUNCATE' | 'MEMORY';
  names(): string[];
  /** Writes a whole file. What was written of a file that fails half-way is gone. */
  create(name: string, content: AsyncIterable<Uint8Array<ArrayBuffer>>): Promise<void>;
  read(name: string): Blob;
  delete(name: string): void;
  /** A commit has ended: answers once it is durable. When it fails, the files are as they were before the commit. */
  save(): Promise<void>;
  /** False when the browser's data were deleted in the meantime. What is written then goes nowhere, and can be read all the same. */
  areThere(): Promise<boolean>;
  /** Lets go of the files, so that another window can open them. */
  close(): void;
}

const LOCAL = 'KyDataLocal.db';
const FIRST_MAIN = 'KyData-1.db';
const OUTGOING = 'KyData-outgoing.db';

export class Databases {
  readonly settings = new Map<string, string>();

  #sqlite3: Sqlite3Static;
  #files: DatabaseFiles;
  /** The file that holds `main`. */
  #inUse: string;
  #connection: Connection | undefined;
  /** Why the open transaction can only be rolled back. */
  #failure: unknown;

  constructor(sqlite3: Sqlite3Static, files: DatabaseFiles) {
    this.#sqlite3 = sqlite3;
    this.#files = files;
    const local = this.#connect(LOCAL);
    local.script(`
      CREATE TABLE IF NOT EXISTS sysDatabase (FileName TEXT);
      CREATE TABLE IF NOT EXISTS sysSetting (Name TEXT PRIMARY KEY, Value TEXT);
    `);
    this.#inUse = fileInUse(local);
    const settings = local.values('SELECT Name, Value FROM sysSetting') as string[];
    for (let i = 0; i < settings.length; i += 2) this.settings.set(settings[i]!, settings[i + 1]!);
    local.close();
    this.#deleteLeftovers();
  }

  run(steps: Step[], takePart?: TakePart): (PackedRows | number)[] {
    if (this.#failure) throw this.#failure;
    const connection = this.#open();
    try {
      if (!connection.inTransaction) connection.run('BEGIN');
      return steps.map((step, place) => {
        if ('each' in step) return connection.runEach(step.sql, step.each);
        if (!step.rows) return connection.run(step.sql, step.params);
        return connection.select(step.sql, step.params, takePart && ((part) => takePart(place, part)));
      });
    } catch (error) {
      // Statements that are already on their way must not run outside the transaction that they belong to.
      this.#failure = error;
      throw error;
    }
  }

  async commit(settings: SettingChanges): Promise<void> {
    if (settings.length > 0) this.run(settings.map(storeSetting));
    if (this.#failure) throw this.#failure;
    if (!this.#connection?.inTransaction) return;
    this.#connection.run('COMMIT');
    try {
      await this.#files.save();
    } catch (error) {
      // The files went back behind the connection's back: it must read them anew.
      this.close();
      throw error;
    }
  }

  rollback(): void {
    this.#failure = undefined;
    if (this.#connection?.inTransaction) this.#connection.run('ROLLBACK');
  }

  close(): void {
    const isInterrupted = this.#connection?.inTransaction;
    this.rollback();
    this.#connection?.close();
    this.#connection = undefined;
    // The rest of that transaction must not begin a new one, on another database at that.
    if (isInterrupted) this.#failure = new Error('The database was closed in the middle of a transaction');
  }

  /** Takes the content of a database file as the company's data. All or nothing. */
  async replaceMain(content: AsyncIterable<Uint8Array<ArrayBuffer>>, options: ImportOptions): Promise<void> {
    this.close();
    const next = `KyData-${Number.parseInt(this.#inUse.slice(7), 10) + 1}.db`;
    let connection: Connection | undefined;
    try {
      await this.#files.create(next, content);
      this.#check(next, options.faultOf);
      connection = this.#connect(next, { local: LOCAL, old: this.#inUse });
      connection.run('BEGIN');
      if (options.useUploadData) {
        const isKept = `_IsUploaded IS NOT 1 OR _InsertDate >= ${Number(options.keepFrom)}`;
        carryOver(connection, 'bfru%', isKept, { others: options.keepLonger });
        carryOver(connection, 'sysSyncUpdate', 'true');
        carryOver(connection, 'sysPosting', 'true');
        carryOver(connection, 'sysCashOffer', 'true');
        if (options.deviceDates) carryOverDates(connection, options.deviceDates);
      }
      connection.run(MARK_UNCOUNTED);
      connection.run('DELETE FROM local.sysDatabase');
      connection.run('INSERT INTO local.sysDatabase (FileName) VALUES (?)', [next]);
      connection.run('COMMIT');
      await this.#files.save();
    } finally {
      connection?.close();
      const local = this.#connect(LOCAL);
      this.#inUse = fileInUse(local);
      local.close();
      this.#deleteLeftovers();
    }
  }

  /** A database file with these rows, or with all that were made on the device but for their secrets. */
  async packRows(rows: TableContent | undefined, secrets: readonly string[]): Promise<Blob> {
    this.close();
    const connection = this.#connect(OUTGOING, { old: this.#inUse });
    try {
      connection.run('BEGIN');
      if (rows) writeTables(connection, rows);
      else carryOver(connection, 'bfru%', 'true', { secrets });
      connection.run('COMMIT');
      return this.#files.read(OUTGOING);
    } finally {
      connection.close();
      this.#deleteLeftovers();
    }
  }

  /** Refuses a database before anything else looks at it. */
  #check(fileName: string, faultOf: ImportOptions['faultOf']): void {
    let connection: Connection;
    try {
      connection = this.#connect(fileName);
    } catch (cause) {
      throw new Error(DAMAGED_PACKAGE, { cause });
    }
    try {
      checkContent(connection);
      const fault = faultOf && connection.values(faultOf.sql, faultOf.params)[0];
      if (fault) throw new Error(String(fault));
    } finally {
      connection.close();
    }
  }

  #open(): Connection {
    this.#connection ??= this.#connect(this.#inUse, { local: LOCAL });
    return this.#connection;
  }

  /** What an import or an export has left behind, also one that was broken off. Nothing is open now. */
  #deleteLeftovers(): void {
    const needed = [this.#inUse, LOCAL].flatMap((name) => [name, `${name}-journal`]);
    const leftovers = this.#files.names().filter((name) => !needed.includes(name));
    if (leftovers.length === 0) return;
    // A commit that was broken off may need one of them to be undone, which happens at the first look.
    const connection = this.#open();
    connection.values(
      'SELECT (SELECT count(*) FROM main.sqlite_master) + (SELECT count(*) FROM local.sqlite_master)',
    );
    this.close();
    for (const name of leftovers) this.#files.delete(name);
  }

  /** `attached`: more database files by the names that statements give them. */
  #connect(fileName: string, attached: Record<string, string> = {}): Connection {
    const { vfs, folder, journal } = this.#files;
    const connection = new Connection(this.#sqlite3, folder + fileName, vfs);
    try {
      for (const [name, file] of Object.entries(attached))
        connection.run(`ATTACH ? AS ${name}`, [folder + file]);
      // These hold for the files that are attached now.
      connection.script(`PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = ${journal};`);
    } catch (error) {
      connection.close();
      throw error;
    }
    return connection;
  }
}

function writeTables(connection: Connection, tables: TableContent): void {
  for (const [table, { f, d }] of Object.entries(tables)) {
    const columns = f.map((column) => `"${column}"`);
    connection.run(`CREATE TABLE main."${table}" (${columns})`);
    connection.runEach(`INSERT INTO main."${table}" VALUES (${columns.map(() => '?')})`, d);
  }
}

const fileInUse = (local: Connection): string =>
  (local.values('SELECT FileName FROM sysDatabase')[0] as string | undefined) ?? FIRST_MAIN;

const storeSetting = ([name, value]: SettingChanges[number]): Step =>
  value === null
    ? { sql: 'DELETE FROM local.sysSetting WHERE Name = ?', params: [name] }
    : { sql: 'INSERT OR REPLACE INTO local.sysSetting (Name, Value) VALUES (?, ?)', params: [name, value] };
