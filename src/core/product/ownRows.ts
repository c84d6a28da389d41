/**
 * What was entered here and is shown among the records of the company, such as working days and tasks: the rows that it does not know as they are
 * take the place of those with the same key. Called by the save, and after a download by `waitingWork.ts`.
 */
import type { Transaction } from '../../data/database/Transaction.ts';
import { ownerOfData } from '../../data/sync/upload/deviceRows.ts';
import type { Table } from '../../data/tables/table.ts';

export async function putOwnRows(tx: Transaction, own: Table, known: Table): Promise<void> {
  const ownerId = await ownerOfData(tx);
  const [key] = own.key;
  const columns = Object.keys(known.columns).join(', ');
  // An earlier owner of the device may have left work that waits for its upload.
  const waiting = `${own.name} WHERE _IsUploaded IS NOT 1 AND coalesce(_OwnerID, ?1) = ?1`;
  await tx.executeSql(`DELETE FROM ${known.name} WHERE ${key} IN (SELECT ${key} FROM ${waiting})`, [ownerId]);
  await tx.executeSql(`INSERT INTO ${known.name} (${columns}) SELECT ${columns} FROM ${waiting}`, [ownerId]);
}
