/**
 * Master data as text, for browsers without private file storage: first the tables, then their rows. Fields are
 * separated by the character 0.
 *
 * The stream comes from outside. Of its INSERT statements only the names are taken, and only for tables that a download
 * may fill; the statement that runs is the data layer's own. An empty field is a value that is not there, or a text that every row has.
 */
import { BRINGS_STATEMENTS, keepNewerDates, MARK_UNCOUNTED } from '../../platform/storage/carryOver.ts';
import type { Transaction } from '../database/Transaction.ts';
import type { SqlValue } from '../sql.ts';
import { customerDates } from '../tables/customerStamps.ts';
import { tableByName } from '../tables/index.ts';

const SEPARATOR = '\0';
const DOWNLOADED_TABLE = /^bfrd\w+$/i;
const INSERT = /^\s*INSERT\s+INTO\s+["[`]?(\w+)["\]`]?\s*\(([^()]*)\)\s*VALUES\s*\(([?\s,]*)\)\s*;?\s*$/i;
const QUOTED_NAME = /^\s*["[`]?(\w+)["\]`]?\s*$/;

/** How many rows are given to the database at once. */
const ROWS_AT_ONCE = 5_000;

const FILLED_TABLE = /^\s*CREATE\s+TABLE\s+(?:IF\s+NOT\s+EXISTS\s+)?["[`]?(bfrd\w+)/i;

/** The tables that the company fills, by its schema. */
export const tablesToFill = (schema: string): string[] =>
  schema.split(SEPARATOR).flatMap((statement) => FILLED_TABLE.exec(statement)?.[1]?.toLowerCase() ?? []);

/** Runs the schema that the service sends. A first download that failed before may have left tables behind. */
export async function runSchema(tx: Transaction, stream: string): Promise<void> {
  for (const statement of stream.split(SEPARATOR)) {
    const repeatable = statement.replace(
      /^(\s*CREATE\s+(?:TABLE|(?:UNIQUE\s+)?INDEX)\s+)(?!IF\s)/i,
      '$1IF NOT EXISTS ',
    );
    if (statement.trim()) await tx.executeSql(repeatable);
  }
  const answer = await tx.getRecord<{ BringsStatements: 0 | 1 }, []>({ text: BRINGS_STATEMENTS });
  if (answer?.BringsStatements) throw new Error('foreignPackage');
}

/**
 * Replaces the rows of every table in the stream. It must have all that are wanted: one that was cut between two tables looks
 * whole, and the old rows of the others would get the work of this device added once more.
 */
export async function loadTables(tx: Transaction, stream: string, wanted: readonly string[]): Promise<void> {
  const fields = new FieldReader(stream);
  const missing = new Set(wanted);
  if (fields.atEnd) throw new Error('The stream is empty');
  await tx.executeSql(MARK_UNCOUNTED);
  await keepingDates(tx, async () => {
    while (!fields.atEnd) missing.delete(await loadTable(tx, fields));
  });
  if (missing.size > 0) throw new Error(`The stream lacks ${[...missing].join(', ')}`);
}

/** Dates that the device has written into rows of the company outlast their replacement, where they are newer. */
export async function keepingDates(tx: Transaction, replace: () => Promise<void>): Promise<void> {
  const { table, key, columns } = customerDates;
  await tx.executeSql(`CREATE TEMP TABLE DeviceDates AS SELECT ${[key, ...columns]} FROM ${table}`);
  await replace();
  await tx.executeSql(keepNewerDates(customerDates, 'temp.DeviceDates'));
  await tx.executeSql('DROP TABLE temp.DeviceDates');
}

/** Fills one table. Answers its name in small letters. */
async function loadTable(tx: Transaction, fields: FieldReader): Promise<string> {
  const table = fields.next();
  const types = fields.next().split(',');
  const columns = columnsOf(fields.next(), table);
  const rowCount = fields.nextCount();
  const columnCount = fields.nextCount();
  if (columns.length !== columnCount || types.length !== columnCount) {
    throw new Error(`The columns of ${table} do not fit its types`);
  }

  const insert = await emptied(tx, table, columns);
  const known = tableByName(table)?.columns;
  const converters = types.map((type, index) => {
    const column = known?.[columns[index]!];
    return column?.ColumnType === 'nvarchar' && !column.nullable ? unchanged : converterOf(type);
  });
  for (let left = rowCount; left > 0; left -= ROWS_AT_ONCE) {
    const rows: SqlValue[][] = [];
    for (let i = Math.min(left, ROWS_AT_ONCE); i > 0; i--)
      rows.push(converters.map((convert) => convert(fields.next())));
    await tx.executeEach(insert, rows);
  }
  return table.toLowerCase();
}

/** Empties a table that a download may fill. Answers the statement that fills it. */
export async function emptied(tx: Transaction, table: string, columns: readonly string[]): Promise<string> {
  if (!DOWNLOADED_TABLE.test(table) || !columns.every((name) => /^\w+$/.test(name)))
    throw new Error(`Not a table to be filled: ${`${table} (${columns})`.slice(0, 200)}`);
  await tx.executeSql(`DELETE FROM "${table}"`);
  return `INSERT INTO "${table}" (${columns.map((name) => `"${name}"`)}) VALUES (${columns.map(() => '?')})`;
}

function columnsOf(statement: string, table: string): string[] {
  const [, into = '', list = '', places = ''] = INSERT.exec(statement) ?? [];
  const columns = list.split(',').map((name) => QUOTED_NAME.exec(name)?.[1]);
  const isExpected =
    into.toLowerCase() === table.toLowerCase() &&
    columns.every((name) => name !== undefined) &&
    places.split(',').filter((place) => place.trim() === '?').length === columns.length;
  if (!isExpected) throw new Error(`Not a statement that fills a table: ${statement.slice(0, 200)}`);
  return columns as string[];
}

const unchanged = (field: string): SqlValue => field;
const text = (field: string): SqlValue => (field === '' ? null : field);
const numberBy = (parse: (field: string) => number) => (field: string) => {
  const value = parse(field);
  return Number.isNaN(value) ? null : value;
};
const whole = numberBy((field) => Number.parseInt(field, 10));
const decimal = numberBy(Number.parseFloat);

const CONVERTERS: Record<string, (field: string) => SqlValue> = {
  bit: whole,
  tinyint: whole,
  smallint: whole,
  int: whole,
  decimal,
  real: decimal,
};

const converterOf = (type: string) => CONVERTERS[type.trim().toLowerCase()] ?? text;

class FieldReader {
  #stream: string;
  #at = 0;

  constructor(stream: string) {
    this.#stream = stream;
  }

  get atEnd(): boolean {
    return this.#at >= this.#stream.length;
  }

  next(): string {
    if (this.#at > this.#stream.length) throw new Error('The stream ends in the middle of a table');
    const end = this.#stream.indexOf(SEPARATOR, this.#at);
    const field = this.#stream.slice(this.#at, end < 0 ? undefined : end);
    this.#at = end < 0 ? this.#stream.length + 1 : end + 1;
    return field;
  }

  nextCount(): number {
    const field = this.next();
    if (!/^\d+$/.test(field)) throw new Error(`Not a number of rows or columns: ${field.slice(0, 50)}`);
    return Number(field);
  }
}
