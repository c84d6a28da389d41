/** What customers have really got of the invoices that the company has made out to them, and who has brought it. */
import { dateTime, inLanguages, int, type Row, table, text } from './table.ts';

export const bfrdDeliveryPerson = table('bfrdDeliveryPerson', {
  DeliveryPersonID: int,
  ...inLanguages('DeliveryPersonDesc'),
});
export type DeliveryPerson = Row<typeof bfrdDeliveryPerson>;

const document = ['InvoiceDeliveryType', 'InvoiceDeliveryNumber'] as const;

export const bfruInvoiceDeliveryHeader = table(
  'bfruInvoiceDeliveryHeader',
  {
    InvoiceDeliveryType: int,
    InvoiceDeliveryNumber: text,
    InvoiceDeliverySerial: int,
    InvoiceDeliveryBarcode: text.null,
    YearID: int,
    HHUserID: int,
    VanID: int,
    RouteID: int,
    TodayRouteID: int,
    HHLogJourneyNo: int,
    HHLogVisitNo: int,
    CustomerID: int,
    /** "A" is valid, "C" cancelled. */
    InvoiceDeliveryStatusID: text,
    InvoiceDeliveryDate: dateTime,
    InvoiceDeliveryFiscDate: dateTime,
    /** The invoice that was delivered. */
    DocumentType: int,
    DocumentNumber: text,
    DeliveryPersonID: int.null,
    InvoiceDeliveryReferenceNumber: text.null,
    InvoiceDeliveryRefDate: dateTime.null,
    InvoiceDeliveryNote: text.null,
    DigitalSignature: text.null,
    DigitalSignatureCode: text.null,
  },
  [...document],
);
export type InvoiceDelivery = Row<typeof bfruInvoiceDeliveryHeader>;

const line = {
  InvoiceDeliveryType: int,
  InvoiceDeliveryNumber: text,
  /** An item may stand on an invoice several times. */
  InvoiceDeliveryLineNo: int,
  YearID: int,
  ItemID: int,
  ItemStatusID: int,
  /** Why some of it was missing. */
  ItemStatusReasonID: int.null,
  InvoiceOriginalQty: int,
  InvoiceDeliveredQty: int,
  InvoiceDifferenceQty: int,
};

export const bfruInvoiceDeliveryDetail = table(
  'bfruInvoiceDeliveryDetail',
  line,
  [...document, 'InvoiceDeliveryLineNo'],
  { document },
);

/** Lines of goods in batches stand apart, on paper as well. */
export const bfruInvoiceDeliveryBatchDetail = table(
  'bfruInvoiceDeliveryBatchDetail',
  { ...line, BatchID: int, ItemBatch: text.null, ExpiryDate: dateTime.null },
  [...document, 'InvoiceDeliveryLineNo'],
  { document },
);
