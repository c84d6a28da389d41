/**
 * Some e-invoices begin with a record alone: the company has made the invoice of a delivery note, and knows what it says. Here it gets its
 * place in the chain, its document and its signature, and waits to be sent like any other.
 */
import type { App } from '../app.ts';
import { exact } from '../core/utils/numbers.ts';
import { sql } from '../data/sql.ts';
import { keyOfEInvoice, type ZatcaVoucher } from '../data/tables/einvoice.ts';
import { findAsked } from './delivery-notes/askedNotes.ts';
import {
  amountsOf,
  type EInvoiceHeader,
  type EInvoiceLine,
  type EInvoiceSet,
  type TaxEntry,
  toAmount,
} from './eInvoiceSet.ts';
import { readPlace } from './eInvoiceStart.ts';
import { takeLinks } from './invoiceChain.ts';
import { makeSets } from './makeInvoices.ts';
import { makeDocument } from './taxDocument.ts';
import { ClearanceStatus } from './taxGateways.ts';

/** A voucher as the company tells it: its header, its lines, and what stands beside its QR code. */
export interface ServerVoucher {
  data?: EInvoiceHeader[];
  data1?: ServerLine[];
  data2?: Record<string, unknown>[];
}

interface ServerLine extends Omit<EInvoiceLine, 'ItemTaxes'> {
  /** A JSON list. */
  ItemTaxes: string | null;
  ItemBonusTotalQty?: number | null;
}

const PRESENT = sql<ZatcaVoucher, [type: number, number: string, guid: string | null]>`
  SELECT * FROM bfruZatcaVoucher WHERE VoucherType = ? AND VoucherNumber = ? AND VoucherGuid IS ?`;

/**
 * The completed record; nothing when it has to wait. Whoever has the company's answer already gives it along. The queue and the screen of the
 * delivery notes may do it at once: the second takes no place in the chain.
 */
export async function completeInvoice(
  app: App,
  record: ZatcaVoucher,
  known?: ServerVoucher,
): Promise<ZatcaVoucher | undefined> {
  const { CustomerID } = record;
  const set = setOf(app, known ?? (await fetchVoucher(app, record)));
  // What tells of another one is no answer.
  if (set?.InvoiceHeader[0].InvoiceNumber !== record.VoucherNumber) return undefined;
  const { LOBID } = set.InvoiceHeader[0];
  for (;;) {
    const place = await app.data.transaction((tx) => readPlace(app, tx, { CustomerID, LOBID }));
    const made = await makeSets(app, place, [set], makeDocument);
    const [eInvoice] = made.ok ? made.eInvoices : [];
    if (!eInvoice) return undefined;
    const dt = {
      VoucherXml: eInvoice.VoucherXml,
      PreVoucherXml: record.PreVoucherXml || eInvoice.PreVoucherXml,
      VoucherHash: eInvoice.VoucherHash,
      VoucherCounter: eInvoice.VoucherCounter,
      VoucherQrCode: eInvoice.VoucherQrCode,
      VoucherPrintData: eInvoice.VoucherPrintData,
      VoucherLineOfBusinessID: eInvoice.VoucherLineOfBusinessID,
      CertificateID: eInvoice.CertificateID,
      ZatcaVoucherTypeID: record.ZatcaVoucherTypeID ?? eInvoice.ZatcaVoucherTypeID,
      ZatcaStatusID: eInvoice.ZatcaStatusID,
    };
    const kept = await app.data.transaction(async (tx) => {
      const { VoucherGuid, VoucherNumber, VoucherType } = record;
      const present = await tx.getRecord(PRESENT, VoucherType, VoucherNumber, VoucherGuid);
      if (present && present.ZatcaStatusID !== ClearanceStatus.incomplete) return present;
      const end = { InvoiceCounter: dt.VoucherCounter!, InvoiceHash: dt.VoucherHash };
      if (!(await takeLinks(app, tx, place, end))) return undefined;
      await tx.updateData({ bfruZatcaVoucher: [{ pk: keyOfEInvoice(record), dt }] });
      await findAsked(app, tx, record);
      return { ...record, ...dt };
    });
    if (kept) return kept;
  }
}

async function fetchVoucher(
  { sync }: App,
  { VoucherNumber }: ZatcaVoucher,
): Promise<ServerVoucher | undefined> {
  const fields = { CustomerID: 0, DeliveryNoteNumber: VoucherNumber, LOBID: -1, UseLOB: 0, VoucherNumber };
  const asked = await sync.request<ServerVoucher>('GetDeliveryNoteDetails', fields, {
    silent: true,
    standard: ['dbVersion', 'CompanyID', 'OwnerID'],
  });
  return asked.ok ? asked.reply : undefined;
}

/** Cash, credit and free invoices; whatever else there is gives money back. */
const INVOICES: readonly number[] = [4, 5, 9];
export const RETURNS: readonly number[] = [10, 80];

/** The data set of a voucher that the company has told. */
export function setOf(app: App, { data, data1 = [], data2 }: ServerVoucher = {}): EInvoiceSet | undefined {
  const [header] = data ?? [];
  const [code = {}] = data2 ?? [];
  const type = Number(header?.InvoiceType);
  const isInvoice = INVOICES.includes(type);
  if (!header || !(isInvoice || RETURNS.includes(type))) return undefined;
  const InvoiceDetail = data1.map(({ ItemBonusTotalQty, ItemTaxes, ...line }) => {
    // The price may be that of a carton, while free goods are counted in pieces.
    const free = toAmount(app, ((ItemBonusTotalQty ?? 0) * line.ItemPrice) / (line.BaseItemQuantity || 1));
    return {
      ...line,
      // Free goods are discounted by all of their price.
      ItemTotalDiscountAmount: exact(line.ItemTotalDiscountAmount + free),
      ItemTaxes: JSON.parse(ItemTaxes || '[]') as TaxEntry[],
    };
  });
  return {
    InvoiceHeader: [{ ...header, ...(isInvoice && amountsOf(InvoiceDetail)) }],
    InvoiceDetail,
    EInvoiceQRCode: [{ ...code, ...(isInvoice && { CompanyTaxNumber: code.CompanyVatNumber }) }],
  };
}
