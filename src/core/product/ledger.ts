/**
 * What documents change in tables of the company: balances, cash in hand, counts. A document says each change once, as a posting, in the
 * transaction that saves it:
 *
 *   await post(tx, [{ source, table: 'bfrdCustomer', key: { CustomerID }, add: { CustomerBalance: 11.5 } }]);
 *
 * That changes the record at once. The company learns of it from the document: until it has, the posting is added again after each
 * download, since new data know nothing of it. `unpost` takes back all that a document has changed, by postings of their own: so the
 * company may have the document already, and hear of the end of it later, or never.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { SqlValue } from '../../data/sql.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import { tableByName } from '../../data/tables/index.ts';
import type { StoredPosting } from '../../data/tables/postings.ts';
import { isNumeric, type Table } from '../../data/tables/table.ts';
import type { DocumentName, Posting, RecordName, Values } from './posting.ts';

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

function rowsOf(posting: Posting): StoredPosting[] {
  const { add = {}, buildsOn, day, key, otherwise, period, record, source, table } = posting;
  const whole = record ?? otherwise;
  const row: StoredPosting = {
    SourceTable: source.table,
    SourceType: source.type,
    SourceNumber: source.number,
    TableName: table,
    RecordKey: JSON.stringify(key),
    ColumnName: null,
    Amount: null,
    Record: whole ? JSON.stringify({ ...key, ...whole }) : null,
    BuildsOn: buildsOn ? nameOf(buildsOn) : null,
    Day: day ?? null,
    Period: period ? JSON.stringify(period) : null,
    TakesBack: null,
    IsCounted: 0,
    _OwnerID: null,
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

interface Condition {
  is: string;
  values: SqlValue[];
}

function conditionOf(table: Table, key: Values): Condition {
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

/** A whole record is new, or one that was new is gone again. */
const isNew = ({ ColumnName, TakesBack }: StoredPosting): boolean =>
  ColumnName === null && TakesBack === null;
const isGone = ({ ColumnName, TakesBack }: StoredPosting): boolean =>
  ColumnName === null && TakesBack !== null;

async function apply(tx: Transaction, posting: StoredPosting): Promise<void> {
  const { Amount, BuildsOn, ColumnName, Period, Record, RecordKey } = posting;
  const table = definitionOf(posting.TableName);
  const key = JSON.parse(RecordKey) as Values;
  if (isGone(posting)) {
    const { is, values } = conditionOf(table, key);
    await tx.executeSql(`DELETE FROM ${table.name} WHERE ${is}`, values);
    return;
  }
  if (Record !== null) await begin(tx, table, key, JSON.parse(Record) as Values);
  if (ColumnName === null) return;
  const column = columnOf(table, ColumnName);
  const period = Period === null ? {} : (JSON.parse(Period) as Values);
  if (posting.TakesBack === null) await beginPeriod(tx, table, key, column, period);
  const conditions = [conditionOf(table, { ...key, ...period })];
  if (BuildsOn !== null) {
    const [name, baseKey] = JSON.parse(BuildsOn) as [string, Values];
    const base = definitionOf(name);
    const { is, values } = conditionOf(base, baseKey);
    conditions.push({ is: `EXISTS (SELECT 1 FROM ${base.name} WHERE ${is})`, values });
  }
  const sum = `COALESCE(CAST(${column} AS NUMERIC), 0) + ?`;
  // Counters are kept as texts.
  const value = isNumeric(table.columns[ColumnName]!.ColumnType) ? `round(${sum}, 6)` : sum;
  await tx.executeSql(
    `UPDATE ${table.name} SET ${column} = ${value} WHERE ${conditions.map(({ is }) => is).join(' AND ')}`,
    [Amount, ...conditions.flatMap(({ values }) => values)],
  );
}

/** What a record has counted in an earlier period is over. */
async function beginPeriod(
  tx: Transaction,
  table: Table,
  key: Values,
  column: string,
  period: Values,
): Promise<void> {
  const { is, values } = conditionOf(table, key);
  for (const [name, day] of Object.entries(period)) {
    const start = columnOf(table, name);
    await tx.executeSql(`UPDATE ${table.name} SET ${column} = 0, ${start} = ? WHERE ${is} AND ${start} < ?`, [
      day,
      ...values,
      day,
    ]);
  }
}

// Taking back ---------------------------------------------------------------------------------------------------------

type Known = StoredPosting & { Id: number };

/** Nobody has taken it back. */
const IN_FORCE = `TakesBack IS NULL AND NOT EXISTS (SELECT 1 FROM sysPosting back WHERE back.TakesBack = p.Id)`;
/** Points go back by rows of their own, which the company counts as well. */
const OF_DOCUMENT = sql<Known, [type: number, number: string, sources: string | null]>`
  SELECT * FROM sysPosting p WHERE SourceType = ?1 AND SourceNumber = ?2
    AND (?3 IS NULL OR SourceTable IN (SELECT value FROM json_each(?3)))
    AND SourceTable <> 'bfruLoyaltyProgramPointTransaction' AND ${IN_FORCE} ORDER BY Id DESC`;
const BUILDING_ON = sql<StoredPosting, [names: string]>`
  SELECT * FROM sysPosting p WHERE BuildsOn IN (SELECT value FROM json_each(?)) AND ${IN_FORCE}`;

interface TakingBack {
  /** Only what the company learns by the rows of these tables. */
  sources?: readonly string[];
  /** The company has cancelled them itself, whatever has been built on them since: that counts for nothing then. */
  isCancelledThere?: boolean;
}

/**
 * These documents, saved together, count no longer. False when others have built on them, such as a payment on the debt that they left:
 * nothing has changed then.
 */
export async function unpost(
  app: App,
  tx: Transaction,
  documents: readonly DocumentName[],
  { isCancelledThere = false, sources }: TakingBack = {},
): Promise<boolean> {
  const own: Known[] = [];
  const tables = sources ? JSON.stringify(sources) : null;
  for (const { VouNumber, VouTypeID } of documents)
    own.push(...(await tx.getData(OF_DOCUMENT, VouTypeID, VouNumber, tables)));
  const names = own.filter(isNew).map(recordOf);
  const built = await tx.getData(BUILDING_ON, JSON.stringify(names));
  const isOwn = ({ SourceNumber, SourceType }: StoredPosting) =>
    documents.some(({ VouNumber, VouTypeID }) => VouNumber === SourceNumber && VouTypeID === SourceType);
  const ofOthers = built.filter((posting) => !isOwn(posting));
  if (ofOthers.length > 0 && !isCancelledThere) return false;
  for (const posting of ofOthers)
    await apply(tx, { ...posting, Amount: -posting.Amount!, Record: null, BuildsOn: null });
  const unknown = new Set((await tx.getData(UNKNOWN_RECORDS)).map(({ name }) => name));
  const back = own.map((posting) => takenBack(posting, isCancelledThere));
  await tx.insertData({ sysPosting: back });
  for (const [index, posting] of back.entries()) {
    if (!isDue(app, posting)) continue;
    // What the company counts it counts, whatever has become of the record since. Without the record it has counted nothing.
    const isCounted = own[index]!.IsCounted && !unknown.has(posting.BuildsOn ?? '');
    await apply(tx, isCounted ? { ...posting, BuildsOn: null } : posting);
  }
  return true;
}

/** The next data of a company that has cancelled the document are without it already. */
function takenBack({ Id: TakesBack, ...posting }: Known, isCancelledThere: boolean): StoredPosting {
  const Amount = posting.Amount === null ? null : -posting.Amount;
  const IsCounted = isCancelledThere ? posting.IsCounted : 0;
  return { ...posting, Amount, Record: null, TakesBack, IsCounted, _OwnerID: null };
}

/** Counters of another day are over. */
function isDue({ core }: App, { Day }: StoredPosting): boolean {
  return Day === null || Day === toDateTolkaString(core.getDate()).slice(0, 8);
}

// After a download ----------------------------------------------------------------------------------------------------

const WAITING = sql<Known>`
  SELECT * FROM sysPosting WHERE IsCounted = 0 AND ${isOwn()}`;
/** Records of this device that the company does not have: it has never got them, or has heard of the end of them. */
const UNKNOWN = `SELECT '["' || TableName || '",' || RecordKey || ']' AS name FROM sysPosting WHERE ColumnName IS NULL
  GROUP BY TableName, RecordKey HAVING SUM(CASE WHEN TakesBack IS NULL THEN IsCounted ELSE -IsCounted END) = 0`;
const UNKNOWN_RECORDS = sql<{ name: string }>`SELECT name FROM (${UNKNOWN})`;
/** What it has for nothing, since it lacks the record. */
const IN_VAIN = sql<Known>`
  SELECT * FROM sysPosting WHERE IsCounted = 1 AND ${isOwn()} AND BuildsOn IN (${UNKNOWN})`;

/** What the company does not count, in the order in which it was posted. */
async function uncounted(tx: Transaction): Promise<Known[]> {
  const postings = [...(await tx.getData(WAITING)), ...(await tx.getData(IN_VAIN))];
  return withoutPairs(postings).sort((one, other) => one.Id - other.Id);
}

/** Leaves out what was done and taken back again. */
function withoutPairs(postings: readonly Known[]): Known[] {
  const ids = new Set(postings.map(({ Id }) => Id));
  const back = new Set(postings.map(({ TakesBack }) => TakesBack));
  return postings.filter(({ Id, TakesBack }) => !back.has(Id) && (TakesBack === null || !ids.has(TakesBack)));
}

/** So much of a value the company does not know. The record holds it already. */
export async function uncountedAmount(tx: Transaction, record: RecordName, column: string): Promise<number> {
  const postings = await uncounted(tx);
  const own = postings.filter((one) => recordOf(one) === nameOf(record) && one.ColumnName === column);
  return sumOf(own, ({ Amount }) => Amount!);
}

/** Adds to these tables, which the company has just sent, what it does not count. */
export async function postAgain(app: App, tx: Transaction, tables: readonly string[]): Promise<void> {
  await forgetGone(tx);
  const waiting = (await uncounted(tx)).filter(
    (posting) => tables.includes(posting.TableName) && isDue(app, posting),
  );
  // Under the name of a record that is gone there may be another one since.
  for (const posting of waiting.filter(isGone)) await apply(tx, posting);
  for (const posting of waiting.filter(isNew)) await apply(tx, posting);
  for (const posting of waiting.filter(({ ColumnName }) => ColumnName !== null))
    await apply(tx, posting.TakesBack === null ? posting : { ...posting, BuildsOn: null });
}

const SOURCES = sql<{ SourceTable: string }>`SELECT DISTINCT SourceTable FROM sysPosting`;

/** Documents leave the device when the company has had them for a while. What it has for nothing is still to be counted here. */
async function forgetGone(tx: Transaction): Promise<void> {
  for (const { SourceTable } of await tx.getData(SOURCES))
    await tx.executeSql(
      `DELETE FROM sysPosting WHERE SourceTable = ? AND NOT EXISTS (${documentIn(SourceTable)})
         AND (BuildsOn IS NULL OR BuildsOn NOT IN (${UNKNOWN}))`,
      [SourceTable],
    );
}

/** For statements about `sysPosting`: the rows of a table that tell the company of a posting. */
export function documentIn(sourceTable: string, columns = '1'): string {
  const { document, name } = definitionOf(sourceTable);
  const places = document.length > 1 ? ['SourceType', 'SourceNumber'] : ['SourceNumber'];
  const is = places.map((place, index) => `s."${document[index]}" = sysPosting.${place}`);
  return `SELECT ${columns} FROM ${name} s WHERE ${is.join(' AND ')}`;
}
