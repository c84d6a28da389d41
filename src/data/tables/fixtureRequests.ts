/** Fridges, stands and the like that customers want of the company. */
import { dateTime, int, type Row, table, text } from './table.ts';

const document = ['FixtureRequestType', 'FixtureRequestNumber'] as const;

/** What stands in the header and on each line. */
const columns = {
  FixtureRequestType: int,
  FixtureRequestNumber: text,
  YearID: int,
  HHUserID: int,
  VanID: int,
  RouteID: int,
  TodayRouteID: int,
  CustomerID: int,
  FixtureRequestDate: dateTime,
  FixtureRequestFiscDate: dateTime,
};

export const bfruFixtureRequestHeader = table(
  'bfruFixtureRequestHeader',
  {
    ...columns,
    FixtureRequestSerial: int,
    ACID: int.null,
    JourneyNo: int,
    VisitNo: int,
    /** "A" is valid, "C" cancelled. */
    FixtureRequestStatusID: text,
    FixtureRequestNote: text.null,
  },
  [...document],
);

export const bfruFixtureRequestDetail = table(
  'bfruFixtureRequestDetail',
  { ...columns, ItemID: int, ItemUnitListID: int, FixtureRequestQty: int },
  [...document, 'ItemID'],
  { document },
);
export type FixtureRequestLine = Row<typeof bfruFixtureRequestDetail>;
