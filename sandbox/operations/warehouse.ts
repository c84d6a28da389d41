/** What the warehouse holds, for salesmen who invoice against its stock. */
import type { Item } from '../../src/data/tables/items.ts';
import type { ItemBatch } from '../../src/data/tables/stock.ts';
import { tableOf } from '../data.ts';
import { operations } from '../operation.ts';

/** Far more than a van carries, and for each item another quantity; of goods by weight, their weight. */
const stockOf = ({ IsCWItem, ItemCWNominalQty, ItemID }: Item): number =>
  (200 + ((ItemID * 37) % 400)) * ((IsCWItem && ItemCWNominalQty) || 1);

/** Each piece of these has its number: devices, and booklets of coupons. */
const NUMBERED = [6, 8];
const FIRST_NUMBER = 9_001;
const PIECES = 20;

/** Everything that can be sold is in one state there. */
const ItemStatusID = 0;

export default operations(({ masterData }) => ({
  GetOnlineInvoiceStockQty: async (_, owner) => {
    const data = await masterData(owner);
    const items = tableOf<Item>(data, 'bfrdItem');
    const batches = tableOf<ItemBatch>(data, 'bfrdItemBatch');
    return {
      success: true,
      data: items.flatMap((item) => {
        const { ItemID, ItemTypeID } = item;
        if (!NUMBERED.includes(ItemTypeID)) return [{ ItemID, ItemStatusID, StockQty: stockOf(item) }];
        return Array.from({ length: PIECES }, (_, index) => {
          const ItemBatch = `WH-${FIRST_NUMBER + index}`;
          return { ItemID, ItemStatusID, ItemBatch, StockQty: 1 };
        });
      }),
      data1: items.flatMap((item) => {
        const own = batches.filter(({ ItemID }) => ItemID === item.ItemID);
        // The oldest batch holds what does not go by equal parts.
        const part = Math.floor(stockOf(item) / Math.max(1, own.length));
        return own.map((batch, index) => ({
          ...batch,
          ItemStatusID,
          StockQty: index === 0 ? stockOf(item) - part * (own.length - 1) : part,
        }));
      }),
    };
  },
}));
