/** The SQL that makes the tables, for the structure check on the device as for the databases that the company sends. */
import type { Column, Table } from './table.ts';

const NUMERIC = new Set([
  'bit',
  'tinyint',
  'smallint',
  'int',
  'bigint',
  'float',
  'real',
  'numeric',
  'decimal',
]);

/** As it stands in CREATE TABLE and behind ADD COLUMN. */
export const columnDefinition = (name: string, { ColumnType, Default }: Column): string =>
  `${name} ${NUMERIC.has(ColumnType) ? 'NUMERIC' : 'TEXT'}${Default ? ` DEFAULT ${Default}` : ''}`;

/** Rows made on the device also carry their day and whether the company has them. */
const DEVICE_MADE = [
  "_InsertDate INTEGER DEFAULT (strftime('%Y%m%d','now'))",
  '_IsUploaded INTEGER DEFAULT 0',
];

const isDeviceMade = ({ name }: { name: string }): boolean => /^bfru/i.test(name);

export const createTable = (table: Table): string =>
  `CREATE TABLE IF NOT EXISTS ${table.name} (${[
    'Id INTEGER PRIMARY KEY AUTOINCREMENT',
    ...(isDeviceMade(table) ? DEVICE_MADE : []),
    ...Object.entries(table.columns).map(([name, column]) => columnDefinition(name, column)),
  ].join(', ')})`;
