/** Invoices, with deliveries and giveaways, which are invoices too. */
import { attempts, batch, earnedWith, line, lineItem, madeBy, named, totals } from './documents.ts';
import { bit, dateTime, decimal, index, int, type Row, table, text } from './table.ts';

export const bfruInvoiceHeader = table(
  'bfruInvoiceHeader',
  {
    InvoiceType: int,
    InvoiceNumber: text,
    InvoiceSerial: int,
    InvoiceBarcode: text.null,
    ...madeBy,
    LineOfBusinessID: int.null,
    /** "A" is valid, "C" cancelled. */
    InvoiceStatusID: text,
    InvoiceDate: dateTime,
    InvoiceFiscDate: dateTime,
    ...named('Invoice', totals),
    ...attempts,
    InvoiceNote: text.null,
    InvoiceRefNumber: text.null,
    ShippingAddressID: int.null,
    /** It waits for its number from the tax authority. */
    IsDeliveryNote: bit,
    /** To be paid in cash, but not yet. */
    InvoiceIsUnpaid: bit,
    /** Bonus lowers the price of its item, or stands for itself. */
    IsNetPrice: bit,
    /** The order that it delivers. */
    OrderType: int.null,
    OrderNumber: text.null,
    /** Who bought it at a counter, if he gave his name. */
    POSCustomerID: int.null,
    /** The earlier invoice whose payment has earned it. */
    DocumentType: int.null,
    DocumentNumber: text.null,
    ...earnedWith,
  },
  ['InvoiceType', 'InvoiceNumber'],
);
export type InvoiceHeader = Row<typeof bfruInvoiceHeader>;

const invoice = { InvoiceType: int, InvoiceNumber: text };

export const bfruInvoiceDetail = table(
  'bfruInvoiceDetail',
  { ...invoice, ...lineItem, ...named('Invoice', line) },
  ['InvoiceType', 'InvoiceNumber', 'ItemID', 'ItemStatusID', 'ItemBatch'],
  { document: ['InvoiceType', 'InvoiceNumber'] },
);
export type InvoiceDetail = Row<typeof bfruInvoiceDetail>;

export const bfruInvoiceBatchDetail = table(
  'bfruInvoiceBatchDetail',
  { ...invoice, ...lineItem, ...batch, ...named('Invoice', line) },
  ['InvoiceType', 'InvoiceNumber', 'ItemID', 'ItemStatusID', 'BatchID'],
  { document: ['InvoiceType', 'InvoiceNumber'] },
);
export type InvoiceBatchDetail = Row<typeof bfruInvoiceBatchDetail>;

/** What a customer owes for an invoice, for the company's books. The device's own are `bfrdInvoiceAging`. */
export const bfruInvoiceAging = table(
  'bfruInvoiceAging',
  {
    ...invoice,
    CustomerID: int,
    InvoiceDate: dateTime,
    InvoiceDueDate: dateTime,
    InvoiceTotalVal: decimal,
    InvoicePaidVal: decimal,
    PaymentStatusID: text,
  },
  ['InvoiceType', 'InvoiceNumber'],
  { isEntered: false },
);
export type InvoiceAgingRow = Row<typeof bfruInvoiceAging>;

/** What an invoice has taken of the discount that its customer may still get. */
export const bfruCustomerDiscountTransaction = table(
  'bfruCustomerDiscountTransaction',
  {
    CustomerID: int,
    DocumentTypeID: int,
    DocumentNumber: text,
    DiscountVal: decimal,
    DiscountTransactionDate: dateTime,
    DiscountTransactionFiscDate: dateTime,
    HHUserID: int,
    /** 1: the company had taken it off when it said how much is left. */
    _IsCounted: bit,
  },
  ['DocumentTypeID', 'DocumentNumber'],
  { isEntered: false },
);
export type DiscountTransaction = Row<typeof bfruCustomerDiscountTransaction>;

export const indexes = [
  index(bfruInvoiceHeader, 'InvoiceNumber'),
  index(bfruInvoiceDetail, 'InvoiceNumber'),
  index(bfruInvoiceBatchDetail, 'InvoiceNumber'),
];
