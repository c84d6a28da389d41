/** What customers order: also their requests for stock, and the prices that they were offered. */
import { attempts, earnedWith, line, lineItem, madeBy, named, totals } from './documents.ts';
import { bit, dateTime, decimal, index, int, type Row, table, text } from './table.ts';

export const bfruOrderHeader = table(
  'bfruOrderHeader',
  {
    OrderType: int,
    OrderNumber: text,
    OrderSerial: int,
    OrderBarcode: text.null,
    ...madeBy,
    LineOfBusinessID: int.null,
    OrderStatusID: text,
    OrderDate: dateTime,
    OrderFiscDate: dateTime,
    ...named('Order', totals),
    /** The discount on the whole as an amount, where it was given as one: it stays the same when the goods change. */
    _OrderDiscountAmount: decimal.null,
    ...attempts,
    OrderNote: text.null,
    OrderReferenceNumber: text.null,
    /** The days on which a quotation holds. */
    QuotationActiveFromDate: dateTime.null,
    QuotationActiveToDate: dateTime.null,
    OrderDeliveryDate: dateTime.null,
    OrderClosingDate: dateTime.null,
    PONumber: text.null,
    PODate: dateTime.null,
    ShippingAddressID: int.null,
    IsCashOnDelivery: bit,
    IsPreSalesOrder: bit,
    /**
     * The quotation that it comes from, or the invoice whose payment has earned it; of orders from the order screen their own type and
     * number.
     */
    DocumentType: int.null,
    DocumentNumber: text.null,
    ...earnedWith,
    /** Whether the quotas and the stock that were downloaded last know of it. */
    _IsCounted: bit.null,
  },
  ['OrderType', 'OrderNumber'],
);
export type OrderHeader = Row<typeof bfruOrderHeader>;

export const bfruOrderDetail = table(
  'bfruOrderDetail',
  {
    OrderType: int,
    OrderNumber: text,
    RouteID: int,
    TodayRouteID: int,
    ...lineItem,
    ...named('Order', line),
  },
  ['OrderType', 'OrderNumber', 'ItemID', 'ItemStatusID', 'ItemBatch'],
  { document: ['OrderType', 'OrderNumber'] },
);
export type OrderDetail = Row<typeof bfruOrderDetail>;

export const indexes = [index(bfruOrderHeader, 'OrderNumber'), index(bfruOrderDetail, 'OrderNumber')];
