/**
 * The objects that describe a save: checked against the definitions of the tables, and turned into statements.
 *
 * What is saved in a device-made table waits for its upload from then on, unless the save itself says what becomes of it
 * by giving `_IsUploaded`.
 */
import type { Step } from '../../platform/storage/Storage.ts';
import type { SqlValue } from '../sql.ts';
import { tableByName } from '../tables/index.ts';
import { type Column, isDeviceMade, isNumeric, isWhole, type Table } from '../tables/table.ts';
import type { DeleteObject, SaveObject, UpdateObject } from './Transaction.ts';

/** The first column of a new row that is missing, or whose value does not fit its definition. Asked before anything is written. */
export function checkData(rows: SaveObject): { columnName: string } | undefined {
  for (const [tableName, tableRows] of Object.entries(rows)) {
    const columns = tableByName(tableName)?.columns;
    // The company gets these as they are.
    const wanted = isDeviceMade(tableName) ? neededIn(columns) : [];
    for (const row of tableRows) {
      const columnName = wanted.find((name) => !(name in row));
      if (columnName) return { columnName };
      const values = row as Record<string, unknown>;
      for (const columnName in values) {
        // The device's own columns are not part of the definition.
        if (columnName === 'Id' || columnName.startsWith('_')) continue;
        const column = columns?.[columnName];
        if (!column || !fits(column, values[columnName])) return { columnName };
      }
    }
  }
  return undefined;
}

/** What may be neither empty nor left out. */
const neededIn = (columns: Table['columns'] = {}): string[] =>
  Object.keys(columns).filter((name) => !columns[name]!.nullable && columns[name]!.Default === undefined);

function fits({ ColumnType, nullable }: Column, value: unknown): boolean {
  if (value === null) return nullable;
  if (isWhole(ColumnType)) return Number.isInteger(numberOf(value));
  if (isNumeric(ColumnType)) return Number.isFinite(numberOf(value));
  return typeof value === 'string' || Number.isFinite(value);
}

/** Numbers may come as texts, which the database turns into numbers. */
const numberOf = (value: unknown): number =>
  typeof value === 'string' && value.trim() !== ''
    ? Number(value)
    : typeof value === 'number'
      ? value
      : Number.NaN;

const FLAG = '_IsUploaded';
const WAITING = 0;
/** What was saved in one transaction arrives together. */
const SAVES = '_Saves';

/** `save` names the transaction. */
export const inserts = (rows: SaveObject, save: string): Step[] =>
  Object.entries(rows).flatMap(([table, [first, ...others]]) => {
    if (!first) return [];
    const columns = Object.keys(first);
    const marks = isNews(table, first) ? { [FLAG]: WAITING, [SAVES]: save } : {};
    const names = [...columns, ...Object.keys(marks)].map(name);
    return {
      sql: `INSERT INTO ${name(table)} (${names.join(', ')}) VALUES (${names.map(() => '?').join(', ')})`,
      each: [first, ...others].map((row) => [
        ...valuesOf(table, columns, row as Record<string, SqlValue>),
        ...Object.values(marks),
      ]),
    };
  });

export const updates = (changes: UpdateObject, save: string): Step[] =>
  Object.entries(changes).flatMap(([table, entries]) =>
    entries.map(({ pk, dt }) => {
      const marks = isNews(table, dt) ? [`${FLAG} = ${WAITING}`, `${SAVES} = ${andThis}`] : [];
      return {
        sql: `UPDATE ${name(table)} SET ${[...places(dt), ...marks].join(', ')}${where(pk)}`,
        params: [...Object.values(dt), ...(marks.length > 0 ? [save] : []), ...Object.values(pk)],
      };
    }),
  );

/** `ownerId` is the salesman whose device it is. */
export const deletes = (conditions: DeleteObject, save: string, ownerId: number): Step[] =>
  Object.entries(conditions).flatMap(([table, condition]) => {
    const params = Object.values(condition);
    const isKept = isDeviceMade(table) && tableByName(table);
    return [
      ...(isKept ? [{ sql: keepDeleted(isKept, condition), params: [save, ownerId, ...params] }] : []),
      { sql: `DELETE FROM ${name(table)}${where(condition)}`, params },
    ];
  });

/**
 * Kept until the company has been told, or has turned out never to have had it. Only the next upload can know that. What a colleague has made
 * leaves the device alone: it is kept for as long as the company has not got it.
 */
function keepDeleted({ name: table, columns }: Table, condition: object): string {
  const content = ['Id', ...Object.keys(columns)].map((column) => `'${column}', ${name(column)}`);
  return `INSERT INTO DeletedRow (TableName, RowId, Content, _OwnerID, _DeviceID, _Saves, IsOfColleague)
    SELECT '${table}', Id, json_object(${content}), coalesce(_OwnerID, CASE _IsUploaded WHEN 1 THEN _Present END), _DeviceID,
      ${andThis}, NOT _IsOwn
    FROM (SELECT *, coalesce(_OwnerID, _Present) = _Present AS _IsOwn
      FROM (SELECT *, coalesce((SELECT OwnerID FROM bfrdOwner ORDER BY Id LIMIT 1), ?) AS _Present FROM ${name(table)})${where(condition)})
    WHERE _IsOwn OR _IsUploaded <> 1`;
}

/** The saves so far, and the one that is given as a value. */
const andThis = `coalesce(${SAVES} || ' ', '') || ?`;

/**
 * Whether the company has to hear of it, and the save does not say itself what becomes of it. Columns that begin with an underscore never leave the
 * device: they are no news.
 */
const isNews = (table: string, values: object): boolean =>
  isDeviceMade(table) && !(FLAG in values) && Object.keys(values).some((column) => !column.startsWith('_'));

/** The values of a row in the order of the columns: rows may list the same ones in another order. */
function valuesOf(table: string, columns: string[], row: Record<string, SqlValue>): SqlValue[] {
  if (Object.keys(row).length !== columns.length || !columns.every((column) => column in row)) {
    throw new Error(`All rows of ${table} must have the columns of the first: ${columns.join(', ')}`);
  }
  return columns.map((column) => row[column]!);
}

const places = (columns: object): string[] => Object.keys(columns).map((column) => `${name(column)} = ?`);

/** `IS` finds null as well, where `=` finds nothing. */
const where = (columns: object): string => {
  const conditions = Object.keys(columns).map((column) => `${name(column)} IS ?`);
  return conditions.length > 0 ? ` WHERE ${conditions.join(' AND ')}` : '';
};

/** Names become part of the SQL, so they may be nothing but names. */
function name(text: string): string {
  if (!/^\w+$/.test(text)) throw new Error(`Not a name of a table or column: ${text}`);
  return `"${text}"`;
}
