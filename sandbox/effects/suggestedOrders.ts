/** What a shop still has it need not order. */
import type { SuggestedOrder } from '../../src/data/tables/customerItems.ts';
import type { DistributionDetail, DistributionHeader } from '../../src/data/tables/distributions.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

const SALES_OUT = 97;

/**
 * Maps checks to their shops first, then adds up what was found by shop and item, and finally
 * takes that off the suggestions. The first map must be complete before the details are read, as
 * these do not name the customer here.
 */
export default effect((data, { uploaded }) => {
  // Type and number together make the key, so that checks of different types with the same number
  // stay apart.
  const shops = new Map(
    uploaded<DistributionHeader>('bfruDistributionHeader')
      .filter(({ DistStatusID, DistType }) => DistStatusID === 'A' && DistType !== SALES_OUT)
      .map(({ CustomerID, DistNumber, DistType }) => [`${DistType} ${DistNumber}`, CustomerID]),
  );
  const found = new Map<string, number>();
  for (const row of uploaded<DistributionDetail>('bfruDistributionDetail')) {
    // Rows of a check that was filtered out get a key that begins with "undefined", which fits no
    // customer's suggestion.
    const key = `${shops.get(`${row.DistType} ${row.DistNumber}`)} ${row.ItemID}`;
    found.set(key, (found.get(key) ?? 0) + row.DistShelfQty + row.DistStoreQty);
  }
  for (const suggestion of tableOf<SuggestedOrder>(data, 'bfrdCustomerSuggestedOrder')) {
    const quantity = found.get(`${suggestion.CustomerID} ${suggestion.ItemID}`) ?? 0;
    // Of 10 suggested, 3 on the shelf and 4 in the store leave 3. With 12 found it is 0 and not
    // -2.
    suggestion.SuggestedQuantity = Math.max(0, suggestion.SuggestedQuantity - quantity);
  }
});
