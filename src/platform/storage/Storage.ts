/**
 * Where the app keeps its data: two SQL databases on one connection, and files.
 *
 * The company's data lies in `KyData`, which a download replaces as a whole. Device settings and whatever must outlive
 * a download lie in `KyDataLocal.db`, attached under the name `local`, so that one commit can cover both.
 */
import type { SqlValue } from '../../data/sql.ts';
import type { SelectedRow } from './packedRows.ts';

export type Step =
  /** One statement. `rows` asks for what it selects, else the number of changed rows is answered. */
  | { sql: string; params?: readonly SqlValue[]; rows?: boolean }
  /** The same statement for many rows. */
  | { sql: string; each: readonly (readonly SqlValue[])[] };

/** What a statement answers: the rows that it selects, or how many it changed. */
export type StatementAnswer = SelectedRow[] | number;

/** Unsaved device settings; null removes one. They are stored in the commit that they are given to. */
export type SettingChanges = [key: string, value: string | null][];

export interface ImportOptions {
  /** Device-made rows of the database in use are carried over. */
  useUploadData: boolean;
  /** The first day (yyyyMMdd) of which device-made vouchers are kept although they were uploaded. */
  keepFrom: number;
  /** Rows that are kept beyond that: by the table's name in small letters, the SQL that tells them. */
  keepLonger?: Readonly<Record<string, string>>;
  /** Asked of the new data: the message key of what speaks against them, nothing as a rule. */
  faultOf?: { sql: string; params: readonly SqlValue[] };
  /** Stay in the company's rows where they are newer than what the company sends. */
  deviceDates?: DeviceDates;
}

/** Dates that the device writes into rows of the company, each row known by its key. */
export interface DeviceDates {
  table: string;
  key: string;
  columns: readonly string[];
}

/** Rows as they travel: table → its columns once, and the values of each row. */
export type TableContent = Readonly<
  Record<string, { f: readonly string[]; d: readonly (readonly SqlValue[])[] }>
>;

export interface Storage {
  /** False in a browser without private file storage. There the package step does not exist. */
  readonly hasFiles: boolean;
  /** All device settings, read once at the start. */
  readonly settings: Map<string, string>;

  /** Statements of the open transaction, in order. The first call after a commit or a roll-back begins a new one. */
  run(steps: Step[]): Promise<StatementAnswer[]>;
  commit(settings: SettingChanges): Promise<void>;
  rollback(): Promise<void>;

  /** Closes the main database; the next use opens it again. */
  closeDatabase(): Promise<void>;
  /**
   * Puts the database inside a downloaded package in the place of the one in use, all or nothing. Fails with one of the
   * message keys "damagedPackage", "foreignPackage" and "storageFull", or with what `faultOf` answers.
   */
  importPackage(fileName: string, options: ImportOptions): Promise<void>;
  /** Writes a package with these rows, or with all that were made on the device. Their columns named as `secrets` are empty there. */
  exportPackage(fileName: string, rows?: TableContent, secrets?: readonly string[]): Promise<void>;

  files: Files;
  records: Records;

  /** False when the user has deleted the browser's data while the app is open. It can still read them, but keeps nothing more. */
  isThere(): Promise<boolean>;

  /** Lets another window have the data. Nothing else works afterwards. */
  close(): Promise<void>;
}

/** A few large values that stand beside the databases, each under a name of its own. */
export interface Records {
  get(name: string): Promise<unknown>;
  set(name: string, value: object): Promise<void>;
  delete(name: string): Promise<void>;
}

/** Files below the app's data folder, by relative names such as `images/<id>`. */
export interface Files {
  write(fileName: string, content: ReadableStream<Uint8Array> | Uint8Array | string): Promise<void>;
  read(fileName: string): Promise<Uint8Array<ArrayBuffer> | undefined>;
  /** Deleting a file that does not exist succeeds. */
  delete(fileName: string): Promise<void>;
  copy(from: string, to: string): Promise<void>;
  list(folder: string): Promise<string[]>;
}

// What a user can be told when storage fails, as message keys.
export const DAMAGED_PACKAGE = 'damagedPackage';
export const FOREIGN_PACKAGE = 'foreignPackage';
export const STORAGE_FULL = 'storageFull';

/** Names a failure: the browser's own word for a full device becomes the message; any other error stays what it is. */
export const storageFailure = (error: unknown): unknown =>
  error instanceof Error && error.name === 'QuotaExceededError'
    ? new Error(STORAGE_FULL, { cause: error })
    : error;

export const isFull = (error: unknown): boolean => {
  const failure = storageFailure(error);
  return failure instanceof Error && failure.message === STORAGE_FULL;
};
