import { byName, byNumber, type ItemOrder, onlyFavourites } from '../../documents/ItemList.ts';
import type { StockItem } from './queries.ts';

/** The orders in which goods of the van are listed. */
export const stockOrders: readonly ItemOrder<StockItem>[] = [
  {
    OrderID: 0,
    name: ['On the van', 'في الشاحنة', 'Dans le véhicule'],
    compare: () => (a, b) => a.VanQty - b.VanQty,
  },
  { OrderID: 1, ...byName },
  { OrderID: 2, ...byNumber },
  { OrderID: 3, ...onlyFavourites },
];
