/** Checks the values of a save against the table definitions, before anything is written. */
import { tableByName } from '../tables/index.ts';
import { type Column, isNumeric, isWhole } from '../tables/table.ts';
import type { SaveObject } from './types.ts';

/** The first column whose value does not fit, if any. */
export function checkData(rows: SaveObject): { columnName: string } | undefined {
  for (const [tableName, tableRows] of Object.entries(rows)) {
    const columns = tableByName(tableName)?.columns;
    for (const row of tableRows) {
      for (const [columnName, value] of Object.entries(row)) {
        // The device's own columns are not part of the definition.
        if (columnName === 'Id' || columnName.startsWith('_')) continue;
        const column = columns?.[columnName];
        if (!column || !fits(column, value)) return { columnName };
      }
    }
  }
  return undefined;
}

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
