import { messages } from '../../../../base/translations.ts';
import { STOCK_REQUEST } from '../../../../core/product/waitingOrders.ts';
import { DeliveryState } from '../../../../data/tables/deliveries.ts';
import type { OrderHeader } from '../../../../data/tables/orders.ts';
import { VendorRequestState } from '../../../../data/tables/vendorRequests.ts';
import { closeOrders } from '../../delivery/deliveryStatus.ts';
import { orderedQuotations } from '../../quotations/readQuotations.ts';
import { closeVendorRequests, collectedRequests } from '../../requests/vendorRequests.ts';
import type { CommitStep } from '../draft.ts';

/** An order is delivered once: it waits no more, and the company hears of that with the invoice. */

export const closeOrder: CommitStep = async (tx, save, { stamp, voucher }) => {
  if (!voucher.delivery) return;
  const { order } = voucher.delivery;
  const gone = await closeOrders(
    tx,
    [order],
    DeliveryState.delivered,
    stamp.madeBy.YearID,
    stamp.numbers.invoice,
  );
  if (gone) save.refuse('OrderIsClosed', gone);
};

/** The requests that a voucher fulfils are taken in once and for good: nobody else finds them waiting any more. */

messages({
  RequestIsClosed: [
    'Request {0} has been dealt with already',
    'تمت معالجة الطلب {0} من قبل',
    'La demande {0} a déjà été traitée',
  ],
});

export const closeRequests: CommitStep = async (tx, save, { app, rows, stamp, voucher }) => {
  const { invoice, return: returned } = stamp.numbers;
  const { SelectedInvoiceCSRArray } = voucher.header;
  const { CustomerID } = voucher.terms;
  const { YearID } = stamp.madeBy;
  if (invoice) {
    const orders = SelectedInvoiceCSRArray.map((OrderNumber) => ({
      ...{ OrderType: STOCK_REQUEST, OrderNumber, CustomerID },
    }));
    const gone = await closeOrders(tx, orders, DeliveryState.delivered, YearID, invoice);
    if (gone) save.refuse('RequestIsClosed', gone);
  }
  const { DocumentNumber } = (rows.bfruOrderHeader?.[0] ?? {}) as Partial<OrderHeader>;
  if (DocumentNumber) {
    const ordered = await orderedQuotations(tx, CustomerID);
    if (ordered.filter((number) => number === DocumentNumber).length > 1) {
      save.refuse('RequestIsClosed', DocumentNumber);
    }
  }
  if (!returned) return;
  const numbers = await collectedRequests(tx, voucher);
  const { collected } = VendorRequestState;
  const { closed, gone } = await closeVendorRequests(tx, CustomerID, numbers, collected, YearID, returned);
  if (gone) save.refuse('RequestIsClosed', gone);
  for (const { ReturnToVendorType, ReturnToVendorNumber, ReturnToVendorDate } of closed) {
    const request = [CustomerID, ReturnToVendorType, ReturnToVendorNumber, ReturnToVendorDate] as const;
    await save.demand(app.action.onConfirmRTVRequest(tx, ...request));
  }
};
