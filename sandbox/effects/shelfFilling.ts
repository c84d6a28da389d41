/** What was found on the shelves today tells how full they are: at each customer, and of the whole day. */
import { grouped, sumOf } from '../../src/base/arrays.ts';
import { toDateTolkaString } from '../../src/base/dates.ts';
import type { Dashboard } from '../../src/data/tables/dashboard.ts';
import type { DistributionDetail, DistributionHeader } from '../../src/data/tables/distributions.ts';
import type { Location, LocationItem } from '../../src/data/tables/locations.ts';
import type { LocationTrackHeader, LocationTrackLine } from '../../src/data/tables/locationTrackings.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';
import { CANCELLED } from '../records.ts';

/**
 * Collects for each customer how many places he has and how many are filled, and writes that to
 * the counters at the end. The distribution checks come first and the shelf trackings second,
 * because a later entry for the same customer replaces the earlier one. The sum for the day is
 * taken from what is left, so that nobody counts twice.
 */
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
  // A counter of the whole day may lack its CustomerID or have null there; both are found by null.
  const counterOf = (key: string, CustomerID: number | null) =>
    counters.find((one) => one.DashboardKey === key && (one.CustomerID ?? null) === CustomerID);
  // Changes only counters that are there already and adds none. Their values are kept as text.
  const set = (key: string, value: number, CustomerID: number | null = null) => {
    const counter = counterOf(key, CustomerID);
    if (counter) counter.DashboardValue = String(value);
  };
  const found = new Map<number, { places: number; filled: number }>();
  // The last check of a shop holds.
  for (const [CustomerID, { DistNumber }] of new Map(headers.map((one) => [one.CustomerID, one]))) {
    const goods = (lines.get(DistNumber) ?? []).filter(({ DistShelfQty }) => DistShelfQty > 0).length;
    // The checks do not tell how many places there are, so the counter of the last visit does.
    // Without one it is 0, and then filled becomes 0 too.
    const places = Number(counterOf('FilledQtyLastVisitAllCount', CustomerID)?.DashboardValue ?? 0);
    // Goods may be found that have no place: 12 goods at 10 places count as 10.
    found.set(CustomerID, { places, filled: Math.min(goods, places) });
  }
  // Who has looked at each shelf knows better.
  const trackings = uploaded<LocationTrackHeader>('bfruLocationTrackHeader').filter(({ LocationTrackDate }) =>
    LocationTrackDate.startsWith(today),
  );
  const tracked = uploaded<LocationTrackLine>('bfruLocationTrackFillingDetail');
  const placed = tableOf<LocationItem>(data, 'bfrdLocationItem');
  for (const CustomerID of new Set(trackings.map((one) => one.CustomerID))) {
    // Here the day's trackings of a customer count together, whereas of his distribution checks
    // only the last does.
    const numbers = new Set(
      trackings.filter((one) => one.CustomerID === CustomerID).map((one) => one.LocationTrackNumber),
    );
    const locations = new Set(
      tableOf<Location>(data, 'bfrdLocation')
        .filter((one) => one.CustomerID === CustomerID && one.LocationRecordStatusID !== 'D')
        .map(({ LocationID }) => LocationID),
    );
    // The quantity after filling decides when there is one: 0 is empty, even if the item is marked
    // as available. Only when it is missing does the mark count, as 1 or 0.
    const filled = tracked.filter(
      ({ ItemIsAvailable, ItemQtyAfterFilling, LocationTrackNumber }) =>
        numbers.has(LocationTrackNumber) && (ItemQtyAfterFilling ?? (ItemIsAvailable === 1 ? 1 : 0)) > 0,
    ).length;
    const places = placed.filter(({ LocationID }) => locations.has(LocationID)).length;
    // Takes the place of what the distribution check has said about this customer.
    found.set(CustomerID, { places, filled });
  }
  for (const [CustomerID, { filled, places }] of found) {
    set('FilledQtyTodayCount', filled, CustomerID);
    set('FilledQtyTodayAllCount', places, CustomerID);
  }
  set(
    'CustomerLocationsItemFilledCount',
    sumOf([...found.values()], ({ filled }) => filled),
  );
});
