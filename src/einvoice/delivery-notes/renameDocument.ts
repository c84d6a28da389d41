/**
 * A document gets another name. What else names it on the device names it anew in the same commit: its lines, receipts for it, the return
 * beside it, promotions and points that it has given, postings. Where a document is named, the definitions of the tables tell.
 *
 * The company has renamed its own rows by then. So those that it has do not go out again.
 */
import type { DocumentName } from '../../core/product/posting.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { type SqlValue, sql } from '../../data/sql.ts';
import { bfruHHUserLog } from '../../data/tables/activityLog.ts';
import { tables } from '../../data/tables/index.ts';
import { sysPosting } from '../../data/tables/postings.ts';
import { typeBeside } from '../../data/tables/table.ts';

/** The log tells what was done, under the names of then. A step of its own says how this one is called since. */
const places = tables
  .filter((table) => table !== bfruHHUserLog)
  .flatMap(({ columns, name }) =>
    Object.keys(columns).flatMap((number) => {
      const type = typeBeside(number, columns);
      return type ? [{ table: name, type, number, isList: columns[type]!.nullable }] : [];
    }),
  );

export async function renameDocument(tx: Transaction, from: DocumentName, to: DocumentName): Promise<void> {
  const names = [to.VouTypeID, to.VouNumber, from.VouTypeID, from.VouNumber];
  for (const { isList, number, table, type } of places) {
    await tx.executeSql(
      `UPDATE ${table} SET ${type} = ?1, ${number} = ?2 WHERE ${type} = ?3 AND ${number} = ?4`,
      names,
    );
    // Several documents are named by their numbers alone, as a list.
    if (isList)
      await tx.executeSql(
        `UPDATE ${table} SET ${number} = trim(replace(',' || ${number} || ',', ',' || ?2 || ',', ',' || ?1 || ','), ',')
         WHERE ${type} IS NULL AND instr(',' || ${number} || ',', ',' || ?2 || ',') > 0`,
        [to.VouNumber, from.VouNumber],
      );
  }
  await renameWithin(tx, from, to);
}

// What is written as JSON --------------------------------------------------------------------------------------------

const written = (table: string, ...columns: string[]) => ({
  columns,
  naming: sql<{ Id: number } & Record<string, string | null>, [text: string]>`
    SELECT Id, ${columns.join(', ')} FROM ${table}
    WHERE ${columns.map((column) => `instr(coalesce(${column}, ''), ?1) > 0`).join(' OR ')}`,
  change: `UPDATE ${table} SET ${columns.map((column) => `${column} = ?`).join(', ')} WHERE Id = ?`,
});

/** What documents have changed in records of the company, and rows that were deleted here, of which the company still has to hear. */
const WRITTEN = [
  written(sysPosting.name, 'RecordKey', 'Record', 'BuildsOn'),
  written('DeletedRow', 'Content'),
];

async function renameWithin(tx: Transaction, from: DocumentName, to: DocumentName): Promise<void> {
  for (const { change, columns, naming } of WRITTEN) {
    const rows = await tx.getData(naming, JSON.stringify(from.VouNumber));
    const renamed = rows.map(({ Id, ...row }) => [
      ...columns.map(
        (column) => row[column] && JSON.stringify(withNewName(JSON.parse(row[column]), from, to)),
      ),
      Id,
    ]);
    await tx.executeEach(change, renamed as SqlValue[][]);
  }
}

/** The columns keep their order: by it their text names a record. */
function withNewName(value: unknown, from: DocumentName, to: DocumentName): unknown {
  if (Array.isArray(value)) return value.map((one) => withNewName(one, from, to));
  if (typeof value !== 'object' || value === null) return value;
  const record = { ...value } as Record<string, unknown>;
  for (const number of Object.keys(record)) {
    const type = typeBeside(number, record);
    if (type && record[number] === from.VouNumber && record[type] === from.VouTypeID)
      Object.assign(record, { [type]: to.VouTypeID, [number]: to.VouNumber });
  }
  return record;
}
