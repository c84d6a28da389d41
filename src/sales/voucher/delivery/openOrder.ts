/** An order becomes a voucher: filled with its goods, at its prices. Without them the salesman stays with the list of orders. */
import { agree } from '../../../ui/asking/agree.ts';
import { fillDelivery } from '../../model/sources/fillDelivery.ts';
import { isPromotedAsWhole } from '../../model/sources/orderDelivery.ts';
import { readDelivery, type WaitingOrder } from '../../model/sources/ordersInVan.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { opening } from '../opening.ts';
import { lastingApprovals } from './allowed.ts';
import { arePaidFor, makeGifts } from './gifts.ts';

export async function openOrder(screen: InvoiceController, order: WaitingOrder): Promise<void> {
  const { asker, core, data, itemList, pages } = screen;
  // What a customer owes is the same for all his orders.
  const isHis = screen.voucher?.terms.CustomerID === order.CustomerID;
  asker.restore(lastingApprovals(screen, ...(isHis ? ['LISTCUSTOVERDUE'] : [])));
  const isFilled = await core.busy('retrieveInvoice', async () => {
    const delivery = await data.transaction((tx) => readDelivery(tx, order));
    if (!(await screen.load({ header: {}, lines: [], delivery }))) {
      await screen.refuseUnknownCustomer(order.CustomerID);
      return false;
    }
    return (
      (await agree(opening, screen, asker)) &&
      (await makeGifts(screen)) &&
      (await fillDelivery(screen, asker)) &&
      (await arePaidFor(screen))
    );
  });
  if (!isFilled) return screen.voucher?.clear();
  pages.items.noteFilled();
  itemList.showAll();
  screen.show('items');
  const { delivery, kind } = screen.voucher;
  if (kind.isOrderDelivery && delivery && isPromotedAsWhole(delivery)) {
    await core.showMessage('ConvertOrderWithPromotionPartially');
  }
}
