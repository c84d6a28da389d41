/**
 * What the headers of all documents say alike: who sells, who buys and where, the amount in words. A document reads its own columns, and
 * `completeHeader` adds the others.
 */
import type { App } from '../app.ts';
import { toTolkaDate } from '../base/dates.ts';
import { LANGUAGES } from '../base/names.ts';
import { areasAround, areaText } from '../core/product/areas.ts';
import { CURRENCY } from '../core/product/queries.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { namesAs, type SqlValue, sql } from '../data/sql.ts';
import type { Currency } from '../data/tables/settings.ts';
import type { OwnerVou } from '../data/tables/vouchers.ts';
import type { PrintRow } from './printData.ts';
import type { PaperReader } from './printedDocument.ts';

type Language = (typeof LANGUAGES)[number];

/** A field in the four languages: `inAll('CustomerName', (n) => customer[`CustomerDescLan${n}`])`. */
export const inAll = (field: string, textOf: (language: Language) => unknown): PrintRow =>
  Object.fromEntries(LANGUAGES.map((n) => [`${field}Lan${n}`, textOf(n)]));

/** A message in the four languages, or nothing in any of them. */
export function messageFields({ core }: App, field: string, message: string | undefined): PrintRow {
  const text = message && core.getFormatString(message);
  return inAll(field, (n) => (text ? text[`messageLan${n}`] : ''));
}

/** Columns in all languages, and the field that has no language, which is the first one. */
export const named = (column: string, name: string): string =>
  `${column}Lan1 AS ${name}, ${namesAs(column, name)}`;

/** What a document has read of itself. Its own columns carry its name: `InvoiceNetValue`, `ReturnNetValue`. */
interface OwnHeader extends PrintRow {
  CustomerID: number;
  LOBID: number | null;
  /** Who bought at a counter. */
  POSCustomerID?: number | null;
  /** 1 for a business, where an e-invoice has said so. */
  BusinessTypeID?: number | null;
}

/** With its date as a date. A draft has no number yet. */
export async function completeHeader(
  reader: PaperReader,
  document:
    | 'Invoice'
    | 'Return'
    | 'ReturnRequest'
    | 'OrderTaking'
    | 'Distribution'
    | 'InvoiceDelivery'
    | 'ReturnToVendor',
  own: OwnHeader,
): Promise<PrintRow> {
  const { app, tx } = reader;
  const parties = await readParties(app, tx, own.CustomerID, own.LOBID);
  const value = Number(own[`${document}NetValue`] ?? 0);
  const type = await typeNames(reader, `${document}Type`, Number(own[`${document}TypeID`]));
  const isBusiness = own.BusinessTypeID ? own.BusinessTypeID === 1 : app.einvoice.isBusiness(parties, value);
  return {
    ...parties,
    ...type,
    ...own,
    [`${document}Date`]: toTolkaDate(own[`${document}Date`] as string),
    ...(reader.isDraft && { [`${document}Number`]: '' }),
    ...liableOwner(app, { ...parties, ...own }),
    ...inWords(app, `${document}NetValue`, value),
    BusinessType: isBusiness ? 'B2B' : 'B2C',
    ...endCustomer(reader, own.POSCustomerID ?? reader.POSCustomerID),
    ...(await geoLevels(tx, (own.GeoID as number | undefined) ?? parties.GeoID)),
  };
}

// Who sells and who buys ----------------------------------------------------------------------------------------------

interface Parties extends Record<string, SqlValue> {
  GeoID: number | null;
  CustomerTaxNumber: string | null;
  CustomerIdentificationSchemaTypeID: number | null;
  CustomerSalesDirectionID: number;
}

const PARTIES = sql<Parties, [customerId: number, lineOfBusiness: number | null, ownerId: number]>`
  SELECT ${namesAs('k.CompanyDesc', 'CompanyDesc')}, coalesce(k.CompanyVatNumber, k.TaxNo) AS CompanyVatNumber,
    coalesce(k.CompanyAddress1, k.BranchAddress1) AS CompanyAddress1, k.CompanyTel, k.CompanyQRCodeJSONData,
    ${namesAs('l.LOBDesc', 'LOBDesc')}, l.TaxNo AS LOBVatNumber,
    ${named('o.OwnerDesc', 'SalesmanName')},

    c.CustomerNumber, c.CustomerRefNo, ${named('c.CustomerDesc', 'CustomerName')}, c.PaymentMethodID,
    c.CustomerPLBalance AS CustomerBalance,
    ${namesAs('c.CustomerOwnerDesc', 'CustomerOwnerDesc')}, c.QRCodeJSONData AS CustomerQRCodeJSONData,
    c.CustomerVatNumber, c.CustomerVatNumber AS CustomerTaxNumber, c.CommercialRegistrationNumber,
    c.IdentificationSchemaID, c.IdentificationValue, s.IdentificationSchemaCode,
    ${namesAs('s.IdentificationSchema', 'IdentificationSchema')},
    s.IdentificationSchemaTypeID AS CustomerIdentificationSchemaTypeID,
    coalesce(c.CustomerSalesDirectionID, 1) AS CustomerSalesDirectionID, c.CustomerSalesDirectionID AS SalesDirectionID,

    c.GeoID, ${named('g.GeoDesc', 'CustAddress')}, c.CustomerAddress, c.CustomerPOBox, c.CustomerTel1, c.CustomerMobile1,
    c.CustomerNote, n.CountryIsoCode AS CustomerCountryCode, ${namesAs('n.Country', 'Country')}, c.City, c.State,
    c.District, c.Street, c.Street2, c.BuildingNumber, c.AdditionalNumber, c.PostalCode
  FROM bfrdCompany k
  LEFT JOIN bfrdCustomer c ON c.CustomerID = ?1
  LEFT JOIN bfrdIdentificationSchema s ON s.IdentificationSchemaID = c.IdentificationSchemaID
  LEFT JOIN bfrdCountry n ON n.CountryID = c.CountryID
  LEFT JOIN bfrdGeo g ON g.GeoID = c.GeoID
  LEFT JOIN bfrdLineOfBusiness l ON l.LOBID = ?2
  LEFT JOIN bfrdOwner o ON o.OwnerID = ?3
  ORDER BY k.Id LIMIT 1`;

/** The company, its salesman and the customer, by the names that all layouts know. */
export async function readParties(
  { core }: App,
  tx: Transaction,
  customerId: number,
  lineOfBusiness: number | null,
) {
  const parties = await tx.getRecord(PARTIES, customerId, lineOfBusiness, core.getIntSetting('ownerId', 0));
  if (!parties) throw new Error('There is no company to print for');
  return parties;
}

const VOUCHER_TYPE = sql<Pick<OwnerVou, `VouType${'Name' | 'Draft'}Lan${1 | 2 | 3 | 4}`>, [type: number]>`
  SELECT * FROM bfrdOwnerVou WHERE VouTypeID = ?`;

/** What a document is called, as `InvoiceType` and `InvoiceTypeLan1` … A draft has a name of its own. */
export async function typeNames(
  { isDraft, tx }: PaperReader,
  field: string,
  type: number,
): Promise<PrintRow> {
  const found = await tx.getRecord(VOUCHER_TYPE, type);
  const nameOf = (n: Language) => found?.[`VouType${isDraft ? 'Draft' : 'Name'}Lan${n}`] ?? '';
  return { [field]: nameOf(1), ...inAll(field, nameOf) };
}

/** The values of `InvoiceLiabilityOwner` with those who may answer for a document, besides its salesman: the first who is known does. */
const LIABLE: Readonly<Record<number, readonly string[]>> = {
  1: ['OrderOwnerDesc', 'CustomerOwnerDesc'],
  2: ['OrderOwnerDesc'],
  3: ['CustomerOwnerDesc'],
  4: [],
};

export function liableOwner({ tolka }: App, header: PrintRow): PrintRow {
  const owners = LIABLE[tolka.getCustomerSetting('InvoiceLiabilityOwner', Number(header.CustomerID), 1)];
  if (!owners) return {};
  const liable = owners.find((owner) => header[`${owner}Lan1`]) ?? 'SalesmanName';
  return inAll('LiableOwnerDesc', (n) => header[`${liable}Lan${n}`]);
}

/**
 * Who bought at a counter, in place of the account that stands for all who do. The layouts have no other places for his phone number, his
 * e-mail address, his age and whether he is a man.
 */
function endCustomer({ endCustomers }: PaperReader, id: number | null | undefined): PrintRow {
  const buyer = id ? endCustomers.find(({ POSCustomerID }) => POSCustomerID === id) : undefined;
  if (!buyer) return {};
  return {
    POSCustomerID: id,
    CustomerName: buyer.POSCustomerName,
    ...inAll('CustomerName', () => buyer.POSCustomerName),
    CustomerVatNumber: buyer.CustomerVatNumber,
    CustAddress: buyer.POSCustomerAddress,
    CustAddressLan1: buyer.POSCustomerMobileNo,
    CustAddressLan2: buyer.POSCustomerCustom1,
    CustAddressLan3: buyer.POSCustomerCustom2,
    CustAddressLan4: buyer.POSCustomerCustom3 === '0' ? 'Male' : 'Female',
  };
}

/** The names of areas by their levels, as `Geo3DescLan1` and `GeoLevel3DescLan1`. */
export async function geoLevels(tx: Transaction, geoId: number | null): Promise<PrintRow> {
  const levels: PrintRow = {};
  for (const { GeoLevelNo: level, ...area } of await areasAround(tx, geoId)) {
    levels[`GeoLevel${level}DescLan1`] = area.GeoLevelDescLan1;
    levels[`GeoLevel${level}DescLan2`] = area.GeoLevelDescLan2;
    levels[`Geo${level}DescLan1`] = area.GeoDescLan1;
    levels[`Geo${level}DescLan2`] = area.GeoDescLan2;
  }
  return levels;
}

/** Where the customer is, from the smallest area to the largest. */
export async function fullAddress(tx: Transaction, geoId: number | null): Promise<PrintRow> {
  const areas = await areasAround(tx, geoId);
  const text = (n: Language): string => areaText(areas, `Lan${n}`);
  return { CustAddress: text(1), ...inAll('CustAddress', text) };
}

// Money ---------------------------------------------------------------------------------------------------------------

/** An amount in words, as `InvoiceNetValueLan1` …: in Arabic in the second column, in English in the others. */
export const inWords = ({ utils }: App, field: string, amount: number): PrintRow =>
  inAll(field, (n) => utils.getMoneyText(amount, n === 2 ? 'ar' : 'en'));

/** The company's own currency, and the one in which it reports, where it has one. */
export async function currencies({ tolka }: App, tx: Transaction): Promise<PrintRow> {
  const base = await tolka.getBaseCurrencyData(tx);
  const reporting = await tx.getRecord(CURRENCY, tolka.getSetting('ReportingCurrencyID', -1));
  return {
    ...currency('BaseCurrency', base),
    ...currency('ReportingCurrency', reporting),
    ReportingCurrencyConvRate: reporting?.ExchangeRate ?? null,
  };
}

const currency = (name: string, of: Currency | undefined): PrintRow => ({
  [`${name}ID`]: of?.CurrencyID ?? null,
  [`${name}Number`]: of?.CurrencyNumber ?? null,
  [`${name}Symbol`]: of?.CurrencySymbol ?? null,
  ...inAll(`${name}Name`, (n) => of?.[`CurrencyNameLan${n}`] ?? null),
});
