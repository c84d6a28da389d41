/** Who was visited today, and the counters of the dashboard that tell of it: each customer counts once, however often he was visited. */
import { toDateTolkaString } from '../../src/base/dates.ts';
import type { Customer } from '../../src/data/tables/customers.ts';
import type { Dashboard } from '../../src/data/tables/dashboard.ts';
import { tableOf } from '../data.ts';
import { GIFT_ORDER } from '../demo/deliveries.ts';
import { effect } from '../effect.ts';
import { CANCELLED } from '../records.ts';

const VISIT = 13;

/**
 * Marks the customers visited today and remembers them, together with those who bought today. The
 * counters come last, as they need both sets complete.
 */
export default effect((data, { uploaded, now }) => {
  const today = toDateTolkaString(now);
  const buyers = new Set(
    uploaded('bfruInvoiceHeader')
      .filter(({ InvoiceDate }) => String(InvoiceDate).startsWith(today))
      .filter((one) => one.InvoiceStatusID !== CANCELLED && one.OrderType !== GIFT_ORDER)
      .map(({ CustomerID }) => CustomerID),
  );
  // Holds the customer rows themselves, so a second visit finds the same object and adds nothing.
  const visited = new Set<Customer>();
  for (const log of uploaded('bfruHHUserLog')) {
    // The log keeps the customer's id as text, hence the comparison of strings.
    const customer = tableOf<Customer>(data, 'bfrdCustomer').find(
      ({ CustomerID }) => log.HHActionID === VISIT && String(CustomerID) === log.HHLogCustomCharField1,
    );
    const date = String(log.HHLogDate);
    if (!customer || !date.startsWith(today)) continue;
    customer.IsVisited = 1;
    customer._LastVisitDate = date;
    visited.add(customer);
  }
  // The key tells whom to count: one that begins with "InRouteVisitedProductiveCustomersPer" takes
  // customers of today's route who have bought, and without "Productive" buying does not matter.
  // Counters with other keys are left alone.
  for (const counter of tableOf<Dashboard>(data, 'bfrdDashboard')) {
    const [, way, hasBought] =
      /^(In|Out)RouteVisited(Productive)?CustomersPer/.exec(counter.DashboardKey) ?? [];
    if (!way) continue;
    const counted = [...visited].filter(
      ({ CustomerID, InTodayRoute }) =>
        (way === 'In') === Boolean(InTodayRoute) && (!hasBought || buyers.has(CustomerID)),
    );
    // Added to what the counter had: "4" and 2 customers give "6".
    counter.DashboardValue = String(Number(counter.DashboardValue) + counted.length);
  }
});
