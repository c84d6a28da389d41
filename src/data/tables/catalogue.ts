/** What the subjects of the database define, put together. */
import { fingerprint } from '../../base/encodings.ts';
import { createTable } from './ddl.ts';
import type { Table } from './table.ts';

/** The names that a module exports: tables and, under `indexes`, the indexes that the queries upon them need. */
export type Subject = Record<string, unknown>;

export interface Catalogue {
  /** `bfrd` downloaded, `bfru` made on the device, `sys` the app's own. */
  tables: readonly Table[];
  /** The statements that make them; running them again changes nothing. */
  indexes: readonly string[];
  /** The columns that leave the device in no way. */
  secrets: readonly string[];
  /** The columns that lie encrypted. */
  sealedColumns: readonly { table: string; column: string }[];
  /** Names are matched without regard to case, as the database does. */
  tableByName(name: string): Table | undefined;
  /** Follows from the definitions, so that a new column or index always reaches the databases that are already there. */
  version: string;
}

const isTable = (one: unknown): one is Table =>
  typeof one === 'object' && one !== null && 'name' in one && 'columns' in one;

export function catalogue(subjects: Subject[]): Catalogue {
  const tables = subjects.flatMap((subject) => Object.values(subject).filter(isTable));
  const indexes = subjects.flatMap((subject) => (subject.indexes as string[] | undefined) ?? []);
  const byName = new Map<string, Table>();
  for (const table of tables) {
    const name = table.name.toLowerCase();
    if (byName.has(name))
      throw new Error(`${table.name} is defined twice: move its columns into one definition`);
    byName.set(name, table);
  }
  return {
    tables,
    indexes,
    secrets: tables.flatMap(({ columns }) =>
      Object.keys(columns).filter((column) => columns[column]!.isSecret),
    ),
    sealedColumns: tables.flatMap(({ columns, name }) =>
      Object.keys(columns)
        .filter((column) => columns[column]!.isSealed)
        .map((column) => ({ table: name, column })),
    ),
    tableByName: (name) => byName.get(name.toLowerCase()),
    version: fingerprint([...tables.map(createTable), ...indexes].join('\n')),
  };
}
