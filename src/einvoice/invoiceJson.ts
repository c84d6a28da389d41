/** A data set as the template of the company's e-invoices wants it. */
import type { App } from '../app.ts';
import { sumOf } from '../base/arrays.ts';
import { toTolkaDate } from '../base/dates.ts';
import { toFloatZatca } from '../core/utils/numbers.ts';
import {
  type EInvoiceHeader,
  type EInvoiceLine,
  type EInvoiceSet,
  toAmount,
  toShare,
} from './eInvoiceSet.ts';
import { isBusiness } from './eInvoiceStart.ts';
import { isByGateway, isJordan } from './invoiceChain.ts';

interface Money {
  Currency: string;
  Value: number;
}

interface TaxGroup {
  BeforeTax: Money;
  Tax: Money;
  TaxCategoryID: string;
  /** The rate, such as 15. */
  TaxPercent: number;
  TaxExemptionReasonCode: string | null;
  TaxExemptionReason: string | null;
  TaxSchemeID: 'VAT';
}

export type InvoiceJson = ReturnType<typeof invoiceJson>;

/** A tax invoice and a simplified one, and those of Jordan: for cash and on credit. */
export const TAX_INVOICE = '0100000';
const SIMPLIFIED = '0200000';
const JORDAN = { cash: '012', credit: '022' };
const CREDIT_INVOICE = 5;

/** The schemes by which sellers and buyers may be known. */
const sellerSchemes = ['CRN', 'MOM', 'MLS', 'SAG', 'OTH'];
const buyerSchemes = ['TIN', 'CRN', 'MOM', 'MLS', '700', 'SAG', 'NAT', 'GCC', 'IQA', 'PAS', 'OTH'];
const identified = (schemes: readonly string[], code: string | null, value: string | null) =>
  code && schemes.includes(code) ? { IdentificationSchemeID: code, IdentificationNumber: value } : {};

export function invoiceJson(app: App, { InvoiceHeader: [header], InvoiceDetail }: EInvoiceSet) {
  const currency = app.core.getSetting('CurrencySymbol', '');
  const money = (Value: number): Money => ({ Currency: currency, Value });
  const rounded = (value: number): Money => money(toAmount(app, value));
  const lines = InvoiceDetail.map((line) => lineOf(app, line, money));
  const { taxes, InvoiceTax, InvoiceTotal } = taxesOf(header, lines, rounded);
  const before = header.InvoiceBeforeTaxAmount;
  return {
    InvoiceID: header.InvoiceGuid,
    InvoiceNumber: header.InvoiceNumber,
    // Templates write dates in forms of their own.
    InvoiceDate: toTolkaDate(header.InvoiceDate)!,
    ActualDeliveryDate: toTolkaDate(header.InvoiceDate)!,
    InvoiceCounter: isByGateway(app) ? null : header.InvoiceCounter,
    PreviousInvoiceHash: isByGateway(app) ? null : header.PreviousInvoiceHash,
    InvoiceTypeCode: header.InvoiceTypeCode,
    InvoiceDocumentReference: header.InvoiceDocumentReference,
    ...('ReturnInvoiceID' in header && {
      ReturnInvoiceTotalVal: header.ReturnInvoiceTotalVal,
      ReturnInvoiceID: header.ReturnInvoiceID,
      ReturnInvoiceGuid: header.ReturnInvoiceGuid,
    }),
    PaymentInstructionNote: header.PaymentInstructionNote,
    DocumentCurrencyCode: currency,
    TaxCurrencyCode: currency,
    Seller: sellerOf(header),
    Customer: buyerOf(header),
    InvoiceTaxCategoryID: 'S',
    InvoiceTaxSchemeID: 'VAT',
    InvoiceTaxPercent: before ? toFloatZatca((100 * header.InvoiceTaxAmount) / before) : 0,
    PaymentCode: '10',
    InvoiceBeforeDiscount: rounded(header.InvoiceBeforeDiscountAmount),
    InvoiceDiscount: rounded(header.InvoiceTotalDiscountAmount),
    InvoiceBeforeTax: rounded(before),
    InvoiceTax,
    InvoiceTotal,
    InvoicePayment: money(header.BaseReceiptTotalAmount),
    InvoiceLines: lines,
    InvoiceTaxes: taxes,
    InvoiceTypeCodeName: kindCode(app, header),
  };
}

const sellerOf = (header: EInvoiceHeader) => ({
  LegalName: header.CompanyDescLan1,
  VatSchemeID: 'VAT',
  VatNumber: header.CompanyTaxNumber,
  StreetName: header.CompanyStreet,
  BuildingNumber: header.CompanyBuildingNumber,
  AdditionalNumber: header.CompanyAdditionalNumber,
  CityName: header.CompanyCityName,
  PostalZone: header.CompanyPoBox,
  CitySubdivisionName: header.CompanyCitySubdivisionName,
  CountryCode: header.CompanyCountryCode,
  CountrySubentity: header.CompanyCountrySubentity,
  IncomeSourceSequence: header.IncomeSourceSequence,
  ...identified(sellerSchemes, header.CompanyIdentificationSchemaCode, header.CompanyIdentificationValue),
});

const buyerOf = (header: EInvoiceHeader) => ({
  LegalName: header.CustomerDescLan1,
  VatSchemeID: 'VAT',
  VatNumber: header.CustomerTaxNumber,
  StreetName: header.CustomerStreet,
  BuildingNumber: header.CustomerBuildingNumber,
  AdditionalNumber: header.CustomerAdditionalNumber,
  CityName: header.CustomerCityName,
  PostalZone: header.PostalCode,
  CitySubdivisionName: header.CustomerCitySubdivisionName,
  CountryCode: header.CustomerCountryCode,
  CountrySubentity: header.CustomerCountrySubentity,
  ...identified(buyerSchemes, header.CustomerIdentificationSchemaCode, header.CustomerIdentificationValue),
});

function kindCode(app: App, header: EInvoiceHeader): string {
  if (isJordan(app)) return header.InvoiceType === CREDIT_INVOICE ? JORDAN.credit : JORDAN.cash;
  return isBusiness(app, header, header.InvoiceTotalAmount) ? TAX_INVOICE : SIMPLIFIED;
}

type JsonLine = ReturnType<typeof lineOf>;

function lineOf(app: App, line: EInvoiceLine, money: (value: number) => Money) {
  const [tax] = line.ItemTaxes;
  return {
    InvoiceLineID: String(isJordan(app) ? line.ItemID : line.ItemSequence),
    UnitCode: line.ItemUnit1Short,
    BaseUnitCode: line.BaseUnitCode,
    ItemName: line.ItemNameLan1,
    ItemQuantity: line.ItemQty,
    BaseItemQuantity: line.BaseItemQuantity,
    ItemTaxPercent: toShare(100 * line.ItemTaxPercent),
    ItemTaxCategoryID: tax?.TaxCategoryCode || 'S',
    ItemTaxSchemeID: 'VAT',
    TaxExemptionReasonCode: tax?.TaxExemptReasonCode || null,
    TaxExemptionReason: tax?.TaxExemptReason || null,
    ItemPrice: money(line.ItemPrice),
    ItemBeforeDiscount: money(line.ItemBeforeDiscountAmount),
    ItemDiscount: money(line.ItemTotalDiscountAmount),
    ItemBeforeTax: money(line.ItemBeforeTaxAmount),
    ItemTax: money(line.ItemTaxAmount),
    ItemTotal: money(line.ItemTotalAmount),
  };
}

/** Sums of rounded taxes may miss the tax on the sum by cents: the latter holds. More than this is no rounding. */
const ROUNDING = 1;

function taxesOf(
  header: EInvoiceHeader,
  lines: readonly JsonLine[],
  rounded: (value: number) => Money,
): { taxes: TaxGroup[]; InvoiceTax: Money; InvoiceTotal: Money } {
  const groups = new Map<string, TaxGroup>();
  for (const line of lines) {
    const { ItemTaxCategoryID, ItemTaxPercent, TaxExemptionReason, TaxExemptionReasonCode } = line;
    const key = JSON.stringify([ItemTaxCategoryID, ItemTaxPercent, TaxExemptionReasonCode]);
    const known = groups.get(key);
    groups.set(key, {
      BeforeTax: rounded((known?.BeforeTax.Value ?? 0) + line.ItemBeforeTax.Value),
      Tax: rounded((known?.Tax.Value ?? 0) + line.ItemTax.Value),
      TaxCategoryID: ItemTaxCategoryID,
      TaxPercent: ItemTaxPercent,
      TaxExemptionReasonCode,
      TaxExemptionReason: known?.TaxExemptionReason ?? TaxExemptionReason,
      TaxSchemeID: 'VAT',
    });
  }
  const taxes = [...groups.values()].map((group) => {
    const tax = (group.BeforeTax.Value * group.TaxPercent) / 100;
    return Math.abs(tax - group.Tax.Value) < ROUNDING ? { ...group, Tax: rounded(tax) } : group;
  });
  const total = sumOf(taxes, ({ Tax }) => Tax.Value);
  if (Math.abs(total - header.InvoiceTaxAmount) >= ROUNDING) {
    return {
      taxes,
      InvoiceTax: rounded(header.InvoiceTaxAmount),
      InvoiceTotal: rounded(header.InvoiceTotalAmount),
    };
  }
  const InvoiceTax = rounded(total);
  return { taxes, InvoiceTax, InvoiceTotal: rounded(InvoiceTax.Value + header.InvoiceBeforeTaxAmount) };
}
