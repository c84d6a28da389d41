/** What checks have found of the fixtures in shops is how the company knows them from then on. Each is at one customer. */
import type {
  CustomerFixture,
  FixtureCheckHeader,
  FixtureCheckLine,
  FixtureItem,
} from '../../src/data/tables/fixtures.ts';
import { bfrdCustomerFixture, FixtureAction } from '../../src/data/tables/fixtures.ts';
import { tableOf, withColumns } from '../data.ts';
import { effect } from '../effect.ts';

export default effect((data, { uploaded }) => {
  const lines = uploaded<FixtureCheckLine>('bfruFixtureCheckDetail');
  const items = tableOf<FixtureItem>(data, 'bfrdFixtureItem');
  // Oldest first, because the findings of a later check replace those of an earlier one. Checks
  // with another status change nothing.
  const checks = uploaded<FixtureCheckHeader>('bfruFixtureCheckHeader')
    .filter(({ FixtureCheckStatusID }) => FixtureCheckStatusID === 'A')
    .sort((a, b) => a.FixtureCheckDate.localeCompare(b.FixtureCheckDate));
  let fixtures = tableOf<CustomerFixture>(data, 'bfrdCustomerFixture');
  for (const { CustomerID, FixtureCheckDate, FixtureCheckNumber } of checks)
    for (const line of lines.filter((one) => one.FixtureCheckNumber === FixtureCheckNumber)) {
      // Item and batch together tell which fixture it is; the customer is compared separately.
      const isIt = (one: CustomerFixture) => one.ItemID === line.ItemID && one.ItemBatch === line.ItemBatch;
      const before = fixtures.find((one) => one.CustomerID === CustomerID && isIt(one));
      // The old row always goes first and is rebuilt below. If the line says the fixture was
      // assigned to another customer, rows of the same item and batch go for all customers.
      fixtures = fixtures.filter((one) => one !== before && !(line.IsAssignedToOtherCustomer && isIt(one)));
      if (line.FixtureCheckActionID === FixtureAction.removed) continue;
      const item = items.find(({ ItemID }) => ItemID === line.ItemID);
      // Later spreads win: the line over the earlier row, and that over the item. A fixture not
      // found keeps its former quantity, say 3, or gets 1 if it had no row.
      fixtures.push({
        ...withColumns<CustomerFixture>(bfrdCustomerFixture, { ...item, ...before, ...line, CustomerID }),
        // What nobody could find is still the customer's.
        FixtureQty: line.ItemIsExist ? line.FixtureCheckActualQty : (before?.FixtureQty ?? 1),
        LastNote: line.FixtureCheckNote,
        LastCheckDate: FixtureCheckDate,
      });
    }
  // `filter` made new arrays above, so the result has to be stored again.
  data.set('bfrdCustomerFixture', fixtures);
});
