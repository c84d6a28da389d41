/** The master data that the company sends to one device: tables with their rows. */
import type { Setting } from '../src/data/tables/settings.ts';
import type { Columns, Row, Table } from '../src/data/tables/table.ts';

export type CompanyData = Map<string, object[]>;

export interface TableRows {
  table: { name: string };
  rows: object[];
}

/** The rows of a table, checked against its definition. Columns that may be empty can be left out. */
export function rows<C extends Columns>(table: Table<C>, list: Filled<Row<Table<C>>>[]): TableRows {
  // Copies, since a company changes its rows.
  return { table, rows: list.map((row) => ({ ...row })) };
}

/** A row in which columns that may be empty are left out. */
export type Filled<R> = { [Name in keyof R as null extends R[Name] ? never : Name]: R[Name] } & Partial<R>;

/** An uploaded row as one of another table. What that has no column for stays behind. */
export const withColumns = <Row>({ columns }: { columns: object }, row: Record<string, unknown>): Row =>
  Object.fromEntries(Object.keys(columns).map((column) => [column, row[column] ?? null])) as Row;

/** Several subjects may have rows of one table, such as settings. */
export function companyData(tables: TableRows[]): CompanyData {
  const data: CompanyData = new Map();
  for (const { table, rows } of tables) data.set(table.name, [...(data.get(table.name) ?? []), ...rows]);
  return data;
}

/** The rows are the company's own: what is added to them goes with the download. */
export const tableOf = <Row extends object>(data: CompanyData, name: string) =>
  (data.get(name) ?? []) as Row[];

/** A text in the languages of the company. */
export type Names = readonly [english: string, arabic: string, french: string];

/** For its language columns: `...inLan('ItemName', ['Water', 'ماء', 'Eau'])`. */
export const inLan = <Prefix extends string>(prefix: Prefix, [english, arabic, french]: Names) =>
  ({
    [`${prefix}Lan1`]: english,
    [`${prefix}Lan2`]: arabic,
    // French signs stand apart, but never alone on a line.
    [`${prefix}Lan3`]: french.replace(/ (?=[:;?!%])/g, '\u00a0'),
  }) as {
    [Name in `${Prefix}Lan${1 | 2 | 3}`]: string;
  };

/** A row of `bfrdSetting`. */
export const setting = (SettingCode: string, value: string | number, ValueType?: string): Setting => ({
  SettingCode,
  Value: String(value),
  ValueType: ValueType ?? (typeof value === 'string' ? 'text' : Number.isInteger(value) ? 'int' : 'decimal'),
});
