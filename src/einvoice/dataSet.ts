/**
 * What a tax document says, in the company's own words: a header, its lines, and what stands beside its QR code. Whoever makes a
 * voucher fills it; the gateway, papers and the record of the e-invoice read it.
 */
import { toFloatZatca } from '../core/utils/numbers.ts';
import type { ChainLink } from './chain.ts';
import type { Buyer, Seller } from './parties.ts';

/** Rates are shares, such as 0.15. */
export interface TaxEntry {
  TaxCategoryID: number | null;
  ItemTax: number;
  TaxExemptReason: string | null;
  TaxExemptReasonCode: string | null;
  TaxCategoryCode: string | null;
}

export interface EInvoiceLine {
  ItemSequence: number;
  ItemUnit1Short: string;
  ItemNameLan1: string | null;
  ItemQty: number;
  ItemTaxPercent: number;
  ItemPrice: number;
  ItemBeforeDiscountAmount: number;
  ItemTotalDiscountAmount: number;
  ItemBeforeTaxAmount: number;
  ItemTaxAmount: number;
  ItemTotalAmount: number;
  ItemTaxes: readonly TaxEntry[];
  /** How many smallest units the price is for, and what they are called. */
  BaseItemQuantity: number;
  BaseUnitCode: string;
  ItemID: number;
}

/** An invoice is "388", whatever gives money back "381". */
export type TypeCode = '388' | '381';

export interface DocumentFacts {
  InvoiceGuid: string;
  InvoiceNumber: string;
  InvoiceType: number;
  InvoiceDate: string;
  InvoiceTypeCode: TypeCode;
  /** Of what gives money back: the invoices that it is about, and why. */
  InvoiceDocumentReference: string | null;
  PaymentInstructionNote: string | null;
  LOBID: number | null;
  IsReturnRequest?: boolean;
  /** Unless its lines say it. */
  amounts?: Amounts;
}

const sums = {
  InvoiceTaxAmount: 'ItemTaxAmount',
  InvoiceTotalAmount: 'ItemTotalAmount',
  InvoiceBeforeTaxAmount: 'ItemBeforeTaxAmount',
  InvoiceBeforeDiscountAmount: 'ItemBeforeDiscountAmount',
  InvoiceTotalDiscountAmount: 'ItemTotalDiscountAmount',
} as const satisfies Record<string, keyof EInvoiceLine>;
type Amounts = Record<keyof typeof sums, number>;

export interface EInvoiceHeader
  extends Omit<DocumentFacts, 'amounts'>,
    Amounts,
    Omit<Seller, 'ZatcaToken'>,
    Buyer {
  InvoiceCounter: number;
  PreviousInvoiceHash: string | null;
  BaseReceiptTotalAmount: number;
}

export interface EInvoiceSet {
  InvoiceHeader: [EInvoiceHeader];
  InvoiceDetail: readonly EInvoiceLine[];
  EInvoiceQRCode: [Record<string, unknown>];
}

export function eInvoiceSet(
  { amounts, ...document }: DocumentFacts,
  lines: readonly EInvoiceLine[],
  { ZatcaToken: _, ...seller }: Seller,
  buyer: Buyer,
  link: ChainLink,
): EInvoiceSet {
  const total = (field: keyof EInvoiceLine) =>
    lines.reduce((sum, line) => toFloatZatca(sum + Number(line[field])), 0);
  const added = Object.fromEntries(Object.entries(sums).map(([name, field]) => [name, total(field)]));
  const header: EInvoiceHeader = {
    ...document,
    InvoiceCounter: link.InvoiceCounter,
    PreviousInvoiceHash: link.InvoiceHash,
    ...seller,
    ...buyer,
    ...(added as Amounts),
    ...amounts,
    BaseReceiptTotalAmount: 0,
  };
  const before = header.InvoiceBeforeDiscountAmount;
  const print = {
    CompanyVatNumber: seller.CompanyTaxNumber,
    VoucherDate: header.InvoiceDate,
    VoucherNetValue: header.InvoiceTotalAmount,
    VoucherTotalTax: header.InvoiceTaxAmount,
    VoucherTotalValue: header.InvoiceTotalAmount,
    VoucherNumber: header.InvoiceNumber,
    VoucherTotalDiscount: header.InvoiceTotalDiscountAmount,
    VoucherTotalDiscountPer: before ? toFloatZatca(header.InvoiceTotalDiscountAmount / before) : 0,
    ...seller,
    ...buyer,
  };
  return { InvoiceHeader: [header], InvoiceDetail: lines, EInvoiceQRCode: [print] };
}
