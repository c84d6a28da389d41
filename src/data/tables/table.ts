/**
 * One definition of a table gives its DDL, the type of its rows and the check of values before a save.
 *
 *   export const bfrdRoute = table('bfrdRoute', { RouteID: int, RouteDate: int, CustomerID: int });
 *   export type Route = Row<typeof bfrdRoute>;
 */
import { LANGUAGES } from '../../base/names.ts';

const WHOLE = ['bit', 'tinyint', 'smallint', 'int', 'bigint'] as const;
const FRACTIONS = ['float', 'real', 'numeric', 'decimal'] as const;

/** The server's type names. */
export type ColumnType =
  | (typeof WHOLE)[number]
  | (typeof FRACTIONS)[number]
  | 'nvarchar'
  | 'datetime'
  | 'uniqueidentifier'
  | 'image';

export const isWhole = (type: ColumnType): boolean => (WHOLE as readonly string[]).includes(type);
export const isNumeric = (type: ColumnType): boolean =>
  isWhole(type) || (FRACTIONS as readonly string[]).includes(type);

export interface Column<Value = unknown> {
  ColumnType: ColumnType;
  /** Written unchanged behind DEFAULT. */
  Default?: string;
  nullable: boolean;
  /** Leaves the device in no way. */
  isSecret?: true;
  /** Lies encrypted on the device. */
  isSealed?: true;
  /** This column, which a row may leave empty. */
  null: Column<Value | null>;
  /** The type of a value; never set. */
  value?: Value;
}

export type Columns = Record<string, Column>;

export interface Table<C extends Columns = Columns> {
  name: string;
  columns: C;
  /** The columns that name one row for the company service, which replaces a row it has by this key. */
  key: readonly string[];
  /**
   * The columns that name the document of a row: its type and its number. The rows of all tables that name the same one,
   * its header and its lines, reach the company together or not at all. Unless said otherwise it is the key: a header, or
   * a row that stands alone.
   */
  document: readonly string[];
  /**
   * Whether its rows are what users see waiting for the upload. Unless said otherwise those do that stand alone: headers, notes, tasks, but no
   * lines. What the app writes by itself, such as steps of the log, nobody has entered.
   */
  isEntered: boolean;
  /**
   * The company's table among whose rows these are shown, as soon as they are saved, and after each download until the company knows them:
   * `core/product/ownRows.ts`.
   */
  among?: Table | undefined;
}

/** Tables whose rows are made on the device and uploaded. */
export const isDeviceMade = (tableName: string): boolean => /^bfru/i.test(tableName);

/** Where a row names a document, a column such as `DocumentType` stands beside `DocumentNumber`. Answers it for the second. */
export const typeBeside = (number: string, columns: object): string | undefined => {
  const name = /^(.*)Number$/.exec(number)?.[1];
  return name === undefined ? undefined : [`${name}Type`, `${name}TypeID`].find((type) => type in columns);
};

/** A row as it is read. Columns that a query adds are given by the query's own type. */
export type Row<T extends Table> = {
  [Name in keyof T['columns']]: T['columns'][Name] extends Column<infer Value> ? Value : never;
};

/** A new row, as it is saved: what may be empty, or has a default, can be left out. */
export type NewRow<T extends Table> = Pick<Row<T>, Wanted<T>> & Partial<Row<T>>;
type Wanted<T extends Table> = {
  [Name in keyof T['columns']]: null extends Row<T>[Name]
    ? never
    : T['columns'][Name] extends { Default: string }
      ? never
      : Name;
}[keyof T['columns']];

function column<Value>(ColumnType: ColumnType, Default?: string): Column<Value> {
  const filled = {
    ColumnType,
    nullable: false,
    ...(Default === undefined ? {} : { Default }),
  } as Column<Value>;
  filled.null = { ...filled, nullable: true } as Column<Value | null>;
  return filled;
}

export const bit = column<0 | 1>('bit');
export const int = column<number>('int');
export const decimal = column<number>('decimal');
export const text = column<string>('nvarchar');
/** 17 digits of local time, see base/dates.ts. A text, since that many digits do not fit a number. */
export const dateTime = column<string>('datetime');
/** What nobody else may read. Columns that begin with an underscore are not sent, but only secrets are left out of the backup too. */
export const secret: Column<string | null> = { ...text.null, isSecret: true };
/** Keys and tokens of the company: they lie encrypted, and `data.vault` opens them. */
export const sealed: Column<string | null> = { ...text.null, isSealed: true };
export const guid = column<string>('uniqueidentifier');

/** A column with a default for rows that leave it out. */
export const withDefault = <Value>(of: Column<Value>, Default: string): Column<Value> & { Default: string } =>
  column<Value>(of.ColumnType, Default) as Column<Value> & { Default: string };

type InLanguages<Prefix extends string, Value> = { [Name in `${Prefix}Lan${1 | 2 | 3 | 4}`]: Column<Value> };

/** A text in the four language columns: `...inLanguages('ItemDesc')`. */
export function inLanguages<Prefix extends string>(prefix: Prefix): InLanguages<Prefix, string | null> {
  return Object.fromEntries(LANGUAGES.map((n) => [`${prefix}Lan${n}`, text.null])) as InLanguages<
    Prefix,
    string | null
  >;
}

export function table<C extends Columns>(
  name: string,
  columns: C,
  key: readonly (keyof C & string)[] = [],
  { document = key, isEntered = document === key, among }: TableOptions<C> = {},
): Table<C> {
  return { name, columns, key, document, isEntered, among };
}

interface TableOptions<C extends Columns> extends Partial<Pick<Table, 'isEntered' | 'among'>> {
  document?: readonly (keyof C & string)[];
}

/** An index for the `indexes` of a subject: `export const indexes = [index(bfrdRoute, 'RouteDate', 'CustomerID')];` */
export const index = <C extends Columns>({ name }: Table<C>, ...columns: (keyof C & string)[]): string =>
  `CREATE INDEX IF NOT EXISTS ${name}_${columns.join('_')} ON ${name} (${columns.join(', ')})`;
