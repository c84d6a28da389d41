/**
 * SQL is written as SQL, in the `queries.ts` of the folder that needs it, with every value bound:
 *
 *   const ROUTE_OF_DAY = sql<{ RouteID: number }, [day: number]>`SELECT RouteID FROM bfrdRoute WHERE RouteDate = ?`;
 *   export const routeOfDay = (tx: Transaction, day: number) => tx.getRecord(ROUTE_OF_DAY, day);
 *
 * Each statement is remembered, so that one test prepares all of them against the real schema.
 */
import { LANGUAGES } from '../base/names.ts';

export type SqlValue = string | number | null;

export interface Statement<Row = Record<string, SqlValue>, Params extends SqlValue[] = SqlValue[]> {
  readonly text: string;
  /** The types of a row and of the values to bind; never set. */
  readonly types?: (params: Params) => Row;
}

export const statements: Statement[] = [];

/** The names of a record as those of another: `namesAs('g.MSGroupDesc', 'Subject')` is "g.MSGroupDescLan1 AS SubjectLan1, …". */
export const namesAs = (columns: string, as: string): string =>
  LANGUAGES.map((n) => `${columns}Lan${n} AS ${as}Lan${n}`).join(', ');

/** The first name that a record has, for a text that is the same in all languages: `anyName('c.CustomerDesc')`. */
export const anyName = (columns: string): string =>
  `COALESCE(${LANGUAGES.map((n) => `NULLIF(${columns}Lan${n}, '')`).join(', ')})`;

/** How many of its smallest coins the company's money has, by its setting. SQLite reads it once for each query. */
const COINS = `(SELECT pow(10, coalesce(max(CAST(Value AS INTEGER)), 3)) FROM bfrdSetting
  WHERE SettingCode = 'MoneyRound' AND Value GLOB '[0-9]*')`;

/**
 * An amount as money, for queries: rounded as `utils.toMoney` does it, so that less than half of the smallest coin is nothing. The trace beyond
 * a half is what computers lose of amounts such as 1.005. SQLite's own `round` knows of no such loss, and takes twice as long.
 */
export const asMoney = (amount: string): string => `(floor((${amount}) * ${COINS} + 0.500001) / ${COINS})`;

export function sql<Row, Params extends SqlValue[] = []>(
  parts: TemplateStringsArray,
  ...inserted: string[]
): Statement<Row, Params> {
  // What is inserted is SQL that other statements share, such as a list of columns. Values are never inserted.
  const statement = { text: String.raw({ raw: parts }, ...inserted) };
  statements.push(statement as Statement);
  return statement;
}
