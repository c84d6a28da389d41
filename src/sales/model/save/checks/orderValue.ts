/** An order without a value is a slip, unless it is free or the company takes it all the same. */
import type { Check } from '../../../../ui/asking/agree.ts';
import { sellsOnline } from '../../onlineStock.ts';
import type { Draft } from '../saveVoucher.ts';

const isWorthSomething: Check<Draft> = ({ app, voucher }) => {
  const { header, kind, totals } = voucher;
  const isTaken =
    !kind.hasBasket ||
    header.orderType === 'freeOrder' ||
    totals.OrderItemTotalVal !== 0 ||
    app.tolka.getSetting('AllowZeroValueOrders', 0) !== 0;
  return isTaken ? undefined : { message: 'TotalOrderLessThanZero' };
};

/** Who sells from the warehouse sells something: it hears of nothing else. */
const isSomethingSold: Check<Draft> = ({ voucher }) => {
  const { InvoiceItemOrderedQty, InvoiceItemQty, InvoiceItemTotalVal } = voucher.totals;
  return sellsOnline(voucher) && InvoiceItemTotalVal + InvoiceItemOrderedQty + InvoiceItemQty === 0
    ? { message: 'InsertInvoiceItem' }
    : undefined;
};

/** Promotions can take off more than an item costs. On an invoice other goods may make up for that. */
const isNothingNegative: Check<Draft> = ({ app, voucher: { filled, kind, totals } }) => {
  const line = filled.find(
    ({ InvoiceItemTotalVal, OrderItemTotalVal, ReturnItemTotalVal }) =>
      ReturnItemTotalVal < 0 ||
      (kind.hasBasket && OrderItemTotalVal < 0) ||
      (totals.InvoiceItemTotalVal < 0 && InvoiceItemTotalVal < 0),
  );
  return line && { message: 'InvalidItemTotalVal', params: [app.core.lan(line, 'ItemName')] };
};

export default [isWorthSomething, isSomethingSold, isNothingNegative];
