/** What salesmen ask before they ask for goods: what the warehouse has, and how much is on its way to them. */
import type { PreparedLoad } from '../../src/data/tables/preparedLoads.ts';
import { PreparedKind } from '../../src/data/tables/preparedLoads.ts';
import type { StockRequest } from '../../src/data/tables/stockRequests.ts';
import type { StoreItemQty } from '../../src/data/tables/stores.ts';
import { tableOf } from '../data.ts';
import { operations } from '../operation.ts';
import { dealtWith, isForLoad } from '../stockRequests.ts';

export default operations(({ masterData, now, records }) => ({
  GetSRWHQty: async ({ storeid }, owner) => ({
    success: true,
    data: tableOf<StoreItemQty>(await masterData(owner), 'bfrdStoreItemQty')
      .filter(({ StoreID }) => StoreID === Number(storeid))
      .map(({ ItemID, StoreItemQty }) => ({ ItemID, warehouseQty: StoreItemQty })),
  }),

  GetNumberOfPendingStockRequestsAndAutoLoad: async (_, owner) => {
    const requests = (await records).rows('bfruSRHeader', owner.id) as unknown as StockRequest[];
    const loads = tableOf<PreparedLoad>(await masterData(owner), 'bfrdStockIOHeader').filter(
      ({ StockIOStatusID, StockIOType }) => StockIOType === PreparedKind.load && StockIOStatusID !== 'A',
    );
    return {
      success: true,
      data: dealtWith(requests, now())
        .waiting.filter(isForLoad)
        .map(({ SRDate }) => ({ VouDate: SRDate })),
      data1: loads.map(({ StockIODate }) => ({ VouDate: StockIODate })),
    };
  },
}));
