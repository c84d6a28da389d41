/** The dates that goods had in a shop at its last count are where the next one begins. */
import type {
  DistributionDetail,
  DistributionHeader,
  SuggestedBatch,
} from '../../src/data/tables/distributions.ts';
import { type CompanyData, tableOf } from '../data.ts';
import { effect } from '../effect.ts';

export default effect((data, { uploaded }) => {
  const details = uploaded<DistributionDetail>('bfruDistributionDetail');
  for (const {
    CustomerID,
    DistNumber,
    DistributionIsDateBatched,
    DistStatusID,
    DistType,
  } of uploaded<DistributionHeader>('bfruDistributionHeader')) {
    if (DistStatusID !== 'A' || DistributionIsDateBatched !== 1) continue;
    // A row needs some quantity on the shelf or in the store, and a hyphen in its batch. Others
    // are passed over.
    const found = details.filter(
      (row) =>
        row.DistType === DistType &&
        row.DistNumber === DistNumber &&
        row.DistShelfQty + row.DistStoreQty > 0 &&
        row.ItemBatch.includes('-'),
    );
    replace(data, CustomerID, found);
  }
});

/**
 * Only the items that were found lose their earlier rows, and only for this customer. If he had
 * items 1 and 2 and the count finds two dates of item 1, that item gets two new rows and item 2
 * keeps its own. Later counts read the table as this one leaves it, so for the same item the last
 * one uploaded wins.
 */
function replace(data: CompanyData, CustomerID: number, found: readonly DistributionDetail[]): void {
  const counted = new Set(found.map(({ ItemID }) => ItemID));
  const others = tableOf<SuggestedBatch>(data, 'bfrdDistributionSuggestedBatch').filter(
    (row) => row.CustomerID !== CustomerID || !counted.has(row.ItemID),
  );
  const rows = found.map(({ ItemBatch, ItemID }) => ({ CustomerID, ItemID, ItemBatch }));
  data.set('bfrdDistributionSuggestedBatch', [...others, ...rows]);
}
