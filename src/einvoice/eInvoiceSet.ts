/**
 * What a tax document says, in the company's own words: a header that tells who sells to whom, its lines, and what stands beside its QR
 * code. Whoever makes a voucher fills it; the gateway, papers and the record of the e-invoice read it.
 */
import type { App } from '../app.ts';
import { sumOf } from '../base/arrays.ts';
import { readObject } from '../base/encodings.ts';
import { anyNameOf, type InLanguages } from '../base/names.ts';
import type { PricedItem } from '../core/product/pricing.ts';
import { exact, round, toFloatZatca, toZatcaPricing } from '../core/utils/numbers.ts';
import { filledFrom } from '../core/utils/qrPayload.ts';
import type { Buyer, EInvoiceStart, ItemTaxes, Seller } from './eInvoiceStart.ts';
import { isJordan } from './invoiceChain.ts';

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
  /** Makes a tax invoice of what customers abroad buy. Notes about it say nothing of the kind. */
  CustomerSalesDirectionID?: number;
  // Of goods that come back alone: of which invoice they are.
  IsReturnRequest?: boolean;
  ReturnInvoiceTotalVal?: number | null;
  ReturnInvoiceID?: number | null;
  ReturnInvoiceGuid?: string | null;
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
  extends DocumentFacts,
    Amounts,
    Omit<Seller, 'ZatcaToken' | 'CompanyQRCodeJSONData'>,
    Omit<Buyer, 'CustomerSalesDirectionID' | 'QRCodeJSONData'> {
  InvoiceCounter: number;
  PreviousInvoiceHash: string | null;
  BaseReceiptTotalAmount: number;
  LOBID: number | null;
}

export interface EInvoiceSet {
  InvoiceHeader: readonly [EInvoiceHeader];
  InvoiceDetail: readonly EInvoiceLine[];
  EInvoiceQRCode: readonly [Record<string, unknown>];
}

export function eInvoiceSet(
  app: App,
  document: DocumentFacts,
  told: readonly LineFacts[],
  start: EInvoiceStart,
): EInvoiceSet {
  const lines = told.map((line) => lineOf(app, line, start));
  const { ZatcaToken, CompanyQRCodeJSONData, ...seller } = start.seller;
  const { CustomerSalesDirectionID, QRCodeJSONData, ...buyer } = start.buyer;
  const header: EInvoiceHeader = {
    ...document,
    InvoiceCounter: start.link.InvoiceCounter,
    PreviousInvoiceHash: start.link.InvoiceHash,
    ...seller,
    ...buyer,
    ...amountsOf(lines),
    BaseReceiptTotalAmount: 0,
    LOBID: start.LOBID,
  };
  const { CustomerIdentificationSchemaTypeID, ...named } = buyer;
  const before = header.InvoiceBeforeDiscountAmount;
  const print = {
    CompanyVatNumber: seller.CompanyTaxNumber,
    VoucherDate: header.InvoiceDate,
    VoucherNetValue: header.InvoiceTotalAmount,
    VoucherTotalTax: header.InvoiceTaxAmount,
    VoucherTotalValue: header.InvoiceTotalAmount,
    VoucherNumber: header.InvoiceNumber,
    VoucherTotalDiscount: header.InvoiceTotalDiscountAmount,
    VoucherTotalDiscountPer: before ? toShare(header.InvoiceTotalDiscountAmount / before) : 0,
    ...seller,
    ...named,
  };
  const EInvoiceQRCode = filledFrom(print, readObject(QRCodeJSONData), readObject(CompanyQRCodeJSONData));
  return { InvoiceHeader: [header], InvoiceDetail: lines, EInvoiceQRCode: [EInvoiceQRCode] };
}

/** What its lines add up to. */
export const amountsOf = (lines: readonly EInvoiceLine[]): Amounts =>
  Object.fromEntries(
    Object.entries(sums).map(([name, field]) => [name, exact(sumOf(lines, (line) => line[field]))]),
  ) as Amounts;

// Numbers as the authority takes them ----------------------------------------------------------------------------------

/** Amounts have two decimals, in Jordan those of its money. */
export const toAmount = (app: App, value: number): number =>
  isJordan(app) ? app.utils.toMoney(value) : toFloatZatca(value);

/** Rates and other shares keep their decimals: 7.5 % is 0.075. */
export const toShare = (value: number): number => round(value, 6);

// Lines ----------------------------------------------------------------------------------------------------------------

/** The value of `ZatcaPriceRoundModeID` with which prices are those of the unit that invoices name. */
const BY_NAMED_UNIT = 3;

/** An item as a voucher or the company's data have it. */
interface NamedItem extends PricedItem, Partial<InLanguages<'ItemName'>> {
  ItemID: number;
}

/** A line as a voucher tells it. Here it gets the units, the decimals and the taxes that e-invoices want. */
export interface LineFacts {
  item: NamedItem;
  ItemSequence: number;
  /** With the free ones, in smallest units. */
  ItemQty: number;
  /** Before its discount, if there is one. */
  value: number;
  discount?: number;
  /** The rate of all its taxes, a share, and what they come to where that was reckoned otherwise. */
  ItemTaxPercent: number;
  tax?: number;
  /** Of a smallest unit, and of the one that invoices name where that has a price of its own. The value may have been reckoned otherwise. */
  price: number;
  namedPrice?: number;
  /** Whether the customer pays the first tax of the item, the second and the third. */
  taxes: readonly [unknown, unknown, unknown];
}

function lineOf(app: App, facts: LineFacts, { taxes: known }: EInvoiceStart): EInvoiceLine {
  const { tolka } = app;
  const { discount = 0, item, namedPrice, price, tax, taxes, value, ...line } = facts;
  const isNamed = tolka.zatcaSetting?.ZatcaPriceRoundModeID === BY_NAMED_UNIT;
  const unit = item.ItemUnit1Short ?? '';
  const BaseItemQuantity = isNamed ? tolka.getItemEInvoicingUnitQty(item) : 1;
  // The authority adds up each line: what money has behind the cents must not keep its amounts from fitting together.
  const whole = toAmount(app, value);
  const before = toAmount(app, value - discount);
  const taxed = toAmount(app, tax ?? before * line.ItemTaxPercent);
  const ofUnit = isNamed ? (namedPrice ?? tolka.calculateItemEInvoicingUnitPrice(item, price)) : price;
  return {
    ...line,
    ItemUnit1Short: unit,
    ItemNameLan1: anyNameOf(item, 'ItemName'),
    ItemTaxPercent: toShare(line.ItemTaxPercent),
    ItemPrice: fittingPrice(app, toZatcaPricing(ofUnit), line.ItemQty / BaseItemQuantity, whole),
    ItemBeforeDiscountAmount: whole,
    ItemTotalDiscountAmount: toAmount(app, whole - before),
    ItemBeforeTaxAmount: before,
    ItemTaxAmount: taxed,
    ItemTotalAmount: toAmount(app, before + taxed),
    ItemTaxes: taxEntries(known.get(item.ItemID), taxes),
    BaseItemQuantity,
    BaseUnitCode: isNamed ? tolka.getItemEInvoicingUnitCode(item) : unit,
    ItemID: item.ItemID,
  };
}

/**
 * The price with which the quantity comes to the value, as the authority reckons it. Packs may have prices of their own, and charges may be in the
 * value: then it is the average.
 */
const fittingPrice = (app: App, price: number, units: number, value: number): number =>
  units === 0 || toAmount(app, price * units) === value ? price : toZatcaPricing(value / units);

/** The taxes of an item that its buyer pays; two of one category are one entry. */
function taxEntries(item: ItemTaxes | undefined, pays: LineFacts['taxes']): TaxEntry[] {
  const entries = new Map<number | null, TaxEntry>();
  for (const slot of [1, 2, 3] as const) {
    if (!pays[slot - 1] || !item) continue;
    const TaxCategoryID = item[`Tax${slot}TaxCategoryID`];
    const known = entries.get(TaxCategoryID);
    entries.set(TaxCategoryID, {
      TaxCategoryID,
      ItemTax: exact((known?.ItemTax ?? 0) + item[`ItemTax${slot}`]),
      TaxExemptReason: known?.TaxExemptReason ?? item[`Tax${slot}TaxExemptReason`],
      TaxExemptReasonCode: known?.TaxExemptReasonCode ?? item[`Tax${slot}TaxExemptReasonCode`],
      TaxCategoryCode: known?.TaxCategoryCode ?? item[`Tax${slot}CategoryCode`],
    });
  }
  return [...entries.values()];
}
