/** Brings the tables of both databases into line with the definitions that come with the app. */
import { sql } from '../sql.ts';
import { columnDefinitions, createTable } from '../tables/ddl.ts';
import { indexes, localTables, tables, version } from '../tables/index.ts';
import type { Transaction } from './Transaction.ts';

const columnsIn = (database: 'main' | 'local') => sql<{ TableName: string; ColumnName: string }>`
  SELECT m.name AS TableName, c.name AS ColumnName
  FROM ${database}.sqlite_master m JOIN pragma_table_info(m.name, '${database}') c WHERE m.type = 'table'`;

const COLUMNS = columnsIn('main');
const LOCAL_COLUMNS = columnsIn('local');
const TABLES = sql<{ name: string }>`SELECT lower(name) AS name FROM main.sqlite_master WHERE type = 'table'`;
const VERSION = sql<{ Version: string | null }>`SELECT Version FROM sysVersion`;

/** Changes nothing in a database that says it has the version of the definitions, or that does not say what it has. */
export async function updateStructure(tx: Transaction): Promise<void> {
  const names = (await tx.getData(TABLES)).map(({ name }) => name);
  // A device without data gets all tables, so that the app can start before the first download.
  const isNew = !names.some((name) => name.startsWith('bfr'));
  if (!isNew) {
    const applied = names.includes('sysversion') ? await tx.getRecord(VERSION) : undefined;
    if (!applied || applied.Version === version) return;
  }
  const present = byTable(await tx.getData(COLUMNS));
  for (const table of tables) {
    const columns = present.get(table.name.toLowerCase());
    if (!columns) await tx.executeSql(createTable(table));
    else {
      for (const [name, type] of columnDefinitions(table)) {
        if (columns.has(name.toLowerCase())) continue;
        await tx.executeSql(`ALTER TABLE ${table.name} ADD COLUMN ${name} ${type}`);
      }
    }
  }
  for (const index of indexes) await tx.executeSql(index);
  const changed = await tx.executeSql('UPDATE sysVersion SET Version = ?', [version]);
  if (changed === 0) await tx.executeSql('INSERT INTO sysVersion (Version) VALUES (?)', [version]);
}

export async function updateLocalStructure(tx: Transaction): Promise<void> {
  const present = byTable(await tx.getData(LOCAL_COLUMNS));
  for (const [table, columns] of Object.entries(localTables)) {
    const there = present.get(table.toLowerCase());
    const definitions = Object.entries(columns).map(([name, type]) => `${name} ${type}`);
    if (!there) await tx.executeSql(`CREATE TABLE local.${table} (${definitions.join(', ')})`);
    else {
      for (const [i, name] of Object.keys(columns).entries()) {
        if (!there.has(name.toLowerCase()))
          await tx.executeSql(`ALTER TABLE local.${table} ADD COLUMN ${definitions[i]}`);
      }
    }
  }
}

/** Names in small letters: the database does not tell them apart by case. */
function byTable(columns: { TableName: string; ColumnName: string }[]): Map<string, Set<string>> {
  const tables = new Map<string, Set<string>>();
  for (const { TableName, ColumnName } of columns) {
    const name = TableName.toLowerCase();
    if (!tables.has(name)) tables.set(name, new Set());
    tables.get(name)!.add(ColumnName.toLowerCase());
  }
  return tables;
}
