/** The salesman to whom the device belongs, his company, vans, printers and payment terminals. */
import { bit, decimal, inLanguages, int, type Row, table, text } from './table.ts';

export const bfrdCompany = table('bfrdCompany', {
  CompanyID: int,
  ...inLanguages('CompanyDesc'),
  CompanyLogo: text.null,
  TaxNo: text.null,
  CompanyTel: text.null,
  BranchID: int,
  ...inLanguages('BranchDesc'),
  BranchAddress1: text.null,
  BranchLatitude: decimal.null,
  BranchLongitude: decimal.null,
});
export type Company = Row<typeof bfrdCompany>;

/** A part of the company's trade that invoices under a name and tax number of its own. */
export const bfrdLineOfBusiness = table('bfrdLineOfBusiness', {
  LOBID: int,
  ...inLanguages('LOBDesc'),
  TaxNo: text.null,
  IdentificationSchemaID: int.null,
  IdentificationSchemaCode: text.null,
  IdentificationValue: text.null,
  ZatcaToken: text.null,
});
export type LineOfBusiness = Row<typeof bfrdLineOfBusiness>;

export const bfrdOwner = table('bfrdOwner', {
  OwnerID: int,
  OwnerRefNo: text,
  ...inLanguages('OwnerDesc'),
  ...inLanguages('SupervisorName'),
  /** 1 to 10, see the product controller's owner types. */
  OwnerTypeID: int,
  OwnerIsActive: bit,
  BranchID: int,
  SmartRouteID: int.null,
  DefaultPrinterID: int.null,
  /** Names him in the codes by which he asks a supervisor. A secret. */
  OwnerACKey: int.null,
  /** Names him in the codes by which he allows something, as a supervisor. A secret. */
  UserACKey: int.null,
});
export type Owner = Row<typeof bfrdOwner>;

/** Other salesmen: for visits to their customers, and for goods that go from one van to another. */
export const bfrdToOwner = table('bfrdToOwner', { ToOwnerID: int, ...inLanguages('ToOwnerDesc') });
export type ToOwner = Row<typeof bfrdToOwner>;

/** The certificates with which the salesman signs e-invoices of a line of business; the highest id is the current one. */
export const bfrdOwnerLOBCertificate = table('bfrdOwnerLOBCertificate', {
  LOBID: int,
  CertificateID: int,
  ZatcaToken: text.null,
  OwnerGuid: text.null,
});
export type OwnerLOBCertificate = Row<typeof bfrdOwnerLOBCertificate>;

export const bfrdOwnerVan = table('bfrdOwnerVan', {
  VanID: int,
  VanNumber: text,
  ...inLanguages('VanDesc'),
  VanBarcode: text.null,
  IsDefaultVan: bit,
  /** The odometer reading that the company knows, in kilometres. */
  VanSpeedMeter: int,
});
export type OwnerVan = Row<typeof bfrdOwnerVan>;

export const bfrdOwnerPrinter = table('bfrdOwnerPrinter', {
  PrinterID: int,
  ...inLanguages('PrinterDesc'),
  PrinterClassName: text,
  PrinterBTAddress: text.null,
  PrinterDotPerInch: int,
});
export type OwnerPrinter = Row<typeof bfrdOwnerPrinter>;

export const bfrdPaymentTypeConfig = table('bfrdPaymentTypeConfig', {
  PaymentTypeID: int,
  PaymentTypeParamJsonValue: text.null,
});
export type PaymentTypeConfig = Row<typeof bfrdPaymentTypeConfig>;

/** The owner's own parameters, which go before the company's. */
export const bfrdOwnerPaymentTypeConfig = table('bfrdOwnerPaymentTypeConfig', {
  PaymentTypeID: int,
  PaymentTypeParamJsonValue: text.null,
});
export type OwnerPaymentTypeConfig = Row<typeof bfrdOwnerPaymentTypeConfig>;
