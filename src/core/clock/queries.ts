/** What the company's clock changes in the data when it goes back. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { customerStamps } from '../../data/tables/customerStamps.ts';

const LAST_UPLOADED = sql<{ Last: string | null }>`
  SELECT MAX(HHLogDate) AS Last FROM bfruHHUserLog WHERE _IsUploaded = 1`;

/** The newest step of the work on this device that the company has, as 17 digits. */
export const lastUploadedStep = async (tx: Transaction): Promise<string | null | undefined> =>
  (await tx.getRecord(LAST_UPLOADED))?.Last;

/** Steps that the company has are its history: only what it has not confirmed goes out with another time. */
const CORRECT_LOG = sql<never, [now: string]>`
  UPDATE bfruHHUserLog SET HHLogDate = ?1, _IsUploaded = 0 WHERE HHLogDate > ?1 AND _IsUploaded <> 1`;

const STAMPS = Object.keys(customerStamps);
const CORRECT_STAMPS = sql<never, [now: string]>`
  UPDATE bfrdCustomer SET ${STAMPS.map((stamp) => `${stamp} = MIN(${stamp}, ?1)`).join(', ')}
  WHERE ${STAMPS.map((stamp) => `${stamp} > ?1`).join(' OR ')}`;

/**
 * What was noted in a time that did not happen takes the present one: else the log of the day would lose its order, and
 * work at the visited customer would seem to lie before his visit.
 */
export async function correctFuture(tx: Transaction, now: string): Promise<void> {
  await tx.executeSql(CORRECT_LOG.text, [now]);
  await tx.executeSql(CORRECT_STAMPS.text, [now]);
}
