/** What all warehouses hold now: less than with the last download, since others load from them too. */
import type { StoreItemQty } from '../../src/data/tables/stores.ts';
import { tableOf } from '../data.ts';
import { operations } from '../operation.ts';

export default operations(({ masterData }) => ({
  GetWHQty: async (_, owner) => ({
    success: true,
    data: tableOf<StoreItemQty>(await masterData(owner), 'bfrdStoreItemQty').map(
      ({ ItemID, StoreID, StoreItemQty }) => ({
        ItemID,
        StoreID,
        warehouseQty: Math.floor(StoreItemQty * 0.9),
      }),
    ),
  }),
}));
