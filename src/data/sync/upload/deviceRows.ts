/**
 * The rows that were made on the device: what their column `_IsUploaded` tells of them, and which documents they form on the
 * way to the company.
 *
 * A row that was deleted here although the company has it lies on in a table of its own, until the company has been told.
 * For the upload it is a row like any other. `uploadBatches.ts` sends them.
 */
import type { App } from '../../../app.ts';
import { grouped } from '../../../base/arrays.ts';
import type { Transaction } from '../../database/Transaction.ts';
import { type SqlValue, type Statement, sql } from '../../sql.ts';
import { bfruCustomerlocation } from '../../tables/customerChanges.ts';
import { bfruDeliveryStatus } from '../../tables/deliveries.ts';
import { tableByName } from '../../tables/index.ts';
import { bfruReceiptHeader } from '../../tables/receipts.ts';
import { bfruReturnToVendorHeader } from '../../tables/returnsToVendor.ts';
import type { Maker, SyncUpdate } from '../../tables/sync.ts';
import { isNumeric } from '../../tables/table.ts';

// `_IsUploaded`:
export const ROW_WAITING = 0;
export const ROW_UPLOADED = 1;
export const ROW_IN_BATCH = 2;
/** The state of a row whose document was refused. It stays here until the user tries again, or changes the document. */
export const ROW_REFUSED = 3;

/** A row with its place on the device, which is another than its table for one that was deleted. */
export interface StoredRow extends TableRow {
  place: { table: string; id: number };
  /**
   * It was deleted, and nothing can take it back, such as a picture of an album. It is not sent once more: that would only bring it to life
   * where the company has not got it.
   */
  isGone?: true;
}

const DELETED = 'DeletedRow';

interface DeletedRow {
  Id: number;
  TableName: string;
  RowId: number;
  Content: string;
  _IsUploaded: number;
  _OwnerID: number | null;
  _DeviceID: string | null;
  _Saves: string | null;
  IsOfColleague: 0 | 1;
}

const DEVICE_TABLES = sql<{ name: string }>`
  SELECT name FROM main.sqlite_master WHERE type = 'table' AND name LIKE 'bfru%' ORDER BY rowid`;
const DELETED_ROWS = sql<DeletedRow>`SELECT * FROM DeletedRow ORDER BY Id`;
const DELETED_FROM = sql<
  DeletedRow,
  [table: string]
>`SELECT * FROM DeletedRow WHERE TableName = ? COLLATE NOCASE`;

/** A statement for tables that only the database knows. */
const dynamic = <Row, Params extends SqlValue[] = []>(text: string): Statement<Row, Params> => ({ text });

/** The device-made tables with rows in one of these states, in the order of the catalogue. */
async function tablesWith(tx: Transaction, ...flags: number[]): Promise<string[]> {
  const tables = await tx.getData(DEVICE_TABLES);
  if (tables.length === 0) return [];
  const questions = tables.map(
    ({ name }) => `SELECT EXISTS (SELECT 1 FROM "${name}" WHERE _IsUploaded IN (${flags})) AS IsOne`,
  );
  const answers = await tx.getData(dynamic<{ IsOne: 0 | 1 }>(questions.join(' UNION ALL ')));
  return tables.filter((_, index) => answers[index]?.IsOne).map(({ name }) => name);
}

export interface WaitingWork {
  /** Documents, and new customers, notes and the like. */
  documents: number;
  /** Steps of the log, pictures and the like. */
  others: number;
}

const isWaiting = (alias = ''): string => `${alias}_IsUploaded NOT IN (${ROW_UPLOADED}, ${ROW_REFUSED})`;

/** Rows that are entered alone, in tables where the others come with a document. */
const ENTERED_IF: Readonly<Record<string, string>> = {
  // Not the receipt of a sale or a return that was paid at once.
  [bfruReceiptHeader.name]: `NOT EXISTS (SELECT 1 FROM bfruInvoiceHeader i WHERE i.InvoiceType = bfruReceiptHeader.DocumentType
      AND i.InvoiceNumber = bfruReceiptHeader.DocumentNumber AND ${isWaiting('i.')})
    AND NOT EXISTS (SELECT 1 FROM bfruReturnHeader r WHERE r.ReturnType = bfruReceiptHeader.DocumentType
      AND r.ReturnNumber = bfruReceiptHeader.DocumentNumber AND ${isWaiting('r.')})`,
  // What was missing of a delivery comes with its proof.
  [bfruReturnToVendorHeader.name]: 'DocumentNumber IS NULL',
  // An order that was sent back or refused.
  [bfruDeliveryStatus.name]: 'InvoiceNumber IS NULL',
  // Where a customer is, unless his record goes out as well.
  [bfruCustomerlocation.name]: `CustomerID NOT IN
    (SELECT CustomerID FROM bfruCustomerNew WHERE ${isWaiting()})`,
};

/** The name of each document that somebody has entered. Some have several rows in the same table, such as one for each shelf of a shop. */
function enteredIn(name: string): string {
  const { document = [], isEntered = false } = tableByName(name) ?? {};
  return `CASE WHEN ${ENTERED_IF[name] ?? isEntered} THEN coalesce(${document.join(" || ' ' || ") || 'NULL'}, Id) END`;
}

/** What the next upload brings the company. What it has refused does not wait. */
export async function waitingWork(tx: Transaction): Promise<WaitingWork> {
  const tables = await tx.getData(DEVICE_TABLES);
  const waiting: WaitingWork = { documents: 0, others: 0 };
  if (tables.length === 0) return waiting;
  const questions = tables.map(
    ({ name }) => `SELECT COUNT(*) AS Count,
        COUNT(DISTINCT ${enteredIn(name)}) AS Documents
      FROM "${name}" WHERE ${isWaiting()}`,
  );
  const counts = await tx.getData(
    dynamic<{ Count: number; Documents: number }>(questions.join(' UNION ALL ')),
  );
  for (const { Count, Documents } of counts) {
    waiting.documents += Documents;
    waiting.others += Count - Documents;
  }
  return waiting;
}

/** Everything that the company does not have and that lies in no batch, the refused documents among it. */
export async function openRows(tx: Transaction): Promise<StoredRow[]> {
  const rows: StoredRow[] = [];
  for (const table of await tablesWith(tx, ROW_WAITING, ROW_REFUSED)) {
    const open = dynamic<DeviceRow>(
      `SELECT * FROM "${table}" WHERE _IsUploaded IN (${ROW_WAITING}, ${ROW_REFUSED}) ORDER BY Id`,
    );
    for (const row of await tx.getData(open)) rows.push({ table, row, place: { table, id: row.Id } });
  }
  for (const deleted of await tx.getData(DELETED_ROWS)) {
    // Nobody knows yet whether the company has got one without an owner.
    if (deleted._OwnerID !== null && deleted._IsUploaded !== ROW_IN_BATCH) rows.push(storedRow(deleted));
  }
  return rows;
}

function storedRow({
  Id,
  TableName: table,
  Content,
  IsOfColleague,
  RowId: _,
  ...state
}: DeletedRow): StoredRow {
  const content = JSON.parse(Content) as DeviceRow;
  const left = IsOfColleague ? content : withoutEffect({ table, row: content });
  const isGone = !IsOfColleague && takenBack(table).length === 0;
  return {
    table,
    row: { ...left, ...state },
    place: { table: DELETED, id: Id },
    ...(isGone && { isGone }),
  };
}

/** The company has never heard of it. */
export const NOBODY: Maker = { OwnerID: null, DeviceID: null };

/** Gives rows a state. `maker` names those under whose names the company has them, or may have them. */
export async function markRows(
  tx: Transaction,
  rows: readonly StoredRow[],
  flag: number,
  { OwnerID, DeviceID }: Maker = NOBODY,
): Promise<void> {
  // What is saved from now on arrives without what the company has got already.
  const saves = flag === ROW_UPLOADED ? ', _Saves = NULL' : '';
  for (const [table, ofTable] of grouped(rows, ({ place }) => place.table)) {
    await tx.executeSql(
      `UPDATE "${table}" SET _IsUploaded = ?${saves}, _OwnerID = coalesce(?, _OwnerID), _DeviceID = coalesce(?, _DeviceID)
       WHERE Id IN (SELECT value FROM json_each(?))`,
      [flag, OwnerID, DeviceID, JSON.stringify(ofTable.map(({ place }) => place.id))],
    );
  }
}

/** Gives all rows in one state another one. */
export async function changeFlags(tx: Transaction, from: number, to: number): Promise<void> {
  for (const table of [...(await tablesWith(tx, from)), DELETED])
    await tx.executeSql(`UPDATE "${table}" SET _IsUploaded = ${to} WHERE _IsUploaded = ${from}`);
}

/** Tells the rows of a batch what became of it. */
export async function settleBatch(
  tx: Transaction,
  batch: SyncUpdate,
  flag: typeof ROW_UPLOADED | typeof ROW_REFUSED,
): Promise<void> {
  // The rows of a lost database are nowhere. Others may have their numbers by now.
  if (batch.SyncUpdateIndex <= 0) return;
  const sent = JSON.parse(batch.SyncUpdateData) as BatchContent;
  await settleRows(tx, sent, flag, batch);
  if (flag === ROW_UPLOADED) await settlePostings(tx, sent, batch.LastPosting, batch);
}

/**
 * Tells rows what became of them. Whatever is no longer as the company has seen it waits for the next upload: so nothing
 * is lost that changed meanwhile.
 */
export async function settleRows(
  tx: Transaction,
  sent: BatchContent,
  flag: typeof ROW_UPLOADED | typeof ROW_REFUSED,
  maker: Maker,
): Promise<void> {
  for (const [table, { f, d }] of Object.entries(sent)) {
    const idPlace = f.indexOf('Id');
    const present = await presentRows(
      tx,
      table,
      d.map((values) => values[idPlace]!),
    );
    const settled: StoredRow[] = [];
    const changed: StoredRow[] = [];
    for (const values of d) {
      const now = present.get(values[idPlace]!);
      if (!now) continue;
      const isSame = f.every((column, index) => (now.row[column] ?? null) === values[index]);
      (isSame ? settled : changed).push(now);
    }
    // Also of a refused document: what the company has answered with an error, it may have stored all the same.
    await markRows(tx, settled, flag, maker);
    await markRows(tx, changed, ROW_WAITING, maker);
  }
  if (flag === ROW_UPLOADED)
    await tx.executeSql(`DELETE FROM DeletedRow WHERE _IsUploaded = ${ROW_UPLOADED}`);
}

const LAST_POSTING = sql<{ Id: number | null }>`SELECT MAX(Id) AS Id FROM sysPosting`;
const POSTED_WITH = sql<{
  SourceTable: string;
}>`SELECT DISTINCT SourceTable FROM sysPosting WHERE IsCounted = 0`;

/** Whoever packs documents keeps it for `settlePostings`. */
export const lastPosting = async (tx: Transaction): Promise<number> =>
  (await tx.getRecord(LAST_POSTING))?.Id ?? 0;

/**
 * The company has these documents, and counts what they had posted when they were packed; all of it when nobody has noted that. They are the
 * present salesman's unless somebody else is named.
 */
export async function settlePostings(
  tx: Transaction,
  sent: BatchContent,
  last: number | null,
  { OwnerID }: Maker = NOBODY,
): Promise<void> {
  const present = await ownerOfData(tx);
  const rows = grouped(rowsIn(sent), ({ table }) => table.toLowerCase());
  for (const { SourceTable: table } of await tx.getData(POSTED_WITH)) {
    const ofTable = rows.get(table.toLowerCase()) ?? [];
    const documents = new Map(ofTable.map((row) => [nameOfDocument(row), sourceOf(row)]));
    await tx.executeEach(
      `UPDATE sysPosting SET IsCounted = 1
       WHERE SourceTable = ? AND SourceType = ? AND SourceNumber = ? AND Id <= coalesce(?, Id) AND coalesce(_OwnerID, ?) = ?`,
      [...documents.values()].map((source) => [table, ...source, last, present, OwnerID ?? present]),
    );
  }
}

/** The type and the number of its document, as postings name them. */
function sourceOf({ table, row }: TableRow): SqlValue[] {
  const document = tableByName(table)!.document.map((column) => row[column] ?? null);
  return document.length > 1 ? document : [0, ...document];
}

/** The rows of a table as they are now, by their numbers, also those that have been deleted. */
async function presentRows(
  tx: Transaction,
  table: string,
  ids: readonly SqlValue[],
): Promise<Map<SqlValue, StoredRow>> {
  const rows = await tx.getData(
    dynamic<DeviceRow, [string]>(`SELECT * FROM "${table}" WHERE Id IN (SELECT value FROM json_each(?))`),
    JSON.stringify(ids),
  );
  const deleted = await tx.getData(DELETED_FROM, table);
  return new Map([
    ...deleted.map((row) => [row.RowId, storedRow(row)] as const),
    ...rows.map((row) => [row.Id, { table, row, place: { table, id: row.Id } }] as const),
  ]);
}

/** Forgets deleted rows that the company may have had. Nothing is under way: what it has not got by now it never got. */
export const forgetUnknownRows = (tx: Transaction) =>
  tx.executeSql('DELETE FROM DeletedRow WHERE _OwnerID IS NULL');

/**
 * Drops deleted rows whose key the same salesman has given to another: that one speaks for them, and goes out under the same name. What a colleague
 * has saved with their key is his own work.
 */
export async function replaceDeletedRows(tx: Transaction, present: Maker): Promise<void> {
  for (const deleted of await tx.getData(DELETED_ROWS)) {
    const { Id, TableName, Content, _OwnerID, _DeviceID, _Saves, IsOfColleague } = deleted;
    if (_OwnerID === null || IsOfColleague) continue;
    const row = JSON.parse(Content) as DeviceRow;
    const key = keyColumnsOf(TableName);
    const replaced = await tx.executeSql(
      `UPDATE "${TableName}" SET _IsUploaded = ${ROW_WAITING}, _OwnerID = ?, _DeviceID = ?, _Saves = coalesce(_Saves || ' ', '') || ?
       WHERE ${key.map((column) => `"${column}" IS ?`).join(' AND ')} AND coalesce(_OwnerID, ?) = ?`,
      [
        _OwnerID,
        _DeviceID,
        _Saves ?? '',
        ...key.map((column) => row[column] ?? null),
        present.OwnerID,
        _OwnerID,
      ],
    );
    if (replaced > 0) await tx.deleteData({ DeletedRow: { Id } });
  }
}

/** The rows that the company can be told of. The others are forgotten. */
export async function withoutGone(tx: Transaction, rows: readonly StoredRow[]): Promise<StoredRow[]> {
  for (const { isGone, place } of rows) if (isGone) await tx.deleteData({ DeletedRow: { Id: place.id } });
  return rows.filter(({ isGone }) => !isGone);
}

const DATA_OWNER = sql<{ OwnerID: number }>`SELECT OwnerID FROM bfrdOwner ORDER BY Id LIMIT 1`;

/**
 * Whose work is done here: his whose data are in use. The company may have given the device to somebody else, but until it has
 * brought his data, everything is numbered and priced as before.
 */
export const ownerOfData = async (tx: Transaction): Promise<number> =>
  (await tx.getRecord(DATA_OWNER))?.OwnerID ?? Number(tx.getSetting('ownerId') ?? 0);

/** Who makes a document that is made now. */
export const presentMaker = async ({ device }: App, tx: Transaction): Promise<Maker> => ({
  OwnerID: await ownerOfData(tx),
  DeviceID: device.getDeviceId(),
});

/** Called before somebody else's data come: what was made here so far keeps its owner. */
export async function keepOwnerOfData(tx: Transaction): Promise<void> {
  const owner = await ownerOfData(tx);
  if (owner !== Number(tx.getSetting('ownerId') ?? 0)) await keepOwner(tx, owner);
}

/** Writes into all rows without an owner whose work they are. */
export async function keepOwner(tx: Transaction, ownerId: number): Promise<void> {
  for (const { name } of [...(await tx.getData(DEVICE_TABLES)), { name: DELETED }, { name: 'sysPosting' }])
    await tx.executeSql(`UPDATE "${name}" SET _OwnerID = ? WHERE _OwnerID IS NULL`, [ownerId]);
}

// Documents: a header and the rows of all its other tables, as the table definitions tell. Each is sent, refused and sent again
// as a whole.

/** A row made on the device, as the database has it. */
export type DeviceRow = Record<string, SqlValue> & { Id: number };

export interface TableRow {
  table: string;
  row: DeviceRow;
}

/** The content of a batch: for each table the names of its columns, and its rows as bare values. */
export type BatchContent = Record<string, { f: string[]; d: SqlValue[][] }>;

/** What the company knows a row by. A row that comes again takes the place of the one with the same name. */
export const nameOfRow = ({ table, row }: TableRow): string =>
  JSON.stringify([table.toLowerCase(), ...keyColumnsOf(table).map((column) => row[column])]);

/** The columns that name a row. Without a key the company cannot tell rows apart but by their numbers on this device. */
export function keyColumnsOf(table: string): readonly string[] {
  const key = tableByName(table)?.key ?? [];
  return key.length > 0 ? key : ['Id'];
}

/** What the company knows the document of a row by. */
export function nameOfDocument(of: TableRow): string {
  const columns = tableByName(of.table)?.document ?? [];
  const name = columns.map((column) => of.row[column] ?? null);
  // Type and number name a document in all tables. Anything shorter means something only in its own, and a row that names
  // none stands alone.
  return name.length > 1 && !name.includes(null) ? JSON.stringify(name) : nameOfRow(of);
}

/** Who has made these rows. Where the company has never heard of them, they are the work of the present salesman on this device. */
export function makerOf(rows: readonly TableRow[], present: Maker): Maker {
  const noted = (column: string) => rows.find(({ row }) => row[column])?.row[column];
  return {
    OwnerID: Number(noted('_OwnerID') ?? present.OwnerID),
    DeviceID: (noted('_DeviceID') as string | undefined) ?? present.DeviceID,
  };
}

export function rowsIn(content: BatchContent): TableRow[] {
  return Object.entries(content).flatMap(([table, { f, d }]) =>
    d.map((values) => ({
      table,
      row: Object.fromEntries(f.map((column, index) => [column, values[index]])) as DeviceRow,
    })),
  );
}

export function contentOf(rows: readonly TableRow[]): BatchContent {
  const content: BatchContent = {};
  for (const [table, ofTable] of grouped(rows, ({ table }) => table)) {
    // Columns whose names begin with an underscore never leave the device. A deleted row may lack what the company has
    // added to its table.
    const columns = ofTable.map(({ row }) => Object.keys(row).filter((column) => !column.startsWith('_')));
    const f = columns.reduce((most, these) => (these.length > most.length ? these : most));
    content[table] = { f, d: ofTable.map(({ row }) => f.map((column) => row[column] ?? null)) };
  }
  return content;
}

export const documentsIn = (content: BatchContent): TableRow[][] => [
  ...grouped(rowsIn(content), nameOfDocument).values(),
];

const AMOUNT = /(Qty|Val|Value|Amount|Discount|Ratio)\d?$/;
const STATUS = /Status(ID)?$/;
const CANCELLED = 'C';

/**
 * What takes back a row. The company replaces rows by their keys, and deletes none. So a row that is gone from the device is sent
 * once more without its effect: cancelled, and with nothing in it.
 */
export const withoutEffect = ({ table, row }: TableRow): DeviceRow => ({
  ...row,
  ...Object.fromEntries(takenBack(table)),
});

/** The columns by which rows of a table have an effect, each with the value that ends it. */
function takenBack(table: string): [column: string, value: SqlValue][] {
  const { columns = {}, key = [] } = tableByName(table) ?? {};
  return Object.entries(columns).flatMap(([column, { ColumnType }]): [string, SqlValue][] => {
    if (key.includes(column) || column.startsWith('_')) return [];
    if (!isNumeric(ColumnType)) return STATUS.test(column) ? [[column, CANCELLED]] : [];
    return AMOUNT.test(column) ? [[column, 0]] : [];
  });
}
