/** What the customer paid for an item on earlier orders. The company knows it, so it is asked for when somebody looks. */
import type { PriceHistoryRow } from '../../ui/unit-quantity/fields.ts';
import type { Line } from '../model/lines.ts';
import type { InvoiceController } from './InvoiceController.ts';

interface EarlierOrderLine {
  OrderDate?: string;
  OrderItemQty: number;
  /** With its tax. */
  OrderItemTotalVal: number;
  OrderItemTaxVal: number;
}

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
  const answer = await sync.request<{ data: EarlierOrderLine[] }>('GetOrderPriceHistory', fields, {
    silent: true,
  });
  if (answer.ok) return answer.reply.data.map((line) => withPrices(line, (value) => utils.toMoney(value)));
  if (answer.reason === 'notAssigned') await core.showMessage(answer.message, answer.params);
  else if (answer.reason === 'noConnection') await core.showMessage('ServerNotAvailable');
  return undefined;
}
