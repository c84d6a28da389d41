import type { Transaction } from '../data/database/types.ts';
import { sql } from '../data/sql.ts';

const WAITING_DOCUMENTS = sql<{ Waiting: number }>`
  SELECT (SELECT COUNT(*) FROM bfruInvoiceHeader WHERE _IsUploaded <> 1)
    + (SELECT COUNT(*) FROM bfruReturnHeader WHERE _IsUploaded <> 1)
    + (SELECT COUNT(*) FROM bfruReceiptHeader WHERE _IsUploaded <> 1)
    + (SELECT COUNT(*) FROM bfruSRHeader WHERE _IsUploaded <> 1) AS Waiting`;

/** Documents that the company does not have yet. */
export const waitingDocuments = async (tx: Transaction): Promise<number> =>
  (await tx.getRecord(WAITING_DOCUMENTS))?.Waiting ?? 0;
