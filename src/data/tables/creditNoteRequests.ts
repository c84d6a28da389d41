/** Customers who want money back for an invoice ask for a credit note: what they have asked for here, and what the company knows of before. */
import { dateTime, decimal, index, int, type Row, table, text } from './table.ts';

/** Of each item of an earlier invoice, how much was asked for, and how much still can be. */
export const bfrdInvoiceCreditNoteRequestHistory = table('bfrdInvoiceCreditNoteRequestHistory', {
  InvoiceID: int,
  ItemID: int,
  ItemCreditNoteRequestVal: decimal,
  ItemCreditNoteRequestRemainVal: decimal,
});
export type RequestedBefore = Row<typeof bfrdInvoiceCreditNoteRequestHistory>;

const request = { CreditNoteRequestTypeID: int, CreditNoteRequestNumber: text };
const document = ['CreditNoteRequestTypeID', 'CreditNoteRequestNumber'] as const;

export const bfruCreditNoteRequest = table(
  'bfruCreditNoteRequest',
  {
    ...request,
    CreditNoteRequestSerial: int,
    /** "N" is new, "C" cancelled. */
    CreditNoteRequestStatusID: text,
    CustomerID: int,
    HHUserID: int,
    /** Without an invoice a sum was asked for. */
    InvoiceID: int.null,
    CreditNoteRequestTotalValue: decimal,
    CreditNoteRequestCustomReason: text.null,
    CreditNoteRequestCreationDate: dateTime,
    /** How much of each item, where it is not all of it. */
    CreditNoteRequestPercentage: int,
    DigitalSignature: text.null,
    DigitalSignatureCode: text.null,
  },
  [...document],
);
export type CreditNoteRequest = Row<typeof bfruCreditNoteRequest>;

export const bfruCreditNoteRequestItems = table(
  'bfruCreditNoteRequestItems',
  {
    ...request,
    ItemID: int,
    InvoiceID: int,
    InvoiceItemPrice: decimal,
    /** What the customer has paid for it. */
    InvoiceItemTotalValue: decimal,
    ItemCreditNoteRequestVal: decimal,
  },
  [...document, 'ItemID'],
  { document },
);
export type CreditNoteRequestItem = Row<typeof bfruCreditNoteRequestItems>;

export const bfruCreditNoteRequestReasons = table(
  'bfruCreditNoteRequestReasons',
  { ...request, ReasonUseACID: int },
  [...document, 'ReasonUseACID'],
  { document },
);

export const indexes = [index(bfrdInvoiceCreditNoteRequestHistory, 'InvoiceID')];
