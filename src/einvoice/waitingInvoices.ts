/** The e-invoices that the tax authority has not taken: those that wait to be sent, and those that it has rejected without anybody having heard. */
import type { App } from '../app.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import { isOwn } from '../data/sync/upload/queries.ts';
import type { ZatcaVoucher } from '../data/tables/einvoice.ts';
import { clearsAll } from './eInvoiceStart.ts';
import { isByGateway, lineOf } from './invoiceChain.ts';

/** The values of `ZatcaStatusID` that wait: one can be sent, the other one has to be completed first. */
export const WAITING = `IsCompleted IS NOT 1 AND ZatcaStatusID IN (1, 5) AND ${isOwn('v.')}`;

/** Rejections from which nothing has followed: the app was killed before the user had heard of them, or they came after an upload. */
export const UNHEARD = `_IsUnheard = 1 AND IsCompleted IS NOT 1 AND ${isOwn('v.')}`;

/** An e-invoice on the list of a run, as it was then. */
export type Listed = Pick<ZatcaVoucher, 'VoucherGuid' | 'VoucherNumber' | 'VoucherType' | 'LastUpdateDate'>;

/**
 * Those that wait, of a line of business or of all. Tax invoices are among them and, where everybody's are cleared at once, simplified ones.
 * A gateway that signs has had those once that have a QR code.
 */
const QUEUE = sql<
  Listed,
  [lineOfBusiness: number, isOfAll: number, isByGateway: number, isSimplifiedToo: number]
>`
  SELECT VoucherGuid, VoucherNumber, VoucherType, LastUpdateDate FROM bfruZatcaVoucher v
  WHERE ${WAITING} AND (?2 = 1 OR coalesce(VoucherLineOfBusinessID, -1) = ?1)
    AND (coalesce(ZatcaVoucherTypeID, 1) = 1 OR CASE ?3 WHEN 1 THEN coalesce(VoucherQrCode, '') = '' ELSE ?4 = 1 END)
  ORDER BY VoucherCounter, VoucherLineOfBusinessID, Id`;

export interface QueueRequest {
  /** Those of a line of business; without one, those that belong to none. */
  LOBID?: number | null;
  /** Or all. */
  isResendAllPendingInvoice?: boolean;
}

export const readQueue = (
  app: App,
  tx: Transaction,
  { isResendAllPendingInvoice, LOBID }: QueueRequest,
): Promise<Listed[]> =>
  tx.getData(
    QUEUE,
    lineOf(LOBID) ?? -1,
    isResendAllPendingInvoice ? 1 : 0,
    isByGateway(app) ? 1 : 0,
    clearsAll(app) ? 1 : 0,
  );

const COUNT_UNHEARD = sql<{
  count: number;
}>`SELECT COUNT(*) AS count FROM bfruZatcaVoucher v WHERE ${UNHEARD}`;

/** How many of the user's e-invoices are not cleared. */
export interface Uncleared {
  waiting: number;
  /** Of these he has not heard. */
  rejected: number;
}

export async function countUncleared(app: App, tx: Transaction): Promise<Uncleared> {
  const waiting = await readQueue(app, tx, { isResendAllPendingInvoice: true });
  return { waiting: waiting.length, rejected: (await tx.getRecord(COUNT_UNHEARD))!.count };
}
