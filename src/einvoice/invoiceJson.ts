/** A data set as the template of the company's e-invoices wants it. */
import type { App } from '../app.ts';
import { grouped, sumOf } from '../base/arrays.ts';
import { toTolkaDate } from '../base/dates.ts';
import { toFloatZatca } from '../core/utils/numbers.ts';
import { onOneLine } from './canonicalXml.ts';
import {
  type EInvoiceHeader,
  type EInvoiceLine,
  type EInvoiceSet,
  toAmount,
  toShare,
} from './eInvoiceSet.ts';
import { isBusiness } from './eInvoiceStart.ts';
import { isByGateway, isJordan } from './invoiceChain.ts';

/**
 * Holds an amount as it was given: whether `Value` is rounded depends on the helper that made it,
 * `money` or `rounded` in `invoiceJson`.
 */
interface Money {
  Currency: string;
  Value: number;
}

/**
 * The sums of all lines that share a category, a rate and an exemption code.
 */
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
/**
 * The `InvoiceType` that counts as credit in Jordan; each other value counts as cash there.
 */
const CREDIT_INVOICE = 5;

/** The schemes by which sellers and buyers may be known. */
const sellerSchemes = ['CRN', 'MOM', 'MLS', 'SAG', 'OTH'];
const buyerSchemes = ['TIN', 'CRN', 'MOM', 'MLS', '700', 'SAG', 'NAT', 'GCC', 'IQA', 'PAS', 'OTH'];
/**
 * Made to be spread into a party: with a missing or unlisted code both keys are absent, not null.
 * With a listed code both are there, even if the value is null.
 */
const identified = (schemes: readonly string[], code: string | null, value: string | null) =>
  code && schemes.includes(code) ? { IdentificationSchemeID: code, IdentificationNumber: value } : {};

/**
 * Only the first header is used. The lines are built first, the tax groups are summed from them,
 * and the tax and the total of the invoice come from the groups. The header's own tax amount
 * serves only for `InvoiceTaxPercent`, so a change to how lines are built also changes the totals.
 */
export function invoiceJson(app: App, { InvoiceHeader: [header], InvoiceDetail }: EInvoiceSet) {
  const currency = app.core.getSetting('CurrencySymbol', '');
  const money = (Value: number): Money => ({ Currency: currency, Value });
  // For sums and header amounts. Lines get the plain `money`, so that the groups add up what the
  // lines really say.
  const rounded = (value: number): Money => money(toAmount(app, value));
  const lines = InvoiceDetail.map((line) => lineOf(app, line, money));
  const { taxes, InvoiceTax, InvoiceTotal } = taxesOf(app, header, lines, rounded);
  // The divisor of `InvoiceTaxPercent`, where 0 gives 0 instead of a division by zero. A tax of 15
  // on 200, of which half is taxed at 15 percent, gives 7.5: a share of the whole, not a rate.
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

/** The QR code says the first two as well. */
const sellerOf = (header: EInvoiceHeader) => ({
  LegalName: onOneLine(header.CompanyDescLan1),
  VatNumber: onOneLine(header.CompanyTaxNumber),
  VatSchemeID: 'VAT',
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

/**
 * Unlike the seller's, the buyer's name and tax number are passed on without `onOneLine`.
 */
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

/**
 * In Jordan the way of payment decides, elsewhere whether `isBusiness` holds for the buyer and the
 * header's total, which is not the `InvoiceTotal` computed from the groups.
 */
function kindCode(app: App, header: EInvoiceHeader): string {
  if (isJordan(app)) return header.InvoiceType === CREDIT_INVOICE ? JORDAN.credit : JORDAN.cash;
  return isBusiness(app, header, header.InvoiceTotalAmount) ? TAX_INVOICE : SIMPLIFIED;
}

type JsonLine = ReturnType<typeof lineOf>;

/**
 * The amounts stay as the data set has them. The rate comes as a fraction and leaves as a
 * percentage: 0.15 becomes 15, which `taxesOf` divides by 100 again.
 */
function lineOf(app: App, line: EInvoiceLine, money: (value: number) => Money) {
  // Only the first tax of a line counts. With none, or with an empty category, the line falls
  // under 'S', and empty exemption texts become null.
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

/**
 * Sums of rounded taxes may miss the tax on the sum: the latter holds. More than this is no rounding, unless the company has such large
 * coins, or so many lines.
 */
const ROUNDING = 1;
/**
 * Half of the smallest unit for each line and for one sum more, but at least 1. With two decimals
 * 3 lines give 0.02, so 1 holds, and 200 lines give 1.005; without decimals 3 lines already give
 * 2.
 */
const roundingOf = ({ utils }: App, lines: number): number =>
  Math.max(ROUNDING, (lines + 1) * 0.5 * 10 ** -utils.moneyRound);

function taxesOf(
  app: App,
  header: EInvoiceHeader,
  lines: readonly JsonLine[],
  rounded: (value: number) => Money,
): { taxes: TaxGroup[]; InvoiceTax: Money; InvoiceTotal: Money } {
  // Serialised so that the three values compare as one key and null stays apart from a text. The
  // wording of the reason is not part of it: lines with the same code but other wordings share a
  // group, which takes the first wording that isn't empty.
  const groups = grouped(lines, ({ ItemTaxCategoryID, ItemTaxPercent, TaxExemptionReasonCode }) =>
    JSON.stringify([ItemTaxCategoryID, ItemTaxPercent, TaxExemptionReasonCode]),
  );
  const taxes = [...groups.values()].map((ofGroup): TaxGroup => {
    const [first] = ofGroup;
    // Rounded once, after adding, so that roundings of single lines don't pile up.
    const BeforeTax = rounded(sumOf(ofGroup, ({ ItemBeforeTax }) => ItemBeforeTax.Value));
    const summed = rounded(sumOf(ofGroup, ({ ItemTax }) => ItemTax.Value));
    // Taken from the rounded base, so that it can be recomputed from the figures in the document.
    // With two decimals, three lines of 0.11 at 15 percent and 0.02 of tax each sum to 0.06, but
    // the tax on 0.33 is 0.0495, hence 0.05.
    const tax = (BeforeTax.Value * first!.ItemTaxPercent) / 100;
    // A gap as large as the tolerance or larger is taken as a real difference, and the sum of the
    // lines stays: with 10 on the lines where the rate gives 15, the group says 10.
    const isRounding = Math.abs(tax - summed.Value) < roundingOf(app, ofGroup.length);
    return {
      BeforeTax,
      Tax: isRounding ? rounded(tax) : summed,
      TaxCategoryID: first!.ItemTaxCategoryID,
      TaxPercent: first!.ItemTaxPercent,
      TaxExemptionReasonCode: first!.TaxExemptionReasonCode,
      TaxExemptionReason:
        ofGroup.find(({ TaxExemptionReason }) => TaxExemptionReason)?.TaxExemptionReason ?? null,
      TaxSchemeID: 'VAT',
    };
  });
  // Adds the taxes that the groups show, not those of the lines, so that the invoice agrees with
  // its groups. Rounding again removes what adding binary fractions leaves behind.
  const InvoiceTax = rounded(sumOf(taxes, ({ Tax }) => Tax.Value));
  // The total is built from this tax and not taken from the header, so it moves along when a
  // group's tax was corrected: 100 before tax with 15.01 on the lines, corrected to 15, gives 115.
  return { taxes, InvoiceTax, InvoiceTotal: rounded(InvoiceTax.Value + header.InvoiceBeforeTaxAmount) };
}
