/**
 * The keypad on which a line of a voucher is entered, with what the customer has paid for the item before. Its fields, each with who takes
 * its value, stand in `keypadFields.ts`.
 */
import { asRows } from '../../data/sync/asRows.ts';
import { dateTime, decimal, type Row, type Table } from '../../data/tables/table.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { PriceHistoryRow, UnitQuantityConfig } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import type { Line } from '../model/lines.ts';
import type { VoucherKind } from '../model/voucherKinds.ts';
import { foundKeypad } from './distribution/foundGoods.ts';
import { keypadFields } from './keypadFields.ts';
import { promotionsOn } from './promotions/promotionsOf.ts';
import type { VoucherScreen } from './VoucherScreen.ts';

export function lineKeypad(
  screen: VoucherScreen,
  kind: VoucherKind,
  own: Partial<UnitQuantityConfig<Line>> = {},
): UnitQuantity<Line> {
  return new UnitQuantity<Line>(screen, {
    fieldList: own.fieldList ?? keypadFields(screen, kind),
    itemStore: screen.itemStore,
    ...(kind.isInShop && foundKeypad(screen)),
    ...(kind.hasPriceHistory && { priceHistory: (line: Line) => readPriceHistory(screen, line) }),
    about: (line) =>
      [line.ItemNumber, ...promotionsOn(screen, line).map((one) => screen.lan(one, 'ProDesc'))].join(' · '),
    ...own,
  });
}

// What the customer paid on earlier orders ------------------------------------------------------------------------

const earlierOrders = {
  columns: {
    OrderDate: dateTime.null,
    OrderItemQty: decimal,
    /** With its tax. */
    OrderItemTotalVal: decimal,
    OrderItemTaxVal: decimal,
  },
};

type EarlierOrderLine = Row<Table<(typeof earlierOrders)['columns']>>;

/** The company knows what the customer paid, so it is asked when somebody looks. */
async function readPriceHistory(
  { core, sync, utils, voucher }: VoucherScreen,
  { ItemID }: Line,
): Promise<PriceHistoryRow[] | undefined> {
  const fields = { itemID: ItemID, customerID: voucher.terms.CustomerID };
  // The keypad shows that it waits, and nobody else has to.
  const answer = await sync.request<{ data: unknown }>('GetOrderPriceHistory', fields, {
    silent: true,
  });
  if (answer.ok)
    return asRows(earlierOrders, answer.reply.data, ['OrderItemQty', 'OrderItemTotalVal']).map((line) =>
      withPrices(line, (value) => utils.toMoney(value)),
    );
  if (answer.reason === 'notAssigned') await core.showMessage(answer.message, answer.params);
  else if (answer.reason === 'noConnection') await core.showMessage('ServerNotAvailable');
  return undefined;
}

/** Of a smallest unit, after all discounts. What was only given has no price. */
function withPrices(line: EarlierOrderLine, toMoney: (value: number) => number): PriceHistoryRow {
  const { OrderItemQty, OrderItemTaxVal, OrderItemTotalVal } = line;
  const perUnit = (value: number) => (OrderItemQty ? toMoney(value / OrderItemQty) : null);
  return {
    ...line,
    itemPriceWthDisc: perUnit(OrderItemTotalVal - OrderItemTaxVal),
    itemPriceWthDiscAndTax: perUnit(OrderItemTotalVal),
  };
}
