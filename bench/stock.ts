/** Loads and stock requests with 5,000 items, as fingers notice them: opened, and a request filled up at once. */
import type { App } from '../src/app.ts';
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
