/** Turns the objects that describe a save into statements. */
import type { Step } from '../../platform/storage/Storage.ts';
import type { SqlValue } from '../sql.ts';
import type { DeleteObject, SaveObject, UpdateObject } from './types.ts';

export const inserts = (rows: SaveObject): Step[] =>
  Object.entries(rows).flatMap(([table, [first, ...others]]) => {
    if (!first) return [];
    const columns = Object.keys(first);
    const places = columns.map(() => '?').join(', ');
    return {
      sql: `INSERT INTO ${name(table)} (${columns.map(name).join(', ')}) VALUES (${places})`,
      each: [first, ...others].map((row) => valuesOf(table, columns, row as Record<string, SqlValue>)),
    };
  });

export const updates = (changes: UpdateObject): Step[] =>
  Object.entries(changes).flatMap(([table, entries]) =>
    entries.map(({ pk, dt }) => ({
      sql: `UPDATE ${name(table)} SET ${places(dt).join(', ')}${where(pk)}`,
      params: [...Object.values(dt), ...Object.values(pk)],
    })),
  );

export const deletes = (conditions: DeleteObject): Step[] =>
  Object.entries(conditions).map(([table, condition]) => ({
    sql: `DELETE FROM ${name(table)}${where(condition)}`,
    params: Object.values(condition),
  }));

/** By name: rows may list the same columns in another order. */
function valuesOf(table: string, columns: string[], row: Record<string, SqlValue>): SqlValue[] {
  if (Object.keys(row).length !== columns.length || !columns.every((column) => column in row)) {
    throw new Error(`All rows of ${table} must have the columns of the first: ${columns.join(', ')}`);
  }
  return columns.map((column) => row[column]!);
}

const places = (columns: object): string[] => Object.keys(columns).map((column) => `${name(column)} = ?`);

const where = (columns: object): string => {
  const conditions = places(columns);
  return conditions.length > 0 ? ` WHERE ${conditions.join(' AND ')}` : '';
};

/** Names become part of the SQL, so they may be nothing but names. */
function name(text: string): string {
  if (!/^\w+$/.test(text)) throw new Error(`Not a name of a table or column: ${text}`);
  return `"${text}"`;
}
