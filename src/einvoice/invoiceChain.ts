/**
 * Every e-invoice has a counter that rises by one, and carries the hash of the one before it: so the tax authority sees that none
 * is missing or was changed. Each salesman has a chain of his own, and each of his lines of business. It is read in the transaction
 * that saves the next one; two can never have the same place in it.
 *
 * The device keeps a mark of the last one that it has made. No download lowers it, and it outlasts the records, of which old ones go, and
 * the certificate, which is renewed. What others have made for him since, the company's data tell, and whether he was registered anew: then
 * a new chain has begun.
 */
import type { App } from '../app.ts';
import { OWNER } from '../core/product/queries.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import { ownerOfData } from '../data/sync/upload/deviceRows.ts';
import { isOwn } from '../data/sync/upload/queries.ts';
import type { ZatcaVoucher } from '../data/tables/einvoice.ts';
import type { Owner, OwnerLOBCertificate } from '../data/tables/owner.ts';

/** What the next e-invoice of a chain has to say. */
export interface ChainLink {
  InvoiceCounter: number;
  /** The hash of the one before it. None in Jordan. */
  InvoiceHash: string | null;
}

/** The hash that stands before the first e-invoice: the authority has published it. */
const FIRST_HASH = 'NWZlY2ViNjZmZmM4NmYzOGQ5NTI3ODZjNmQ2OTZjNzljMmRiYzIzOWRkNGU5MWI0NjcyOWQ3M2EyN2ZiNTdlOQ==';

/** The last e-invoice of a line of business that has a hash, by this certificate or, with -1, by any, with or without one. */
const LAST = sql<
  Pick<ZatcaVoucher, 'VoucherCounter' | 'VoucherHash'>,
  [lineOfBusiness: number, certificateId: number]
>`
  SELECT VoucherCounter, VoucherHash FROM bfruZatcaVoucher z
  WHERE COALESCE(VoucherLineOfBusinessID, -1) = ?1 AND (?2 = -1 OR (CertificateID = ?2 AND VoucherHash <> ''))
    AND VoucherCounter IS NOT NULL AND ${isOwn('z.')}
  ORDER BY VoucherCounter DESC, Id DESC LIMIT 1`;

const OF_LINE = sql<OwnerLOBCertificate, [lineOfBusiness: number]>`
  SELECT * FROM bfrdOwnerLOBCertificate WHERE LOBID = ? ORDER BY CertificateID DESC LIMIT 1`;

/** A voucher without a line of business may say so by -1. */
export const lineOf = (LOBID: number | null | undefined): number | null =>
  LOBID && LOBID !== -1 ? LOBID : null;

/** What the company knows of the chain, and the certificate that signs now: his whose data are in use. */
export async function chainOf(tx: Transaction, LOBID: number | null) {
  const line = lineOf(LOBID);
  return line === null ? tx.getRecord(OWNER, await ownerOfData(tx)) : tx.getRecord(OF_LINE, line);
}

export async function nextLink(app: App, tx: Transaction, LOBID: number | null): Promise<ChainLink> {
  const known = await chainOf(tx, LOBID);
  const certificate = isJordan(app) ? -1 : (known?.CertificateID ?? 0);
  const last = await tx.getRecord(LAST, lineOf(LOBID) ?? -1, certificate);
  const mark = marksIn(tx)[await nameOf(tx, LOBID)];
  const ends: (ChainLink | undefined)[] = [
    mark && (await isOfChain(tx, mark, certificate, known)) ? mark : undefined,
    last && { InvoiceCounter: last.VoucherCounter!, InvoiceHash: last.VoucherHash },
    { InvoiceCounter: known?.ZatcaInvoiceCounter ?? 0, InvoiceHash: known?.ZatcaInvoiceHash ?? null },
  ];
  let end: ChainLink = { InvoiceCounter: 0, InvoiceHash: isJordan(app) ? null : FIRST_HASH };
  // Of two that are equally far the device's own holds.
  for (const one of ends) if (one && one.InvoiceCounter > end.InvoiceCounter) end = one;
  return { InvoiceCounter: end.InvoiceCounter + 1, InvoiceHash: end.InvoiceHash };
}

/** Takes the places of e-invoices that begin with this link. False, with nothing changed, when it is no longer the next one. */
export async function takeLinks(
  app: App,
  tx: Transaction,
  { CertificateID, link, LOBID }: { CertificateID: number | null; link: ChainLink; LOBID: number | null },
  /** The counter and the hash of the last of them. */
  end: ChainLink,
): Promise<boolean> {
  // The gateway numbers them by itself.
  if (isByGateway(app)) return true;
  const next = await nextLink(app, tx, LOBID);
  const signs = (await chainOf(tx, LOBID))?.CertificateID ?? null;
  if (next.InvoiceCounter !== link.InvoiceCounter || next.InvoiceHash !== link.InvoiceHash) return false;
  // Another certificate may begin where the last one did.
  if (signs !== CertificateID) return false;
  await setMark(tx, LOBID, { ...end, CertificateID });
  return true;
}

// The device's mark ----------------------------------------------------------------------------------------------------

const MARKS = 'EInvoiceChains';

/** The last e-invoice, and the certificate that goes on from there. */
interface Mark extends ChainLink {
  CertificateID?: number | null;
}

const marksIn = (tx: Transaction): Record<string, Mark> => JSON.parse(tx.getSetting(MARKS) ?? '{}');
/** The device may go to another salesman and come back. */
const nameOf = async (tx: Transaction, LOBID: number | null): Promise<string> =>
  `${await ownerOfData(tx)} ${lineOf(LOBID) ?? ''}`;

async function setMark(tx: Transaction, LOBID: number | null, end: Mark | undefined): Promise<void> {
  tx.setSetting(MARKS, JSON.stringify({ ...marksIn(tx), [await nameOf(tx, LOBID)]: end }));
}

const SIGNED = sql<{ Id: number }, [certificateId: number | null, counter: number, hash: string]>`
  SELECT Id FROM bfruZatcaVoucher WHERE CertificateID = ? AND VoucherCounter = ? AND VoucherHash = ? LIMIT 1`;

/**
 * Whether the certificate that signs now goes on from the mark. One that has come by a download is new with a new chain, or was renewed
 * elsewhere: then the last e-invoice that the company knows of its chain was signed by the one before.
 */
async function isOfChain(
  tx: Transaction,
  { CertificateID }: Mark,
  certificate: number,
  known: Partial<Pick<Owner, 'ZatcaInvoiceCounter' | 'ZatcaInvoiceHash'>> | undefined,
): Promise<boolean> {
  if (certificate === -1 || CertificateID === undefined || CertificateID === certificate) return true;
  const { ZatcaInvoiceCounter: counter, ZatcaInvoiceHash: hash } = known ?? {};
  return Boolean(counter && hash && (await tx.getRecord(SIGNED, CertificateID, counter, hash)));
}

/** A newly registered device begins a new chain. Called in the transaction that stores its certificate. */
export const restartChain = (tx: Transaction, LOBID: number | null): Promise<void> =>
  setMark(tx, LOBID, undefined);

/** A renewed certificate goes on with the chain. Called before it is stored, while the records of the old one still tell. */
export async function carryChain(
  app: App,
  tx: Transaction,
  LOBID: number | null,
  CertificateID: number,
): Promise<void> {
  const { InvoiceCounter, InvoiceHash } = await nextLink(app, tx, LOBID);
  if (InvoiceCounter > 1)
    await setMark(tx, LOBID, { InvoiceCounter: InvoiceCounter - 1, InvoiceHash, CertificateID });
}

// Who numbers, signs and clears e-invoices -----------------------------------------------------------------------------

/** The values of `ZatcaIntegrationModeID`. */
const EInvoiceMode = { own: 1, gateway: 2, jordan: 3 } as const;

const modeOf = ({ tolka }: App): number => tolka.zatcaSetting?.ZatcaIntegrationModeID ?? EInvoiceMode.own;
export const isJordan = (app: App): boolean => modeOf(app) === EInvoiceMode.jordan;
export const isByGateway = (app: App): boolean => modeOf(app) === EInvoiceMode.gateway;
/** Whether the device signs by itself, which takes a certificate. */
export const isSignedHere = (app: App): boolean => !isByGateway(app) && !isJordan(app);
