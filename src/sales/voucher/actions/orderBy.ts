/*
 * Lets the user choose how the item list is sorted. The orders on offer depend on the kind of
 * voucher, the present one is marked in the menu, and the choice goes to `reorderItemList`;
 * closing the menu keeps the order as it is.
 */
import type { VoucherAction } from '../actions.ts';
import { ordersOf } from '../list/orders.ts';
import texts from '../texts.ts';

const orderBy: VoucherAction = {
  key: 'OrderBy',
  icon: 'sort',
  text: texts.sortBy,
  async tap(screen, anchor) {
    const { items } = screen.pages;
    const chosen = await screen.core.showMenuList({
      anchor,
      rows: ordersOf(screen.voucher.kind).map(({ OrderID, name }) => ({
        OrderID,
        OrderDesc: screen.text(name),
      })),
      value: items.OrderID,
      valueField: 'OrderID',
      displayField: 'OrderDesc',
      title: screen.text(texts.sortBy),
    });
    if (chosen) items.reorderItemList(chosen.OrderID);
  },
};
export default orderBy;
