/**
 * What a company knows of a customer and a salesman may fill in or correct. The same columns make up the customers whom
 * he serves, the records that the company has prepared for new ones, and what he sends of either.
 */
import { bit, dateTime, decimal, inLanguages, int, text } from './table.ts';

/** Work that a customer has been cut off from; it needs an approval then. */
const restrictions = {
  RestrictionsSales: bit.null,
  RestrictionsReturns: bit.null,
  RestrictionCollection: bit.null,
  RestrictionOrderTaking: bit.null,
  RestrictionOrderDelivery: bit.null,
  RestrictionDistribution: bit.null,
  RestrictionShelving: bit.null,
  RestrictionPricing: bit.null,
  RestrictionFixtureCheck: bit.null,
  RestrictionReport: bit.null,
};

export const customerMaster = {
  CustomerID: int,
  ...inLanguages('CustomerDesc'),
  /** The code without the prefix that it has when it is printed. */
  CustomerBarcode: text.null,
  /** His price class. */
  ClassID: int,
  GeoID: int,
  /** An importance, and categories of five kinds. */
  HCategoryID: int.null,
  Category1ID: int.null,
  Category2ID: int.null,
  Category3ID: int.null,
  Category4ID: int.null,
  Category5ID: int.null,

  CustomerContactPerson1: text.null,
  CustomerContactPerson2: text.null,
  CustomerTel1: text.null,
  CustomerTel2: text.null,
  CustomerMobile1: text.null,
  CustomerMobile2: text.null,
  CustomerFax: text.null,
  CustomerPOBox: text.null,
  CustomerWebSite: text.null,
  CustomerEmail: text.null,
  CustomerImportanDate: dateTime.null,
  CustomerNote: text.null,
  CustomerCustomField1: text.null,
  CustomerCustomField2: text.null,
  CustomerCustomField3: text.null,

  Latitude: decimal.null,
  Longitude: decimal.null,
  CustomerAddress: text.null,
  CountryID: int.null,
  City: text.null,
  State: text.null,
  District: text.null,
  Street: text.null,
  Street2: text.null,
  BuildingNumber: text.null,
  AdditionalNumber: text.null,
  PostalCode: text.null,

  CustomerVatNumber: text.null,
  CommercialRegistrationNumber: text.null,
  OtherRegistrationNumber: text.null,
  IdentificationSchemaID: int.null,
  IdentificationValue: text.null,
  /** Which of an item's three taxes he pays. */
  Tax1Applicable: bit,
  Tax2Applicable: bit,
  Tax3Applicable: bit,

  CurrencyID: int.null,
  /** 1 cash, 2 on credit, 3 both. */
  PaymentMethodID: int,
  PaymentTermID: int,
  CustomerCreditLimit: decimal,
  CustomerEngagementLimit: decimal.null,
  CustomerCheckLimit: decimal.null,
  CustomerCheckPeriod: int.null,
  CustomerMinCheck: decimal.null,
  CustomerMaxCheck: decimal.null,
  AllowOverCreditLimit: bit.null,
  AllowOverCreditDue: bit.null,
  AllowOverCheckLimit: bit.null,

  ...restrictions,
};
