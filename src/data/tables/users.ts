/** Who may sign in on the device, and what each may do with the kinds of vouchers. */
import { bit, dateTime, inLanguages, int, type Row, secret, table, text } from './table.ts';

export const bfrdHHUser = table('bfrdHHUser', {
  HHUserID: int,
  HHUserName: text,
  ...inLanguages('HHUserDesc'),
  /** The password in its stored form, never as typed. */
  HHUserPassword: text,
  PasswordSettingID: int.null,
  MinPasswordLength: int.null,
  CanExpired: bit.null,
  ExpiredPeriod: int.null,
  IsFirstLogin: bit.null,
  IsPasswordReset: bit.null,
  DistributionTypeID: int.null,
  HHUserTel: text.null,
  HHUserMobile: text.null,
  HHUserEmail: text.null,
  HHUserPOBox: text.null,
  HHUserAddress: text.null,
  HHUserCustomField1: text.null,
  HHUserCustomField2: text.null,
  HHUserCustomField3: text.null,
});
export type HHUser = Row<typeof bfrdHHUser>;

export const bfrdHHUserPrivilegeVou = table('bfrdHHUserPrivilegeVou', {
  HHUserID: int,
  VouType: int,
  /** Sums of the product controller's voucher privileges. */
  Privilege: int,
  HolidayPrivilege: int,
  /** Only the time of day counts. */
  StartTime: dateTime,
  EndTime: dateTime,
  Sequence: int.null,
});
export type HHUserPrivilegeVou = Row<typeof bfrdHHUserPrivilegeVou>;

/** What a user changed for himself on the device, such as his password. */
export const bfruConfig = table(
  'bfruConfig',
  {
    ConfigCode: text,
    ConfigID: int,
    ConfigFieldInt1: int.null,
    ConfigFieldNText1: text.null,
    IsPasswordReset: bit.null,
    IsFirstLogin: bit.null,
    /** The stored password that the company had when this one was chosen. Whatever else it sends is newer than both. */
    _PasswordBefore: secret,
  },
  ['ConfigCode', 'ConfigID'],
  { isEntered: false },
);
export type Config = Row<typeof bfruConfig>;
