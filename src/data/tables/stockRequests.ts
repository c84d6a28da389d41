/** What the salesman asks a warehouse for: goods to load, or to take back. The kind of the voucher tells which. */
import { bit, dateTime, decimal, index, int, type Row, table, text, withDefault } from './table.ts';

const request = {
  /** The type and number of its voucher. */
  SRType: int,
  SRNumber: text,
  HHUserID: int,
  /** "N" is pending, "C" cancelled. */
  SRStatus: text,
  /** When the goods are wanted, and when they were asked for. */
  SRLoadDate: dateTime,
  SRDate: dateTime,
};
const key = ['SRType', 'SRNumber'] as const;

export const bfruSRHeader = table(
  'bfruSRHeader',
  {
    ...request,
    StoreID: int.null,
    SRSerial: text,
    SRBarcode: text,
    SRIsByAC: bit,
    /** -1 without a fixed route. */
    SmartRouteID: int,
  },
  [...key],
);
export type StockRequest = Row<typeof bfruSRHeader>;

/** Quantities count the smallest unit, and pieces of what is sold by weight. */
export const bfruSRDetail = table(
  'bfruSRDetail',
  {
    ...request,
    ItemID: int,
    /** Of goods that go back; what comes is sound. */
    ItemStatusID: withDefault(int, '0'),
    SRQty: int,
    SuggestedQty: int,
    /** Of goods that go back, what the van held in that state; else the same as is asked for. */
    OwnerQty: int,
    AverageHistoryQty: int,
    SRCWQty: int,
    OwnerCWQty: int,
    AverageHistoryCWQty: int,
    ItemCWUnitID: int,
    ItemCWNominalQty: decimal,
    /** What the warehouse had of it, where the company wants to know what the salesman saw. */
    ItemWHQty: decimal.null,
  },
  [...key, 'ItemID', 'ItemStatusID'],
  { document: key },
);
export type StockRequestLine = Row<typeof bfruSRDetail>;

export const indexes = [index(bfruSRDetail, 'SRNumber')];
