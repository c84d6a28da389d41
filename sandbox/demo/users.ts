/** Who can sign in. Every device of the practice company knows them all, so that each role can be tried on one. */
import type { AppType } from '../../src/app.ts';
import { storedPassword } from '../../src/data/device/password.ts';
import { bfrdHHUser, bfrdHHUserPrivilegeVou } from '../../src/data/tables/users.ts';
import { inLan, rows } from '../data.ts';
import { demo } from './demo.ts';
import { COMPANY_ID, nameOf, owners, type Role } from './owners.ts';
import { voucherKinds } from './vouchers.ts';

export interface User {
  HHUserID: number;
  role: Role;
  title: string;
  name: string;
  password: string;
}

export const users: readonly User[] = [
  { HHUserID: 1, role: 'salesman', title: 'Van salesman', name: 'sami', password: '1111' },
  { HHUserID: 2, role: 'merchandiser', title: 'Merchandiser', name: 'maya', password: '2222' },
  { HHUserID: 3, role: 'supervisor', title: 'Supervisor', name: 'huda', password: '3333' },
  { HHUserID: 4, role: 'storekeeper', title: 'Warehouse keeper', name: 'walid', password: '4444' },
  { HHUserID: 5, role: 'cashier', title: 'Cashier', name: 'carla', password: '5555' },
  { HHUserID: 6, role: 'colleague', title: 'His colleague', name: 'omar', password: '6666' },
  { HHUserID: 7, role: 'surveyor', title: 'Survey supervisor', name: 'nadia', password: '7777' },
];

/** In one browser, each name of this machine is a device of its own: the first user's is `localhost` itself. */
export const hostOf = ({ name }: User): string =>
  name === users[0]?.name ? 'localhost' : `${name}.localhost`;

/** The supervisor's as well, for browsers that know no other names of this machine. */
const NUMBER = '127.0.0.1';

/** Whose device calls this host, if it is one of theirs. */
export const userAt = (host: string): User | undefined =>
  users.find((user) => hostOf(user) === host || (user.role === 'supervisor' && host === NUMBER));

/** The app that each role works with. */
export const appTypes: Record<Role, AppType> = {
  salesman: 'Tolka',
  colleague: 'Tolka',
  cashier: 'Tolka',
  merchandiser: 'KyMerchandising',
  supervisor: 'KySupervisor',
  surveyor: 'KySupervisor',
  storekeeper: 'KyStore',
};

/** Made once for each deployment, since it takes its time on purpose. */
const passwords = new Map<string, Promise<string[]>>();
function storedPasswords(dbVersion: string): Promise<string[]> {
  const stored =
    passwords.get(dbVersion) ??
    Promise.all(
      users.map(({ HHUserID, password }) =>
        storedPassword(password, { dbVersion, CompanyID: COMPANY_ID, HHUserID }),
      ),
    );
  passwords.set(dbVersion, stored);
  return stored;
}

const ALL_PRIVILEGES = 1 + 2 + 4 + 8 + 16 + 32;
const VIEW_AND_PRINT = 2 + 16 + 32;

/** Who sells makes these documents. The others only look at them. */
const SELLERS: readonly Role[] = ['salesman', 'colleague', 'cashier'];
const SALES = ['CASHINV', 'CREDITINV', 'FREEINV', 'RETURN', 'RECEIPT'];

const privilegesOf = (role: Role, code: string): number =>
  SALES.includes(code) && !SELLERS.includes(role) ? VIEW_AND_PRINT : ALL_PRIVILEGES;

export default demo(async ({ dbVersion }) => {
  const stored = await storedPasswords(dbVersion);
  return [
    rows(
      bfrdHHUser,
      users.map(({ HHUserID, role, name }, index) => {
        return {
          HHUserID,
          HHUserName: name,
          ...inLan('HHUserDesc', nameOf(owners[role])),
          HHUserPassword: stored[index]!,
          PasswordSettingID: 1,
          MinPasswordLength: 4,
          CanExpired: 0,
          IsFirstLogin: 0,
          IsPasswordReset: 0,
          HHUserEmail: `${name}@greenvalley.example`,
        };
      }),
    ),
    rows(
      bfrdHHUserPrivilegeVou,
      users.flatMap(({ HHUserID, role }) =>
        voucherKinds.map(({ VouTypeCode, VouTypeID }, index) => ({
          HHUserID,
          VouType: VouTypeID,
          Privilege: privilegesOf(role, VouTypeCode),
          HolidayPrivilege: privilegesOf(role, VouTypeCode),
          StartTime: '19000101000000000',
          EndTime: '19000101235959000',
          Sequence: index + 1,
        })),
      ),
    ),
  ];
});
