/**
 * What customers give back: returns, their delivery notes, and requests to return. With each stands the invoice of the same voucher, since
 * the company may want both on one paper. The credit note for a discount is stored as a return without goods, and read like one.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { toTolkaDate } from '../../base/dates.ts';
import { namesAs, type Statement, sql } from '../../data/sql.ts';
import { isNewestEInvoice } from '../../data/tables/einvoice.ts';
import { completeHeader, currencies, inWords } from '../headers.ts';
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
import { type HasCode, isSale, readHeldInvoice, readInvoice } from './invoice.ts';

// What is stored ------------------------------------------------------------------------------------------------------

interface Header extends PrintRow {
  CustomerID: number;
  LOBID: number | null;
  ReturnDate: string;
  InvoiceRefNumber: string | null;
  _InvoiceType: number | null;
  _InvoiceNumber: string | null;
}

type Key = [type: number, number: string];
type OfCustomer = [customerId: number, ...Key];

interface Line {
  ReturnProductionDate: string | null;
  InvoiceNumber: string;
  InvoiceDate: string | null;
}

const ofLine = {
  columns: `d.ItemStatusID, ${namesAs('s.ItemStatusDesc', 'ItemStatusDesc')}, d.ItemBatch, d.ReturnProductionDate,
    d.InvoiceType, d.InvoiceNumber, d.InvoiceDate`,
  join: 'LEFT JOIN bfrdItemStatus s ON s.ItemStatusID = d.ItemStatusID',
};

interface Stored {
  header: Statement<Header, Key>;
  /** What comes back in one state and at one price is one line, whatever invoices it was sold with. */
  lines: Statement<StoredLine & Line, OfCustomer>;
  batches: Statement<StoredLine & StoredBatch, OfCustomer>;
}

/** Columns of a header that papers know by their names. */
const SAME = [
  'Number',
  'Date',
  'Barcode',
  'Note',
  'ExtraChargeVal',
  'StampVal',
  'TaxExciseItemVal',
  'TaxExciseBonusVal',
  'TaxExciseBonusActualVal',
  'TaxExciseTotalVal',
];

/** Requests have the columns of returns, each by a longer name. Layouts know those of returns alone. */
const statements = (document: 'Return' | 'ReturnRequest', version = ''): Stored => ({
  header: sql`
    SELECT h.${document}Type AS ReturnTypeID, ${SAME.map((name) => `h.${document}${name} AS Return${name}`).join(', ')},
      h.CustomerID, i.POSCustomerID, h.LineOfBusinessID AS LOBID, h.HHLogJourneyNo, h.HHLogVisitNo,
      h.DigitalSignature, h.DigitalSignatureCode, ${document === 'Return' ? 'h.IsDeliveryNote' : '0 AS IsDeliveryNote'},
      h.ReturnInvoiceNumber AS InvoiceRefNumber, h._InvoiceType, h._InvoiceNumber,

      h.${document}QtyPriceVal AS ReturnTotalValueWithoutBonus, h.${document}TotalDiscountVal AS ReturnTotalDiscount,
      h.${document}CashDiscountVal AS ReturnCashDiscount,
      h.${document}TotalDiscountVal - h.${document}CashDiscountVal AS ReturnNonCashDiscount,
      h.${document}TaxVal AS ReturnTotalTax, h.${document}TotalVal AS ReturnNetValue,

      z.VoucherQrCode, z.ZatcaVoucherTypeID AS BusinessTypeID
    FROM bfru${document}Header${version} h
    LEFT JOIN bfruInvoiceHeader i ON i.InvoiceType = h._InvoiceType AND i.InvoiceNumber = h._InvoiceNumber
    LEFT JOIN bfruZatcaVoucher z ON z.VoucherType = h.${document}Type AND z.VoucherNumber = h.${document}Number
      AND ${isNewestEInvoice('z')}
    WHERE h.${document}Type = ? AND h.${document}Number = ?`,
  lines: storedLines(document, `bfru${document}Detail${version}`, {
    each: `d.ItemID, d.ItemStatusID, d.ItemBatch, d.${document}ItemPrice, d.${document}ItemTaxPer`,
    ...ofLine,
  }),
  batches: storedLines(document, `bfru${document}BatchDetail${version}`, { each: 'd.Id', ...ofBatch }),
});

const returned = statements('Return');
const requested = statements('ReturnRequest', 'V2');

/** The goods once more, with a line for each invoice that they were sold with. */
const BY_SALE = storedLines<Line>('Return', 'bfruReturnDetail', { each: 'd.Id', ...ofLine });

/** The last invoice on which a customer has bought each item, before a moment. */
const LAST_SALES = sql<
  { ItemID: number; InvoiceNumber: string; InvoiceDate: string },
  [customerId: number, before: string]
>`
  SELECT ItemID, InvoiceNumber, max(InvoiceDate) AS InvoiceDate FROM (
    SELECT d.ItemID, h.InvoiceNumber, h.InvoiceDate
    FROM bfrdInvoiceHistory h JOIN bfrdInvoiceDetailHistory d ON d.InvoiceID = h.InvoiceID WHERE h.CustomerID = ?1
    UNION ALL
    SELECT d.ItemID, h.InvoiceNumber, h.InvoiceDate
    FROM bfruInvoiceHeader h JOIN bfruInvoiceDetail d ON d.InvoiceType = h.InvoiceType AND d.InvoiceNumber = h.InvoiceNumber
    WHERE h.CustomerID = ?1 AND h.InvoiceStatusID = 'A')
  WHERE InvoiceDate < ?2 GROUP BY ItemID`;

// What is printed -----------------------------------------------------------------------------------------------------

/** The rows that a return consists of, wherever they lie, and the paper of the invoice that was made with it. */
interface Rows {
  own: Header | undefined;
  lines: (StoredLine & Line & { ItemLastInvoiceNumber: string; ItemLastInvoiceDate: Date | undefined })[];
  batches: (StoredLine & StoredBatch)[];
  invoice: Awaited<ReturnType<typeof readInvoice>>;
  /** What the customer owes, where an invoice was made with it. */
  debt: number;
}

async function readReturn(reader: PaperReader, stored: Stored) {
  const { app, tx, VoucherNumber, VoucherType } = reader;
  const own = await tx.getRecord(stored.header, VoucherType, VoucherNumber);
  const customerId = own?.CustomerID ?? 0;
  const lastSales = await tx.getHash('ItemID', LAST_SALES, customerId, own?.ReturnDate ?? '');
  const lines = (await tx.getData(stored.lines, customerId, VoucherType, VoucherNumber)).map((line) => ({
    ...line,
    ItemLastInvoiceNumber: lastSales.get(line.ItemID)?.InvoiceNumber ?? '',
    ItemLastInvoiceDate: toTolkaDate(lastSales.get(line.ItemID)?.InvoiceDate),
  }));
  const batches = await tx.getData(stored.batches, customerId, VoucherType, VoucherNumber);
  const invoice = await readInvoice(reader, own?._InvoiceType ?? 0, own?._InvoiceNumber ?? '');
  const isWithInvoice = invoice.InvoiceHeader.length > 0;
  const open = isWithInvoice ? await app.customer.getCustomerOutstandingInvoice(tx, customerId) : [];
  const debt = sumOf(open, ({ RemainingVal }) => RemainingVal);
  return printReturn(reader, { own, lines, batches, invoice, debt });
}

const readHeldReturn = async (reader: PaperReader, held: HeldDocument) =>
  printReturn(reader, {
    own: heldHeader(held.data) as Header | undefined,
    lines: heldLines(held.data1),
    batches: heldLines(held.data3),
    invoice: await readHeldInvoice(reader, reader.app.printing.invoiceBeside(held)),
    debt: heldDebt(held.data8),
  });

async function printReturn(reader: PaperReader, { batches, debt, invoice, own, ...rows }: Rows) {
  const { app, tx } = reader;
  const lines = rows.lines.map((line) => ({
    ...line,
    ReturnProductionDate: toTolkaDate(line.ReturnProductionDate),
  }));
  const [sold]: PrintRow[] = invoice.InvoiceHeader;
  const money = await currencies(app, tx);
  const printed = lines.map((line) => printedLine(app, line));
  const header: PrintRow | undefined = own && {
    ...withBonusValue(app, 'Return', await completeHeader(reader, 'Return', own), printed),
    ReturnTotalQtyStr: totalUnitText(app, printed, 'ItemTotalQty'),
    TotalReturnQtyStr: totalUnitText(app, printed, 'ItemSoldQty'),
  };
  return {
    ...invoice,
    InvoiceHeader: sold ? [{ ...sold, CurrentOutstandingInvoices: app.utils.toMoney(debt) }] : [],
    EInvoiceQRCode: invoice.EInvoiceQRCode.map((code) =>
      sold?.IsDeliveryNote || reader.isDraft ? { ...code, QRCodeData: '' } : code,
    ),
    ReturnHeader: header ? [{ ...header, ...(sold && differences(app, sold, header)) }] : [],
    ReturnDetail: printed.map((line) => ({ ...returnLine(line), ...money })),
    ReturnDetailWithBonusLine: withBonusLines(app, lines).map((line) => ({ ...returnLine(line), ...money })),
    ReturnBatchDetail: batches.map((line) => printedLine(app, datedBatch(line))),
  };
}

/** Layouts of returns have two more names for the prices of the units. */
function returnLine(line: PrintedLine & PrintRow): PrintRow {
  const prices = (name: string) =>
    Object.fromEntries([1, 2, 3, 4].map((unit) => [`${name}${unit}`, line[`PListSellPrice${unit}`]]));
  return { ...inSellingUnit(line), ...prices('PListReturnPrice'), ...prices('OriginalPListReturnPrice') };
}

/** What is left of the invoice when the return is taken off; less than nothing where more came back than was sold. */
function differences(app: App, invoice: PrintRow, header: PrintRow): PrintRow {
  const fields = ['NetValue', 'TotalValue', 'TotalDiscount', 'TotalTax'].map((name) => {
    const left = app.utils.toMoney(Number(invoice[`Invoice${name}`]) - Number(header[`Return${name}`]));
    return { [`InvRet${name}`]: left, ...inWords(app, `InvRet${name}`, left) };
  });
  return Object.assign({}, ...fields);
}

// The papers ----------------------------------------------------------------------------------------------------------

/** With the invoices that the goods were sold with. A draft has no QR code, nor has what is no return to the tax authority. */
async function readPaper(reader: PaperReader, hasCode: HasCode): Promise<PrintData> {
  const { app, held, isDraft, tx, VoucherNumber, VoucherType } = reader;
  const data = held ? await readHeldReturn(reader, held) : await readReturn(reader, returned);
  const [header] = data.ReturnHeader;
  const code = header && qrRecord(app, held ? { ...header, ...heldHeader(held.data) } : header, 'Return');
  const bySale = held
    ? heldLines<Line>(held.data2)
    : await tx.getData(BY_SALE, Number(header?.CustomerID ?? 0), VoucherType, VoucherNumber);
  return {
    ...data,
    EReturnQRCode: code ? [hasCode(header) && !isDraft ? code : { ...code, QRCodeData: '' }] : [],
    ReturnInvoiceDetail: bySale
      .filter(({ InvoiceNumber }) => InvoiceNumber)
      .map((line) => ({ ...printedLine(app, line), InvoiceDate: toTolkaDate(line.InvoiceDate) })),
  };
}

/** The paper that has the invoice as well. */
const WITH_INVOICE = 43;

/** The layout of a document that has one of its own. A draft takes that as long as there is no invoice beside it. */
const layoutOf =
  (own: number) =>
  ({ _InvoiceNumber, PaymentMethodID, ReturnNumber }: PrintRow, { printing }: App): number =>
    printing.isReturnOnInvoice(Number(PaymentMethodID)) && (ReturnNumber || _InvoiceNumber)
      ? WITH_INVOICE
      : own;

const paper = { needs: ['ReturnHeader', 'ReturnDetail'], isDirect: true } as const;

const logged = { value: 'ReturnNetValue', type: 'ReturnTypeID', number: 'ReturnNumber', date: 'ReturnDate' };

export default [
  printedDocument({
    ...paper,
    codes: ['RETURN'],
    isFor: ({ IsDeliveryNote }) => !IsDeliveryNote,
    held: heldAs('Return'),
    layout: layoutOf(2),
    lineOfBusiness: 'ReturnHeader',
    isCounted: true,
    read: (reader) => readPaper(reader, (header) => !header.IsDeliveryNote && isSale(header)),
    log: { saved: 'return', draft: 'returnDraft', ...logged },
  }),
  printedDocument({
    ...paper,
    codes: ['RETURN'],
    isFor: ({ IsDeliveryNote }) => Boolean(IsDeliveryNote),
    held: heldAs('Return'),
    layout: layoutOf(59),
    lineOfBusiness: 'ReturnHeader',
    isCounted: true,
    read: (reader) => readPaper(reader, () => false),
    log: { saved: 'returnDeliveryNote', draft: 'returnDraft', ...logged },
  }),
  // It may be printed as often as anybody likes, in the name of the whole company.
  printedDocument({
    ...paper,
    codes: ['RETRNREQST'],
    layout: layoutOf(53),
    read: (reader) => readReturn(reader, requested),
    log: { saved: 'return', draft: 'returnRequestDraft', ...logged },
  }),
  printedDocument({
    codes: ['DISCOUNTCN'],
    layout: 214,
    needs: ['DiscountCreditNoteHeader', 'DiscountCreditNotDetail'],
    lineOfBusiness: 'DiscountCreditNoteHeader',
    isDirect: true,
    // By the invoice that it is about.
    isCounted: 'InvoiceNumber',
    read: readCreditNote,
    log: {
      saved: 'discountCreditNote',
      value: 'CNTotalVal',
      type: 'VoucherTypeID',
      number: 'VoucherNumber',
      date: 'VoucherDate',
    },
  }),
];

async function readCreditNote(reader: PaperReader): Promise<PrintData> {
  const { app, tx, VoucherNumber, VoucherType } = reader;
  const own = await tx.getRecord(returned.header, VoucherType, VoucherNumber);
  if (!own) return {};
  const header = await completeHeader(reader, 'Return', own);
  const { InvoiceRefNumber: InvoiceNumber } = own;
  const lines = await tx.getData(returned.lines, own.CustomerID, VoucherType, VoucherNumber);
  return {
    DiscountCreditNoteHeader: [
      {
        ...header,
        VoucherTypeID: VoucherType,
        VoucherNumber,
        VoucherDate: header.ReturnDate,
        returnType: VoucherType,
        returnNumber: VoucherNumber,
        InvoiceNumber,
        CNTotalVal: header.ReturnNetValue,
        ...inWords(app, 'CNTotalVal', Number(header.ReturnNetValue)),
      },
    ],
    DiscountCreditNotDetail: lines
      .map((line) => printedLine(app, line))
      .map((line) => ({ ...line, InvoiceNumber, CNTotalVal: line.ItemNetValue })),
  };
}
