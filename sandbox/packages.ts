/** The forms in which master data travels: a ready database in a ZIP file, or text streams for plain browsers. */
import { zipSync } from 'fflate';
import type { SqlValue } from '../src/data/sql.ts';
import { createTable } from '../src/data/tables/ddl.ts';
import type { Table } from '../src/data/tables/table.ts';
import type { CompanyData } from './data.ts';
import { makeDatabase } from './sqlite.ts';
import { indexes, tables, version } from './tables.ts';

const VERSION_ROW = `INSERT INTO sysVersion (Version) SELECT '${version}' WHERE NOT EXISTS (SELECT 1 FROM sysVersion)`;

const insertInto = ({ name, columns }: Table) => {
  const names = Object.keys(columns);
  return `INSERT INTO ${name} (${names}) VALUES (${names.map(() => '?')})`;
};

/** The values of a table's rows, in the order of its columns. */
function valuesOf(table: Table, data: CompanyData): SqlValue[][] {
  const names = Object.keys(table.columns);
  const rows = (data.get(table.name) ?? []) as Record<string, SqlValue>[];
  return rows.map((row) => names.map((name) => row[name] ?? null));
}

/** A database that is in use as soon as it has arrived: every table, its rows and its indexes. */
export async function databasePackage(data: CompanyData): Promise<Uint8Array<ArrayBuffer>> {
  const file = await makeDatabase((connection) => {
    connection.run('BEGIN');
    for (const table of tables) {
      connection.run(createTable(table));
      connection.runEach(insertInto(table), valuesOf(table, data));
    }
    for (const index of indexes) connection.run(index);
    connection.run(VERSION_ROW);
    connection.run('COMMIT');
  });
  return zipSync({ 'KyData.db': file }, { level: 4 }) as Uint8Array<ArrayBuffer>;
}

const SEPARATOR = '\0';

export const schemaStream = (): string =>
  [...tables.map(createTable), ...indexes, VERSION_ROW].join(SEPARATOR);

/** Each table as its name, column types, INSERT statement, numbers of rows and columns, and values. */
export function dataStream(data: CompanyData): string {
  const fields: (string | number)[] = [];
  for (const table of tables) {
    if (!table.name.startsWith('bfrd')) continue;
    const columns = Object.values(table.columns);
    fields.push(
      table.name,
      columns.map(({ ColumnType }) => ColumnType).join(','),
      insertInto(table),
      data.get(table.name)?.length ?? 0,
      columns.length,
    );
    for (const values of valuesOf(table, data)) for (const value of values) fields.push(value ?? '');
  }
  return fields.join(SEPARATOR);
}
