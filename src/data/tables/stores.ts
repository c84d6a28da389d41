/** The company's warehouses, and what they hold. */
import { index, inLanguages, int, type Row, table, text } from './table.ts';

export const bfrdStore = table('bfrdStore', {
  StoreID: int,
  ...inLanguages('StoreDesc'),
  StoreBarcode: text.null,
});
export type Store = Row<typeof bfrdStore>;

/** The goods of the stores, in smallest units. */
export const bfrdStoreItemQty = table('bfrdStoreItemQty', { StoreID: int, ItemID: int, StoreItemQty: int });
export type StoreItemQty = Row<typeof bfrdStoreItemQty>;

export const indexes = [index(bfrdStoreItemQty, 'ItemID')];
