/*
 * Turns the first prepared customer record, by Id, into a new customer with a random name. The
 * other values come from the prepared row, except RouteID, which is cleared to agree with the
 * undefined route.
 */
import type { PreparedCustomer } from '../../../src/data/tables/customerChanges.ts';
import { Approvals } from '../../../src/ui/access-card/Approvals.ts';
import { saveCustomer } from '../../../src/visits/customer-form/saveCustomer.ts';
import { documentKind } from '../documentKind.ts';

/** A customer added on the road, as long as there are records for new ones. */
export default documentKind(async (app, random) => {
  const [prepared] = await app.data.transaction((tx) =>
    tx.getData<PreparedCustomer, []>({ text: 'SELECT * FROM bfrdCustomerNew ORDER BY Id' }),
  );
  // No prepared record is left, so there is nothing to save.
  if (!prepared) return undefined;
  return saveCustomer(app, {
    values: { ...prepared, CustomerDescLan1: `Shop ${random.below(99)}`, RouteID: null },
    place: { latitude: 24.7, longitude: 46.7 },
    oldPlace: undefined,
    route: undefined,
    approvals: new Approvals(app),
    isNewCustomer: true,
  });
});
