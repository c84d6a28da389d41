/**
 * A quotation that becomes an order. The customer gets what he was offered, at those prices, until somebody who may do so changes the
 * order.
 */
import type { App } from '../../../app.ts';
import type { OrderHeader } from '../../../data/tables/orders.ts';
import type { VoucherPicture } from '../../../documents/pictures.ts';
import type { Promised } from '../../promotions/promised.ts';
import { type Header, type StoredDiscount, storedDiscount } from '../header.ts';
import type { OrderedLine } from './orderDelivery.ts';

export interface Quotation
  extends Pick<
      OrderHeader,
      | 'OrderType'
      | 'OrderNumber'
      | 'OrderTotalVal'
      | 'OrderReferenceNumber'
      | 'OrderNote'
      | 'OrderDeliveryDate'
      | 'QuotationActiveFromDate'
      | 'QuotationActiveToDate'
    >,
    StoredDiscount {
  /** Of all that the company has. */
  OrderID?: number;
  /** 1 where only the company knows what is on it. */
  isOnline?: 1;
}

export interface QuotedLine extends OrderedLine {
  OrderCashDiscountPer: number;
}

export interface OpenQuotation {
  quotation: Quotation;
  lines: readonly QuotedLine[];
  promised: Promised;
  /** Not known of one that an earlier version of the app has opened. */
  pictures?: readonly VoucherPicture[];
  isPriceQuotationEditable: boolean;
}

/** Nobody has changed the offer yet. */
export const isAsQuoted = ({ quotation }: { readonly quotation: OpenQuotation | undefined }): boolean =>
  quotation !== undefined && !quotation.isPriceQuotationEditable;

/** How an order begins that comes from it. The discount on the whole has been agreed. */
export const quotedHeader = ({ pictures = [], quotation }: OpenQuotation): Partial<Header> => ({
  pictures,
  OrderRefNumber: quotation.OrderReferenceNumber,
  Notes: quotation.OrderNote,
  OrderDeliveryDate: quotation.OrderDeliveryDate,
  QuotationActiveFromDate: quotation.QuotationActiveFromDate,
  QuotationActiveToDate: quotation.QuotationActiveToDate,
  ...storedDiscount(quotation),
  orderDiscountFilled: true,
});

/** What the quotation has promised holds: its promotions are given as they were promised, or earned anew by a changed order. */
export const promisedBy = ({ isPriceQuotationEditable, promised }: OpenQuotation): Promised => ({
  ...promised,
  isEditable: isPriceQuotationEditable,
  definitions: isPriceQuotationEditable
    ? promised.definitions
    : promised.definitions.map((one) => ({
        ...one,
        ProAllowDisablePromotion: 0 as const,
        ProAllowDecreaseOutput: 0 as const,
      })),
});

/** A line with what its goods came to. */
export type ValuedLine = QuotedLine & { QtyPriceVal: number };

/**
 * A quoted line with the price of a piece, which is all that is stored. Where a carton had one of its own, the whole tells what a piece
 * came to.
 */
export function atQuotedPrice(
  { utils }: Pick<App, 'utils'>,
  { QtyPriceVal, ...line }: ValuedLine,
): QuotedLine {
  const { OrderItemPrice, OrderItemQty } = line;
  const isAsStored =
    OrderItemQty === 0 || utils.toMoney(OrderItemPrice * OrderItemQty) === utils.toMoney(QtyPriceVal);
  return isAsStored ? line : { ...line, OrderItemPrice: QtyPriceVal / OrderItemQty };
}
