/** Technicians who were registered or changed here stand among those of the company as soon as they are saved, and after each download. */
import type { App } from '../../app.ts';
import { LANGUAGES } from '../../base/names.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import { bfruCustomerUser, type ChangedTechnician, type CustomerUser } from '../../data/tables/loyalty.ts';

const TECHNICIANS = sql<CustomerUser, [customerId: number]>`
  SELECT * FROM bfrdCustomerUser WHERE CustomerID = ? ORDER BY Id`;
/** Those who work for a customer. */
export const techniciansOf = (tx: Transaction, customerId: number) => tx.getData(TECHNICIANS, customerId);

const WAITING = sql<ChangedTechnician & { Id: number }>`
  SELECT * FROM bfruCustomerUser WHERE _IsUploaded IS NOT 1 AND ${isOwn()} ORDER BY Id`;
const COLUMNS = Object.keys(bfruCustomerUser.columns).filter((column) => column !== 'UserLoginPassword');
const NAMES = LANGUAGES.map((number) => `CustomerUserNameLan${number}`);

/** What they have collected stays with them. */
export async function putTechniciansBack(_: App, tx: Transaction): Promise<void> {
  for (const technician of await tx.getData(WAITING)) {
    const { Id, ReferenceUserID, UserID, UserNameLan1 } = technician;
    const values = [
      ...COLUMNS.map((column) => technician[column as keyof ChangedTechnician]),
      ...NAMES.map(() => UserNameLan1),
    ];
    const columns = [...COLUMNS, ...NAMES];
    const set = columns.map((column) => `${column} = ?`).join(', ');
    const changed = await tx.executeSql(
      `UPDATE bfrdCustomerUser SET ${set}
       WHERE ReferenceUserID = ? COLLATE NOCASE OR (coalesce(ReferenceUserID, '') = '' AND UserID = nullif(?, 0))`,
      [...values, ReferenceUserID, UserID],
    );
    // The company has yet to number him.
    if (changed === 0)
      await tx.executeSql(
        `INSERT INTO bfrdCustomerUser (${columns.join(', ')}, CustomerUserID) VALUES (${columns.map(() => '?').join(', ')}, ?)`,
        [...values, -Id],
      );
  }
}
