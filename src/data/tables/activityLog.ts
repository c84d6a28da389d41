/** Each step of the salesman's work, and where he was. */
import { bit, dateTime, decimal, index, int, type Row, table, text } from './table.ts';

export const bfruHHUserLog = table(
  'bfruHHUserLog',
  {
    HHActionID: int,
    HHLogSerial: int,
    HHLogJourneyID: int,
    HHLogVisitID: int,
    HHUserID: int,
    HHComponentID: text,
    HHLogCustomCharField1: text.null,
    HHLogCustomCharField2: text.null,
    HHLogCustomCharField3: text.null,
    HHLogCustomCharField4: text.null,
    HHLogCustomIntField1: int.null,
    HHLogCustomIntField2: int.null,
    HHLogCustomNumField: decimal.null,
    IsUsingAC: bit,
    HHLogACCode: text.null,
    HHLogTransNumber: text.null,
    HHLogTransType: int.null,
    HHLogTransDate: dateTime.null,
    HHLogDate: dateTime,
    Longitude: decimal,
    Latitude: decimal,
    HHLogTransFiscDate: dateTime.null,
    HHLogFiscDate: dateTime,
  },
  ['HHLogSerial'],
  { isEntered: false },
);
export type UserLog = Row<typeof bfruHHUserLog>;

export const bfruGpsLog = table(
  'bfruGpsLog',
  {
    GpsLogDate: dateTime,
    HHUserID: text,
    Latitude: decimal,
    Longitude: decimal,
    Accuracy: decimal.null,
    GpsFullInfo: text,
  },
  ['GpsLogDate'],
  { isEntered: false },
);
export type GpsLog = Row<typeof bfruGpsLog>;

export const indexes = [index(bfruHHUserLog, 'HHActionID')];
