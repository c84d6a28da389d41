/** Loads, stock requests and counts with 5,000 items, as fingers notice them: opened, filled up at once, counted one by one. */
import type { App } from '../src/app.ts';
import type { StocktakingController } from '../src/stock/count/StocktakingController.ts';
import type { StockDocumentController } from '../src/stock/document/StockDocumentController.ts';
import { drawn } from './drawn.ts';

const CODE = 'store-stockrequest';

/** From the tap to the rows on the screen. */
const opening =
  (code: 'store-manualload' | typeof CODE) =>
  ({ core }: App): Promise<void> =>
    drawn('.list > li', () => core.run(() => core.addPanel(code)));
export const openRequest = opening(CODE);
export const openLoad = opening('store-manualload');

/** From the yes to the new value, with every sixth item below its minimum. */
export async function filling(app: App): Promise<() => Promise<void>> {
  const { core } = app;
  await openRequest(app);
  const screen = core.getViewController(CODE) as unknown as StockDocumentController;
  // Nothing is on the van: each of them is asked for.
  for (const line of screen.goods.lines) Object.assign(line, { VanQty: 0 });
  return async () => {
    screen.goods.clear();
    await drawn('[key=yes]', () =>
      core.run(() => screen.items.more.tap({ key: 'Fill', element: undefined })),
    );
    await drawn('.foot .figure', () => document.querySelector<HTMLElement>('[key=yes]')!.click());
  };
}

/** From a quantity to the new value, with half of the van counted. */
export async function counting(app: App): Promise<() => Promise<void>> {
  const { core } = app;
  const code = 'store-stocktaking';
  await drawn('.fields', () => core.run(() => core.addPanel(code)));
  const screen = core.getViewController(code) as unknown as StocktakingController;
  Object.assign(screen.form.values, { ToOwnerID: 1, ReasonUseACID: 1, CardName: 'Huda' });
  await drawn('.list > li', () => core.run(() => screen.onStockTakingLabelTap({ key: 'Next' } as never)));
  const { count } = screen;
  count.together(() => {
    for (const line of count.lines.slice(0, count.lines.length / 2))
      count.enterAt(line, line.mainPlace!, { ItemQty: 1 });
  });
  const priced = count.lines.find(({ ItemPriceUnit1 }) => ItemPriceUnit1 > 0)!;
  let found = 1;
  return () => drawn('.foot .figure', () => core.run(() => screen.confirmTotal(priced, 'ItemQty', ++found)));
}
