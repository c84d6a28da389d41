/** What a customer wants to have delivered, or to know the price of. */
import { partHeader } from '../../header.ts';
import type { Line, PartEntries } from '../../lines.ts';
import type { Terms } from '../../terms.ts';
import { startPrices } from '../../unitPrices.ts';
import type { RowsOf } from '../draft.ts';
import { headerRow, lineRows } from './documentRows.ts';

export const orderRows: RowsOf = (voucher, stamp) => {
  const vou = stamp.numbers.order;
  if (!vou) return undefined;
  const key = { OrderType: vou.VouTypeID, OrderNumber: vou.VouNumber };
  const { RouteID, TodayRouteID } = stamp.madeBy;
  const { isCashOnDelivery, OrderClosingDate, OrderDeliveryDate, PODate, PONumber, ShippingAddressID } =
    voucher.header;
  const { OrderRefNumber, QuotationActiveFromDate, QuotationActiveToDate, savePriceQuotation } =
    voucher.header;
  // One that stays open may have further orders.
  const quotation = savePriceQuotation ? undefined : voucher.quotation?.quotation;
  // The order screen names an order as its own source.
  const source = voucher.kind.hasBasket ? key : quotation;
  return {
    bfruOrderHeader: [
      {
        ...headerRow(voucher, 'Order', stamp),
        _OrderDiscountAmount: partHeader('Order', voucher.header).DiscountVal,
        OrderReferenceNumber: OrderRefNumber,
        QuotationActiveFromDate,
        QuotationActiveToDate,
        OrderDeliveryDate,
        OrderClosingDate,
        PONumber,
        PODate,
        ShippingAddressID,
        IsCashOnDelivery: isCashOnDelivery ? 1 : 0,
        IsPreSalesOrder: voucher.header.isPreSalesOrder,
        DocumentType: source?.OrderType ?? null,
        DocumentNumber: source?.OrderNumber ?? null,
        _IsCounted: 0,
      },
    ],
    bfruOrderDetail: voucher.filled
      .filter((line) => line.OrderTotalQty > 0)
      .flatMap((line) =>
        lineRows({ voucher, part: 'Order', line, stamp }).rows.map((row) => ({
          ...key,
          RouteID,
          TodayRouteID,
          ...row,
          OrderItemPrice: pieceOf(line, line.Order, voucher.terms),
          OrderItemBasePrice: pieceOf(line, startPrices(line, 'Order', voucher.terms), voucher.terms),
        })),
      ),
  };
};

/**
 * What a piece comes to at these prices. Who delivers the order knows no other one, while a carton may cost less than its pieces: then the
 * value of what is ordered tells it.
 */
function pieceOf(line: Line, prices: Partial<PartEntries>, { priceOf, toMoney }: Terms): number {
  const { ItemQty } = line.Order;
  const { ItemPriceUnit1 = line.Order.ItemPriceUnit1 } = prices;
  const value = priceOf({ ...line, PLModeID: line.PLModeID ?? 1, ...prices }, ItemQty);
  return ItemQty === 0 || value === toMoney(ItemPriceUnit1 * ItemQty) ? ItemPriceUnit1 : value / ItemQty;
}
