/** Why a restricted operation was done and who approved it. */
import { bit, dateTime, inLanguages, int, type Row, table, text } from './table.ts';

/** The reasons that an operation offers. */
export const bfrdReasonUseAC = table('bfrdReasonUseAC', {
  ReasonUseACID: int,
  ACTransID: int,
  ...inLanguages('ReasonUseACDesc'),
});
export type ReasonUseAC = Row<typeof bfrdReasonUseAC>;

export const bfruACReason = table(
  'bfruACReason',
  {
    HHLogSerial: int,
    HHUserID: int,
    RouteID: int,
    TodayRouteID: int,
    CustomerID: int,
    ACReasonNumber: text,
    ACReasonType: int,
    ACReasonSerial: int,
    HHLogJourneyNo: int,
    HHLogVisitNo: int,
    ACTransID: int,
    ReasonUseACID: int,
    ...inLanguages('ReasonUseACDesc'),
    IsUsingAC: bit,
    ACID: int,
    ACReasonTransNumber: text.null,
    ACReasonTransType: int.null,
    ACReasonTransDate: dateTime.null,
    ACReasonDate: dateTime,
    ACUserID: int.null,
    ACParameter: text.null,
    ACReasonTransFiscDate: dateTime.null,
    ACReasonFiscDate: dateTime,
    IsOnline: bit,
  },
  ['ACReasonType', 'ACReasonNumber', 'ACTransID', 'ReasonUseACID', 'CustomerID'],
);
export type ACReason = Row<typeof bfruACReason>;
