import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';

interface NoteCounts {
  invoiceDNCount: number;
  returnDNCount: number;
}

const NOTES = sql<NoteCounts>`
  SELECT
    (SELECT count(*) FROM bfruInvoiceHeader WHERE IsDeliveryNote = 1 AND _IsUploaded <> 1 AND InvoiceStatusID <> 'C'
      AND ${isOwn()}) AS invoiceDNCount,
    (SELECT count(*) FROM bfruReturnHeader WHERE IsDeliveryNote = 1 AND _IsUploaded <> 1 AND ReturnStatusID <> 'C'
      AND ${isOwn()}) AS returnDNCount`;
const IS_STOCK_TAKEN = sql<{ IsTaken: 0 | 1 }, [since: string]>`
  SELECT EXISTS (SELECT 1 FROM bfruHHUserLog WHERE HHActionID = 65 AND HHLogDate > ? AND ${isOwn()}) AS IsTaken`;

/** Delivery notes that the company does not know yet. */
export const notUploadedNotes = async (tx: Transaction): Promise<NoteCounts> => (await tx.getRecord(NOTES))!;

export const isStockTaken = async (tx: Transaction, since: string): Promise<boolean> =>
  (await tx.getRecord(IS_STOCK_TAKEN, since))?.IsTaken === 1;
