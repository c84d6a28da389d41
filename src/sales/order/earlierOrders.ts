/** The customer's orders that the company has not got yet: they can still be changed. */
import type { App } from '../../app.ts';
import { sql } from '../../data/sql.ts';
import type { OrderHeader } from '../../data/tables/orders.ts';
import type { VoucherAction } from '../voucher/actions.ts';
import { readStoredOrder } from '../voucher/storedOrder.ts';
import type { OrderController } from './OrderController.ts';
import texts from './texts.ts';

export type EarlierOrder = Pick<OrderHeader, 'OrderType' | 'OrderNumber' | 'OrderTotalVal' | 'OrderDate'>;

/** Those whose taxes and discounts this screen would calculate otherwise are left to the voucher screen. */
const EARLIER = sql<EarlierOrder, [customerId: number, code: string]>`
  SELECT h.OrderType, h.OrderNumber, h.OrderTotalVal, h.OrderDate FROM bfruOrderHeader h
  JOIN bfrdOwnerVou v ON v.VouTypeID = h.OrderType AND v.VouTypeCode = ?2
  WHERE h.CustomerID = ?1 AND h.OrderStatusID = 'A' AND h._IsUploaded IN (0, 3)
    AND h.OrderTaxExciseTotalVal = 0 AND h.OrderDiscountVal = 0
  ORDER BY h.Id DESC`;

export const readEarlierOrders = (app: App, customerId: number, code: string): Promise<EarlierOrder[]> =>
  app.data.transaction((tx) => tx.getData(EARLIER, customerId, code));

export const earlierOrders: VoucherAction = {
  key: 'EarlierOrders',
  icon: 'edit',
  text: texts.earlierOrders,
  async tap(screen, anchor) {
    const { app, core, utils, voucher } = screen;
    const { earlierOrders: orders, edit } = screen as OrderController;
    const chosen = await core.showMenuList({
      anchor,
      rows: orders,
      valueField: 'OrderNumber',
      displayField: 'OrderNumber',
      more: ({ OrderDate, OrderTotalVal }) =>
        `${utils.getTimeStamp(OrderDate)} · ${utils.moneyText(OrderTotalVal)}`,
      title: screen.text(texts.earlierOrders),
    });
    if (!chosen) return;
    if (voucher.filled.length > 0 && (await core.showConfirmMessage('cancelOrder')) !== true) return;
    const stored = await readStoredOrder(app, chosen.OrderType, chosen.OrderNumber);
    if (stored) await edit.call(screen as OrderController, stored);
    else await core.showMessage('VoucherNotEditable');
  },
};
