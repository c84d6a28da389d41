/** A scan at a counter with 5,000 items: from its code to the new total, with an invoice of 50 lines and the goods beside it. */
import type { App } from '../src/app.ts';
import type { POSInvoiceController } from '../src/sales/counter/POSInvoiceController.ts';
import { drawn } from './drawn.ts';

const FILLED = 50;

export async function scanning(app: App): Promise<() => Promise<void>> {
  const { core } = app;
  await drawn('.plates .list > li', () =>
    core.run(() => core.addPanel('sales-posinvoice', { CustomerID: 101 })),
  );
  // Only work is measured, not the wait for the next frame.
  window.requestAnimationFrame = (draw) => setTimeout(draw, 0, performance.now()) as unknown as number;
  const screen = core.getViewController('sales-posinvoice') as POSInvoiceController;
  const { itemStore, voucher } = screen;
  const sellable = itemStore.rows.filter(
    ({ BatchTrackingModeID, ItemKindID, ItemTypeID, ItemUnitBarcode1, VanQty }) =>
      VanQty > 2 && ItemUnitBarcode1 && ItemKindID === 1 && ItemTypeID === 1 && BatchTrackingModeID === 1,
  );
  for (const line of sellable.slice(0, FILLED)) voucher.enter(line, 'Invoice', { ItemQty: 1 });
  let count = 0;
  return () => {
    const code = sellable[count++ % sellable.length]!.ItemUnitBarcode1!;
    return drawn('.foot .hero', () => core.run(() => screen.readBarcode(code)));
  };
}
