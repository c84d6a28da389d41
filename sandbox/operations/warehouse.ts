/** What the warehouse holds, for salesmen who invoice against its stock. */
import type { Item } from '../../src/data/tables/items.ts';
import { tableOf } from '../data.ts';
import { operations } from '../operation.ts';

/** Far more than a van carries, and for each item another quantity. */
const stockOf = (itemId: number): number => 200 + ((itemId * 37) % 400);

export default operations(({ masterData }) => ({
  GetOnlineInvoiceStockQty: async (_, owner) => ({
    success: true,
    data: tableOf<Item>(await masterData(owner), 'bfrdItem').map(({ ItemID }) => ({
      ItemID,
      ItemStatusID: 0,
      StockQty: stockOf(ItemID),
    })),
    data1: [],
  }),
}));
