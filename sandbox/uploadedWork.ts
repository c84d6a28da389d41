/** What the company knows from its devices shows in the master data of the next download. */
import { toDateTolkaString } from '../src/base/dates.ts';
import type { Customer } from '../src/data/tables/customers.ts';
import type { Dashboard } from '../src/data/tables/dashboard.ts';
import type { HHUser } from '../src/data/tables/users.ts';
import type { OwnerVou } from '../src/data/tables/vouchers.ts';
import { type CompanyData, tableOf } from './data.ts';
import type { Records } from './records.ts';

/**
 * The changes are made on the rows that tableOf hands out, and nothing is returned. Numbers and
 * passwords come out the same if this runs twice on the same rows, but visits would be counted
 * again.
 */
export function applyUploads(data: CompanyData, uploads: Records, ownerId: number, now: Date): void {
  continueNumbers(data, uploads, ownerId);
  changePasswords(data, uploads, ownerId);
  countVisits(data, uploads, ownerId, toDateTolkaString(now));
}

function continueNumbers(data: CompanyData, uploads: Records, ownerId: number): void {
  const serials = uploads.nextSerials(ownerId);
  for (const vou of tableOf<OwnerVou>(data, 'bfrdOwnerVou')) {
    // A serial only ever rises: 40 stays 40 against an uploaded 37 and becomes 43 against 43. A
    // type without uploads falls back to 0 and so keeps its own.
    vou.CurrentSerial = Math.max(vou.CurrentSerial, serials.get(vou.VouTypeID) ?? 0);
    if (vou.VouTypeCode !== 'LOGSERIAL') continue;
    for (const { HHLogSerial } of uploads.rows('bfruHHUserLog', ownerId)) {
      // A log numbered 57 lifts the serial to at least 58, one past the number already used.
      vou.CurrentSerial = Math.max(vou.CurrentSerial, Number(HHLogSerial) + 1);
    }
  }
}

function changePasswords(data: CompanyData, uploads: Records, ownerId: number): void {
  // Where a user has several changes, the last row wins.
  for (const { ConfigCode, ConfigID, ConfigFieldNText1 } of uploads.rows('bfruConfig', ownerId)) {
    const user = tableOf<HHUser>(data, 'bfrdHHUser').find(({ HHUserID }) => HHUserID === ConfigID);
    if (ConfigCode === 'ChangePassword' && user && ConfigFieldNText1)
      user.HHUserPassword = String(ConfigFieldNText1);
  }
}

const VISIT = 13;

function countVisits(data: CompanyData, uploads: Records, ownerId: number, today: string): void {
  const counters = tableOf<Dashboard>(data, 'bfrdDashboard');
  for (const log of uploads.rows('bfruHHUserLog', ownerId)) {
    // The action is tested inside the search, so a log of another kind finds no customer and is
    // skipped below.
    const customer = tableOf<Customer>(data, 'bfrdCustomer').find(
      ({ CustomerID }) => log.HHActionID === VISIT && String(CustomerID) === log.HHLogCustomCharField1,
    );
    const date = String(log.HHLogDate);
    if (!customer || !date.startsWith(today)) continue;
    customer.IsVisited = 1;
    customer._LastVisitDate = date;
    const counted = `${customer.InTodayRoute ? 'In' : 'Out'}RouteVisitedCustomersPer`;
    for (const counter of counters) {
      // The value is stored as text: without Number, '4' would become '41' and not '5'.
      if (counter.DashboardKey.startsWith(counted))
        counter.DashboardValue = String(Number(counter.DashboardValue) + 1);
    }
  }
}
