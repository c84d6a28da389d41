/** The customers whom the salesman may serve, the areas they lie in and what they owe. */
import { customerStamps } from './customerStamps.ts';
import { bit, dateTime, decimal, index, inLanguages, int, type Row, table, text } from './table.ts';

export const bfrdCustomer = table('bfrdCustomer', {
  CustomerID: int,
  CustomerNumber: text,
  CustomerNumberInt: int,
  CustomerRefNo: text.null,
  ...inLanguages('CustomerDesc'),
  /** Without the prefix that the printed code carries. */
  CustomerBarcode: text.null,
  GeoID: int,
  CustomerAddress: text.null,
  CustomerMobile: text.null,
  CustomerTaxNo: text.null,
  Latitude: decimal.null,
  Longitude: decimal.null,

  // How he buys and pays.
  PaymentMethodID: int,
  PaymentTermID: int,
  /** His price class. */
  ClassID: int,
  /** 1 at home, 2 abroad, 3 a part of the company itself. */
  CustomerSalesDirectionID: int,
  /** Which of the three taxes of an item he pays, and how his free goods are taxed. */
  Tax1Applicable: bit,
  Tax2Applicable: bit,
  Tax3Applicable: bit,
  TaxExciseApplicable: bit,
  TaxExciseBonusPaidByCustomer: bit,
  TaxBonusApplicable: bit,
  TaxFreeInvoiceApplicable: bit,
  TaxFreeInvoicePaidByCustomer: bit,
  /** An amount for each of his invoices. */
  StampTaxApplicable: bit,
  StampTaxVal: decimal,
  CustomerCreditLimit: decimal,
  CustomerBalance: decimal,
  OutstandingOrdersValue: decimal,
  TodayOutstandingOrdersValue: decimal,

  // The day's work with him; the device keeps these up to date until the next download.
  InTodayRoute: bit,
  IsVisited: bit,
  CustomerSequence: int,
  ...customerStamps,
  TaskCreationDate: dateTime.null,
  TaskScheduleDate: dateTime.null,
  IsOrderDelivery: bit,
  IsGiftOrderDelivery: bit,
  PendingReturnRequestCount: int,
  /** 0 for a customer made on a device until the company has confirmed him. */
  IsConfirmed: bit,
  IsStandby: bit,
});
export type Customer = Row<typeof bfrdCustomer>;

export const bfrdGeo = table('bfrdGeo', {
  GeoID: int,
  GeoParentID: int,
  GeoLevelNo: int,
  ...inLanguages('GeoDesc'),
});
export type Geo = Row<typeof bfrdGeo>;

export const bfrdGeoLevel = table('bfrdGeoLevel', { GeoLevelNo: int, ...inLanguages('GeoLevelDesc') });
export type GeoLevel = Row<typeof bfrdGeoLevel>;

export const bfrdPaymentMethod = table('bfrdPaymentMethod', {
  PaymentMethodID: int,
  ...inLanguages('PaymentMethod'),
});
export type PaymentMethod = Row<typeof bfrdPaymentMethod>;

export const bfrdPaymentTerm = table('bfrdPaymentTerm', {
  PaymentTermID: int,
  ...inLanguages('PaymentTermDesc'),
  PaymentTermDueDays: int,
  PaymentTermNearDueDays: int,
  StartDueID: int,
});
export type PaymentTerm = Row<typeof bfrdPaymentTerm>;

/** The invoices that a customer has not paid in full. */
export const bfrdInvoiceAging = table('bfrdInvoiceAging', {
  CustomerID: int,
  InvoiceType: int,
  InvoiceNumber: text,
  InvoiceDate: dateTime,
  InvoiceDueDate: dateTime,
  InvoiceNearDueDate: dateTime.null,
  InvoiceTotalVal: decimal,
  InvoicePaidVal: decimal,
  /** Paid on this device since the last download. */
  NewPaymentVal: decimal,
  PaymentStatusID: text,
});
export type InvoiceAging = Row<typeof bfrdInvoiceAging>;

export const indexes = [
  index(bfrdCustomer, 'CustomerID'),
  index(bfrdGeo, 'GeoID'),
  index(bfrdInvoiceAging, 'CustomerID'),
];
