/** What screens and controllers see of the on-device databases. */
import type { SettingValue } from '../DeviceSettings.ts';
import type { RecordStore } from '../RecordStore.ts';
import type { SqlValue, Statement } from '../sql.ts';

/** Rows to insert: table name → rows. All rows of one table carry the same columns. */
export type SaveObject = Record<string, object[]>;
/** Rows to change: table name → the key columns with their values, and the changed columns. An empty key means every row. */
export type UpdateObject = Record<string, { pk: Record<string, SqlValue>; dt: Record<string, SqlValue> }[]>;
/** Rows to delete: table name → the columns that must be equal, or empty where null is given. */
export type DeleteObject = Record<string, Record<string, SqlValue>>;

/**
 * What `OpenTransaction` does. Rows of device-made tables wait for their upload as soon as they are written: `writes.ts` marks them, and
 * `sync/upload/deviceRows.ts` finds them by that.
 *
 * A transaction holds SQL and nothing else: the work may wait for the members of this object only. A dialog, a
 * request, a timer or a second transaction awaited inside ends it with an error and rolls it back.
 */
export interface Transaction {
  /** Runs one statement of any kind; answers the number of rows that it changed. */
  executeSql(statement: string, params?: readonly SqlValue[]): Promise<number>;
  /** Runs one statement for many rows of values, the fast way for thousands of them. */
  executeEach(statement: string, rows: readonly (readonly SqlValue[])[]): Promise<number>;
  /** All rows of a query; an empty list when nothing matches. */
  getData<Row, Params extends SqlValue[]>(
    statement: Statement<Row, Params>,
    ...params: Params
  ): Promise<Row[]>;
  /**
   * All rows of a query that reads much of what seldom changes, such as the items. They are kept until something is written to its
   * tables, and shared: whoever changes a row takes a copy.
   */
  getKept<Row extends object, Params extends SqlValue[]>(
    statement: Statement<Row, Params>,
    ...params: Params
  ): Promise<readonly Readonly<Row>[]>;
  /** The first row, if any. */
  getRecord<Row, Params extends SqlValue[]>(
    statement: Statement<Row, Params>,
    ...params: Params
  ): Promise<Row | undefined>;
  /** The rows by the value of one of their columns. */
  getHash<Row, Params extends SqlValue[], Key extends keyof Row>(
    keyField: Key,
    statement: Statement<Row, Params>,
    ...params: Params
  ): Promise<Map<Row[Key], Row>>;
  /** The rows as a record store; none when nothing matches. */
  getStore<Row extends object, Params extends SqlValue[]>(
    statement: Statement<Row, Params>,
    ...params: Params
  ): Promise<RecordStore<Row> | undefined>;

  // What these save in a device-made table waits for its upload, unless it is told by `_IsUploaded` that it does not.
  insertData(rows: SaveObject): Promise<void>;
  updateData(changes: UpdateObject): Promise<void>;
  /**
   * Rows that the company has already are taken back there as well: the next upload sends them without their effect, or
   * as what has been saved under the same key since. So a document is changed by deleting its rows and saving new ones.
   */
  deleteData(conditions: DeleteObject): Promise<void>;

  /**
   * Changes a device setting together with the rows of this transaction: it is stored in the same commit and can be
   * read once that has happened. Nothing changes when the transaction fails.
   */
  setSetting(key: string, value: SettingValue): void;
  /** A device setting as this transaction sees it, with what it has changed itself. */
  getSetting(key: string): string | undefined;

  /** The tables that it has written to, by their names in small letters. */
  readonly written: ReadonlySet<string>;
}
