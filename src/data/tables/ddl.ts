/** The SQL that makes the tables, for the structure check on the device as for the databases that the company sends. */
import { type Column, isDeviceMade, isNumeric, type Table } from './table.ts';

/** As it stands in CREATE TABLE and behind ADD COLUMN. */
export const columnDefinition = (name: string, { ColumnType, Default }: Column): string =>
  `${name} ${isNumeric(ColumnType) ? 'NUMERIC' : 'TEXT'}${Default ? ` DEFAULT ${Default}` : ''}`;

/** Rows made on the device also carry their day and whether the company has them. */
const DEVICE_MADE = [
  "_InsertDate INTEGER DEFAULT (strftime('%Y%m%d','now'))",
  '_IsUploaded INTEGER DEFAULT 0',
];

export const createTable = (table: Table): string =>
  `CREATE TABLE IF NOT EXISTS ${table.name} (${[
    'Id INTEGER PRIMARY KEY AUTOINCREMENT',
    ...(isDeviceMade(table.name) ? DEVICE_MADE : []),
    ...Object.entries(table.columns).map(([name, column]) => columnDefinition(name, column)),
  ].join(', ')})`;
