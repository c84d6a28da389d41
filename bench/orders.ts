/** An order of 5,000 items for the van of a salesman, as his supervisor and the warehouse notice it: opened, and its quantities changed. */
import type { App } from '../src/app.ts';
import type { TeamOrderController } from '../src/stock/orders/TeamOrderController.ts';
import type { WarehouseOrderController } from '../src/stock/warehouse-orders/WarehouseOrderController.ts';
import { drawn } from './drawn.ts';

/** What the company answers, without the time that it takes for that. */
export async function listenTo(app: App): Promise<void> {
  const answers: Record<string, object> = await (await fetch('/orders.json')).json();
  const told = new Map(
    Object.entries(answers).map(([operation, reply]) => [operation, JSON.stringify(reply)]),
  );
  app.sync.request = (async (operation: string) => ({
    ok: true,
    reply: JSON.parse(told.get(operation) ?? '{ "success": true, "data": [{ "Status": 0 }] }'),
  })) as typeof app.sync.request;
}

const ORDER = { OwnerID: 101, OwnerDescLan1: 'Sami Haddad', OwnerMaxStockVal: 0, LockUnload: 0 } as never;
const PICKED = {
  StockIOType: 32,
  StockIONumber: 'LD-1',
  TransferorStoreID: 1,
  OwnerDescLan1: 'Sami Haddad',
} as never;

/** From the tap to the rows on the screen. */
export const openOrder = ({ core }: App): Promise<void> =>
  drawn('.list > li', () =>
    core.run(() => core.addPanel('store-teamorder', { kind: 'autoload', owner: ORDER })),
  );
export const openPicking = ({ core }: App): Promise<void> =>
  drawn('.list > li', () =>
    core.run(() =>
      core.addPanel('store-warehouseorder', { stage: 'processvanloadoperations', order: PICKED }),
    ),
  );

/** From a quantity to the new value, ready to be stored, with half of the items entered. */
export async function ordering(app: App): Promise<() => Promise<void>> {
  await openOrder(app);
  const screen = app.core.activePanel as unknown as TeamOrderController;
  const { goods, order } = screen;
  order.takeOver(goods.lines.slice(0, goods.lines.length / 2), () => 1);
  const priced = goods.lines.find(({ ItemPrice, MostQty }) => ItemPrice > 0 && MostQty > 100)!;
  let quantity = 0;
  return () => changed(app, () => screen.confirmItemQty(priced, (quantity++ % 100) + 1));
}

/** The same where it is picked. */
export async function picking(app: App): Promise<() => Promise<void>> {
  await openPicking(app);
  const screen = app.core.activePanel as unknown as WarehouseOrderController;
  const { goods } = screen;
  goods.together(() => {
    for (const line of goods.lines.slice(0, goods.lines.length / 2))
      goods.enter(line, { ItemQty: line.ExpectedQty });
  });
  const last = goods.lines.at(-1)!;
  let quantity = 0;
  return () => changed(app, () => screen.confirmItemQty(last, quantity++ % 2 ? last.ExpectedQty : 0));
}

const changed = ({ core, data }: App, change: () => unknown): Promise<void> =>
  drawn('.foot .figure', () =>
    core.run(async () => {
      await change();
      await data.saveSettings();
    }),
  );
