/** A check of the prices of 5,000 items in a shop, as a merchandiser notices it: opened, ticked, and saved with a line for each item. */
import type { App } from '../src/app.ts';
import type { PricingController } from '../src/merch/price-check/PricingController.ts';
import { drawn } from './drawn.ts';

const CODE = 'merch-pricing';
const PRICED = 50;

/** From the tap to the rows on the screen. */
export const openPriceCheck = ({ core }: App): Promise<void> =>
  drawn('.list > li', () => core.run(() => core.addPanel(CODE)));

const screenOf = ({ core }: App) => core.getViewController(CODE) as unknown as PricingController;

/** From a tick to its row: it has no price tag, and then a price after all. */
export async function ticking(app: App): Promise<() => Promise<void>> {
  await openPriceCheck(app);
  const screen = screenOf(app);
  const { rows } = screen.items.store;
  for (const row of rows.slice(0, PRICED)) screen.confirmItemPrice(row, [5]);
  const [row] = rows;
  let count = 0;
  const tick = () =>
    count++ % 2 === 0 ? screen.onCheckBoxTap(row!) : screen.confirmItemPrice(row!, [5 + (count % 7)]);
  return () => drawn('.list > li', () => app.core.run(tick));
}

/** A whole check up to the last question, whose answer is what is measured. */
export async function askToSave(app: App): Promise<void> {
  await openPriceCheck(app);
  const screen = screenOf(app);
  for (const row of screen.items.store.rows.slice(0, PRICED)) screen.confirmItemPrice(row, [5]);
  await drawn('[key=yes]', () => app.core.run(() => screen.confirmPricing()));
}

/** From the answer to the closed screen. */
export async function savePriceCheck(app: App): Promise<void> {
  const screen = screenOf(app);
  const closed = new Promise<void>((resolve) => {
    screen.onRemovePanel = resolve;
  });
  document.querySelector<HTMLElement>('[key=yes]')!.click();
  await closed;
}
