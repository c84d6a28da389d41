/** The salesman's business day: opened, worked and closed with its cash. */
import { dateTime, decimal, guid, int, type Row, table, text } from './table.ts';

const record = {
  WorkingDayID: guid,
  WorkingDayType: int,
  WorkingDayNumber: text,
  WorkingDaySerial: text,
  /** "O" open, "C" closed by the user, "R" closed by the system. */
  WorkingDayStatusID: text,
  WorkingDayOpenBySystemHHUserID: int,
  WorkingDayCloseBySystemHHUserID: int.null,
  WorkingDayDate: dateTime,
  WorkingDayOpenDate: dateTime,
  WorkingDayCloseDate: dateTime.null,
  WorkingDayNote: text.null,
  WorkingDayOpenBalanceAmount: decimal,
  WorkingDayCloseAmount: decimal.null,
  WorkingDayCloseDifferenceAmount: decimal.null,
};

export const bfrdOwnerWorkingDay = table('bfrdOwnerWorkingDay', record);
export const bfruOwnerWorkingDay = table('bfruOwnerWorkingDay', record, ['WorkingDayID']);
export type WorkingDay = Row<typeof bfrdOwnerWorkingDay>;
