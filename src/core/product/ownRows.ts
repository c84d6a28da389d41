/**
 * Records that are entered here and stand among those of the company, such as notes, tasks and working days. The definition of their table says
 * `among` which ones. There they take the place of those with the same key: when they are saved, and after each download until the company
 * knows them as they are.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import { tableByName, tables } from '../../data/tables/index.ts';
import type { Table } from '../../data/tables/table.ts';

const OWN = tables.filter(({ among }) => among);
/** The tables of the company that show them. */
export const WITH_OWN_ROWS: readonly string[] = OWN.map(({ among }) => among!.name);

/** After a download that has brought these tables of the company. */
export async function putOwnRowsBack(_: App, tx: Transaction, renewed: readonly string[]): Promise<void> {
  for (const own of OWN) if (renewed.includes(own.among!.name)) await putOwnRows(tx, own.name);
}

/** After rows of a table were saved. Most tables have no place among those of the company. */
export async function putOwnRows(tx: Transaction, tableName: string): Promise<void> {
  const own = tableByName(tableName);
  const known = own?.among;
  if (!known) return;
  const waiting = `${own.name} WHERE _IsUploaded IS NOT 1 AND ${isOwn()}`;
  const columns = Object.keys(known.columns);
  for (const key of [own.key, known.key]) {
    const names = key.filter((column) => columns.includes(column)).join(', ');
    if (names)
      await tx.executeSql(`DELETE FROM ${known.name} WHERE (${names}) IN (SELECT ${names} FROM ${waiting})`);
  }
  await tx.executeSql(
    `INSERT INTO ${known.name} (${columns.join(', ')}) SELECT ${columns.map((column) => numbered(known, column)).join(', ')} FROM ${waiting}`,
  );
}

/** What the company has yet to number has a number here that nothing else can have. */
const numbered = ({ key }: Table, column: string): string =>
  key.includes(column) ? `coalesce(${column}, -Id)` : column;
