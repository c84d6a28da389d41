/** Fixtures that customers have, found by their serials. */
import type { Customer } from '../../src/data/tables/customers.ts';
import type { CustomerFixture } from '../../src/data/tables/fixtures.ts';
import { tableOf } from '../data.ts';
import { operations } from '../operation.ts';

/**
 * Finds fixtures by serial in the owner's master data, and joins each with its customer. Only the
 * barcode asked for is put in capitals, so a stored serial must have them already.
 */
export default operations(({ masterData }) => ({
  GetOnlineFixtures: async ({ barcode }, owner) => {
    const data = await masterData(owner);
    const customers = tableOf<Customer>(data, 'bfrdCustomer');
    // Without the first test an empty barcode would find each fixture that has no serial.
    const found = tableOf<CustomerFixture>(data, 'bfrdCustomerFixture').filter(
      ({ ItemBatch }) => ItemBatch !== '' && ItemBatch === barcode?.toUpperCase(),
    );
    // The fixture is spread last, so its values win where both have a name. Without a customer it
    // is still told, alone.
    return {
      success: true,
      data: found.map((fixture) => ({
        ...customers.find(({ CustomerID }) => CustomerID === fixture.CustomerID),
        ...fixture,
      })),
    };
  },
}));
