/** The SQL that makes the tables, for the structure check on the device as for the databases that the company sends. */
import { type Column, isDeviceMade, isNumeric, type Table } from './table.ts';

const definition = ({ ColumnType, Default }: Column): string =>
  `${isNumeric(ColumnType) ? 'NUMERIC' : 'TEXT'}${Default ? ` DEFAULT ${Default}` : ''}`;

/** Rows made on the device also carry their day and whether the company has them. */
const DEVICE_MADE = [
  "_InsertDate INTEGER DEFAULT (strftime('%Y%m%d','now'))",
  '_IsUploaded INTEGER DEFAULT 0',
];
/**
 * The salesman and the device under whose names the company has the row, or may have it. It stays theirs when another
 * salesman gets the device, or another device the data.
 */
const MAKER = { _OwnerID: 'INTEGER', _DeviceID: 'TEXT' };
/** The transactions that have saved it since the company has got it last. What they have saved besides arrives with it. */
const SAVES = { _Saves: 'TEXT' };

/** The columns that an older table may lack, as they stand in CREATE TABLE and behind ADD COLUMN. */
export const columnDefinitions = ({ name, columns }: Table): Map<string, string> =>
  new Map([
    ...Object.entries(isDeviceMade(name) ? { ...MAKER, ...SAVES } : {}),
    ...Object.entries(columns).map(([column, type]): [string, string] => [column, definition(type)]),
  ]);

export const createTable = (table: Table): string =>
  `CREATE TABLE IF NOT EXISTS ${table.name} (${[
    'Id INTEGER PRIMARY KEY AUTOINCREMENT',
    ...(isDeviceMade(table.name) ? DEVICE_MADE : []),
    ...[...columnDefinitions(table)].map(([name, type]) => `${name} ${type}`),
  ].join(', ')})`;
