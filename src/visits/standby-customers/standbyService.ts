/** What the company tells of a colleague's customers, and how one of them is taken over for a visit. */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Outcome } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';
import type { Customer, Geo } from '../../data/tables/customers.ts';
import type { ToOwner } from '../../data/tables/owner.ts';
import type { ListedCustomer } from '../lists/queries.ts';

const OTHER_SALESMEN = sql<
  ToOwner,
  [self: number]
>`SELECT * FROM bfrdToOwner WHERE ToOwnerID <> ? ORDER BY Id`;

export const otherSalesmen = ({ core }: App, tx: Transaction): Promise<ToOwner[]> =>
  tx.getData(OTHER_SALESMEN, core.getIntSetting('ownerId', 0));

const AREA_NAMES = sql<Geo>`SELECT GeoID, GeoDescLan1, GeoDescLan2, GeoDescLan3, GeoDescLan4 FROM bfrdGeo`;

/** What the company does not say of customers who are none of the salesman's. */
const UNKNOWN = {
  CustomerRefNo: null,
  _LastVisitDate: null,
  TaskCreationDate: null,
  TaskScheduleDate: null,
  IsOrderDelivery: 0,
  IsGiftOrderDelivery: 0,
  PendingReturnRequestCount: 0,
  IsConfirmed: 1,
} as const;

export type StandbyCustomer = ListedCustomer & Pick<Customer, 'GeoID'>;

export async function getSelectedSalesmanCustomers(
  { data, sync }: App,
  { ToOwnerID: toOwnerId }: ToOwner,
): Promise<Outcome<{ data: StandbyCustomer[] }>> {
  const outcome = await sync.request<{ data: StandbyCustomer[] }>('GetOwnerStandbyCustomers', { toOwnerId });
  if (!outcome.ok) return outcome;
  const areas = await data.transaction((tx) => tx.getHash('GeoID', AREA_NAMES));
  const customers = outcome.reply.data.map((row) => ({
    ...UNKNOWN,
    ...areas.get(row.GeoID),
    ...row,
    CustomerNumber: String(row.CustomerNumber ?? ''),
    // On the colleague's route he has another place than on one's own.
    CustomerSequence: 0,
    Distance: null,
  }));
  return { ok: true, reply: { ...outcome.reply, data: customers } };
}

export const getOwnerStandbyCustomersGeos = ({ sync }: App, { ToOwnerID: toOwnerId }: ToOwner) =>
  sync.request<{ data: Geo[] }>('GetOwnerStandbyCustomersGeos', { toOwnerId });

export const addSelectedOwnerStandbyCustomer = (
  { sync }: App,
  { ToOwnerID: toOwnerId }: ToOwner,
  customerId: number,
) => sync.request('AddSelectedOwnerStandbyCustomer', { toOwnerId, customerId }, { takesAnyAnswer: true });
