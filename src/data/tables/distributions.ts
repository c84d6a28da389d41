/** What was found of the company's goods in a customer's shop: on the shelf, and in the store room. */
import { madeInVisit } from './documents.ts';
import { bit, dateTime, guid, index, int, type Row, table, text } from './table.ts';

export const bfruDistributionHeader = table(
  'bfruDistributionHeader',
  {
    /** A distribution, or a check of what the customer has sold. */
    DistType: int,
    DistNumber: text,
    DistSerial: int,
    ...madeInVisit,
    /** "A" is valid, "C" cancelled. */
    DistStatusID: text,
    DistNote: text.null,
    DistDate: dateTime,
    DistFiscDate: dateTime,
    /** Its lines tell the goods by their dates. */
    DistributionIsDateBatched: bit,
  },
  ['DistType', 'DistNumber'],
);
export type DistributionHeader = Row<typeof bfruDistributionHeader>;

export const bfruDistributionDetail = table(
  'bfruDistributionDetail',
  {
    DistType: int,
    DistNumber: text,
    YearID: int,
    ItemID: int,
    /** A serial, or a date. */
    ItemBatch: text,
    ItemUnitListID: int,
    DistShelfQty: int,
    DistStoreQty: int,
    MustStockItem: bit,
    PictureID: guid.null,
  },
  ['DistType', 'DistNumber', 'ItemID', 'ItemBatch'],
  { document: ['DistType', 'DistNumber'] },
);
export type DistributionDetail = Row<typeof bfruDistributionDetail>;

/** The dates that an item had when it was counted at a customer last: the next count begins with them. */
export const bfrdDistributionSuggestedBatch = table('bfrdDistributionSuggestedBatch', {
  CustomerID: int,
  ItemID: int,
  ItemBatch: text,
});
export type SuggestedBatch = Row<typeof bfrdDistributionSuggestedBatch>;

/** How serials of an item are written: a regular expression. */
export const bfrdItemSerialFormat = table('bfrdItemSerialFormat', {
  ItemID: int,
  ItemSerialExpressionText: text,
});
export type ItemSerialFormat = Row<typeof bfrdItemSerialFormat>;

export const indexes = [
  index(bfrdDistributionSuggestedBatch, 'CustomerID'),
  index(bfruDistributionHeader, 'DistNumber'),
  index(bfruDistributionDetail, 'DistNumber'),
];
