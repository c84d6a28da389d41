import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { bfrdHHUser, type HHUser } from '../../data/tables/users.ts';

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
  /** The password that the user chose on this device, in its stored form, and the one that the company had then. */
  OwnPassword: string | null;
  PasswordBefore: string | null;
};

const CHANGE = `FROM bfruConfig WHERE ConfigCode = 'ChangePassword' AND ConfigID = HHUserID`;
const LAST = 'ORDER BY Id DESC LIMIT 1';
const USERS = sql<LoginUser>`
  SELECT HHUserID, HHUserDescLan1, HHUserDescLan2, HHUserDescLan3, HHUserDescLan4, HHUserName, HHUserPassword,
    IsFirstLogin, IsPasswordReset, (SELECT ConfigFieldNText1 ${CHANGE} ${LAST}) AS OwnPassword,
    (SELECT _PasswordBefore ${CHANGE} ${LAST}) AS PasswordBefore
  FROM bfrdHHUser ORDER BY Id`;
/** What the user chose himself holds until the company has it: from then on it sends it, or a newer one. */
const PASSWORD = sql<{ Password: string }, [userId: number]>`
  SELECT COALESCE((SELECT ConfigFieldNText1 ${CHANGE} AND _IsUploaded <> 1 ${LAST}), HHUserPassword) AS Password
  FROM bfrdHHUser WHERE HHUserID = ?`;
/** A change that the company has not heard of came after the same password as the next one. */
const PASSWORD_OF_COMPANY = sql<{ Password: string }, [userId: number]>`
  SELECT COALESCE((SELECT _PasswordBefore ${CHANGE} AND _IsUploaded <> 1 ${LAST}), HHUserPassword) AS Password
  FROM bfrdHHUser WHERE HHUserID = ?`;

export const getUsers = (tx: Transaction) => tx.getData(USERS);
/** The password of a user in its stored form; none for one who is no longer there. */
export const passwordOf = async (tx: Transaction, userId: number): Promise<string | undefined> =>
  (await tx.getRecord(PASSWORD, userId))?.Password;
/** The password that the company has for a user, as far as the device knows. */
export const passwordOfCompany = async (tx: Transaction, userId: number): Promise<string | null> =>
  (await tx.getRecord(PASSWORD_OF_COMPANY, userId))?.Password ?? null;

const USER_COLUMNS = Object.keys(bfrdHHUser.columns) as (keyof HHUser)[];

/**
 * Puts the company's users in the place of those on the device. Users whom the device does not know stay out. False when
 * that would leave nobody who can sign in: then those on the device stay.
 */
export async function replaceUsers(tx: Transaction, sent: readonly HHUser[]): Promise<boolean> {
  const known = new Map((await getUsers(tx)).map((user) => [user.HHUserID, user]));
  const rows = sent.flatMap((user) => {
    const here = known.get(Number(user.HHUserID));
    return here ? [userRow(user, here)] : [];
  });
  if (rows.length === 0) return false;
  await tx.executeSql('DELETE FROM bfrdHHUser');
  await tx.insertData({ bfrdHHUser: rows });
  // The company has caught up with what these users chose here, or knows better. What it sends from now on is newer.
  const settled = sent.filter((user) => {
    const here = known.get(Number(user.HHUserID));
    return here?.OwnPassword && (user.HHUserPassword === here.OwnPassword || isNewer(user, here));
  });
  await tx.executeEach(
    `UPDATE bfruConfig SET ConfigFieldNText1 = NULL
     WHERE ConfigCode = 'ChangePassword' AND ConfigID = ? AND _IsUploaded = 1`,
    settled.map(({ HHUserID }) => [Number(HHUserID)]),
  );
  return true;
}

/** Whether the company sends a password that is neither the user's own nor the one before it. */
const isNewer = ({ HHUserPassword: sent }: HHUser, { OwnPassword, PasswordBefore }: LoginUser): boolean =>
  Boolean(sent && PasswordBefore) && sent !== OwnPassword && sent !== PasswordBefore;

/**
 * What the device knows better: whether the user has signed in and changed his password. He keeps the one he has where none
 * is sent, or he could never sign in again.
 */
const userRow = (sent: HHUser, here: LoginUser): object => ({
  ...Object.fromEntries(USER_COLUMNS.map((column) => [column, storable(sent[column])])),
  HHUserID: here.HHUserID,
  HHUserPassword:
    (!isNewer(sent, here) && here.OwnPassword) || storable(sent.HHUserPassword) || here.HHUserPassword,
  IsFirstLogin: here.IsFirstLogin,
  IsPasswordReset: here.IsPasswordReset,
});

/** Services also say yes and no in words of their own. */
const storable = (value: unknown): string | number | null => {
  if (typeof value === 'boolean') return Number(value);
  return typeof value === 'string' || typeof value === 'number' ? value : null;
};
