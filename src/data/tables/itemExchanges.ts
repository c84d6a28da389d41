/** Goods that went from one van to another. */
import { bit, dateTime, index, inLanguages, int, type Row, table, text } from './table.ts';

/** The colleagues with whom the salesman exchanges goods. */
export const bfrdOwnerExchange = table('bfrdOwnerExchange', {
  ToOwnerID: int,
  ...inLanguages('ToOwnerDesc'),
  DeviceSerial: text.null,
  DeviceIrAddress: text.null,
  DeviceBTAddress: text.null,
  DeviceWiFiAddress: text.null,
  /** 0: not with this one. */
  AllowItemExchange: bit.null,
  /** The only state of goods that he takes; any when empty. */
  ToOwnerItemStatusID: int.null,
});
export type ExchangePartner = Row<typeof bfrdOwnerExchange>;

const exchange = {
  /** The type and number of its voucher. Each of the two salesmen has one of his own. */
  ItemExchangeType: int,
  ItemExchangeNumber: text,
  HHUserID: int,
  VanID: int,
  /** "N" is offered, "A" has taken place. Of the others the goods are where they were: see `ExchangeStatus`. */
  ItemExchangeStatusID: text,
  ItemExchangeDate: dateTime,
  ItemExchangeFiscDate: dateTime,
};
const key = ['ItemExchangeType', 'ItemExchangeNumber'] as const;

export const bfruItemExchangeHeader = table(
  'bfruItemExchangeHeader',
  {
    ...exchange,
    ItemExchangeSerial: int,
    ItemExchangeBarcode: text.null,
    RouteID: int,
    /** The store that the van stands for. */
    StoreID: int.null,
    TransferorOwnerID: int,
    ...inLanguages('TransferorOwnerDesc'),
    RecipientOwnerID: int,
    ...inLanguages('RecipientOwnerDesc'),
    /** The goods have left this van; else they have come into it. */
    IsSender: bit,
    /** The same on both sides. */
    ExchUniqueID: text,
    ItemExchangeNote: text.null,
    ItemExchangeRefNo: text.null,
    /** 0: the colleague may not know yet that his goods are taken. */
    _IsAnswered: bit.null,
  },
  [...key],
);
export type ItemExchange = Row<typeof bfruItemExchangeHeader>;

export const bfruItemExchangeDetail = table(
  'bfruItemExchangeDetail',
  {
    ...exchange,
    ItemID: int,
    ItemUnitListID: int,
    ItemStatusID: int,
    /** The serial number, or the batch by its text. */
    ItemBatch: text,
    /** The last leaf of a booklet. */
    ItemBatchTo: text.null,
    /** In the smallest unit. */
    ItemQty: int,
    ItemCWQty: int,
  },
  [...key, 'ItemID', 'ItemStatusID', 'ItemBatch'],
  { document: key },
);
export type ItemExchangeLine = Row<typeof bfruItemExchangeDetail>;

/** How an exchange stands, by the letters that the company knows. */
export const ExchangeStatus = {
  offered: 'N',
  accepted: 'A',
  cancelled: 'C',
  sentBack: 'S',
  withdrawn: 'D',
  rejected: 'R',
} as const;
export type ExchangeStatusID = (typeof ExchangeStatus)[keyof typeof ExchangeStatus];

export const indexes = [index(bfruItemExchangeHeader, 'ExchUniqueID')];
