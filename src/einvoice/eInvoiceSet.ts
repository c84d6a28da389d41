/**
 * What a tax document says, in the company's own words: who sells to whom, a header, its lines, and what stands beside its QR code. Whoever
 * makes a voucher fills it; the gateway, papers and the record of the e-invoice read it.
 */
import type { App } from '../app.ts';
import { readObject } from '../base/encodings.ts';
import { toFloatZatca } from '../core/utils/numbers.ts';
import { filledFrom } from '../core/utils/qrPayload.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import type { ChainLink } from './invoiceChain.ts';

/** A tax on a line. Its rate is a share, such as 0.15. */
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
  /** The invoices that it gives money back for, and why. */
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
    Omit<Seller, 'ZatcaToken' | 'CompanyQRCodeJSONData'>,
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
  { ZatcaToken: _, CompanyQRCodeJSONData, ...seller }: Seller,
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
  const EInvoiceQRCode = filledFrom(print, readObject(CompanyQRCodeJSONData));
  return { InvoiceHeader: [header], InvoiceDetail: lines, EInvoiceQRCode: [EInvoiceQRCode] };
}

// Who sells and who buys -----------------------------------------------------------------------------------------------

export interface Seller {
  CompanyDescLan1: string | null;
  CompanyTaxNumber: string | null;
  CompanyStreet: string | null;
  CompanyBuildingNumber: string | null;
  CompanyAdditionalNumber: string | null;
  CompanyCityName: string | null;
  CompanyPoBox: string | null;
  CompanyCitySubdivisionName: string | null;
  CompanyCountryCode: string | null;
  CompanyCountrySubentity: string | null;
  CompanyIdentificationSchemaCode: string | null;
  CompanyIdentificationValue: string | null;
  IncomeSourceSequence: string | null;
  /** What stands beside the QR code besides. */
  CompanyQRCodeJSONData: string | null;
  /** A secret, which no document holds. */
  ZatcaToken: string | null;
}

export interface Buyer {
  CustomerDescLan1: string | null;
  CustomerTaxNumber: string | null;
  CustomerStreet: string | null;
  CustomerBuildingNumber: string | null;
  CustomerAdditionalNumber: string | null;
  CustomerCityName: string | null;
  CustomerPoBox: string | null;
  PostalCode: string | null;
  CustomerCitySubdivisionName: string | null;
  CustomerCountryCode: string | null;
  CustomerCountrySubentity: string | null;
  CustomerIdentificationSchemaCode: string | null;
  CustomerIdentificationValue: string | null;
  CustomerIdentificationSchemaTypeID: number | null;
  /** 1 at home, 2 abroad, 3 a part of the company. */
  CustomerSalesDirectionID: number;
}

/** The company, or a line of business that trades under a tax number of its own. */
const SELLER = sql<Seller, [lineOfBusiness: number]>`
  SELECT CompanyDescLan1, COALESCE(l.TaxNo, CompanyVatNumber, c.TaxNo) AS CompanyTaxNumber,
    Street AS CompanyStreet, BuildingNumber AS CompanyBuildingNumber, AdditionalNumber AS CompanyAdditionalNumber,
    City AS CompanyCityName, PostalCode AS CompanyPoBox, District AS CompanyCitySubdivisionName,
    CountryIsoCode AS CompanyCountryCode, State AS CompanyCountrySubentity,
    COALESCE(l.IdentificationSchemaCode, c.IdentificationSchemaCode) AS CompanyIdentificationSchemaCode,
    COALESCE(l.IdentificationValue, c.IdentificationValue) AS CompanyIdentificationValue,
    IncomeSourceSequence, CompanyQRCodeJSONData, COALESCE(l.ZatcaToken, c.ZatcaToken) AS ZatcaToken
  FROM bfrdCompany c LEFT JOIN bfrdLineOfBusiness l ON l.LOBID = ? ORDER BY c.Id LIMIT 1`;

const BUYER = sql<Buyer, [customerId: number]>`
  SELECT c.CustomerDescLan1, c.CustomerVatNumber AS CustomerTaxNumber, c.Street AS CustomerStreet,
    c.BuildingNumber AS CustomerBuildingNumber, c.AdditionalNumber AS CustomerAdditionalNumber,
    c.City AS CustomerCityName, c.PostalCode AS CustomerPoBox, c.PostalCode,
    c.District AS CustomerCitySubdivisionName, n.CountryIsoCode AS CustomerCountryCode,
    c.State AS CustomerCountrySubentity, s.IdentificationSchemaCode AS CustomerIdentificationSchemaCode,
    c.IdentificationValue AS CustomerIdentificationValue,
    s.IdentificationSchemaTypeID AS CustomerIdentificationSchemaTypeID, c.CustomerSalesDirectionID
  FROM bfrdCustomer c
  LEFT JOIN bfrdCountry n ON n.CountryID = c.CountryID
  LEFT JOIN bfrdIdentificationSchema s ON s.IdentificationSchemaID = c.IdentificationSchemaID
  WHERE c.CustomerID = ?`;

export const readSeller = (tx: Transaction, lineOfBusiness: number | null) =>
  tx.getRecord(SELLER, lineOfBusiness ?? -1);
export const readBuyer = (tx: Transaction, customerId: number) => tx.getRecord(BUYER, customerId);

/** The `IdentificationSchemaTypeID` of customers who have proved who they are: from some amount on they count as a business. */
const PROVED = 1;
/** The `CustomerSalesDirectionID` of customers abroad. */
const ABROAD = 2;

/** What it takes to tell. */
export type KnownBuyer = Pick<
  Buyer,
  'CustomerTaxNumber' | 'CustomerIdentificationSchemaTypeID' | 'CustomerSalesDirectionID'
>;

/** Whether the customer gets tax invoices, which are cleared before they count. Those of others are simplified. */
export const isBusiness = ({ tolka }: App, buyer: KnownBuyer, total: number): boolean =>
  Boolean(buyer.CustomerTaxNumber) ||
  (buyer.CustomerIdentificationSchemaTypeID === PROVED &&
    total >= (tolka.zatcaSetting?.CrnInvoiceAmount ?? Number.POSITIVE_INFINITY)) ||
  buyer.CustomerSalesDirectionID === ABROAD;
