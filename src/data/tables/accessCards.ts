/** Operations that only a supervisor can allow: by whom, up to where, and why they were done. */
import { bit, dateTime, decimal, inLanguages, int, type Row, table, text } from './table.ts';

// What a salesman's device knows -------------------------------------------------------------------------------------

export const bfrdACTransaction = table('bfrdACTransaction', {
  ACTransID: int,
  /** The code by which the app asks, such as "CHNGITMPRICE". */
  ACTransCode: text,
  /** Names the operation in codes. A secret, as all such keys. */
  TransACKey: int,
  IsHaveReasons: bit,
  /** The step in the log of the day that it belongs to; 0 for none. */
  HHActionID: int,
  ...inLanguages('ACTransDesc'),
});
export type ACTransaction = Row<typeof bfrdACTransaction>;

/** Cards that a supervisor hands out. */
export const bfrdAccessCard = table('bfrdAccessCard', {
  ACID: int,
  ACBarcode: text,
  ...inLanguages('ACDesc'),
});
export type AccessCard = Row<typeof bfrdAccessCard>;

/** What a card allows. */
export const bfrdACPrivileges = table('bfrdACPrivileges', { ACID: int, ACTransID: int });
export type ACPrivilege = Row<typeof bfrdACPrivileges>;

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
  { isEntered: false },
);
export type ACReason = Row<typeof bfruACReason>;

// What a supervisor's device knows -----------------------------------------------------------------------------------

/** The salesmen of a supervisor, with their keys. */
export const bfrdSupervisorOwners = table('bfrdSupervisorOwners', {
  SupervisorOwnerID: int,
  SupervisorOwnerACKey: int,
  ...inLanguages('SupervisorOwnerDesc'),
});
export type SupervisorOwner = Row<typeof bfrdSupervisorOwners>;

/** The operations that a supervisor may allow; with 0 he may not. */
export const bfrdDynamicACPrivileges = table('bfrdDynamicACPrivileges', {
  ACTransID: int,
  AllowTransaction: bit,
});
export type DynamicACPrivilege = Row<typeof bfrdDynamicACPrivileges>;

/** How far a supervisor may allow an operation. */
export const bfrdACParameter = table('bfrdACParameter', {
  ACParamID: int,
  ACTransID: int,
  /** What is limited, such as "ItemDiscount". */
  ACParameterCode: text.null,
  /** "int" or "decimal". */
  ACParameterType: text.null,
  /** 1: the limits are worked out for the request at hand. */
  ACParameterOnline: bit.null,
  ACParameterMinVal: decimal.null,
  ACParameterMaxVal: decimal.null,
  ...inLanguages('ACParameterDesc'),
});
export type ACParameter = Row<typeof bfrdACParameter>;
