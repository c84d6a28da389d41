import type { Transaction } from '../../data/database/types.ts';
import { sql } from '../../data/sql.ts';
import type { HHUser } from '../../data/tables/users.ts';

export type LoginUser = Pick<
  HHUser,
  | 'HHUserID'
  | 'HHUserDescLan1'
  | 'HHUserDescLan2'
  | 'HHUserDescLan3'
  | 'HHUserDescLan4'
  | 'HHUserName'
  | 'HHUserPassword'
  | 'IsFirstLogin'
  | 'IsPasswordReset'
> & {
  /** The password that the user chose on this device. It holds until the company sends it itself. */
  OwnPassword: string | null;
};

const USER = `
  SELECT HHUserID, HHUserDescLan1, HHUserDescLan2, HHUserDescLan3, HHUserDescLan4, HHUserName, HHUserPassword,
    IsFirstLogin, IsPasswordReset,
    (SELECT ConfigFieldNText1 FROM bfruConfig
      WHERE ConfigCode = 'ChangePassword' AND ConfigID = HHUserID ORDER BY Id DESC LIMIT 1) AS OwnPassword
  FROM bfrdHHUser`;
const USERS = sql<LoginUser>`${USER} ORDER BY Id`;
const LOGIN_USER = sql<LoginUser, [userId: number]>`${USER} WHERE HHUserID = ?`;

export const getUsers = (tx: Transaction) => tx.getData(USERS);
export const getLoginUser = (tx: Transaction, userId: number) => tx.getRecord(LOGIN_USER, userId);

/** Puts the company's users in the place of those on the device. Users whom the device does not know stay out. */
export async function replaceUsers(tx: Transaction, sent: readonly HHUser[]): Promise<void> {
  const known = new Map((await getUsers(tx)).map((user) => [user.HHUserID, user]));
  const rows = sent.flatMap((user) => {
    const here = known.get(Number(user.HHUserID));
    return here ? [userRow(user, here)] : [];
  });
  await tx.executeSql('DELETE FROM bfrdHHUser');
  if (rows.length > 0) await tx.insertData({ bfrdHHUser: rows });
}

/** What the device knows better: whether the user has signed in and changed his password. */
const userRow = (sent: HHUser, here: LoginUser): HHUser => ({
  HHUserID: here.HHUserID,
  HHUserName: sent.HHUserName,
  HHUserDescLan1: sent.HHUserDescLan1 ?? null,
  HHUserDescLan2: sent.HHUserDescLan2 ?? null,
  HHUserDescLan3: sent.HHUserDescLan3 ?? null,
  HHUserDescLan4: sent.HHUserDescLan4 ?? null,
  HHUserPassword: here.OwnPassword ?? sent.HHUserPassword,
  PasswordSettingID: sent.PasswordSettingID ?? null,
  MinPasswordLength: sent.MinPasswordLength ?? null,
  CanExpired: sent.CanExpired ?? null,
  ExpiredPeriod: sent.ExpiredPeriod ?? null,
  IsFirstLogin: here.IsFirstLogin,
  IsPasswordReset: here.IsPasswordReset,
  DistributionTypeID: sent.DistributionTypeID ?? null,
  HHUserTel: sent.HHUserTel ?? null,
  HHUserMobile: sent.HHUserMobile ?? null,
  HHUserEmail: sent.HHUserEmail ?? null,
  HHUserPOBox: sent.HHUserPOBox ?? null,
  HHUserAddress: sent.HHUserAddress ?? null,
  HHUserCustomField1: sent.HHUserCustomField1 ?? null,
  HHUserCustomField2: sent.HHUserCustomField2 ?? null,
  HHUserCustomField3: sent.HHUserCustomField3 ?? null,
});
