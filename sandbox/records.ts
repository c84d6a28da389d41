/** What the devices have uploaded, in the company's own database. */
import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import type { Database } from '@sqlite.org/sqlite-wasm';
import { DeliveryState } from '../src/data/tables/deliveries.ts';
import { TaskStatus } from '../src/data/tables/exceptions.ts';
import type { RefusedWork } from '../src/data/tables/sync.ts';
import { isNumeric, type Table } from '../src/data/tables/table.ts';
import { fileOf, openDatabase } from './sqlite.ts';
import { tableByName } from './tables.ts';

const SCHEMA = `
  CREATE TABLE IF NOT EXISTS Batch (SyncUpdateID TEXT PRIMARY KEY, OwnerID INTEGER NOT NULL);
  CREATE TABLE IF NOT EXISTS Document (
    OwnerID INTEGER NOT NULL, TableName TEXT NOT NULL, DocumentKey TEXT NOT NULL, Content TEXT NOT NULL,
    PRIMARY KEY (OwnerID, TableName, DocumentKey));
  CREATE TABLE IF NOT EXISTS Maker (
    OwnerID INTEGER NOT NULL, TableName TEXT NOT NULL, DocumentKey TEXT NOT NULL, DeviceID TEXT NOT NULL,
    PRIMARY KEY (OwnerID, TableName, DocumentKey));
  CREATE TABLE IF NOT EXISTS Latest (
    OwnerID INTEGER NOT NULL, TableName TEXT NOT NULL, DocumentKey TEXT NOT NULL,
    PRIMARY KEY (OwnerID, TableName, DocumentKey));
  CREATE TABLE IF NOT EXISTS Renamed (
    OwnerID INTEGER NOT NULL, OldNumber TEXT NOT NULL, NewNumber TEXT NOT NULL, OldSerial INTEGER NOT NULL,
    NewSerial INTEGER NOT NULL, PRIMARY KEY (OwnerID, OldNumber));
  CREATE TABLE IF NOT EXISTS Refused (
    OwnerID INTEGER NOT NULL, DeviceID TEXT NOT NULL, Name TEXT NOT NULL, Content TEXT NOT NULL,
    PRIMARY KEY (OwnerID, DeviceID, Name));
  CREATE TABLE IF NOT EXISTS File (
    OwnerID INTEGER NOT NULL, Name TEXT NOT NULL, Content BLOB NOT NULL, PRIMARY KEY (OwnerID, Name));`;

/** It stays where it first was. */
const PUT_DOCUMENT =
  'INSERT INTO Document VALUES (?, ?, ?, ?) ON CONFLICT DO UPDATE SET Content = excluded.Content';

/** The status of a document that counts no longer. */
export const CANCELLED = 'C';

export type Uploaded = Record<string, string | number | null>;
/** Table name → its columns, and its rows as bare values. */
export type Batch = Record<string, { f: string[]; d: Uploaded[string][][] }>;

export class Records {
  #database: Database;
  #file: string | undefined;

  private constructor(database: Database, file?: string) {
    this.#database = database;
    this.#file = file;
    database.exec(SCHEMA);
  }

  /** With a file, a restarted service still has what was uploaded. */
  static async open(file?: string): Promise<Records> {
    return new Records(await openDatabase(file ? contentOf(file) : undefined), file);
  }

  /**
   * Takes a batch. One that was taken before changes nothing, since newer ones may have followed it. A row that is there
   * already is replaced; none is ever deleted. What no device has sent is the company's own work.
   */
  async take(ownerId: number, batchId: string, batch: Batch, deviceId?: string) {
    this.#database.transaction(() => {
      this.#database.exec('INSERT OR IGNORE INTO Batch VALUES (?, ?)', { bind: [batchId, ownerId] });
      if (this.#database.changes() === 0) return;
      const renamed = this.#renamed(ownerId);
      for (const { table, name, row: sent, index } of rowsOf(batch)) {
        const row = renamed.reduce((changed, one) => underNewNumber(changed, one, table), sent);
        const key = table?.key.length ? table.key.map((column) => row[column]) : [batchId, index];
        // Each device counts its own steps.
        if (deviceId && table?.name === LOG) key.push(deviceId);
        const place = [ownerId, name, JSON.stringify(key)];
        const told = table?.name === TASKS ? this.#stillSettled(place, row) : row;
        this.#database.exec(PUT_DOCUMENT, { bind: [...place, JSON.stringify(told)] });
        if (table?.name === TASKS && told === row)
          this.#database.exec('REPLACE INTO Latest VALUES (?, ?, ?)', { bind: place });
        if (deviceId && table && seriesOf(table))
          this.#database.exec('INSERT OR IGNORE INTO Maker VALUES (?, ?, ?, ?)', {
            bind: [...place, deviceId],
          });
        if (table)
          this.#database.exec('DELETE FROM Refused WHERE OwnerID = ? AND DeviceID = ? AND Name = ?', {
            bind: [ownerId, deviceId ?? '', nameOfRefused(table, row)],
          });
      }
    });
    await this.#save();
  }

  /** Notes that a document was refused, until it arrives from its device after all. Who has made it may have another one by now. */
  async refuse(ownerId: number, work: Batch, refusal: Refusal, deviceId = ''): Promise<void> {
    const rows = rowsOf(work);
    const unwanted = rows.find(({ name, row }) => name === refusal.TableName && row.Id === refusal.Id);
    if (!unwanted?.table) return;
    const name = nameOfDocument(unwanted.table, unwanted.row);
    const header = rows.find(
      ({ row, table }) =>
        table?.isEntered && table.key === table.document && nameOfDocument(table, row) === name,
    );
    const { row, table } = header ?? unwanted;
    const [number = '', type] = [...table!.document].reverse();
    const of = (column: string) => row[number.replace(/Number$/, column)] ?? null;
    const told: RefusedWork = {
      VouTypeID: Number(row[type ?? ''] ?? 0),
      VouNumber: String(row[number]),
      VouDate: of('Date') as string | null,
      VouTotalVal: of('TotalVal') as number | null,
      CustomerID: (row.CustomerID ?? null) as number | null,
      RefusalCode: refusal.messageCode,
      DeviceID: deviceId,
    };
    this.#database.exec('REPLACE INTO Refused VALUES (?, ?, ?, ?)', {
      bind: [ownerId, deviceId, nameOfRefused(table!, row), JSON.stringify(told)],
    });
    await this.#save();
  }

  /** What was refused of somebody's work, and has not arrived since. */
  refused(ownerId: number): RefusedWork[] {
    const told = this.#database.selectValues('SELECT Content FROM Refused WHERE OwnerID = ? ORDER BY rowid', [
      ownerId,
    ]);
    return told.map((content) => JSON.parse(content as string));
  }

  /** A device that has not heard yet what was done on another one may still plan a task: that does not open it again. */
  #stillSettled(place: (string | number)[], task: Uploaded): Uploaded {
    const content = this.#database.selectValue(
      'SELECT Content FROM Document WHERE OwnerID = ? AND TableName = ? AND DocumentKey = ?',
      place,
    );
    const known: Uploaded = content ? JSON.parse(content as string) : task;
    const isSettled = SETTLED.includes(known.TaskStatusID!) && task.TaskStatusID === TaskStatus.open;
    return isSettled ? { ...known, TaskScheduleDate: task.TaskScheduleDate! } : task;
  }

  /** Whether all of it has arrived before, just as it is. */
  holds(ownerId: number, batch: Batch): boolean {
    return rowsOf(batch).every(
      ({ table, name, row }) =>
        table?.key.length &&
        this.#database.selectValue(
          'SELECT 1 FROM Document WHERE OwnerID = ? AND TableName = ? AND DocumentKey = ? AND Content = ?',
          [ownerId, name, JSON.stringify(table.key.map((column) => row[column])), JSON.stringify(row)],
        ),
    );
  }

  /**
   * The document among these whose number another device of the salesman has used. The same document is no other one: a phone that was set up from
   * a copy of the first may send it as well.
   */
  withTakenNumber(ownerId: number, batch: Batch, deviceId = ''): WorkRow | undefined {
    return rowsOf(batch).find(({ table, name, row }) => {
      if (!table || !seriesOf(table)) return false;
      const key = JSON.stringify(table.key.map((column) => row[column]));
      return this.#database.selectValue(
        `SELECT 1 FROM Document JOIN Maker USING (OwnerID, TableName, DocumentKey)
         WHERE OwnerID = ? AND TableName = ? AND DocumentKey = ? AND DeviceID <> ? AND Content <> ?`,
        [ownerId, name, key, deviceId, JSON.stringify(row)],
      );
    });
  }

  /** Which of these delivers an order that was delivered with another invoice that counts: to its customer it came twice. */
  deliveredAgain(ownerId: number, batch: Batch): WorkRow | undefined {
    const invoiceOf = ({ InvoiceNumber, InvoiceType }: Uploaded) => `${InvoiceType} ${InvoiceNumber}`;
    const invoices = [
      ...this.rows(INVOICES),
      ...rowsOf(batch)
        .filter(({ name }) => name === INVOICES)
        .map(({ row }) => row),
    ];
    const isCancelled = (name: string) =>
      invoices.findLast((invoice) => invoiceOf(invoice) === name)?.InvoiceStatusID === CANCELLED;
    return rowsOf(batch).find(({ table, name, row }) => {
      if (table?.name !== 'bfruDeliveryStatus' || row.OrderStatusID !== DeliveryState.delivered) return false;
      const told = this.#database.selectArrays(
        'SELECT OwnerID, Content FROM Document WHERE TableName = ? AND DocumentKey = ?',
        [name, JSON.stringify(table.key.map((column) => row[column]))],
      );
      return told.some(([owner, content]) => {
        const earlier = JSON.parse(content as string) as Uploaded;
        const isSame = owner === ownerId && invoiceOf(earlier) === invoiceOf(row);
        return (
          earlier.OrderStatusID === DeliveryState.delivered && !isSame && !isCancelled(invoiceOf(earlier))
        );
      });
    });
  }

  /**
   * Cancels a voucher with all that was saved in the same moment, as devices do it: by the states in its rows. False where there is no such
   * voucher, or a cheque or card payment of it was handed on already. What was counted stays counted, and goods that went to a warehouse with
   * it stay there.
   */
  async cancel(ownerId: number, type: number, number: string): Promise<boolean> {
    const stored = this.#database.selectArrays(
      'SELECT TableName, DocumentKey, Content FROM Document WHERE OwnerID = ?',
      [ownerId],
    );
    const rows = stored.flatMap(([name, key, content]) => {
      const table = tableByName(name as string);
      return table ? { table, key: key as string, row: JSON.parse(content as string) as Uploaded } : [];
    });
    const documents = rows.flatMap(({ table, row }) => {
      const prefix = seriesOf(table);
      const of = (column: string) => row[`${prefix}${column}`];
      if (!prefix || LASTING.includes(prefix)) return [];
      return { name: JSON.stringify([of('Type'), of('Number')]), date: of('Date') };
    });
    const voucher = documents.find(({ name }) => name === JSON.stringify([type, number]));
    if (!voucher) return false;
    const saved = new Set(documents.filter(({ date }) => date === voucher.date).map(({ name }) => name));
    if (rows.some(({ row, table }) => saved.has(collectedBy(table, row, ownerId)))) return false;
    this.#database.transaction(() => {
      for (const { table, key, row } of rows) {
        if (!saved.has(JSON.stringify(table.document.map((column) => row[column])))) continue;
        this.#database.exec(
          'UPDATE Document SET Content = ? WHERE OwnerID = ? AND TableName = ? AND DocumentKey = ?',
          { bind: [JSON.stringify(cancelled(table, row)), ownerId, table.name.toLowerCase(), key] },
        );
      }
    });
    await this.#save();
    return true;
  }

  /** Keeps a file, such as a picture, in the place of an earlier one of its name. */
  async keep(ownerId: number, name: string, content: Uint8Array): Promise<void> {
    this.#database.exec('INSERT OR REPLACE INTO File VALUES (?, ?, ?)', { bind: [ownerId, name, content] });
    await this.#save();
  }

  async #save(): Promise<void> {
    if (this.#file) replaceFile(this.#file, await fileOf(this.#database));
  }

  /** Gives a delivery note the number of its invoice, in all that tells of it: also in what devices still send under the old one. */
  async rename(ownerId: number, renaming: Renaming): Promise<void> {
    const { NewNumber, NewSerial, OldNumber, OldSerial } = renaming;
    this.#database.transaction(() => {
      this.#database.exec('INSERT INTO Renamed VALUES (?, ?, ?, ?, ?)', {
        bind: [ownerId, OldNumber, NewNumber, OldSerial, NewSerial],
      });
      const told = this.#database.selectArrays(
        'SELECT TableName, DocumentKey, Content FROM Document WHERE OwnerID = ? AND instr(Content, ?)',
        [ownerId, JSON.stringify(OldNumber)],
      ) as [string, string, string][];
      for (const [name, key, content] of told) {
        const newKey = JSON.parse(key).map((part: unknown) => (part === OldNumber ? NewNumber : part));
        const row = underNewNumber(JSON.parse(content), renaming, tableByName(name));
        const place = [JSON.stringify(newKey), ownerId, name, key];
        const where = 'WHERE OwnerID = ? AND TableName = ? AND DocumentKey = ?';
        this.#database.exec(`UPDATE Maker SET DocumentKey = ? ${where}`, { bind: place });
        this.#database.exec(`UPDATE Document SET Content = ?, DocumentKey = ? ${where}`, {
          bind: [JSON.stringify(row), ...place],
        });
      }
    });
    await this.#save();
  }

  #renamed(ownerId: number): Renaming[] {
    return this.#database.selectObjects('SELECT * FROM Renamed WHERE OwnerID = ?', [ownerId]) as never;
  }

  /** Notes what no device has sent, in the place of what was noted with the same key. */
  async note(tableName: string, key: readonly unknown[], row: Uploaded, ownerId = 0): Promise<void> {
    this.#database.exec(PUT_DOCUMENT, {
      bind: [ownerId, tableName.toLowerCase(), JSON.stringify(key), JSON.stringify(row)],
    });
    await this.#save();
  }

  /** Which of these batches the company has. */
  has(ownerId: number, batchIds: string[]): string[] {
    return this.#database.selectValues(
      'SELECT SyncUpdateID FROM Batch WHERE OwnerID = ? AND SyncUpdateID IN (SELECT value FROM json_each(?))',
      [ownerId, JSON.stringify(batchIds)],
    ) as string[];
  }

  /** The rows of a table in the order of their first arrival, of one owner or of all. */
  rows(tableName: string, ownerId: number | null = null): Uploaded[] {
    const contents = this.#database.selectValues(
      'SELECT Content FROM Document WHERE TableName = ? AND OwnerID = ifnull(?, OwnerID) ORDER BY rowid',
      [tableName.toLowerCase(), ownerId],
    );
    return contents.map((content) => JSON.parse(content as string));
  }

  /** What everybody has done about tasks, in the order in which it came. */
  changedTasks(): Uploaded[] {
    const told = this.#database.selectArrays(
      `SELECT OwnerID, Content FROM Document LEFT JOIN Latest USING (OwnerID, TableName, DocumentKey)
       WHERE TableName = ? ORDER BY Latest.rowid`,
      [TASKS.toLowerCase()],
    );
    return told.map(([OwnerID, content]) => ({ ...JSON.parse(content as string), OwnerID }));
  }

  /** How many rows each table has, by its name in small letters. */
  tables(): Map<string, number> {
    const counts = this.#database.selectArrays(
      'SELECT TableName, count(*) FROM Document GROUP BY 1 ORDER BY 1',
    );
    return new Map(counts as [string, number][]);
  }

  /** Nothing can be asked afterwards. */
  close(): void {
    this.#database.close();
  }

  /** The names of the files, the latest first. */
  files(): string[] {
    return this.#database.selectValues('SELECT Name FROM File ORDER BY rowid DESC') as string[];
  }

  file(name: string): Uint8Array<ArrayBuffer> | undefined {
    const content = this.#database.selectValue('SELECT Content FROM File WHERE Name = ?', [name]);
    return content as Uint8Array<ArrayBuffer> | undefined;
  }

  /** The next free serial of each kind of voucher, as far as uploaded documents tell. */
  nextSerials(ownerId: number): Map<number, number> {
    const next = new Map<number, number>();
    const count = (kind: number, serial: number) => next.set(kind, Math.max(next.get(kind) ?? 0, serial + 1));
    for (const { OldSerial } of this.#renamed(ownerId)) count(DELIVERY_NOTE, OldSerial);
    const names = this.#database.selectValues('SELECT DISTINCT TableName FROM Document WHERE OwnerID = ?', [
      ownerId,
    ]);
    for (const name of names as string[]) {
      const table = tableByName(name);
      const prefix = table && seriesOf(table);
      if (!prefix) continue;
      for (const row of this.rows(name, ownerId)) {
        const isNote = prefix === 'Invoice' && row.IsDeliveryNote === 1;
        count(isNote ? DELIVERY_NOTE : Number(row[typeColumn(prefix, row)!]), Number(row[`${prefix}Serial`]));
      }
    }
    return next;
  }
}

const LOG = 'bfruHHUserLog';
const INVOICES = 'bfruinvoiceheader';
const TASKS = 'bfruUserTask';
const SETTLED: readonly Uploaded[string][] = [TaskStatus.completed, TaskStatus.ignored, TaskStatus.closed];
/** The kind whose series numbers invoices that the company is still to make. */
const DELIVERY_NOTE = 1026;

export interface Renaming {
  OldNumber: string;
  NewNumber: string;
  OldSerial: number;
  NewSerial: number;
}

function underNewNumber(
  row: Uploaded,
  { NewNumber, NewSerial, OldNumber }: Renaming,
  table?: Table,
): Uploaded {
  if (!Object.values(row).includes(OldNumber)) return row;
  const changed = Object.fromEntries(
    Object.entries(row).map(([name, value]) => [name, value === OldNumber ? NewNumber : value]),
  );
  const prefix = table && seriesOf(table);
  if (!prefix || changed[`${prefix}Number`] !== NewNumber) return changed;
  return { ...changed, [`${prefix}Serial`]: NewSerial, IsDeliveryNote: 0 };
}

/** A numbered document names its kind and its serial alike: InvoiceType and InvoiceSerial. Answers how they begin. */
function seriesOf({ columns }: Table): string | undefined {
  return Object.keys(columns)
    .map((column) => /^(\w+)Serial$/.exec(column)?.[1])
    .find((prefix) => prefix && typeColumn(prefix, columns) !== undefined);
}

/** Documents that merchandisers make name their type as an id. */
const typeColumn = (prefix: string, columns: object): string | undefined =>
  [`${prefix}Type`, `${prefix}TypeID`].find((name) => name in columns);

/** The document that has collected a payment which was handed on since. Cash is never missed. */
function collectedBy({ name }: Table, row: Uploaded, ownerId: number): string {
  if (row.PaymentType === CASH) return '';
  if (name === 'bfruCashHandInDetail') return JSON.stringify([row.VoucherType, row.VoucherNumber]);
  const isGiven = row.TransferorOwnerID === ownerId && row.CashTransferStatusID === 'A';
  return name === 'bfruCashTransferDetail' && isGiven
    ? JSON.stringify([row.DocumentType, row.DocumentNumber])
    : '';
}
const CASH = 1;

/** Documents that no cancelled sale takes with it, by what their columns begin with. */
const LASTING = ['Stocktaking', 'Load'];

export const cancelled = ({ columns }: Table, row: Uploaded): Uploaded => {
  const states = Object.keys(columns).filter(
    (column) => column.endsWith('StatusID') && !isNumeric(columns[column]!.ColumnType),
  );
  return { ...row, ...Object.fromEntries(states.map((column) => [column, CANCELLED])) };
};

/** What the company has against work: the row that it does not want, and why. */
export interface Refusal {
  TableName: string;
  Id: number;
  messageCode: string;
}

const nameOfDocument = ({ document, name }: Table, row: Uploaded): string =>
  JSON.stringify([document.length > 1 ? '' : name, ...document.map((column) => row[column])]);

/** Technicians' rewards are known by their requests: a refused one arrives with another number. */
const nameOfRefused = (table: Table, row: Uploaded): string =>
  row.RequestID ? `request ${row.RequestID}` : nameOfDocument(table, row);

/** A row as a device has sent it. */
export interface WorkRow {
  table: Table | undefined;
  name: string;
  row: Uploaded;
  index: number;
}

export const rowsOf = (batch: Batch): WorkRow[] =>
  Object.entries(batch).flatMap(([tableName, { f: columns, d: rows }]) => {
    const table = tableByName(tableName);
    const name = (table?.name ?? tableName).toLowerCase();
    return rows.map((values, index) => {
      const row: Uploaded = Object.fromEntries(columns.map((column, i) => [column, values[i] ?? null]));
      return { table, name, row, index };
    });
  });

function contentOf(file: string): Uint8Array | undefined {
  try {
    return new Uint8Array(readFileSync(file)); // the engine takes no Buffer
  } catch (error) {
    // The first start. Anything else is not overwritten in silence.
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return undefined;
    throw error;
  }
}

/** In one step, so that a stop in between leaves the earlier file. */
function replaceFile(file: string, content: Uint8Array): void {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(`${file}.new`, content);
  renameSync(`${file}.new`, file);
}
