/**
 * What belongs together on the way to the company: the header of a document and the rows of all its other tables, as the
 * table definitions tell. A document is sent, refused and sent again as a whole.
 */
import { grouped } from '../../../base/arrays.ts';
import type { SqlValue } from '../../sql.ts';
import { tableByName } from '../../tables/index.ts';
import type { Maker } from '../../tables/sync.ts';
import { isNumeric } from '../../tables/table.ts';

/** A row made on the device, as the database has it. */
export type DeviceRow = Record<string, SqlValue> & { Id: number };

export interface TableRow {
  table: string;
  row: DeviceRow;
}

/** The content of a batch: for each table the names of its columns, and its rows as bare values. */
export type BatchContent = Record<string, { f: string[]; d: SqlValue[][] }>;

/** What the company knows a row by, which replaces by it. */
export const nameOfRow = ({ table, row }: TableRow): string =>
  JSON.stringify([table.toLowerCase(), ...keyOf(table).map((column) => row[column])]);

/** Without a key the company cannot tell rows apart but by their numbers on this device. */
export function keyOf(table: string): readonly string[] {
  const key = tableByName(table)?.key ?? [];
  return key.length > 0 ? key : ['Id'];
}

export function nameOfDocument(of: TableRow): string {
  const columns = tableByName(of.table)?.document ?? [];
  const name = columns.map((column) => of.row[column] ?? null);
  // Type and number name a document in all tables. Anything shorter means something only in its own, and a row that names
  // none stands alone.
  return name.length > 1 && !name.includes(null) ? JSON.stringify(name) : nameOfRow(of);
}

/** Where the company has never heard of the document, it is the work of the present salesman on this device. */
export function makerOf(document: readonly TableRow[], present: Maker): Maker {
  const noted = (column: string) => document.find(({ row }) => row[column])?.row[column];
  return {
    OwnerID: Number(noted('_OwnerID') ?? present.OwnerID),
    DeviceID: (noted('_DeviceID') as string | undefined) ?? present.DeviceID,
  };
}

export function rowsIn(content: BatchContent): TableRow[] {
  return Object.entries(content).flatMap(([table, { f, d }]) =>
    d.map((values) => ({
      table,
      row: Object.fromEntries(f.map((column, index) => [column, values[index]])) as DeviceRow,
    })),
  );
}

export function contentOf(rows: readonly TableRow[]): BatchContent {
  const content: BatchContent = {};
  for (const [table, ofTable] of grouped(rows, ({ table }) => table)) {
    // Columns whose names begin with an underscore never leave the device. A deleted row may lack what the company has
    // added to its table.
    const columns = ofTable.map(({ row }) => Object.keys(row).filter((column) => !column.startsWith('_')));
    const f = columns.reduce((most, these) => (these.length > most.length ? these : most));
    content[table] = { f, d: ofTable.map(({ row }) => f.map((column) => row[column] ?? null)) };
  }
  return content;
}

export const documentsIn = (content: BatchContent): TableRow[][] => [
  ...grouped(rowsIn(content), nameOfDocument).values(),
];

const AMOUNT = /(Qty|Val|Value|Amount|Discount|Ratio)\d?$/;
const STATUS = /Status(ID)?$/;
const CANCELLED = 'C';

/**
 * The company replaces rows by their keys, and deletes none. So a row that is gone from the device is sent once more
 * without its effect: cancelled, and with nothing in it.
 */
export function withoutEffect({ table, row }: TableRow): DeviceRow {
  const { columns = {}, key = [] } = tableByName(table) ?? {};
  const changed = { ...row };
  for (const [column, { ColumnType }] of Object.entries(columns)) {
    if (key.includes(column) || column.startsWith('_')) continue;
    if (!isNumeric(ColumnType)) {
      if (STATUS.test(column)) changed[column] = CANCELLED;
    } else if (AMOUNT.test(column)) changed[column] = 0;
  }
  return changed;
}
