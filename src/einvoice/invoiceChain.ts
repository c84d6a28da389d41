/**
 * Every e-invoice has a counter that rises by one, and carries the hash of the one before it: so the tax authority sees that none
 * is missing or was changed. Each certificate has a chain of its own, and each line of business. It is read in the transaction that
 * saves the next one; two can never have the same place in it.
 */
import type { App } from '../app.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import type { ZatcaVoucher } from '../data/tables/einvoice.ts';
import type { OwnerLOBCertificate } from '../data/tables/owner.ts';

/** What the next e-invoice of a chain has to say. */
export interface ChainLink {
  InvoiceCounter: number;
  /** The hash of the one before it. None in Jordan. */
  InvoiceHash: string | null;
}

/** The hash that stands before the first e-invoice: the authority has published it. */
const FIRST_HASH = 'NWZlY2ViNjZmZmM4NmYzOGQ5NTI3ODZjNmQ2OTZjNzljMmRiYzIzOWRkNGU5MWI0NjcyOWQ3M2EyN2ZiNTdlOQ==';

type Last = Pick<ZatcaVoucher, 'VoucherCounter' | 'VoucherHash' | 'VoucherNumber'>;

/** The last e-invoice of a line of business, by this certificate or, with -1, by any. */
const LAST = sql<Last, [lineOfBusiness: number, certificateId: number]>`
  SELECT VoucherCounter, VoucherHash, VoucherNumber FROM bfruZatcaVoucher
  WHERE COALESCE(VoucherLineOfBusinessID, -1) = ?1 AND (?2 = -1 OR CertificateID = ?2) AND VoucherCounter IS NOT NULL
  ORDER BY VoucherCounter DESC, Id DESC LIMIT 1`;

const OF_LINE = sql<OwnerLOBCertificate, [lineOfBusiness: number]>`
  SELECT * FROM bfrdOwnerLOBCertificate WHERE LOBID = ? ORDER BY CertificateID DESC LIMIT 1`;

/** What the company knows of the chain, and the certificate that signs now. */
export async function chainOf({ tolka }: App, tx: Transaction, lineOfBusiness: number | null) {
  const hasLine = lineOfBusiness !== null && lineOfBusiness !== -1;
  return hasLine ? tx.getRecord(OF_LINE, lineOfBusiness) : tolka.getOwner(tx);
}

export async function nextLink(app: App, tx: Transaction, lineOfBusiness: number | null): Promise<ChainLink> {
  const known = await chainOf(app, tx, lineOfBusiness);
  const counted = known?.ZatcaInvoiceCounter ?? 0;
  const ofAnyCertificate = isJordan(app);
  const certificate = ofAnyCertificate ? -1 : (known?.CertificateID ?? 0);
  const last = await tx.getRecord(LAST, lineOfBusiness ?? -1, certificate);
  const isWhole = ofAnyCertificate ? last?.VoucherNumber : last?.VoucherHash;
  if (last && isWhole && last.VoucherCounter! >= counted) {
    return { InvoiceCounter: last.VoucherCounter! + 1, InvoiceHash: last.VoucherHash };
  }
  if (counted) return { InvoiceCounter: counted + 1, InvoiceHash: known?.ZatcaInvoiceHash ?? null };
  return { InvoiceCounter: 1, InvoiceHash: ofAnyCertificate ? null : FIRST_HASH };
}

// Who numbers, signs and clears e-invoices -----------------------------------------------------------------------------

/** The values of `ZatcaIntegrationModeID`. */
const EInvoiceMode = { own: 1, gateway: 2, jordan: 3 } as const;

const modeOf = ({ tolka }: App): number => tolka.zatcaSetting?.ZatcaIntegrationModeID ?? EInvoiceMode.own;
export const isJordan = (app: App): boolean => modeOf(app) === EInvoiceMode.jordan;
export const isByGateway = (app: App): boolean => modeOf(app) === EInvoiceMode.gateway;
