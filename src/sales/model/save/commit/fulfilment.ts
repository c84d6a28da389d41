/** What was asked for is fulfilled once and for good: nobody finds it waiting any more, and the company hears of that with the voucher. */
import { messages } from '../../../../base/translations.ts';
import { fetchedAtRequest } from '../../../../core/product/documentCounts.ts';
import { STOCK_REQUEST } from '../../../../core/product/waitingOrders.ts';
import { DeliveryState } from '../../../../data/tables/deliveries.ts';
import type { OrderHeader } from '../../../../data/tables/orders.ts';
import type { ReturnHeader } from '../../../../data/tables/returns.ts';
import { VendorRequestState } from '../../../../data/tables/vendorRequests.ts';
import { closeVendorRequests, collectedRequests, fetchedRequests } from '../../sources/customerRequests.ts';
import { closeOrders } from '../../sources/ordersInVan.ts';
import { orderedQuotations } from '../../sources/readQuotations.ts';
import type { CommitStep } from '../draft.ts';

messages({
  RequestIsClosed: [
    'Request {0} has been dealt with already',
    'تمت معالجة الطلب {0} من قبل',
    'La demande {0} a déjà été traitée',
  ],
});

export const closeOrder: CommitStep = async (tx, save, { stamp, voucher }) => {
  if (!voucher.delivery) return;
  const { order } = voucher.delivery;
  const { YearID } = stamp.madeBy;
  const gone = await closeOrders(tx, [order], DeliveryState.delivered, YearID, stamp.numbers.invoice);
  if (gone) save.refuse('OrderIsClosed', gone);
};

/** The customer's own requests for stock, which an invoice can be filled from. */
export const closeStockRequests: CommitStep = async (tx, save, { stamp, voucher }) => {
  const { invoice } = stamp.numbers;
  if (!invoice) return;
  const { CustomerID } = voucher.terms;
  const orders = voucher.header.SelectedInvoiceCSRArray.map((OrderNumber) => ({
    OrderType: STOCK_REQUEST,
    OrderNumber,
    CustomerID,
  }));
  const gone = await closeOrders(tx, orders, DeliveryState.delivered, stamp.madeBy.YearID, invoice);
  if (gone) save.refuse('RequestIsClosed', gone);
};

/** A quotation is ordered once. The order names it, so that it counts as soon as the order is there. */
export const closeQuotation: CommitStep = async (tx, save, { rows, voucher }) => {
  const { DocumentNumber } = (rows.bfruOrderHeader?.[0] ?? {}) as Partial<OrderHeader>;
  if (!DocumentNumber) return;
  const ordered = await orderedQuotations(tx, voucher.terms.CustomerID);
  if (ordered.filter((number) => number === DocumentNumber).length > 1) {
    save.refuse('RequestIsClosed', DocumentNumber);
  }
};

/** Goods that the company wants back from its customer. */
export const collectRequested: CommitStep = async (tx, save, { app, stamp, voucher }) => {
  const { return: returned } = stamp.numbers;
  if (!returned) return;
  const { CustomerID } = voucher.terms;
  const { YearID } = stamp.madeBy;
  const numbers = await collectedRequests(tx, voucher);
  const { collected } = VendorRequestState;
  const { closed, gone } = await closeVendorRequests(tx, CustomerID, numbers, collected, YearID, returned);
  if (gone) save.refuse('RequestIsClosed', gone);
  for (const { ReturnToVendorType, ReturnToVendorNumber, ReturnToVendorDate } of closed) {
    const request = [CustomerID, ReturnToVendorType, ReturnToVendorNumber, ReturnToVendorDate] as const;
    await save.demand(app.action.onConfirmRTVRequest(tx, ...request));
  }
};

/** Goods that were asked to be fetched have been, once: the customer has one request less. */
export const endPickupRequest: CommitStep = async (tx, save, { rows, stamp, voucher }) => {
  const [header] = (rows.bfruReturnHeader ?? []) as ReturnHeader[];
  const { DocumentNumber, DocumentType } = header ?? {};
  if (!stamp.numbers.return || !DocumentType || !DocumentNumber) return;
  const { CustomerID } = voucher.terms;
  const fetched = await fetchedRequests(tx, CustomerID, DocumentType);
  if (fetched.filter((number) => number === DocumentNumber).length > 1) {
    save.refuse('RequestIsClosed', DocumentNumber);
  }
  await save.post([fetchedAtRequest(stamp.numbers.return, CustomerID)]);
};
