/**
 * What a downloaded database goes through before it takes the place of the one in use: it is checked, and what was made on
 * the device is carried over.
 *
 * Rows are copied from the database attached as `old` into the same tables of `main`. They take the place of what `main` held
 * there, and keep their `Id`s, by which upload batches and the company know them. The two databases may come from different
 * versions: columns go by their names, and missing ones are added.
 */
import type { Connection } from './Connection.ts';
import { DAMAGED_PACKAGE, type DeviceDates, FOREIGN_PACKAGE } from './Storage.ts';

/** Triggers and views would run as part of the app's own statements, on the rows that were made on the device too. */
export const BRINGS_STATEMENTS = `
  SELECT EXISTS (SELECT 1 FROM main.sqlite_master WHERE type IN ('trigger', 'view'))
    OR EXISTS (SELECT 1 FROM temp.sqlite_master WHERE type IN ('trigger', 'view')) AS BringsStatements`;

/** A database of another application, however sound, is not taken. */
const KINDS_OF_TABLES = `
  SELECT count(DISTINCT name LIKE 'bfrd%') FROM main.sqlite_master
  WHERE type = 'table' AND (name LIKE 'bfrd%' OR name LIKE 'sysVersion')`;

/** Refuses a downloaded database that is not sound in every page, not this app's, or more than data. */
export function checkContent(connection: Connection): void {
  if (!isSound(connection)) throw new Error(DAMAGED_PACKAGE);
  const [kinds] = connection.values(KINDS_OF_TABLES);
  const [bringsStatements] = connection.values(BRINGS_STATEMENTS);
  if (kinds !== 2 || bringsStatements) throw new Error(FOREIGN_PACKAGE);
}

/** The archive's own checksum only tells that the file came as it was sent. */
function isSound(connection: Connection): boolean {
  try {
    return connection.values('PRAGMA main.quick_check(1)')[0] === 'ok';
  } catch {
    return false;
  }
}

/** A table that stands in new data until somebody has added what the carried work has changed. */
export const UNCOUNTED = 'sysUncounted';
export const MARK_UNCOUNTED = `CREATE TABLE IF NOT EXISTS main.${UNCOUNTED} (Id INTEGER)`;

const TABLES = `SELECT name, sql FROM old.sqlite_master WHERE type = 'table' AND name LIKE ?`;
const COLUMNS = 'SELECT name, type, dflt_value FROM pragma_table_info(?, ?)';

export interface CarryOptions {
  /** By a table's name in small letters: rows for which this holds are taken as well. */
  others?: Readonly<Record<string, string>> | undefined;
  /** Columns that are empty in the copy. */
  secrets?: readonly string[];
}

/** Copies all tables of these names, with the rows for which the condition holds. */
export function carryOver(
  connection: Connection,
  tablesLike: string,
  condition: string,
  { others = {}, secrets = [] }: CarryOptions = {},
): void {
  const tables = connection.values(TABLES, [tablesLike]) as string[];
  for (let i = 0; i < tables.length; i += 2) {
    const table = tables[i]!;
    const other = others[table.toLowerCase()] ?? 'false';
    copyTable(connection, table, tables[i + 1]!, `${condition} OR ${other}`, secrets);
  }
}

function copyTable(
  connection: Connection,
  table: string,
  createdBy: string,
  condition: string,
  secrets: readonly string[],
): void {
  const carried = columnsOf(connection, table, 'old');
  if (columnsOf(connection, table, 'main').length === 0) connection.run(createdBy);
  else {
    connection.run(`DELETE FROM main."${table}"`);
    addMissing(connection, table, carried);
  }
  const columns = carried.map(({ name }) => `"${name}"`).join(', ');
  // Never written, not even to be taken away again: a file keeps what was once in it.
  const values = carried.map(({ name }) => (secrets.includes(name) ? 'NULL' : `"${name}"`));
  connection.run(
    `INSERT INTO main."${table}" (${columns}) SELECT ${values} FROM old."${table}" WHERE ${condition}`,
  );
  keepNumbering(connection, table);
}

/** Copies dates that the device has written into rows of the company, which may send its table without the columns that only the device fills. */
export function carryOverDates(connection: Connection, { table, key, columns }: DeviceDates): void {
  if (columnsOf(connection, table, 'main').length === 0) return;
  const kept = columnsOf(connection, table, 'old').filter(({ name }) => columns.includes(name));
  if (kept.length === 0) return;
  addMissing(connection, table, kept);
  connection.run(keepNewerDates({ table, key, columns: kept.map(({ name }) => name) }, `old."${table}"`));
}

/** Puts the dates of another table with the same key into this one, each where it is the newer. */
export function keepNewerDates({ table, key, columns }: DeviceDates, from: string): string {
  const isNewer = (column: string) => `own."${column}" > coalesce(new."${column}", '')`;
  const newer = columns.map(
    (column) => `"${column}" = CASE WHEN ${isNewer(column)} THEN own."${column}" ELSE new."${column}" END`,
  );
  return `UPDATE main."${table}" AS new SET ${newer.join(', ')} FROM ${from} AS own
    WHERE own."${key}" = new."${key}" AND (${columns.map(isNewer).join(' OR ')})`;
}

function addMissing(connection: Connection, table: string, wanted: ColumnInfo[]): void {
  const names = new Set(columnsOf(connection, table, 'main').map(({ name }) => name.toLowerCase()));
  for (const { name, type, otherwise } of wanted) {
    if (names.has(name.toLowerCase())) continue;
    const byDefault = otherwise === null ? '' : ` DEFAULT (${otherwise})`;
    connection.run(`ALTER TABLE main."${table}" ADD COLUMN "${name}" ${type}${byDefault}`);
  }
}

/** A number that was given out is never given again, although its row may not have come along. */
function keepNumbering(connection: Connection, table: string): void {
  const numbered = `SELECT count(*) FROM sqlite_master WHERE name = 'sqlite_sequence'`;
  if (connection.values(numbered)[0] === 0) return;
  const [last] = connection.values('SELECT seq FROM old.sqlite_sequence WHERE name = ? COLLATE NOCASE', [
    table,
  ]);
  if (last === undefined) return;
  const name = connection.values('SELECT name FROM main.sqlite_master WHERE name = ? COLLATE NOCASE', [
    table,
  ])[0]!;
  connection.run('DELETE FROM main.sqlite_sequence WHERE name = ?', [name]);
  connection.run('INSERT INTO main.sqlite_sequence (name, seq) VALUES (?, ?)', [name, last]);
}

interface ColumnInfo {
  name: string;
  type: string;
  otherwise: string | null;
}

function columnsOf(connection: Connection, table: string, schema: 'main' | 'old'): ColumnInfo[] {
  const values = connection.values(COLUMNS, [table, schema]) as string[];
  return Array.from({ length: values.length / 3 }, (_, i) => ({
    name: values[3 * i]!,
    type: values[3 * i + 1]!,
    otherwise: values[3 * i + 2] as string | null,
  }));
}
