/** Who was visited today, and the counters of the dashboard that tell of it. */
import { toDateTolkaString } from '../../src/base/dates.ts';
import type { Customer } from '../../src/data/tables/customers.ts';
import type { Dashboard } from '../../src/data/tables/dashboard.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

const VISIT = 13;

export default effect((data, { uploaded, now }) => {
  const today = toDateTolkaString(now);
  const counters = tableOf<Dashboard>(data, 'bfrdDashboard');
  for (const log of uploaded('bfruHHUserLog')) {
    const customer = tableOf<Customer>(data, 'bfrdCustomer').find(
      ({ CustomerID }) => log.HHActionID === VISIT && String(CustomerID) === log.HHLogCustomCharField1,
    );
    const date = String(log.HHLogDate);
    if (!customer || !date.startsWith(today)) continue;
    customer.IsVisited = 1;
    customer._LastVisitDate = date;
    const counted = `${customer.InTodayRoute ? 'In' : 'Out'}RouteVisitedCustomersPer`;
    for (const counter of counters) {
      if (counter.DashboardKey.startsWith(counted))
        counter.DashboardValue = String(Number(counter.DashboardValue) + 1);
    }
  }
});
