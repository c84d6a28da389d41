import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';

const DAYS = sql<{ InvoiceDate: string }>`
  SELECT substr(InvoiceDate, 1, 8) AS InvoiceDate FROM bfruInvoiceHeader
    WHERE InvoiceStatusID = 'A' AND ${isOwn()}
  UNION SELECT substr(ReturnDate, 1, 8) FROM bfruReturnHeader
    WHERE ReturnStatusID = 'A' AND ${isOwn()}`;

/** The days (yyyyMMdd) on which the salesman has sold here or taken something back. */
export const getInvoiceAndReturnDates = async (tx: Transaction): Promise<string[]> =>
  (await tx.getData(DAYS)).map(({ InvoiceDate }) => InvoiceDate);
