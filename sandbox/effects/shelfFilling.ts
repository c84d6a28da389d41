/** What was found on the shelves today tells how full they are: at each customer, and of the whole day. */
import { grouped } from '../../src/base/arrays.ts';
import { toDateTolkaString } from '../../src/base/dates.ts';
import type { Dashboard } from '../../src/data/tables/dashboard.ts';
import type { DistributionDetail, DistributionHeader } from '../../src/data/tables/distributions.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';
import { CANCELLED } from '../records.ts';

export default effect((data, { now, uploaded }) => {
  const today = toDateTolkaString(now);
  const headers = uploaded<DistributionHeader>('bfruDistributionHeader').filter(
    ({ DistDate, DistStatusID }) => DistDate.startsWith(today) && DistStatusID !== CANCELLED,
  );
  const lines = grouped(
    uploaded<DistributionDetail>('bfruDistributionDetail'),
    ({ DistNumber }) => DistNumber,
  );
  const counters = tableOf<Dashboard>(data, 'bfrdDashboard');
  const counterOf = (key: string, CustomerID: number | null) =>
    counters.find((one) => one.DashboardKey === key && (one.CustomerID ?? null) === CustomerID);
  const set = (key: string, value: number, CustomerID: number | null = null) => {
    const counter = counterOf(key, CustomerID);
    if (counter) counter.DashboardValue = String(value);
  };
  let filledToday = 0;
  // The last check of a shop holds.
  for (const [CustomerID, { DistNumber }] of new Map(headers.map((one) => [one.CustomerID, one]))) {
    const found = (lines.get(DistNumber) ?? []).filter(({ DistShelfQty }) => DistShelfQty > 0).length;
    const places = Number(counterOf('FilledQtyLastVisitAllCount', CustomerID)?.DashboardValue ?? 0);
    const filled = Math.min(found, places);
    set('FilledQtyTodayCount', filled, CustomerID);
    set('FilledQtyTodayAllCount', places, CustomerID);
    filledToday += filled;
  }
  set('CustomerLocationsItemFilledCount', filledToday);
});
