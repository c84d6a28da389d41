/** The salesman to whom the device belongs, his company, vans and printers. */
import { bit, decimal, inLanguages, int, type Row, sealed, table, text } from './table.ts';

export const bfrdCompany = table('bfrdCompany', {
  CompanyID: int,
  ...inLanguages('CompanyDesc'),
  CompanyLogo: text.null,
  TaxNo: text.null,
  CompanyTel: text.null,
  BranchID: int,
  ...inLanguages('BranchDesc'),
  BranchAddress1: text.null,
  CompanyAddress1: text.null,
  /** What the QR codes of papers say besides: a JSON object. */
  CompanyQRCodeJSONData: text.null,
  BranchLatitude: decimal.null,
  BranchLongitude: decimal.null,

  // As e-invoices name it.
  CompanyVatNumber: text.null,
  IdentificationSchemaCode: text.null,
  IdentificationValue: text.null,
  Street: text.null,
  BuildingNumber: text.null,
  AdditionalNumber: text.null,
  City: text.null,
  PostalCode: text.null,
  District: text.null,
  State: text.null,
  CountryIsoCode: text.null,
  IncomeSourceSequence: text.null,
  /** Opens the gateway of the tax authority. A secret. */
  ZatcaToken: sealed,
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
  ZatcaToken: sealed,
  isActive: bit.null,
  LOBOrder: int.null,
});
export type LineOfBusiness = Row<typeof bfrdLineOfBusiness>;

export const bfrdOwner = table('bfrdOwner', {
  OwnerID: int,
  OwnerRefNo: text,
  ...inLanguages('OwnerDesc'),
  SupervisorID: int.null,
  ...inLanguages('SupervisorName'),
  /** 1 to 10, see the product controller's owner types. */
  OwnerTypeID: int,
  OwnerIsActive: bit,
  BranchID: int,
  SmartRouteID: int.null,
  /** The warehouse that his van stands for, and the one that he loads from. */
  StoreID: int.null,
  OwnerDefaultLoadWHID: int.null,
  /** 1: his invoices take goods from the warehouse, not from the van. */
  AllowOnlineInvoice: bit.null,
  /** The customer who buys what is missing after a count. */
  BindedCustomerID: int.null,
  OwnerMaxStockVal: decimal.null,
  OwnerPendingSRVal: decimal.null,
  PendingUnloadSRCount: int.null,
  OwnerCreditLimitValue: decimal.null,
  OwnerComprehensiveCreditLimitValue: decimal.null,
  /** What is left to pay of his cash invoices. */
  OwnerUnpaidInvoicesValue: decimal.null,
  DefaultPrinterID: int.null,
  /** Names his device to the tax authority. */
  OwnerGuid: text.null,
  /** Signs his e-invoices. The company knows the last one that he has made. */
  CertificateID: int.null,
  ZatcaInvoiceCounter: int.null,
  ZatcaInvoiceHash: text.null,
  /** Opens the gateway of the tax authority for his device. */
  ZatcaToken: sealed,
  /** Names him in the codes by which he asks a supervisor. A secret. */
  OwnerACKey: int.null,
  /** Names him in the codes by which he allows something, as a supervisor. A secret. */
  UserACKey: int.null,
  /** What the loyalty service of the technicians names him by. */
  ReferenceUserID: text.null,
});
export type Owner = Row<typeof bfrdOwner>;

/** Other salesmen: for visits to their customers, and for goods that go from one van to another. */
export const bfrdToOwner = table('bfrdToOwner', { ToOwnerID: int, ...inLanguages('ToOwnerDesc') });
export type ToOwner = Row<typeof bfrdToOwner>;

/** The certificates with which the salesman signs e-invoices of a line of business; the highest id is the current one. */
export const bfrdOwnerLOBCertificate = table('bfrdOwnerLOBCertificate', {
  LOBID: int,
  CertificateID: int,
  ZatcaToken: sealed,
  OwnerGuid: text.null,
  ZatcaInvoiceCounter: int.null,
  ZatcaInvoiceHash: text.null,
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
  /** The room in it, in the measure of `ItemSize`. */
  VanSize: decimal.null,
});
export type OwnerVan = Row<typeof bfrdOwnerVan>;

export const bfrdOwnerPrinter = table('bfrdOwnerPrinter', {
  PrinterID: int,
  ...inLanguages('PrinterDesc'),
  /** How it is spoken to: "NativePrinter" through the device's own dialog, any other over Bluetooth. */
  PrinterClassName: text,
  /** 12 hexadecimal digits. */
  PrinterBTAddress: text.null,
  PrinterPinCode: text.null,
  PrinterSerialNo: text.null,
  PrinterDotPerInch: int,
});
export type OwnerPrinter = Row<typeof bfrdOwnerPrinter>;
