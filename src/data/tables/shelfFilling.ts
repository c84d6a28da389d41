/** What merchandisers have put on the shelves of each customer this month, up to the last download. */
import { index, int, type Row, table } from './table.ts';

export const bfrdCustomerItemFilling = table('bfrdCustomerItemFilling', {
  CustomerID: int,
  ItemID: int,
  /** In the item's smallest unit. */
  FilledQty: int,
});
export type CustomerItemFilling = Row<typeof bfrdCustomerItemFilling>;

export const indexes = [index(bfrdCustomerItemFilling, 'CustomerID')];
