/** An order goes back to the warehouse, or the customer does not take it. Both are done at once, and the company is told. */
import type { Transaction } from '../../../data/database/Transaction.ts';
import { DeliveryState } from '../../../data/tables/deliveries.ts';
import { Approvals } from '../../../ui/access-card/Approvals.ts';
import { hasPolicy } from '../../model/sources/orderDelivery.ts';
import { closeOrders, type WaitingOrder } from '../../model/sources/ordersInVan.ts';
import { kindOf } from '../../model/voucherKinds.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { lastingApprovals } from './allowed.ts';
import texts from './texts.ts';

/**
 * Each of the two exported functions gets the salesman's yes first and only then hands one waiting
 * order to close, which does the writing under a busy mask. They differ in the questions asked,
 * the state given and the Log they pass. That Log is a deferred call: close runs it with its own
 * transaction, so closing the order, saving the approvals and logging all share one tx.
 */
type Log = (tx: Transaction) => Promise<{ ok: true } | { ok: false; message: string }>;

export async function sendBackOrder(screen: InvoiceController, order: WaitingOrder): Promise<void> {
  const { action, app, core } = screen;
  const asked = [order.OrderNumber, screen.text(texts.sendBack), screen.text(texts.toWarehouse)];
  if ((await core.showConfirmMessage('CancelGiftDeliveryOrderConfirmation', asked)) !== true) return;
  const { CustomerID, OrderDate, OrderNumber, OrderType } = order;
  const log: Log = (tx) => action.onSendBackDelivery(tx, CustomerID, OrderType, OrderNumber, OrderDate);
  await core.busy('SendBackVoucher', () =>
    close(screen, order, 'sentBack', log, new Approvals(app, lastingApprovals(screen))),
  );
}

export async function rejectOrder(screen: InvoiceController, order: WaitingOrder): Promise<void> {
  const { app, action, core, featureCode } = screen;
  const { CustomerID, OrderDate, OrderNumber, OrderType } = order;
  const { isGiftDelivery } = kindOf(featureCode);
  // This set starts from the lasting approvals; what is asked for below goes through it, and close
  // saves the same object.
  const approvals = new Approvals(app, lastingApprovals(screen));
  let approved: string | null = null;
  if (!isGiftDelivery && hasPolicy(app, CustomerID, 'rejectedWithApproval')) {
    const details = { messageCode: 'REJCTORDERDELV', ACCustomField3: CustomerID };
    const approval = await approvals.ask('REJCTORDERDELV', details);
    // Without the approval he is not even asked to confirm, and the order stays as it is.
    if (!approval) return;
    approved = approval.ACCode;
  }
  // Holds the promise of an answer, which is truthy by itself, so it has to be awaited before it
  // is compared.
  const isSure = isGiftDelivery
    ? core.showConfirmMessage('CancelGiftDeliveryOrderConfirmation', [
        ...[OrderNumber, screen.text(texts.reject), screen.text(texts.noGifts)],
      ])
    : core.showConfirmMessage('CancelOrderDeliveryConfirmation', [OrderNumber]);
  if ((await isSure) !== true) return;
  // An approval code is passed on if one was needed; for gifts, or without that policy, it is 0.
  const log: Log = (tx) =>
    action.onRejectGift(tx, CustomerID, OrderType, OrderNumber, OrderDate, approved ?? 0);
  const mask = isGiftDelivery ? 'ConfirmGiftDeliveryOrder' : 'RejectVoucher';
  await core.busy(mask, () => close(screen, order, 'rejected', log, approvals));
}

async function close(
  { core, pages, tolka }: InvoiceController,
  order: WaitingOrder,
  state: 'sentBack' | 'rejected',
  log: Log,
  approvals: Approvals,
): Promise<void> {
  const { OrderNumber: number, OrderType: type } = order;
  const closed = await tolka.saveDocument(async (tx, save) => {
    const { YearID } = save.madeBy;
    // The state doubles as the key into DeliveryState, so both names must exist there.
    const gone = await closeOrders(tx, [order], DeliveryState[state], YearID);
    if (gone) save.refuse('OrderIsClosed', gone);
    await approvals.save(tx, { type, number, date: save.date });
    await save.demand(log(tx));
    return true;
  });
  // The list is read again even when closed is falsy; only the message depends on it.
  await pages.deliveries.reload();
  if (closed) core.tell(state === 'sentBack' ? 'orderSentBack' : 'orderRejected', [number]);
}
