/**
 * Rows that the company service answers, as rows of a table. What comes from outside may be of another kind than agreed:
 *
 *   const found = asRows(bfrdInvoiceHistory, reply.data, ['InvoiceID', 'InvoiceNumber']);
 *
 * A row without one of the columns that it needs is none. Whatever else cannot be read is empty, or 0.
 */
import { type Column, type Columns, isNumeric, type Row, type Table } from '../tables/table.ts';

export function asRows<C extends Columns>(
  { columns }: Pick<Table<C>, 'columns'>,
  rows: unknown,
  needed: readonly (keyof C & string)[],
): Row<Table<C>>[] {
  const all = (Array.isArray(rows) ? rows : []) as unknown[];
  return all.flatMap((row): Row<Table<C>>[] => {
    const values = (typeof row === 'object' && row ? row : {}) as Record<string, unknown>;
    if (!needed.every((name) => readValue(columns[name]!, values[name]) !== undefined)) return [];
    const read = Object.entries(columns).map(([name, column]) => [
      name,
      readValue(column, values[name]) ?? emptyOf(column),
    ]);
    return [Object.fromEntries(read) as Row<Table<C>>];
  });
}

/** Rows that join several tables, and tell more besides: what has the name of a column is of its kind. */
export function asJoined(
  tables: readonly Pick<Table, 'columns'>[],
  rows: unknown,
): Record<string, unknown>[] {
  const columns: Columns = Object.assign({}, ...tables.map((table) => table.columns));
  const all = (Array.isArray(rows) ? rows : []).filter((row) => typeof row === 'object' && row);
  return all.map((row) =>
    Object.fromEntries(
      Object.entries(row).map(([name, value]) => {
        const column = columns[name];
        return [name, column && value !== null ? (readValue(column, value) ?? emptyOf(column)) : value];
      }),
    ),
  );
}

/** A value of the kind that the column has, if it is one. Yes and no stand for 1 and 0. */
function readValue({ ColumnType }: Column, value: unknown): string | number | undefined {
  if (!isNumeric(ColumnType)) return typeof value === 'string' && value ? value : undefined;
  const number = typeof value === 'boolean' ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
}

const emptyOf = ({ ColumnType, nullable }: Column): string | number | null =>
  nullable ? null : isNumeric(ColumnType) ? 0 : '';
