/** Documents with goods and prices, and where the data have what their papers say. */
import { type Cell, field, type Words } from './design.ts';
import type { Quantities } from './parts.ts';

export interface Sale {
  header: string;
  /** How the names of its fields begin, as in `InvoiceNumber`. */
  word: string;
  lines: string;
  quantities?: Quantities;
  /** In which state the goods are. */
  state?: string;
  /** What its QR code says. */
  code?: string | undefined;
}

export const invoice: Sale = {
  header: 'InvoiceHeader',
  word: 'Invoice',
  lines: 'InvoiceDetailWithBonusLine',
  code: 'EInvoiceQRCode.QRCodeData',
};
export const freeInvoice: Sale = { ...invoice, header: 'tblHeader', lines: 'tblDetail' };
export const returned: Sale = {
  header: 'ReturnHeader',
  word: 'Return',
  lines: 'ReturnDetailWithBonusLine',
  code: 'EReturnQRCode.QRCodeData',
  state: 'ItemStatusDescLan',
};
/** The invoice with which returned goods were sold, where it is known. */
export const soldWithInvoice: Cell = {
  ...field('ReturnHeader.SoldWith', { size: 'small' }),
  expression: ['Sold with', 'بيعت بالفاتورة', 'Vendu avec'].map(
    (words) => `Iif(IsNullOrEmpty([InvoiceRefNumber]), '', '${words} ' & [InvoiceRefNumber])`,
  ) as [string, string, string],
};
export const order: Sale = {
  header: 'OrderTakingHeader',
  word: 'OrderTaking',
  lines: 'OrderTakingDetailsWithBonusLine',
  quantities: { sold: '[ItemSoldQtyInt]', free: '[ItemBonusInt]' },
};

// E-invoices ----------------------------------------------------------------------------------------------------------

const TAX_INVOICE: Words = ['Tax invoice', 'فاتورة ضريبية', 'Facture fiscale'];
const SIMPLIFIED_INVOICE: Words = [
  'Simplified tax invoice',
  'فاتورة ضريبية مبسطة',
  'Facture fiscale simplifiée',
];
const CREDIT_NOTE: Words = ['Credit note', 'إشعار دائن', 'Avoir'];
const SIMPLIFIED_CREDIT_NOTE: Words = ['Simplified credit note', 'إشعار دائن مبسط', 'Avoir simplifié'];

export interface EInvoice {
  sale: Sale;
  name: Words;
  /** Others get the simplified form. */
  isForBusiness: boolean;
}

const eInvoice = (sale: Sale, isForBusiness: boolean, name: Words): EInvoice => ({
  sale,
  name,
  isForBusiness,
});

/** By the number of their layout. */
export const eInvoices: Record<number, EInvoice> = {
  61: eInvoice(invoice, true, TAX_INVOICE),
  62: eInvoice(invoice, false, SIMPLIFIED_INVOICE),
  63: eInvoice(invoice, true, TAX_INVOICE),
  64: eInvoice(invoice, false, SIMPLIFIED_INVOICE),
  65: eInvoice(freeInvoice, true, TAX_INVOICE),
  66: eInvoice(freeInvoice, false, SIMPLIFIED_INVOICE),
  67: eInvoice(returned, true, CREDIT_NOTE),
  68: eInvoice(returned, false, SIMPLIFIED_CREDIT_NOTE),
};

/** The tax authority wants Arabic on each of them, and many customers read English only. */
export const inOtherLanguage = ([english, arabic]: Words): Words => [arabic, english, arabic];
