/** What a customer has got of an invoice, and what was missing. Goods in batches are a list of their own. */
import { namesAs, type Statement, sql } from '../../data/sql.ts';
import type { ReturnToVendor } from '../../data/tables/returnsToVendor.ts';
import { completeHeader } from '../headers.ts';
import { type NamedItem, namesOf, unitText } from '../lines.ts';
import type { PrintRow } from '../printData.ts';
import { type PaperReader, printedDocument } from '../printedDocument.ts';
import { readReturnToVendor } from './returnToVendor.ts';

interface Header extends PrintRow {
  CustomerID: number;
  LOBID: null;
}

type Key = [type: number, number: string];

const HEADER = sql<Header, Key>`
  SELECT h.InvoiceDeliveryType AS InvoiceDeliveryTypeID, h.InvoiceDeliveryNumber, h.InvoiceDeliveryDate, h.CustomerID, NULL AS LOBID,
    h.DocumentNumber AS InvoiceNumber, h.InvoiceDeliveryReferenceNumber, h.InvoiceDeliveryRefDate, h.InvoiceDeliveryNote,
    ${namesAs('p.DeliveryPersonDesc', 'DeliveryPersonDesc')}, h.DigitalSignature, h.DigitalSignatureCode
  FROM bfruInvoiceDeliveryHeader h
  LEFT JOIN bfrdDeliveryPerson p ON p.DeliveryPersonID = h.DeliveryPersonID
  WHERE h.InvoiceDeliveryType = ? AND h.InvoiceDeliveryNumber = ?`;

/** What was missing then. */
const RETURN = sql<ReturnToVendor, Key>`
  SELECT * FROM bfruReturnToVendorHeader WHERE DocumentType = ? AND DocumentNumber = ?`;

const QUANTITIES = ['InvoiceOriginalQty', 'InvoiceDeliveredQty', 'InvoiceDifferenceQty'] as const;
type Line = NamedItem & Record<(typeof QUANTITIES)[number], number>;

const linesOf = (table: string, columns: string): Statement<Line, Key> => sql`
  SELECT i.*, d.ItemID, ${columns}, ${QUANTITIES.map((name) => `d.${name}`).join(', ')}, d.ItemStatusID, d.ItemStatusReasonID,
    ${namesAs('r.ItemStatusReasonName', 'ItemStatusReasonName')}
  FROM ${table} d
  LEFT JOIN bfrdItem i ON i.ItemID = d.ItemID
  LEFT JOIN bfrdItemStatusReason r ON r.ItemStatusReasonID = d.ItemStatusReasonID AND r.ItemStatusID = d.ItemStatusID
  WHERE d.InvoiceDeliveryType = ? AND d.InvoiceDeliveryNumber = ? ORDER BY d.InvoiceDeliveryLineNo`;
const LINES = linesOf('bfruInvoiceDeliveryDetail', 'd.InvoiceDeliveryLineNo');
const BATCHES = linesOf(
  'bfruInvoiceDeliveryBatchDetail',
  'd.InvoiceDeliveryLineNo, d.BatchID, d.ItemBatch, d.ExpiryDate',
);

async function readLines(
  { app, tx, VoucherNumber, VoucherType }: PaperReader,
  statement: typeof LINES,
): Promise<PrintRow[]> {
  const lines = await tx.getData(statement, VoucherType, VoucherNumber);
  return lines.map((line) => ({
    ...line,
    ...namesOf(app, line),
    ...Object.fromEntries(QUANTITIES.map((name) => [`${name}Desc`, unitText(app, line, line[name])])),
  }));
}

export default printedDocument({
  codes: ['PROOFOFDLVRY'],
  layout: 55,
  // An invoice may have nothing but goods in batches.
  needs: ['InvoiceDeliveryHeader'],
  async read(reader) {
    const { tx, VoucherNumber, VoucherType } = reader;
    const header = await tx.getRecord(HEADER, VoucherType, VoucherNumber);
    const goesBack = await tx.getRecord(RETURN, VoucherType, VoucherNumber);
    return {
      InvoiceDeliveryHeader: header ? [await completeHeader(reader, 'InvoiceDelivery', header)] : [],
      InvoiceDeliveryDetail: await readLines(reader, LINES),
      InvoiceDeliveryBatchDetail: await readLines(reader, BATCHES),
      ...(goesBack &&
        (await readReturnToVendor(reader, goesBack.ReturnToVendorType, goesBack.ReturnToVendorNumber))),
    };
  },
  log: {
    saved: 'proofOfDelivery',
    type: 'InvoiceDeliveryTypeID',
    number: 'InvoiceDeliveryNumber',
    date: 'InvoiceDeliveryDate',
  },
});
