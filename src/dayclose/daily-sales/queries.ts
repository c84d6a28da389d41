import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { ownerOfData } from '../../data/sync/upload/deviceRows.ts';

const DAYS = sql<{ InvoiceDate: string }, [ownerId: number]>`
  SELECT substr(InvoiceDate, 1, 8) AS InvoiceDate FROM bfruInvoiceHeader
    WHERE InvoiceStatusID = 'A' AND coalesce(_OwnerID, ?1) = ?1
  UNION SELECT substr(ReturnDate, 1, 8) FROM bfruReturnHeader
    WHERE ReturnStatusID = 'A' AND coalesce(_OwnerID, ?1) = ?1`;

/** The days (yyyyMMdd) on which the salesman has sold here or taken something back. */
export const getInvoiceAndReturnDates = async (tx: Transaction): Promise<string[]> =>
  (await tx.getData(DAYS, await ownerOfData(tx))).map(({ InvoiceDate }) => InvoiceDate);
