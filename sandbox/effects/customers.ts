/** New customers join those of the salesman, and what he has corrected holds from the next download on. */
import type {
  ChangedCustomer,
  CustomerLocation,
  PreparedCustomer,
} from '../../src/data/tables/customerChanges.ts';
import { customerMaster } from '../../src/data/tables/customerMaster.ts';
import type { Customer } from '../../src/data/tables/customers.ts';
import type { Route } from '../../src/data/tables/route.ts';
import { type CompanyData, tableOf } from '../data.ts';
import { newcomer, routeName } from '../demo/customers.ts';
import { effect } from '../effect.ts';

/**
 * A position with this status is passed over, and the customer keeps the coordinates he had.
 */
const WITHDRAWN = 'C';

export default effect((data, { uploaded }) => {
  const customers = tableOf<Customer>(data, 'bfrdCustomer');
  // Searches the same array that new customers are pushed to, so a second upload for a newcomer
  // corrects him instead of adding him twice.
  const find = (id: number) => customers.find(({ CustomerID }) => CustomerID === id);

  for (const changed of uploaded<ChangedCustomer>('bfruCustomerNew')) {
    const known = find(changed.CustomerID);
    if (known) Object.assign(known, recordOf(changed));
    else {
      const prepared = takePrepared(data, changed.CustomerID);
      // The order matters: defaults first, then what was prepared for him, then what the salesman
      // filled in, which wins.
      customers.push({ ...newcomer, ...prepared, ...recordOf(changed) } as Customer);
      addToRoute(data, changed);
    }
  }
  // Runs after the new customers have joined, so that their positions find them too.
  for (const position of uploaded<CustomerLocation>('bfruCustomerlocation')) {
    const { CustomerID, Latitude, Longitude, LocationStatus } = position;
    // One coordinate other than zero is enough; 0 and 0 together count as no position.
    const isGiven = LocationStatus !== WITHDRAWN && (Latitude || Longitude);
    // For an unknown customer the values go to an empty object that is dropped.
    if (isGiven) Object.assign(find(CustomerID) ?? {}, { Latitude, Longitude });
  }
});

/** What the salesman has left open stays as the company knows it. */
const recordOf = (changed: ChangedCustomer): Partial<Customer> =>
  Object.fromEntries(
    Object.entries(changed).filter(
      ([column, value]) => column in customerMaster && value !== null && value !== '',
    ),
  );

/**
 * Removes the row as well as returning it, so the customer does not stay among the prepared ones
 * once he is a customer. Without such a row the result is undefined, which spreads to nothing.
 */
function takePrepared(data: CompanyData, id: number): PreparedCustomer | undefined {
  const prepared = tableOf<PreparedCustomer>(data, 'bfrdCustomerNew');
  const index = prepared.findIndex(({ CustomerID }) => CustomerID === id);
  return index < 0 ? undefined : prepared.splice(index, 1)[0];
}

/** He is visited with the others of the route on which he was found. */
function addToRoute(data: CompanyData, { CustomerID, RouteID }: ChangedCustomer): void {
  const plan = tableOf<Route>(data, 'bfrdRoute');
  // The plan may hold many rows for a date, and the set keeps one of each: 20 customers on 5 dates
  // give 5 new rows. The dates are collected before the loop pushes to the same plan. A route
  // without rows there gets none.
  const days = new Set(plan.filter((one) => one.RouteID === RouteID).map(({ RouteDate }) => RouteDate));
  for (const RouteDate of days) {
    plan.push({
      RouteID,
      RouteDate,
      CustomerID,
      CustomerSequence: 0,
      RouteDescLan4: null,
      ...routeName(RouteID),
    });
  }
}
