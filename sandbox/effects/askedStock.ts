/** What a salesman has asked for stands ready with his next download, or waits for its day, for his supervisor or for the warehouse. */
import type { Owner } from '../../src/data/tables/owner.ts';
import { PreparedKind } from '../../src/data/tables/preparedLoads.ts';
import type { StockRequestLine } from '../../src/data/tables/stockRequests.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';
import { askedBy, isOpen, OrderState } from '../loadOrders.ts';
import { isForLoad, linesOf, orderOf, prepare, pricesOf } from '../stockRequests.ts';

export default effect((data, { now, uploaded }) => {
  // Loaded once, because the lines of prepared and of waiting requests are both picked from here.
  const lines = uploaded<StockRequestLine>('bfruSRDetail');
  const { orders, prepared, waiting } = askedBy(uploaded, data, now);
  const picked = orders.filter(({ state }) => state === OrderState.picked);
  // Two sources become ready stock: prepared requests, whose order is built from their lines, and
  // picked orders, whose serial is read from their number after its first three characters, so
  // 'ABC0012' gives 12.
  const ready = [
    ...prepared.map((request) => prepare(data, orderOf(request, linesOf(request, lines)))),
    ...picked.map((order) => prepare(data, { ...order, serial: Number(order.StockIONumber.slice(3)) })),
  ];
  // Builds a new array instead of pushing, which also covers a table that has no rows yet.
  const add = (table: string, rows: object[]) => data.set(table, [...(data.get(table) ?? []), ...rows]);
  add(
    'bfrdStockIOHeader',
    ready.map(({ header }) => header),
  );
  add(
    'bfrdStockIODetail',
    ready.flatMap(({ goods }) => goods),
  );
  const priceOf = pricesOf(data);
  const worthOf = (goods: readonly { ItemID: number; ItemQty: number }[]): number =>
    goods.reduce((sum, { ItemID, ItemQty }) => sum + ItemQty * priceOf(ItemID), 0);
  // Worth counts waiting load requests here and open load orders below; unloads are merely
  // counted.
  const wanted = waiting
    .filter(isForLoad)
    .flatMap((request) => orderOf(request, linesOf(request, lines)).goods);
  const ordered = orders.filter(isOpen);
  const loads = ordered.filter(({ StockIOType }) => StockIOType === PreparedKind.load);
  // With 5 waiting requests, 3 of them for loads, and 4 open orders, 1 of them a load, this gives
  // 5 - 3 + 4 - 1 = 5.
  const unloads = waiting.length - waiting.filter(isForLoad).length + ordered.length - loads.length;
  for (const owner of tableOf<Owner>(data, 'bfrdOwner')) {
    const worth = worthOf([...wanted, ...loads.flatMap(({ goods }) => goods)]);
    // Added to what the row already holds, with null taken as zero.
    owner.OwnerPendingSRVal = (owner.OwnerPendingSRVal ?? 0) + worth;
    owner.PendingUnloadSRCount = (owner.PendingUnloadSRCount ?? 0) + unloads;
  }
});
