/** Vouchers that devices have uploaded, as the company tells the tax authority of them: with seller, buyer and taxes in every line. */
import { createHash } from 'node:crypto';
import type { Country, IdentificationSchema } from '../src/data/tables/customerChanges.ts';
import type { Customer } from '../src/data/tables/customers.ts';
import type { Item, ItemUnit, TaxCategory } from '../src/data/tables/items.ts';
import type { Company, LineOfBusiness } from '../src/data/tables/owner.ts';
import type { OwnerVou } from '../src/data/tables/vouchers.ts';
import { type CompanyData, tableOf } from './data.ts';
import type { Records, Uploaded } from './records.ts';

/** An invoice or a return: its header, and the same without the names in front: `Number`, `ItemQty`. */
export interface Voucher {
  /**
   * The kind is also a part of names: it picks the tables `bfru…Header` and `bfru…Detail` and the
   * columns `…Type` and `…Number` that tie lines to their header, so another spelling finds
   * nothing.
   */
  kind: 'Invoice' | 'Return';
  /**
   * Kept as uploaded, because a return's reference to its invoice is read from here under its full
   * name, `ReturnInvoiceNumber`.
   */
  header: Uploaded;
  /**
   * `ReturnNumber` stands here as `Number`, while a column such as `CustomerID`, which does not
   * begin with the kind, keeps its name. This lets the code below read both kinds alike.
   */
  of: Uploaded;
}

/** The columns that begin with the kind of a document, by what follows. */
const without = (kind: string, row: Uploaded): Uploaded =>
  Object.fromEntries(
    Object.entries(row).map(([name, value]) => [
      name.startsWith(kind) ? name.slice(kind.length) : name,
      value,
    ]),
  );

/**
 * Invoices come before returns, whatever their dates; within a kind the order is that of
 * `records.rows`.
 */
export const vouchersOf = (records: Records, ownerId: number | null = null): Voucher[] =>
  (['Invoice', 'Return'] as const).flatMap((kind) =>
    records.rows(`bfru${kind}Header`, ownerId).map((header) => ({ kind, header, of: without(kind, header) })),
  );

/** The rows of a table that belong to a voucher. */
export const rowsOf = (records: Records, { kind, of }: Voucher, table: string): Uploaded[] =>
  records.rows(table).filter((row) => row[`${kind}Type`] === of.Type && row[`${kind}Number`] === of.Number);

/** The same each time, for a voucher that has no identifier from its device. */
export function guidOf(ownerId: number, type: unknown, number: unknown): string {
  // The spaces keep the parts apart: without them owner 1 with type 23 would give the same text as
  // owner 12 with type 3. A change to this text changes every identifier made from it.
  const hex = createHash('sha256').update(`${ownerId} ${type} ${number}`).digest('hex');
  // The 13th and 17th digits of the hash are passed over for a fixed 4 and 8, which gives the text
  // the form of a version 4 UUID.
  return `${hex.slice(0, 8)}-${hex.slice(8, 12)}-4${hex.slice(13, 16)}-8${hex.slice(17, 20)}-${hex.slice(20, 32)}`;
}

/**
 * Twelve significant digits drop the noise of binary fractions before rounding: 1.005 * 100 is
 * 100.49999999999999, becomes 100.5 and then 1.01, where plain rounding would give 1. From ten
 * thousand million upwards twelve digits no longer reach the cents.
 */
const cents = (value: number): number => Math.round(Number((value * 100).toPrecision(12))) / 100;
const languages = ['Lan1', 'Lan2', 'Lan3', 'Lan4'];

/** What lists show of a voucher beside its number. */
export function describe(data: CompanyData, { of }: Voucher) {
  // A customer or voucher type that is not in the tables does not fail: its columns become null.
  const customer = tableOf<Customer>(data, 'bfrdCustomer').find((one) => one.CustomerID === of.CustomerID);
  const type = tableOf<OwnerVou>(data, 'bfrdOwnerVou').find(({ VouTypeID }) => VouTypeID === of.Type);
  // Gives pairs of column and value for all four languages, such as `CustomerDescLan1`. The empty
  // default stands in for a row that was not found, so the columns are there in any case.
  const texts = (prefix: string, row: object = {}) =>
    languages.map((language) => [prefix + language, (row as Uploaded)[prefix + language] ?? null]);
  return {
    VoucherNumber: of.Number,
    VoucherType: of.Type,
    VoucherCode: type?.VouTypeCode ?? null,
    VoucherDate: of.Date,
    VoucherBarcode: of.Barcode ?? of.Number,
    VoucherValue: of.TotalVal,
    LineOfBusinessID: of.LineOfBusinessID ?? null,
    CustomerID: of.CustomerID,
    CustomerNumber: customer?.CustomerNumber ?? null,
    ...Object.fromEntries([...texts('CustomerDesc', customer), ...texts('VouTypeName', type)]),
    CustomerVatNumber: customer?.CustomerVatNumber ?? null,
    City: customer?.City ?? null,
    CountryID: customer?.CountryID ?? null,
    District: customer?.District ?? null,
    Street: customer?.Street ?? null,
    BuildingNumber: customer?.BuildingNumber ?? null,
    AdditionalNumber: customer?.AdditionalNumber ?? null,
    PostalCode: customer?.PostalCode ?? null,
  };
}

/** Header, lines and what stands beside the QR code, as devices make an e-invoice of them. */
export function taxVoucher(data: CompanyData, records: Records, voucher: Voucher, InvoiceGuid: string) {
  const { kind, of } = voucher;
  const find = <Row extends object>(table: string, isIt: (row: Row) => boolean) =>
    tableOf<Row>(data, table).find(isIt);
  const customer = find<Customer>('bfrdCustomer', ({ CustomerID }) => CustomerID === of.CustomerID);
  // The kind is taken off the column names first, since `lineOf` knows only the short ones.
  // Numbering starts at 1 and follows the order of the uploaded rows.
  const lines = rowsOf(records, voucher, `bfru${kind}Detail`)
    .map((row) => lineOf(data, without(kind, row), customer))
    .map((line, index) => ({ ItemSequence: index + 1, ...line }));
  // Adds amounts that are already rounded line by line, so the header agrees with the lines to the
  // cent. The second rounding only removes what adding fractions leaves, as in 0.1 + 0.2.
  const sum = (name: keyof (typeof lines)[number]) =>
    cents(lines.reduce((total, line) => total + Number(line[name]), 0));
  const [company] = tableOf<Company>(data, 'bfrdCompany');
  const line = find<LineOfBusiness>('bfrdLineOfBusiness', ({ LOBID }) => LOBID === of.LineOfBusinessID);
  const country = find<Country>('bfrdCountry', ({ CountryID }) => CountryID === customer?.CountryID);
  const scheme = find<IdentificationSchema>(
    'bfrdIdentificationSchema',
    ({ IdentificationSchemaID }) => IdentificationSchemaID === customer?.IdentificationSchemaID,
  );
  // A line of business with its own tax number stands as the seller, with name and number
  // together; otherwise the company does. Identification code and value fall back to the company
  // each by itself, and an empty text counts as missing.
  const parties = {
    CompanyDescLan1: line?.TaxNo ? line.LOBDescLan1 : company?.CompanyDescLan1,
    CompanyTaxNumber: line?.TaxNo || company?.CompanyVatNumber,
    CompanyStreet: company?.Street,
    CompanyBuildingNumber: company?.BuildingNumber,
    CompanyAdditionalNumber: company?.AdditionalNumber,
    CompanyCityName: company?.City,
    CompanyPoBox: company?.PostalCode,
    CompanyCitySubdivisionName: company?.District,
    CompanyCountryCode: company?.CountryIsoCode,
    CompanyCountrySubentity: company?.State,
    CompanyIdentificationSchemaCode: line?.IdentificationSchemaCode || company?.IdentificationSchemaCode,
    CompanyIdentificationValue: line?.IdentificationValue || company?.IdentificationValue,
    CustomerDescLan1: customer?.CustomerDescLan1,
    CustomerTaxNumber: customer?.CustomerVatNumber,
    CustomerStreet: customer?.Street,
    CustomerBuildingNumber: customer?.BuildingNumber,
    CustomerAdditionalNumber: customer?.AdditionalNumber,
    CustomerCityName: customer?.City,
    CustomerPoBox: customer?.PostalCode,
    PostalCode: customer?.PostalCode,
    CustomerCitySubdivisionName: customer?.District,
    CustomerCountryCode: country?.CountryIsoCode,
    CustomerCountrySubentity: customer?.State,
    CustomerIdentificationSchemaCode: scheme?.IdentificationSchemaCode,
    CustomerIdentificationValue: customer?.IdentificationValue,
    IncomeSourceSequence: company?.IncomeSourceSequence,
    CustomerID: of.CustomerID,
  };
  const isInvoice = kind === 'Invoice';
  // The total discount is the difference of two sums, not the sum of the line discounts, because
  // those omit free goods that come with sold ones. With 120 before discount and 95 before tax it
  // is 25, even if the line itself states 5.
  const header = {
    InvoiceGuid,
    InvoiceNumber: of.Number,
    InvoiceType: of.Type,
    InvoiceDate: of.Date,
    InvoiceCounter: null,
    InvoiceTypeCode: isInvoice ? '388' : '381',
    InvoiceDocumentReference: isInvoice
      ? null
      : voucher.header.ReturnInvoiceNumber || voucher.header._InvoiceNumber,
    PaymentInstructionNote: isInvoice ? null : 'Return',
    PreviousInvoiceHash: null,
    ...parties,
    InvoiceTaxAmount: sum('ItemTaxAmount'),
    InvoiceBeforeTaxAmount: sum('ItemBeforeTaxAmount'),
    InvoiceBeforeDiscountAmount: sum('ItemBeforeDiscountAmount'),
    InvoiceTotalDiscountAmount: cents(sum('ItemBeforeDiscountAmount') - sum('ItemBeforeTaxAmount')),
    InvoiceTotalAmount: sum('ItemTotalAmount'),
    BaseReceiptTotalAmount: 0,
    LOBID: of.LineOfBusinessID ?? null,
    CustomerSalesDirectionID: customer?.CustomerSalesDirectionID,
    CustomerIdentificationSchemaTypeID: scheme?.IdentificationSchemaTypeID,
  };
  const discount = header.InvoiceTotalDiscountAmount;
  // The discount is given as a part of one: 25 of 120 is 0.21. A voucher worth nothing before
  // discount gets 0, as the division would give NaN.
  const code = {
    ...parties,
    CompanyVatNumber: parties.CompanyTaxNumber,
    VoucherDate: of.Date,
    VoucherNetValue: header.InvoiceTotalAmount,
    VoucherTotalTax: header.InvoiceTaxAmount,
    VoucherTotalValue: header.InvoiceTotalAmount,
    VoucherNumber: of.Number,
    VoucherTotalDiscount: discount,
    VoucherTotalDiscountPer: header.InvoiceBeforeDiscountAmount
      ? cents(discount / header.InvoiceBeforeDiscountAmount)
      : 0,
  };
  return { data: [header], data1: lines, data2: [code] };
}

/**
 * Expects a row whose names have lost their kind. Amounts come from the row alone; item, unit and
 * customer add only names and tax categories, so an unknown item still gives a line.
 */
function lineOf(data: CompanyData, row: Uploaded, customer: Customer | undefined) {
  const item = tableOf<Item>(data, 'bfrdItem').find(({ ItemID }) => ItemID === row.ItemID);
  const unit = tableOf<ItemUnit>(data, 'bfrdItemUnit').find(
    ({ ItemUnitID }) => ItemUnitID === item?.ItemUnitID1,
  );
  const categories = tableOf<TaxCategory>(data, 'bfrdTaxCategory');
  // A slot counts only if the item has a category in it and the customer is liable to it; the
  // empty list makes `flatMap` drop the others. Without a known customer there are none.
  const taxes = ([1, 2, 3] as const).flatMap((slot) => {
    const TaxCategoryID = item?.[`Tax${slot}TaxCategoryID`] ?? null;
    if (!item || !customer?.[`Tax${slot}Applicable`] || TaxCategoryID === null) return [];
    return {
      TaxCategoryID,
      ItemTax: item[`ItemTax${slot}`],
      TaxExemptReason: item[`Tax${slot}TaxExemptReason`] ?? null,
      TaxExemptReasonCode: item[`Tax${slot}TaxExemptReasonCode`] ?? null,
      TaxCategoryCode: categories.find((one) => one.TaxCategoryID === TaxCategoryID)?.TaxCategoryCode ?? null,
    };
  });
  // A missing or null column counts as 0.
  const number = (name: string): number => Number(row[name] ?? 0);
  // Excise and charges are taxed like the goods, and belong to their price.
  const value = number('ItemQtyPriceVal') + number('ItemExtraChargeVal') + number('ItemTaxExciseTotalVal');
  const sold = number('ItemQty');
  const free = number('ItemBonusTotalQty');
  // Money that is given back without goods is one thing.
  const pieces = sold + free || 1;
  // With nothing sold there is no quantity to divide by, so the price on the row is used to value
  // free goods.
  const price = sold ? value / sold : number('ItemPrice');
  // Example: 10 sold for 100 and 2 free give a price of 10 and a whole of 120. With a discount of
  // 5, 95 remain before tax.
  const whole = value + free * price;
  // Who pays nothing has a discount of all of it. Devices add the value of free goods themselves, where others are sold with them.
  const isPaid = number('ItemTotalVal') !== number('ItemStampVal');
  // Only in this case does the line name its free quantity and leave their value out of its
  // discount; otherwise that value is in the discount and the quantity is given as 0.
  const isAdded = isPaid && sold > 0;
  const discount = isPaid ? number('ItemTotalDiscountVal') + (isAdded ? 0 : free * price) : whole;
  // Both ways take free goods out once: `value` never held them, while `whole` does and loses them
  // through `discount`. Who pays nothing ends at exactly 0.
  const before = cents(isAdded ? value - discount : whole - discount);
  const tax = isPaid ? cents(number('ItemTaxVal')) : 0;
  // Rounding is left to the end, and the total is added from the rounded parts, so that 95 and
  // 14.25 make 109.25.
  return {
    ItemID: row.ItemID,
    ItemUnit1Short: unit?.ItemUnitShort ?? null,
    ItemNameLan1: item?.ItemNameLan1 ?? null,
    ItemQty: pieces,
    ItemTaxPercent: number('ItemTaxPer'),
    ItemPrice: Number((isAdded ? price : whole / pieces).toFixed(6)),
    ItemBeforeDiscountAmount: cents(whole),
    ItemTotalDiscountAmount: cents(discount),
    ItemBeforeTaxAmount: before,
    ItemTaxAmount: tax,
    ItemTotalAmount: cents(before + tax),
    ItemTaxes: JSON.stringify(taxes),
    BaseItemQuantity: 1,
    BaseUnitCode: unit?.ItemUnitShort ?? null,
    ItemBonusTotalQty: isAdded ? free : 0,
  };
}
