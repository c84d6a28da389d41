/**
 * What a warehouse asks the salesman to load, line by line, and what he answers. What he wants to unload from his van, where companies want to be
 * asked for it first, is written like an answer, with a type of its own.
 */
import { bit, dateTime, decimal, index, int, type Row, table, text } from './table.ts';

/** The `LoadRequestType` of what a warehouse asks for. */
export const LOAD_REQUEST = 70;

const request = { YearID: int, LoadRequestType: int, LoadRequestNumber: text };
const document = ['LoadRequestType', 'LoadRequestNumber'] as const;

/** The van's own store is at one end. Quantities count the smallest unit. */
const goods = {
  TransferorStoreID: int.null,
  RecipientStoreID: int.null,
  ItemID: int,
  ItemBatch: text,
  ItemStatusID: int,
  ItemQty: int,
};

/** 0 of what is not in batches. */
const batch = {
  BatchID: int,
  BatchNumber: text.null,
  BatchBarcode: text.null,
  BatchGRNumber: text.null,
  LotNumber: text.null,
  ProductionDate: dateTime.null,
  ExpiryDate: dateTime.null,
  GRNDate: dateTime.null,
  WHReceivedDate: dateTime.null,
  BestBeforeDate: dateTime.null,
  BatchCostPrice: decimal.null,
  BatchCode1: text.null,
  BatchCode2: text.null,
  BatchCode3: text.null,
  BatchCode4: text.null,
  BatchCode5: text.null,
  BatchCode6: text.null,
};

export const bfrdLoadRequestHeader = table('bfrdLoadRequestHeader', {
  ...request,
  LoadRequestBarcode: text.null,
  LoadRequestDate: dateTime.null,
  /** "N" until he has answered. */
  LoadRequestStatusID: text,
});
export type LoadRequest = Row<typeof bfrdLoadRequestHeader>;

export const bfrdLoadRequestDetail = table('bfrdLoadRequestDetail', { ...request, ...goods, ...batch });
export type RequestedGoods = Row<typeof bfrdLoadRequestDetail>;

const made = { HHUserID: int, VanID: int, RouteID: int };
const when = { LoadRequestDate: dateTime, LoadRequestFiscDate: dateTime };

export const bfruLoadRequestHeader = table(
  'bfruLoadRequestHeader',
  {
    ...request,
    LoadRequestSerial: int,
    LoadRequestBarcode: text.null,
    ...made,
    /** "A" is answered, "N" waits for the company. */
    LoadRequestStatusID: text,
    ...when,
  },
  [...document],
);

const answer = {
  ...request,
  ...made,
  ...goods,
  ItemUnitListID: int,
  /** What the van held of it. */
  VanQty: int,
  IsConfirmed: bit,
  ...when,
};

export const bfruLoadRequestDetail = table(
  'bfruLoadRequestDetail',
  answer,
  [...document, 'ItemID', 'ItemStatusID', 'ItemBatch'],
  { document },
);

export const bfruLoadRequestBatchDetail = table(
  'bfruLoadRequestBatchDetail',
  { ...answer, ...batch },
  [...document, 'ItemID', 'ItemStatusID', 'BatchID'],
  { document },
);

export const indexes = [
  index(bfrdLoadRequestDetail, 'LoadRequestNumber'),
  index(bfruLoadRequestDetail, 'LoadRequestNumber'),
  index(bfruLoadRequestBatchDetail, 'LoadRequestNumber'),
];
