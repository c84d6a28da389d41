/** What technicians get for the points that they collect, as it lies in the van. */
import { int, type Row, table } from './table.ts';

/** What has come in and, below 0, what was given. */
export const bfrdOwnerFoilItemStockQty = table('bfrdOwnerFoilItemStockQty', {
  ItemID: int,
  ItemStockQty: int,
});
export type GiveawayStock = Row<typeof bfrdOwnerFoilItemStockQty>;
