/** What a warehouse can still deliver, for orders that are checked against it. */
import type { Item } from '../../src/data/tables/items.ts';
import { tableOf } from '../data.ts';
import { operations } from '../operation.ts';

export default operations(({ masterData }) => ({
  GetOrderWHQty: async ({ storeid }, owner) => ({
    success: true,
    data: tableOf<Item>(await masterData(owner), 'bfrdItem')
      .filter(({ ItemIsService }) => !ItemIsService)
      .map(({ ItemID, WHQty }) => ({ StoreID: Number(storeid), ItemID, warehouseQty: WHQty })),
  }),
}));
