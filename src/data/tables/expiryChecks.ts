/** The dates and the damage of goods in a customer's shop. */
import { bit, dateTime, int, type Row, table, text } from './table.ts';

const check = {
  SupervisorID: int.null,
  HHUserID: int,
  VanID: int,
  CustomerID: int,
  ExpiryTrackDate: dateTime,
  /** "A" is valid, "C" cancelled. */
  ExpiryTrackStatusID: text,
  ExpiryTrackTypeID: int,
  ExpiryTrackNumber: text,
  RouteID: int,
  TodayRouteID: int,
};
const document = ['ExpiryTrackTypeID', 'ExpiryTrackNumber'] as const;

export const bfruItemExpiryTrackHeader = table(
  'bfruItemExpiryTrackHeader',
  {
    ...check,
    ACID: int.null,
    HHLogJourneyNo: int,
    HHLogVisitNo: int,
    HasPhotos: bit,
    ExpiryTrackNotes: text,
    ExpiryTrackSerial: int,
  },
  [...document],
);
export type ExpiryTrackHeader = Row<typeof bfruItemExpiryTrackHeader>;

/** What was found of an item with one date, in its smallest unit. */
export const bfruItemExpiryTrackDetail = table(
  'bfruItemExpiryTrackDetail',
  {
    ...check,
    ItemID: int,
    ItemExpiryDate: dateTime,
    ItemValidQty: int,
    ItemDamagedQty: int,
    /** Of the damaged ones. */
    ItemRepackedQty: int,
    ItemExpiryNotes: text,
  },
  [...document, 'ItemID', 'ItemExpiryDate'],
  { document },
);
export type ExpiryTrackDetail = Row<typeof bfruItemExpiryTrackDetail>;
