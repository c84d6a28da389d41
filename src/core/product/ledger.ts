/**
 * What documents change in tables of the company: balances, cash in hand, counters. A document says each change once, as a posting, in the
 * transaction that saves it:
 *
 *   await post(tx, [{ source, table: 'bfrdCustomer', key: { CustomerID }, add: { CustomerBalance: 11.5 } }]);
 *
 * That changes the record at once. The company learns of it from the document: until it has, the posting is added again after each
 * download, since new data know nothing of it. `unpost` takes back all that a document has changed.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { SqlValue, Statement } from '../../data/sql.ts';
import { sql } from '../../data/sql.ts';
import { tableByName } from '../../data/tables/index.ts';
import type { StoredPosting } from '../../data/tables/postings.ts';
import { isNumeric, type Table } from '../../data/tables/table.ts';

/** The tables that postings change. */
export const POSTED = [
  'bfrdCustomer',
  'bfrdInvoiceAging',
  'bfrdAdvanceNote',
  'bfrdLoyaltyProgramCustomerPointBalance',
  'bfrdRemainingCashSettlement',
  'bfrdDashboard',
] as const;

type Values = Readonly<Record<string, SqlValue>>;

/** A record by the columns that tell it from others. */
export interface RecordName {
  table: (typeof POSTED)[number];
  key: Values;
}

/** A document, and the table of its rows that tells the company of a change. */
export interface Source {
  table: string;
  type: number;
  number: string;
}

export interface Posting extends RecordName {
  source: Source;
  /** The record is new: its other columns. */
  record?: Values;
  /** Amounts for columns of a record. */
  add?: Readonly<Record<string, number>>;
  /** With what a record begins that is not there yet; without it, nothing is added then. */
  otherwise?: Values;
  /**
   * The amount counts only where there is this record, for the company as well. So a payment that it has received counts again here while it
   * lacks the invoice.
   */
  buildsOn?: RecordName;
  /** A counter of the day begins anew with the next one. */
  day?: string;
}

/** Changes the records, and remembers it. */
export async function post(tx: Transaction, postings: readonly Posting[]): Promise<void> {
  await remember(tx, postings);
  for (const row of postings.flatMap(rowsOf)) await apply(tx, row);
}

/** For what has changed the records already. */
export const remember = (tx: Transaction, postings: readonly Posting[]): Promise<void> =>
  tx.insertData({ sysPosting: postings.flatMap(rowsOf) });

const nameOf = ({ key, table }: RecordName): string => JSON.stringify([table, key]);
/** The same of a stored one. */
const recordOf = ({ RecordKey, TableName }: StoredPosting): string => `["${TableName}",${RecordKey}]`;

function rowsOf({ add = {}, buildsOn, day, otherwise, record, source, ...of }: Posting): StoredPosting[] {
  const whole = record ?? otherwise;
  const row: StoredPosting = {
    SourceTable: source.table,
    SourceType: source.type,
    SourceNumber: source.number,
    TableName: of.table,
    RecordKey: JSON.stringify(of.key),
    ColumnName: null,
    Amount: null,
    Record: whole ? JSON.stringify({ ...of.key, ...whole }) : null,
    BuildsOn: buildsOn ? nameOf(buildsOn) : null,
    Day: day ?? null,
  };
  if (record) return [row];
  return Object.entries(add)
    .filter(([, Amount]) => Amount !== 0)
    .map(([ColumnName, Amount]) => ({ ...row, ColumnName, Amount }));
}

// Changing records ----------------------------------------------------------------------------------------------------

/** Their names come from rows that a device has stored: only those of the app's own tables become part of a statement. */
function definitionOf(name: string): Table {
  const table = tableByName(name);
  if (!table) throw new Error(`Not a table: ${name}`);
  return table;
}

function columnOf(table: Table, name: string): string {
  if (!Object.hasOwn(table.columns, name)) throw new Error(`Not a column of ${table.name}: ${name}`);
  return `"${name}"`;
}

function conditionOf(table: Table, key: Values): { is: string; values: SqlValue[] } {
  const is = Object.keys(key).map((column) => `${columnOf(table, column)} IS ?`);
  return { is: is.join(' AND '), values: Object.values(key) };
}

/** Where the record is there already, nothing happens. */
async function begin(tx: Transaction, table: Table, key: Values, record: Values): Promise<void> {
  const { is, values } = conditionOf(table, key);
  const columns = Object.keys(record).map((column) => columnOf(table, column));
  await tx.executeSql(
    `INSERT INTO ${table.name} (${columns.join(', ')}) SELECT ${columns.map(() => '?').join(', ')}
     WHERE NOT EXISTS (SELECT 1 FROM ${table.name} WHERE ${is})`,
    [...Object.values(record), ...values],
  );
}

/** A whole record is new. */
const isNew = ({ ColumnName }: StoredPosting): boolean => ColumnName === null;

/** With -1 it is taken back. */
async function apply(tx: Transaction, posting: StoredPosting, sign: 1 | -1 = 1): Promise<void> {
  const { Amount, BuildsOn, ColumnName, Record, RecordKey } = posting;
  const table = definitionOf(posting.TableName);
  const key = JSON.parse(RecordKey) as Values;
  const { is, values } = conditionOf(table, key);
  if (Record !== null && sign === 1) await begin(tx, table, key, JSON.parse(Record) as Values);
  if (ColumnName === null) {
    if (sign === -1) await tx.executeSql(`DELETE FROM ${table.name} WHERE ${is}`, values);
    return;
  }
  const base = BuildsOn === null ? undefined : recordNamed(BuildsOn);
  const condition = base ? `${is} AND EXISTS (SELECT 1 FROM ${base.table} WHERE ${base.is})` : is;
  const column = columnOf(table, ColumnName);
  const sum = `COALESCE(CAST(${column} AS NUMERIC), 0) + ?`;
  // Counters are kept as texts.
  const value = isNumeric(table.columns[ColumnName]!.ColumnType) ? `round(${sum}, 6)` : sum;
  await tx.executeSql(`UPDATE ${table.name} SET ${column} = ${value} WHERE ${condition}`, [
    sign * Amount!,
    ...values,
    ...(base?.values ?? []),
  ]);
}

function recordNamed(name: string): { table: string; is: string; values: SqlValue[] } {
  const [table, key] = JSON.parse(name) as [string, Values];
  return { table: definitionOf(table).name, ...conditionOf(definitionOf(table), key) };
}

// Taking back ---------------------------------------------------------------------------------------------------------

type Document = { VouTypeID: number; VouNumber: string };

/** Points go back by rows of their own, which the company counts as well. */
const OF_DOCUMENT = sql<StoredPosting & { Id: number }, [type: number, number: string]>`
  SELECT * FROM sysPosting WHERE SourceType = ? AND SourceNumber = ?
    AND SourceTable <> 'bfruLoyaltyProgramPointTransaction' ORDER BY Id DESC`;
const BUILDING_ON = sql<StoredPosting, [names: string]>`
  SELECT * FROM sysPosting WHERE BuildsOn IN (SELECT value FROM json_each(?))`;

/**
 * These documents, saved together, count no longer. False when others have built on them, such as a payment on the debt that they left:
 * nothing has changed then.
 */
export async function unpost(tx: Transaction, documents: readonly Document[]): Promise<boolean> {
  const own = await postingsOf(tx, documents);
  const names = own.filter(isNew).map(recordOf);
  const built = await tx.getData(BUILDING_ON, JSON.stringify(names));
  const isOwn = ({ SourceNumber, SourceType }: StoredPosting) =>
    documents.some(({ VouNumber, VouTypeID }) => VouNumber === SourceNumber && VouTypeID === SourceType);
  if (!built.every(isOwn)) return false;
  for (const posting of own) await apply(tx, posting, -1);
  await forget(
    tx,
    own.map(({ Id }) => Id),
  );
  return true;
}

/**
 * The company has cancelled these documents itself. Its data may have come without them since: nothing is taken back here, and nothing added
 * again after the next download.
 */
export async function forgetCancelled(tx: Transaction, documents: readonly Document[]): Promise<void> {
  const own = await postingsOf(tx, documents);
  await forget(
    tx,
    own.map(({ Id }) => Id),
  );
}

/** The latest first. */
async function postingsOf(
  tx: Transaction,
  documents: readonly Document[],
): Promise<(StoredPosting & { Id: number })[]> {
  const found = [];
  for (const { VouNumber, VouTypeID } of documents)
    found.push(...(await tx.getData(OF_DOCUMENT, VouTypeID, VouNumber)));
  return found;
}

const forget = (tx: Transaction, ids: readonly number[]): Promise<number> =>
  tx.executeSql('DELETE FROM sysPosting WHERE Id IN (SELECT value FROM json_each(?))', [JSON.stringify(ids)]);

// After a download ----------------------------------------------------------------------------------------------------

interface Known extends StoredPosting {
  Id: number;
  /** The company has not received its document. What a salesman before this one has left is no matter of his. */
  IsWaiting: 0 | 1;
  /** The document is on the device still. */
  IsThere: 0 | 1;
}

const SOURCES = sql<{ SourceTable: string }>`SELECT DISTINCT SourceTable FROM sysPosting`;

/** All postings, in the order in which they were made. */
async function readPostings(tx: Transaction, ownerId: number): Promise<Known[]> {
  const known: Known[] = [];
  for (const { SourceTable } of await tx.getData(SOURCES)) {
    const { document, name } = definitionOf(SourceTable);
    const [type, number] = document as [string, string];
    const isSource = `FROM ${name} s WHERE s."${type}" = p.SourceType AND s."${number}" = p.SourceNumber`;
    const postings: Statement<Known, [number, string]> = {
      text: `SELECT p.*, EXISTS (SELECT 1 ${isSource}) AS IsThere, EXISTS (SELECT 1 ${isSource}
          AND s._IsUploaded IS NOT 1 AND (s._OwnerID IS NULL OR s._OwnerID = ?)) AS IsWaiting
        FROM sysPosting p WHERE p.SourceTable = ?`,
    };
    known.push(...(await tx.getData(postings, ownerId, SourceTable)));
  }
  return known.sort((one, other) => one.Id - other.Id);
}

/** Those that the company does not count. */
function uncounted(postings: readonly Known[]): Known[] {
  const unknown = new Set(postings.filter((posting) => posting.IsWaiting && isNew(posting)).map(recordOf));
  return postings.filter(
    ({ BuildsOn, IsWaiting }) => IsWaiting || (BuildsOn !== null && unknown.has(BuildsOn)),
  );
}

/** So much of a value the company does not know. The record holds it already. */
export async function uncountedAmount(
  { core }: App,
  tx: Transaction,
  record: RecordName,
  column: string,
): Promise<number> {
  const postings = uncounted(await readPostings(tx, core.getIntSetting('ownerId', 0)));
  const own = postings.filter((one) => recordOf(one) === nameOf(record) && one.ColumnName === column);
  return sumOf(own, ({ Amount }) => Amount!);
}

/** Adds to these tables, which the company has just sent, what it does not know: new records first, then amounts. */
export async function postAgain(app: App, tx: Transaction, tables: readonly string[]): Promise<void> {
  const { core } = app;
  const all = await readPostings(tx, core.getIntSetting('ownerId', 0));
  const today = toDateTolkaString(core.getDate()).slice(0, 8);
  const waiting = uncounted(all).filter(
    ({ Day, TableName }) => tables.includes(TableName) && (Day === null || Day === today),
  );
  for (const posting of waiting.filter(isNew)) await apply(tx, posting);
  for (const posting of waiting.filter((one) => !isNew(one))) await apply(tx, posting);
  await forget(
    tx,
    all.filter(({ IsThere }) => !IsThere).map(({ Id }) => Id),
  );
}
