/** What the e-invoices of a save begin with: their place in the chain, who sells to whom, and how the goods are taxed. */
import type { App } from '../app.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { anyName, sql } from '../data/sql.ts';
import type { Item } from '../data/tables/items.ts';
import { type ChainLink, chainOf, isByGateway, isJordan, lineOf, nextLink } from './invoiceChain.ts';

/** Where they stand in the chain of a line of business, and who signs them. */
export interface Place {
  CustomerID: number;
  LOBID: number | null;
  link: ChainLink;
  CertificateID: number | null;
}

export interface EInvoiceStart extends Place {
  seller: Seller;
  buyer: Buyer;
  taxes: ReadonlyMap<number, ItemTaxes>;
}

/** The voucher that they are made for, and the items on it. */
export interface EInvoiced {
  CustomerID: number;
  LOBID?: number | null;
  itemIds?: readonly number[];
}

export async function readStart(app: App, tx: Transaction, of: EInvoiced): Promise<EInvoiceStart> {
  const [place, seller, buyer, taxes] = await Promise.all([
    readPlace(app, tx, of),
    readSeller(tx, lineOf(of.LOBID)),
    tx.getRecord(BUYER, of.CustomerID),
    tx.getHash('ItemID', TAXES, JSON.stringify(of.itemIds ?? [])),
  ]);
  if (!seller || !buyer) throw new Error(`There is no company or no customer ${of.CustomerID} to invoice`);
  return { ...place, seller, buyer, taxes };
}

export async function readPlace(
  app: App,
  tx: Transaction,
  { CustomerID, ...of }: Pick<EInvoiced, 'CustomerID' | 'LOBID'>,
): Promise<Place> {
  const LOBID = lineOf(of.LOBID);
  const link = await nextLink(app, tx, LOBID);
  const chain = await chainOf(tx, LOBID);
  return { CustomerID, LOBID, link, CertificateID: chain?.CertificateID ?? null };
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
  /** What stands beside the QR code besides, before what the company has there. */
  QRCodeJSONData: string | null;
}

/** What a line of business has of its own: an empty text is nothing. */
const own = (column: string, table = 'l'): string => `NULLIF(${table}.${column}, '')`;

/** The company, or a line of business that trades under a tax number and a name of its own. The authority takes nothing without a name. */
const SELLER = sql<Seller, [lineOfBusiness: number]>`
  SELECT COALESCE(CASE WHEN l.TaxNo <> '' THEN ${anyName('l.LOBDesc')} END, ${anyName('c.CompanyDesc')}) AS CompanyDescLan1,
    COALESCE(${own('TaxNo')}, ${own('CompanyVatNumber', 'c')}, c.TaxNo) AS CompanyTaxNumber,
    Street AS CompanyStreet, BuildingNumber AS CompanyBuildingNumber, AdditionalNumber AS CompanyAdditionalNumber,
    City AS CompanyCityName, PostalCode AS CompanyPoBox, District AS CompanyCitySubdivisionName,
    CountryIsoCode AS CompanyCountryCode, State AS CompanyCountrySubentity,
    COALESCE(${own('IdentificationSchemaCode')}, c.IdentificationSchemaCode) AS CompanyIdentificationSchemaCode,
    COALESCE(${own('IdentificationValue')}, c.IdentificationValue) AS CompanyIdentificationValue,
    IncomeSourceSequence, CompanyQRCodeJSONData, COALESCE(${own('ZatcaToken')}, c.ZatcaToken) AS ZatcaToken
  FROM bfrdCompany c LEFT JOIN bfrdLineOfBusiness l ON l.LOBID = ? ORDER BY c.Id LIMIT 1`;

const BUYER = sql<Buyer, [customerId: number]>`
  SELECT ${anyName('c.CustomerDesc')} AS CustomerDescLan1, c.CustomerVatNumber AS CustomerTaxNumber, c.Street AS CustomerStreet,
    c.BuildingNumber AS CustomerBuildingNumber, c.AdditionalNumber AS CustomerAdditionalNumber,
    c.City AS CustomerCityName, c.PostalCode AS CustomerPoBox, c.PostalCode,
    c.District AS CustomerCitySubdivisionName, n.CountryIsoCode AS CustomerCountryCode,
    c.State AS CustomerCountrySubentity, s.IdentificationSchemaCode AS CustomerIdentificationSchemaCode,
    c.IdentificationValue AS CustomerIdentificationValue,
    s.IdentificationSchemaTypeID AS CustomerIdentificationSchemaTypeID, c.CustomerSalesDirectionID, c.QRCodeJSONData
  FROM bfrdCustomer c
  LEFT JOIN bfrdCountry n ON n.CountryID = c.CountryID
  LEFT JOIN bfrdIdentificationSchema s ON s.IdentificationSchemaID = c.IdentificationSchemaID
  WHERE c.CustomerID = ?`;

export const readSeller = (tx: Transaction, LOBID: number | null) => tx.getRecord(SELLER, LOBID ?? -1);

/** The `IdentificationSchemaTypeID` of customers who have proved who they are: from some amount on they count as a business. */
const PROVED = 1;
/** The `CustomerSalesDirectionID` of customers abroad. */
const ABROAD = 2;

/** What it takes to tell. */
export type KnownBuyer = Pick<Buyer, 'CustomerTaxNumber' | 'CustomerIdentificationSchemaTypeID'> &
  Partial<Pick<Buyer, 'CustomerSalesDirectionID'>>;

const isCompany = ({ tolka }: App, buyer: KnownBuyer, total: number): boolean =>
  Boolean(buyer.CustomerTaxNumber) ||
  (buyer.CustomerIdentificationSchemaTypeID === PROVED &&
    total >= (tolka.zatcaSetting?.CrnInvoiceAmount ?? Number.POSITIVE_INFINITY));

/** Whether the document is a tax invoice. Those of others are simplified. */
export const isBusiness = (app: App, buyer: KnownBuyer, total: number): boolean =>
  isCompany(app, buyer, total) || buyer.CustomerSalesDirectionID === ABROAD;

/** The value of `ZatcaB2CDirectClearanceModeID` with which everybody's invoices are sent at once. */
const EVERYBODYS = 2;

/** Whether the company has all documents cleared at once, whoever buys. Some may wait although a gateway has yet to sign them. */
export const clearsAll = (app: App, mayWaitForGateway = false): boolean =>
  (isByGateway(app) && !mayWaitForGateway) ||
  isJordan(app) ||
  app.tolka.zatcaSetting?.ZatcaB2CDirectClearanceModeID === EVERYBODYS;

/** Whether what this customer buys is cleared before it counts. */
export const isB2BCustomer = (app: App, buyer: KnownBuyer, total: number): boolean =>
  clearsAll(app) || isCompany(app, buyer, total);

// How goods are taxed --------------------------------------------------------------------------------------------------

export type ItemTaxes = Pick<
  Item,
  | 'ItemID'
  | `ItemNameLan${1 | 2 | 3 | 4}`
  | 'ItemUnitListID'
  | `ItemTax${1 | 2 | 3}`
  | `ItemTaxExcise${'UnitID' | 'Val' | 'Per'}`
  | `Tax${1 | 2 | 3}${'TaxCategoryID' | 'TaxExemptReason' | 'TaxExemptReasonCode' | 'TaxExemptReasonID'}`
> &
  Record<`Tax${1 | 2 | 3}CategoryCode`, string | null>;

/** The code of taxes at a rate. What is exempt, or taxed at a rate of nothing, has others. */
export const STANDARD_RATE = 'S';

/** Whether who pays these of its taxes buys an item without any. The first of them says it on the e-invoice. */
export async function isUntaxed(
  tx: Transaction,
  ItemID: number,
  pays: readonly [unknown, unknown, unknown],
): Promise<boolean> {
  const item = await tx.getRecord(TAXES, JSON.stringify([ItemID]));
  const slot = ([1, 2, 3] as const).find((one) => pays[one - 1]);
  const code = slot && item?.[`Tax${slot}CategoryCode`];
  return Boolean(code) && code !== STANDARD_RATE;
}

/** Items with their taxes. The ids come as a JSON list. */
const TAXES = sql<ItemTaxes, [itemIds: string]>`
  SELECT i.*, a.TaxCategoryCode AS Tax1CategoryCode, b.TaxCategoryCode AS Tax2CategoryCode,
    c.TaxCategoryCode AS Tax3CategoryCode
  FROM bfrdItem i
  LEFT JOIN bfrdTaxCategory a ON a.TaxCategoryID = i.Tax1TaxCategoryID
  LEFT JOIN bfrdTaxCategory b ON b.TaxCategoryID = i.Tax2TaxCategoryID
  LEFT JOIN bfrdTaxCategory c ON c.TaxCategoryID = i.Tax3TaxCategoryID
  WHERE i.ItemID IN (SELECT value FROM json_each(?))`;
