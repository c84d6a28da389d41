/** What the customer paid for an item on earlier orders. The company knows it, so it is asked for when somebody looks. */
import { asRows } from '../../data/sync/asRows.ts';
import { dateTime, decimal, type Row, type Table } from '../../data/tables/table.ts';
import type { PriceHistoryRow } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import type { Line } from '../model/lines.ts';
import type { InvoiceController } from './InvoiceController.ts';

const orders = {
  columns: {
    OrderDate: dateTime.null,
    OrderItemQty: decimal,
    /** With its tax. */
    OrderItemTotalVal: decimal,
    OrderItemTaxVal: decimal,
  },
};
type EarlierOrderLine = Row<Table<(typeof orders)['columns']>>;

/** Of a smallest unit, after all discounts. What was only given has no price. */
const withPrices = (line: EarlierOrderLine, toMoney: (value: number) => number): PriceHistoryRow => {
  const { OrderItemQty, OrderItemTaxVal, OrderItemTotalVal } = line;
  const perUnit = (value: number) => (OrderItemQty ? toMoney(value / OrderItemQty) : null);
  return {
    ...line,
    itemPriceWthDisc: perUnit(OrderItemTotalVal - OrderItemTaxVal),
    itemPriceWthDiscAndTax: perUnit(OrderItemTotalVal),
  };
};

export async function readPriceHistory(
  { core, sync, utils, voucher }: InvoiceController,
  { ItemID }: Line,
): Promise<PriceHistoryRow[] | undefined> {
  const fields = { itemID: ItemID, customerID: voucher.terms.CustomerID };
  // The keypad shows that it waits, and nobody else has to.
  const answer = await sync.request<{ data: unknown }>('GetOrderPriceHistory', fields, {
    silent: true,
  });
  if (answer.ok)
    return asRows(orders, answer.reply.data, ['OrderItemQty', 'OrderItemTotalVal']).map((line) =>
      withPrices(line, (value) => utils.toMoney(value)),
    );
  if (answer.reason === 'notAssigned') await core.showMessage(answer.message, answer.params);
  else if (answer.reason === 'noConnection') await core.showMessage('ServerNotAvailable');
  return undefined;
}
