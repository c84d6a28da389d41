/** The customers whom the salesman may serve, the areas they lie in and what they owe. */
import { asMoney } from '../sql.ts';
import { customerMaster } from './customerMaster.ts';
import { customerStamps } from './customerStamps.ts';
import { bit, dateTime, decimal, index, inLanguages, int, type Row, table, text } from './table.ts';

export const bfrdCustomer = table('bfrdCustomer', {
  ...customerMaster,
  CustomerNumber: text,
  CustomerNumberInt: int,
  CustomerRefNo: text.null,
  /** 0: he does not want his shop to be photographed. */
  AllowTakingPhotos: bit.null,

  // What he owes.
  CustomerBalance: decimal,
  /** What he has with the company besides, and may pay with. */
  CustomerPLBalance: decimal.null,
  OutstandingOrdersValue: decimal,
  TodayOutstandingOrdersValue: decimal,
  /** How many invoices he may leave open. */
  CustomerOutstandingInvoice: int.null,
  /** 1: his cheques and his credit together may come to more than `CustomerEngagementLimit`. */
  AllowOverEngagementLimit: bit.null,
  /** 1: what he buys on credit counts against the salesman's own limit. */
  ConsiderInSalesmanCreditLimit: bit.null,

  /** 1 at home, 2 abroad, 3 a part of the company. */
  CustomerSalesDirectionID: int,
  // Taxes on which the company's settings leave it to the customer.
  TaxExciseApplicable: bit,
  TaxExciseBonusPaidByCustomer: bit,
  TaxBonusApplicable: bit,
  TaxFreeInvoiceApplicable: bit,
  TaxFreeInvoicePaidByCustomer: bit,
  StampTaxApplicable: bit,
  /** An amount for each of his invoices. */
  StampTaxVal: decimal,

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
  /** The salesman whose van brings what others request for him. */
  AccompanyingOwnerID: int.null,
  /** The code by which the document service knows how his orders look. */
  OcrTemplateCode: text.null,
  /** The salesman who answers for him, as his papers may name him. */
  ...inLanguages('CustomerOwnerDesc'),
  /** What the QR codes of his papers say besides: a JSON object. */
  QRCodeJSONData: text.null,
});
export type Customer = Row<typeof bfrdCustomer>;

/** Whom the company has taken out of use. */
export const bfrdCustomerInactive = table('bfrdCustomerInactive', {
  CustomerID: int,
  CustomerNumber: text,
  ...inLanguages('CustomerDesc'),
  Latitude: decimal.null,
  Longitude: decimal.null,
});
export type InactiveCustomer = Row<typeof bfrdCustomerInactive>;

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
  /** From when the days count in which paying early is worth something; from its date where there is none. */
  InvoiceStartDueDate: dateTime.null,
  InvoiceTotalVal: decimal,
  InvoicePaidVal: decimal,
  /** Paid on this device since the last download. */
  NewPaymentVal: decimal,
  PaymentStatusID: text,
  /** The line of business that has sold it, where the company keeps them apart. */
  LineOfBusinessID: int.null,
});
export type InvoiceAging = Row<typeof bfrdInvoiceAging>;

/** An invoice that is not paid in full. */
export type OutstandingInvoice = InvoiceAging & { RemainingVal: number };

/** What the customer still owes of an invoice, for queries of this table. Below 0 he has paid too much. */
export const LEFT_TO_PAY = asMoney('InvoiceTotalVal - InvoicePaidVal - NewPaymentVal');
export const leftToPay = (
  one: Pick<InvoiceAging, 'InvoiceTotalVal' | 'InvoicePaidVal' | 'NewPaymentVal'>,
): number => one.InvoiceTotalVal - one.InvoicePaidVal - one.NewPaymentVal;

export const indexes = [
  index(bfrdCustomer, 'CustomerID'),
  index(bfrdGeo, 'GeoID'),
  index(bfrdInvoiceAging, 'CustomerID'),
];
