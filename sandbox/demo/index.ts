/** The master data of a food distributor, as one of its devices receives it. */
import { type CompanyData, companyData } from '../data.ts';
import { customerTables } from './customers.ts';
import { dashboardTables } from './dashboard.ts';
import { daysFrom } from './days.ts';
import { itemTables } from './items.ts';
import { mediaTables } from './media.ts';
import { menuTables } from './menus.ts';
import { ownerTables, type Role } from './owners.ts';
import { settingTables } from './settings.ts';
import { userTables } from './users.ts';
import { visitTables } from './visits.ts';
import { voucherTables } from './vouchers.ts';

export async function demoData(role: Role, dbVersion: string, today: Date): Promise<CompanyData> {
  const days = daysFrom(today);
  return companyData(
    ...settingTables(days),
    ...ownerTables(role),
    ...(await userTables(dbVersion)),
    ...menuTables(),
    ...customerTables(days),
    ...visitTables(days),
    ...itemTables(),
    ...voucherTables(),
    ...mediaTables(days),
    ...dashboardTables(),
  );
}
