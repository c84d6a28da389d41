/**
 * Invoices, those whose goods cost nothing, and their delivery notes: the same data on four papers. A return reads the invoice of its own
 * voucher with `readInvoice`.
 */
import { toTolkaDate } from '../../base/dates.ts';
import { namesAs, sql } from '../../data/sql.ts';
import { isNewestEInvoice } from '../../data/tables/einvoice.ts';
import { completeHeader, currencies } from '../headers.ts';
import { type HeldDocument, heldAs, heldDebt, heldHeader, heldLines } from '../heldDocuments.ts';
import {
  datedBatch,
  inSellingUnit,
  ofBatch,
  type PrintedLine,
  printedLine,
  type StoredBatch,
  type StoredLine,
  storedLines,
  totalUnitText,
  withBonusLines,
  withBonusValue,
} from '../lines.ts';
import type { PrintData, PrintRow } from '../printData.ts';
import { type PaperReader, printedDocument } from '../printedDocument.ts';
import { qrRecord } from '../qrRecord.ts';
import { heldReceipts, readReceiptsOf } from '../receipts.ts';
import { printSlip } from './paymentSlip.ts';

interface Header extends PrintRow {
  CustomerID: number;
  LOBID: number | null;
  OrderDate: string | null;
}

type Key = [type: number, number: string];

const HEADER = sql<Header, Key>`
  SELECT h.InvoiceType AS InvoiceTypeID, h.InvoiceNumber, h.InvoiceDate, h.InvoiceBarcode, h.InvoiceNote, h.InvoiceRefNumber,
    h.CustomerID, h.POSCustomerID, h.LineOfBusinessID AS LOBID, h.HHLogJourneyNo, h.HHLogVisitNo, h.IsDeliveryNote,
    h.DigitalSignature, h.DigitalSignatureCode,

    h.InvoiceQtyPriceVal AS InvoiceTotalValueWithoutBonus,
    h.InvoiceTotalDiscountVal AS InvoiceTotalDiscount, h.InvoiceCashDiscountVal AS InvoiceCashDiscount,
    h.InvoiceTotalDiscountVal - h.InvoiceCashDiscountVal AS InvoiceNonCashDiscount,
    h.InvoiceExtraChargeVal, h.InvoiceTaxExciseItemVal, h.InvoiceTaxExciseBonusVal, h.InvoiceTaxExciseBonusActualVal,
    h.InvoiceTaxExciseTotalVal, h.InvoiceStampVal, h.InvoiceTaxVal AS InvoiceTotalTax, h.InvoiceTotalVal AS InvoiceNetValue,

    h.OrderNumber, o.OrderDate, ${namesAs('o.OrderOwnerDesc', 'OrderOwnerDesc')},
    z.VoucherQrCode, z.ZatcaVoucherTypeID AS BusinessTypeID
  FROM bfruInvoiceHeader h
  LEFT JOIN bfrdDeliveryHeader o ON o.OrderType = h.OrderType AND o.OrderNumber = h.OrderNumber
  LEFT JOIN bfruZatcaVoucher z ON z.VoucherType = h.InvoiceType AND z.VoucherNumber = h.InvoiceNumber
    AND ${isNewestEInvoice('z')}
  WHERE h.InvoiceType = ? AND h.InvoiceNumber = ?`;

/** What was taken in several states is one line. */
const LINES = storedLines('Invoice', 'bfruInvoiceDetail', { each: 'd.ItemID' });

const BATCH_LINES = storedLines<StoredBatch>('Invoice', 'bfruInvoiceBatchDetail', {
  each: 'd.Id',
  ...ofBatch,
});
const BATCHES = storedLines<StoredBatch>('Invoice', 'bfruInvoiceBatchDetail', {
  each: 'd.ItemID, d.BatchID',
  ...ofBatch,
});

/** The rows that an invoice consists of, wherever they lie. */
interface Rows {
  stored: Header | undefined;
  lines: StoredLine[];
  batches: (StoredLine & StoredBatch)[];
  batchLines: (StoredLine & StoredBatch)[];
}

/** All lists are empty where there is no such invoice. */
export async function readInvoice(reader: PaperReader, type: number, number: string) {
  const { tx } = reader;
  const stored = await tx.getRecord(HEADER, type, number);
  const customerId = stored?.CustomerID ?? 0;
  return printInvoice(reader, {
    stored,
    lines: await tx.getData(LINES, customerId, type, number),
    batches: await tx.getData(BATCHES, customerId, type, number),
    batchLines: await tx.getData(BATCH_LINES, customerId, type, number),
  });
}

export function readHeldInvoice(reader: PaperReader, { data, data1, data2, data3, data7 }: HeldDocument) {
  const header = heldHeader(data) as Header | undefined;
  return printInvoice(reader, {
    stored: header && { ...header, CurrentOutstandingInvoices: heldDebt(data7) },
    lines: heldLines(data1),
    batches: heldLines(data2),
    batchLines: heldLines(data3),
  });
}

async function printInvoice(reader: PaperReader, { stored, lines, ...rows }: Rows) {
  const { app, held, tx } = reader;
  const money = await currencies(app, tx);
  const [batches, batchLines] = [rows.batches.map(datedBatch), rows.batchLines.map(datedBatch)];
  const complete = (line: StoredLine) => invoiceLine(printedLine(app, line));
  const InvoiceDetail = lines.map(complete);
  const header = stored && {
    ...withBonusValue(app, 'Invoice', await completeHeader(reader, 'Invoice', stored), InvoiceDetail),
    OrderDate: toTolkaDate(stored.OrderDate) ?? null,
    InvoiceTotalQtyStr: totalUnitText(app, InvoiceDetail, 'ItemTotalQty'),
  };
  return {
    InvoiceHeader: header ? [header] : [],
    EInvoiceQRCode: header ? [qrRecord(app, held ? { ...header, ...stored } : header, 'Invoice')] : [],
    InvoiceDetail: InvoiceDetail.map((line) => ({ ...line, ...money })),
    InvoiceDetailWithBonusLine: withBonusLines(app, lines).map((line) => ({
      ...inSellingUnit(invoiceLine(line)),
      ...money,
    })),
    ItemBatches: batches.map(complete),
    InvoiceBatchDetail: batchLines.map(complete),
    InvoiceBatchDetailWithBonusLine: withBonusLines(app, batchLines).map(invoiceLine),
  };
}

/** Layouts of invoices know the taxes of a line by a second name each. */
const invoiceLine = (line: PrintedLine) => ({
  ...line,
  InvoiceItemTaxExciseItemVal: line.ItemTaxExciseItemVal,
  InvoiceItemTaxExciseBonusVal: line.ItemTaxExciseBonusVal,
  InvoiceItemTaxExciseBonusActualVal: line.ItemTaxExciseBonusActualVal,
  InvoiceItemTaxExciseTotalVal: line.ItemTaxExciseTotalVal,
  InvoiceItemTaxBonusVal: line.ItemTaxBonusVal,
  InvoiceItemStampVal: line.ItemStampVal,
});

// The papers ----------------------------------------------------------------------------------------------------------

export type HasCode = (header: PrintRow) => boolean;

/** With the receipt. The QR code is left out of drafts, and of what is no invoice to the tax authority. */
async function readPaper(reader: PaperReader, hasCode: HasCode) {
  const { held, isDraft, VoucherNumber, VoucherType } = reader;
  const invoice = held
    ? await readHeldInvoice(reader, held)
    : await readInvoice(reader, VoucherType, VoucherNumber);
  const [header] = invoice.InvoiceHeader;
  const isCoded = header && hasCode(header) && !isDraft;
  return {
    ...invoice,
    EInvoiceQRCode: invoice.EInvoiceQRCode.map((code) => (isCoded ? code : { ...code, QRCodeData: '' })),
    ...(await (held ? heldReceipts(reader, held) : readReceiptsOf(reader, VoucherType, VoucherNumber))),
  };
}

/** These layouts know fewer lists, and two of them by other names. Whoever gets the goods is named by his account, also at a counter. */
async function readFree(reader: PaperReader, hasCode: HasCode): Promise<PrintData> {
  const { InvoiceDetail, InvoiceHeader, ...data } = await readPaper({ ...reader, endCustomers: [] }, hasCode);
  const { EInvoiceQRCode, ReceiptDetail, ReceiptHeader, ReceiptInvoice } = data;
  const receipt = { ReceiptHeader, ReceiptDetail, ReceiptInvoice };
  return { tblHeader: InvoiceHeader, tblDetail: InvoiceDetail, EInvoiceQRCode, ...receipt };
}

/** What one part of the company sells to another is no invoice to the tax authority. */
const INTERNAL = 3;
export const isSale: HasCode = ({ SalesDirectionID }) => SalesDirectionID !== INTERNAL;

const invoice = {
  codes: ['CASHINV', 'CREDITINV'],
  needs: ['InvoiceHeader', 'InvoiceDetail'],
  held: heldAs('Invoice'),
  lineOfBusiness: 'InvoiceHeader',
  isDirect: true,
  isCounted: true,
} as const;

const freeInvoice = {
  codes: ['FREEINV'],
  needs: ['tblHeader', 'tblDetail'],
  held: heldAs('Invoice'),
  lineOfBusiness: 'ReceiptHeader',
  isDirect: true,
  isCounted: true,
} as const;

const logged = {
  value: 'InvoiceNetValue',
  type: 'InvoiceTypeID',
  number: 'InvoiceNumber',
  date: 'InvoiceDate',
};

export default [
  printedDocument({
    ...invoice,
    isFor: ({ IsDeliveryNote }) => !IsDeliveryNote,
    layout: 1,
    read: (reader) => readPaper(reader, isSale),
    log: { saved: 'invoice', draft: 'invoiceDraft', ...logged },
    follow: printSlip,
  }),
  printedDocument({
    ...invoice,
    isFor: ({ IsDeliveryNote }) => Boolean(IsDeliveryNote),
    layout: 58,
    read: (reader) => readPaper(reader, () => false),
    log: { saved: 'invoiceDeliveryNote', draft: 'invoiceDraft', ...logged },
  }),
  printedDocument({
    ...freeInvoice,
    isFor: ({ IsDeliveryNote }) => !IsDeliveryNote,
    layout: 36,
    read: (reader) => readFree(reader, isSale),
    log: { saved: 'freeInvoice', draft: 'freeInvoiceDraft', ...logged },
  }),
  printedDocument({
    ...freeInvoice,
    isFor: ({ IsDeliveryNote }) => Boolean(IsDeliveryNote),
    layout: 60,
    read: (reader) => readFree(reader, () => true),
    log: { saved: 'freeInvoiceDeliveryNote', draft: 'freeInvoiceDeliveryNoteDraft', ...logged },
  }),
];
