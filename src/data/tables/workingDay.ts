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
export const bfruOwnerWorkingDay = table('bfruOwnerWorkingDay', record, ['WorkingDayID'], {
  among: bfrdOwnerWorkingDay,
});
export type WorkingDay = Row<typeof bfrdOwnerWorkingDay>;

/** What was counted when a day was closed: the cash of a currency, all of it in the base currency. */
const cash = {
  WorkingDayCashPaymentCountedID: guid,
  WorkingDayID: guid,
  PaymentAmount: decimal,
  CurrencyID: int,
  CurrConvRate: decimal,
  /** What there should have been. */
  OriginalPaymentAmount: decimal,
};
export const bfrdOwnerWorkingDayCashPaymentCounted = table('bfrdOwnerWorkingDayCashPaymentCounted', cash);
export const bfruOwnerWorkingDayCashPaymentCounted = table(
  'bfruOwnerWorkingDayCashPaymentCounted',
  cash,
  ['WorkingDayCashPaymentCountedID'],
  { document: ['WorkingDayID'], among: bfrdOwnerWorkingDayCashPaymentCounted },
);
export type CountedCash = Row<typeof bfruOwnerWorkingDayCashPaymentCounted>;

/** And any other payment, by the voucher that has collected it. */
const others = {
  WorkingDayNonCashPaymentCountedID: guid,
  WorkingDayID: guid,
  VouType: int,
  VouNumber: text,
  PaymentType: int,
  PaymentNumber: text,
  CurrencyID: int,
  CurrConvRate: decimal,
  PaymentAmount: decimal,
  OriginalPaymentAmount: decimal,
};
export const bfrdOwnerWorkingDayNonCashPaymentCounted = table(
  'bfrdOwnerWorkingDayNonCashPaymentCounted',
  others,
);
export const bfruOwnerWorkingDayNonCashPaymentCounted = table(
  'bfruOwnerWorkingDayNonCashPaymentCounted',
  others,
  ['WorkingDayNonCashPaymentCountedID'],
  { document: ['WorkingDayID'], among: bfrdOwnerWorkingDayNonCashPaymentCounted },
);
export type CountedPaymentRow = Row<typeof bfruOwnerWorkingDayNonCashPaymentCounted>;
