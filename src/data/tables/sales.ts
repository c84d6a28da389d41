/** The documents made at a customer's: invoices, returns and receipts. */
import { bit, dateTime, decimal, index, int, type Row, table, text } from './table.ts';

/** What every document tells about the work it was made in. */
const madeBy = {
  YearID: int,
  HHUserID: int,
  VanID: int,
  RouteID: int,
  TodayRouteID: int,
  HHLogJourneyNo: int,
  HHLogVisitNo: int,
  CustomerID: int,
  DigitalSignature: text.null,
  DigitalSignatureCode: text.null,
};

/**
 * Type and number together identify an invoice, so neither is enough to find one alone. YearID
 * comes in with `madeBy` but is no part of the key: a number used again in another year for the
 * same type would clash.
 */
export const bfruInvoiceHeader = table(
  'bfruInvoiceHeader',
  {
    InvoiceType: int,
    InvoiceNumber: text,
    InvoiceSerial: int,
    ...madeBy,
    InvoiceStatusID: text,
    InvoiceDate: dateTime,
    InvoiceFiscDate: dateTime,
    InvoiceTotalVal: decimal,
    IsDeliveryNote: bit,
    InvoiceIsUnpaid: bit,
  },
  ['InvoiceType', 'InvoiceNumber'],
);
/**
 * Derived from the columns above, so a column that is added or made nullable there changes this
 * type too.
 */
export type InvoiceHeader = Row<typeof bfruInvoiceHeader>;

/**
 * A line carries neither customer nor visit; these are reached through the header with the same
 * type and number. ItemBatch is in the key, so an item sold from two batches takes two lines,
 * while one batch can have only one line for it.
 */
export const bfruInvoiceDetail = table(
  'bfruInvoiceDetail',
  {
    YearID: int,
    InvoiceType: int,
    InvoiceNumber: text,
    ItemID: int,
    ItemBatch: text,
    InvoiceItemQty: int,
    InvoiceBonusQty: int,
    InvoiceItemPrice: decimal,
    InvoiceItemQtyPriceVal: decimal,
    InvoiceItemTotalDiscountVal: decimal,
    InvoiceItemTaxPer: decimal,
    InvoiceItemTaxVal: decimal,
    InvoiceItemTotalVal: decimal,
  },
  ['InvoiceType', 'InvoiceNumber', 'ItemID', 'ItemBatch'],
  ['InvoiceType', 'InvoiceNumber'],
);
export type InvoiceDetail = Row<typeof bfruInvoiceDetail>;

export const bfruReturnHeader = table(
  'bfruReturnHeader',
  {
    ReturnType: int,
    ReturnNumber: text,
    ReturnSerial: int,
    ...madeBy,
    ReturnStatusID: text,
    ReturnDate: dateTime,
    ReturnFiscDate: dateTime,
    ReturnTotalVal: decimal,
    IsDeliveryNote: bit,
  },
  ['ReturnType', 'ReturnNumber'],
);
export type ReturnHeader = Row<typeof bfruReturnHeader>;

/**
 * DocumentType and DocumentNumber can be null, since a receipt need not belong to a single
 * invoice. What it settles stands in `bfruReceiptInvoice`, a row for each invoice.
 */
export const bfruReceiptHeader = table(
  'bfruReceiptHeader',
  {
    ReceiptType: int,
    ReceiptNumber: text,
    ReceiptSerial: int,
    ...madeBy,
    ReceiptStatusID: text,
    ReceiptDate: dateTime,
    ReceiptFiscDate: dateTime,
    ReceiptTotalVal: decimal,
    ReceiptNote: text.null,
    /** The invoice that was paid as it was made. */
    DocumentType: int.null,
    DocumentNumber: text.null,
  },
  ['ReceiptType', 'ReceiptNumber'],
);
export type ReceiptHeader = Row<typeof bfruReceiptHeader>;

/** The payments of a receipt. */
export const bfruReceiptDetail = table(
  'bfruReceiptDetail',
  {
    YearID: int,
    ReceiptType: int,
    ReceiptNumber: text,
    PaymentType: int,
    PaymentNumber: text,
    PaymentVal: decimal,
    CurrencyID: int,
    CurrConvRate: decimal,
  },
  ['ReceiptType', 'ReceiptNumber', 'PaymentType', 'PaymentNumber'],
  ['ReceiptType', 'ReceiptNumber'],
);
/**
 * Two payments of the same type fit on one receipt only if their PaymentNumber differs.
 */
export type ReceiptDetail = Row<typeof bfruReceiptDetail>;

/** The invoices that a receipt settles. */
export const bfruReceiptInvoice = table(
  'bfruReceiptInvoice',
  {
    YearID: int,
    ReceiptType: int,
    ReceiptNumber: text,
    InvoiceType: int,
    InvoiceNumber: text,
    InvoiceTotalVal: decimal,
    InvoicePaidVal: decimal,
  },
  ['ReceiptType', 'ReceiptNumber', 'InvoiceType', 'InvoiceNumber'],
  ['ReceiptType', 'ReceiptNumber'],
);
/**
 * The key begins with the receipt, so an invoice paid in two parts has a row under each of two
 * receipts, but never two under one.
 */
export type ReceiptInvoice = Row<typeof bfruReceiptInvoice>;

/**
 * The keys start with InvoiceType, which makes them little help in a search by number alone; these
 * indexes serve that. Such a search can find invoices of several types.
 */
export const indexes = [index(bfruInvoiceHeader, 'InvoiceNumber'), index(bfruInvoiceDetail, 'InvoiceNumber')];
