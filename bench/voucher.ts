/** An invoice with 5,000 items on offer, as fingers notice it: opened, typed into and searched. */
import type { App } from '../src/app.ts';
import type { InvoiceController } from '../src/sales/voucher/InvoiceController.ts';
import { drawn } from './drawn.ts';

const FILLED = 200;
const VOUCHER = { CustomerID: 101 };

/** From the tap to the rows on the screen. */
export const openInvoice = ({ core }: App): Promise<void> =>
  drawn('.list > li', () => core.run(() => core.addPanel('sales-invoice', VOUCHER)));

export interface Typing {
  /** From the key to the new total, with 200 lines on the invoice. */
  digit: () => Promise<void>;
  /** From the letter to the items that are found. */
  letter: () => Promise<void>;
}

export async function typing(app: App): Promise<Typing> {
  const { core } = app;
  await openInvoice(app);
  // Only work is measured, not the wait for the next frame.
  window.requestAnimationFrame = (draw) => setTimeout(draw, 0, performance.now()) as unknown as number;
  const screen = core.getViewController('sales-invoice') as InvoiceController;
  const { itemStore, keypad, voucher } = screen;
  const sellable = itemStore.rows.filter(({ VanQty }) => VanQty > 0);
  for (const line of sellable.slice(0, FILLED)) voucher.enter(line, 'Invoice', { ItemQty: 1 });
  const search = document.querySelector<HTMLInputElement>('[key=searchtext]')!;
  let count = 0;
  return {
    async letter() {
      search.value = count++ % 2 === 0 ? 'w' : 'm';
      await drawn('.list', () => search.dispatchEvent(new InputEvent('input', { bubbles: true })));
    },
    async digit() {
      if (!keypad.target) {
        count = 0;
        await drawn('[key="1"]', () => keypad.show(sellable[FILLED]!));
      }
      const key = count++ % 2 === 0 ? '1' : 'delete';
      await drawn('header', () => core.run(() => keypad.press(key)));
    },
  };
}
