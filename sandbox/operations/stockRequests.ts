/** What salesmen ask before they ask for goods: what the warehouse has, and how much is on its way to them. */
import type { PreparedLoad } from '../../src/data/tables/preparedLoads.ts';
import { PreparedKind } from '../../src/data/tables/preparedLoads.ts';
import type { StoreItemQty } from '../../src/data/tables/stores.ts';
import { tableOf } from '../data.ts';
import { askedBy, isOpen } from '../loadOrders.ts';
import { operations } from '../operation.ts';
import { isForLoad } from '../stockRequests.ts';

export default operations(({ masterData, now, records }) => ({
  // The store arrives as text and is turned into a number to be compared. A store without rows
  // gives an empty list.
  GetSRWHQty: async ({ storeid }, owner) => ({
    success: true,
    data: tableOf<StoreItemQty>(await masterData(owner), 'bfrdStoreItemQty')
      .filter(({ StoreID }) => StoreID === Number(storeid))
      .map(({ ItemID, StoreItemQty }) => ({ ItemID, warehouseQty: StoreItemQty })),
  }),

  GetNumberOfPendingStockRequestsAndAutoLoad: async (_, owner) => {
    const taken = await records;
    const data = await masterData(owner);
    // Binds the reader to this owner. The row type is what the caller claims and is not checked.
    const uploaded = <Row extends object>(table: string) => taken.rows(table, owner.id) as Row[];
    const { orders, waiting } = askedBy(uploaded, data, now());
    // Loads with the state 'A' no longer count as on their way.
    const loads = tableOf<PreparedLoad>(data, 'bfrdStockIOHeader').filter(
      ({ StockIOStatusID }) => StockIOStatusID !== 'A',
    );
    // Asks for no more than the type, so that the same test serves orders and prepared loads.
    const isLoad = ({ StockIOType }: Pick<PreparedLoad, 'StockIOType'>) => StockIOType === PreparedKind.load;
    // Each row stands for one load and carries just its date. What was asked for goes into `data`,
    // both requests still waiting and open orders; what is prepared goes into `data1`.
    return {
      success: true,
      data: [...waiting.filter(isForLoad), ...orders.filter(isOpen).filter(isLoad)].map(({ SRDate }) => ({
        VouDate: SRDate,
      })),
      data1: loads.filter(isLoad).map(({ StockIODate }) => ({ VouDate: StockIODate })),
    };
  },
}));
