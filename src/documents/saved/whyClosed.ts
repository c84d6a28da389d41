/** Why a saved request, adjustment, survey or shop check is not changed here any more: the company has it, or a colleague has made it. */
import type { App } from '../../app.ts';
import type { DocumentName } from '../../core/product/posting.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';

/** What the columns of their types and numbers begin with. */
const NAMES = [
  'SR',
  'StockAdjustmentRequest',
  'MSReport',
  'FixtureCheck',
  'FixtureRequest',
  'Pricing',
  'Shelving',
  'ReturnToVendor',
];
const SAVED = NAMES.map(
  (name) => `SELECT ${name}Type AS VouTypeID, ${name}Number AS VouNumber, _OwnerID FROM bfru${name}Header`,
).join(' UNION ALL ');
const OF_COLLEAGUE = sql<{ VouNumber: string }, [type: number, number: string]>`
  SELECT VouNumber FROM (${SAVED}) WHERE VouTypeID = ? AND VouNumber = ? AND NOT ${isOwn()} LIMIT 1`;

/** Whether it was made by one who had the device before. */
export const isOfColleague = async (tx: Transaction, { VouNumber, VouTypeID }: DocumentName) =>
  (await tx.getRecord(OF_COLLEAGUE, VouTypeID, VouNumber)) !== undefined;

/** The message for `refuse`, once it is known that it cannot be changed. */
export const whyClosed = async (
  { data }: App,
  name: DocumentName,
): Promise<[message: string, ...string[]]> =>
  (await data.transaction((tx) => isOfColleague(tx, name)))
    ? ['VoucherOfColleague', name.VouNumber]
    : ['VoucherIsUploaded'];
