/** Goods that customers give back, and their requests to do so. */
import { attempts, batch, earnedWith, line, lineItem, madeBy, named, totals } from './documents.ts';
import { bit, dateTime, decimal, index, int, type Row, table, text, withDefault } from './table.ts';

/** The invoice that the goods were sold with; of several, their numbers. */
const soldWith = {
  ReturnInvoiceType: int.null,
  ReturnInvoiceNumber: text.null,
  ReturnInvoiceID: int.null,
  ReturnInvoiceGuid: text.null,
  ReturnInvoiceTotalVal: decimal.null,
};

/** The invoice on the same voucher. */
const beside = { _InvoiceType: int.null, _InvoiceNumber: text.null };

export const bfruReturnHeader = table(
  'bfruReturnHeader',
  {
    ReturnType: int,
    ReturnNumber: text,
    ReturnSerial: int,
    ReturnBarcode: text.null,
    ...madeBy,
    LineOfBusinessID: int.null,
    ReturnStatusID: text,
    ReturnDate: dateTime,
    ReturnFiscDate: dateTime,
    ...named('Return', totals),
    ...attempts,
    ReturnNote: text.null,
    IsDeliveryNote: bit,
    ...soldWith,
    ...beside,
    ...earnedWith,
    /** The request that it fulfils. */
    DocumentType: int.null,
    DocumentNumber: text.null,
    /** Whether what was downloaded last of its invoice knows of it. */
    _IsCounted: withDefault(bit, '0'),
  },
  ['ReturnType', 'ReturnNumber'],
);
export type ReturnHeader = Row<typeof bfruReturnHeader>;

const returned = { ReturnType: int, ReturnNumber: text };
/** The invoice that the goods of a line were sold with, 0 and '' without one. Those of several invoices have a line for each. */
const ofInvoice = {
  InvoiceID: int.null,
  InvoiceType: int,
  InvoiceNumber: text,
  InvoiceDate: dateTime.null,
};
/** How the company counts what comes back. */
const limits = { IncludedInReturnLimitValidation: bit, ReturnProductionDate: dateTime.null };

export const bfruReturnDetail = table(
  'bfruReturnDetail',
  { ...returned, ...lineItem, ...named('Return', line), ...limits, ...ofInvoice },
  ['ReturnType', 'ReturnNumber', 'ItemID', 'ItemStatusID', 'ItemBatch', 'InvoiceType', 'InvoiceNumber'],
  { document: ['ReturnType', 'ReturnNumber'] },
);
export type ReturnDetail = Row<typeof bfruReturnDetail>;

export const bfruReturnBatchDetail = table(
  'bfruReturnBatchDetail',
  { ...returned, ...lineItem, ...batch, ...named('Return', line) },
  ['ReturnType', 'ReturnNumber', 'ItemID', 'ItemStatusID', 'BatchID'],
  { document: ['ReturnType', 'ReturnNumber'] },
);
export type ReturnBatchDetail = Row<typeof bfruReturnBatchDetail>;

export const bfruReturnRequestHeaderV2 = table(
  'bfruReturnRequestHeaderV2',
  {
    ReturnRequestType: int,
    ReturnRequestNumber: text,
    ReturnRequestSerial: int,
    ReturnRequestBarcode: text.null,
    ...madeBy,
    LineOfBusinessID: int.null,
    ReturnRequestStatusID: text,
    ReturnRequestDate: dateTime,
    ReturnRequestFiscDate: dateTime,
    ...named('ReturnRequest', totals),
    ...attempts,
    ReturnRequestNote: text.null,
    ...soldWith,
    ...beside,
  },
  ['ReturnRequestType', 'ReturnRequestNumber'],
);
export type ReturnRequestHeader = Row<typeof bfruReturnRequestHeaderV2>;

const requested = { ReturnRequestType: int, ReturnRequestNumber: text };

export const bfruReturnRequestDetailV2 = table(
  'bfruReturnRequestDetailV2',
  { ...requested, ...lineItem, ...named('ReturnRequest', line), ...limits, ...ofInvoice },
  // biome-ignore format: like the others
  ['ReturnRequestType', 'ReturnRequestNumber', 'ItemID', 'ItemStatusID', 'ItemBatch', 'InvoiceType', 'InvoiceNumber'],
  { document: ['ReturnRequestType', 'ReturnRequestNumber'] },
);
export type ReturnRequestDetail = Row<typeof bfruReturnRequestDetailV2>;

export const bfruReturnRequestBatchDetailV2 = table(
  'bfruReturnRequestBatchDetailV2',
  { ...requested, ...lineItem, ...batch, ...named('ReturnRequest', line) },
  ['ReturnRequestType', 'ReturnRequestNumber', 'ItemID', 'ItemStatusID', 'BatchID'],
  { document: ['ReturnRequestType', 'ReturnRequestNumber'] },
);

export const indexes = [index(bfruReturnHeader, 'ReturnNumber'), index(bfruReturnDetail, 'ReturnNumber')];
