/** The customer does not want what he was offered. */
import { tellWhy } from '../../../data/outcomes.ts';
import type { Quotation } from '../../model/sources/quotedOrder.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { tellFate } from './companyQuotations.ts';
import './messages.ts';

/** Its status: who has made it cancels it with "C". */
const REJECTED = 'L';

/** Whether it is gone. */
export async function cancelQuotation(screen: InvoiceController, quotation: Quotation): Promise<boolean> {
  const { action, app, core, tolka } = screen;
  // Any answer but a plain yes leaves the quotation as it is.
  if ((await core.showConfirmMessage('CancelPriceQuoConfirmation')) !== true) return false;
  const { isOnline, OrderNumber, OrderTotalVal, OrderType } = quotation;
  const isDone = await core.busy('RejectVoucher', async () => {
    // The company is told first. If it refuses or cannot be reached, the user hears why and
    // nothing is written here.
    if (isOnline) {
      const told = await tellFate(app, 'RejectPriceQuotation', quotation);
      if (!told.ok) {
        await tellWhy(core, told);
        return false;
      }
    }
    return tolka.saveDocument(async (tx, save) => {
      // Only a quotation of this device has its header and promotions here to change. Both change
      // in the transaction that also records the cancellation, so they succeed or fail together.
      if (!isOnline) {
        const change = { pk: { OrderType, OrderNumber }, dt: { OrderStatusID: REJECTED } };
        await tx.updateData({ bfruOrderHeader: [change] });
        await app.promotion.withdrawPromotions(tx, OrderType, OrderNumber, REJECTED);
      }
      await save.demand(action.onCancelVoucher(tx, OrderTotalVal, OrderType, OrderNumber, save.date, false));
      return true;
    });
  });
  // Whatever else comes back, such as nothing at all, counts as not cancelled.
  return isDone === true;
}
