/*
 * Keeps a sale at the counter waiting, or takes up one that waits, and then mostly saves it. Sales
 * that stay behind in the app's list are what later runs take up. Each new sale is marked in its
 * notes with the id of its voucher, and the check afterwards looks for a mark that was saved
 * twice.
 */
import type { App } from '../../../src/app.ts';
import { type HeldSale, HeldSales } from '../../../src/sales/counter/HeldSales.ts';
import type { POSInvoiceController } from '../../../src/sales/counter/POSInvoiceController.ts';
import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { Approvals } from '../../../src/ui/access-card/Approvals.ts';
import { documentKind } from '../documentKind.ts';
import type { Random } from '../random.ts';
import { saveAgreed } from '../saveAgreed.ts';

function counter(app: App) {
  const { voucher, lines } = testVoucher(app, [{}, {}], { isAtCounter: true });
  const asker = { approvals: new Approvals(app) };
  const { core, tolka } = app;
  // HeldSales gets just these parts of a controller. The cast below hides it from the type checker
  // if it comes to need another, so that has to be added here by hand.
  const screen = {
    app,
    asker,
    core,
    customerData: {},
    kind: voucher.kind,
    refusals: { all: [] },
    tolka,
    voucher,
  };
  return { held: new HeldSales(screen as unknown as POSInvoiceController), lines, voucher };
}

const marked = (id: string): string => `held ${id}`;

/** At a counter some customers wait while others pay. However the app ends, nobody pays twice. */
async function save(app: App, random: Random): Promise<void> {
  const { held, lines, voucher } = counter(app);
  const waiting = app.tolka.inProcessInvoices.Invoices;
  if (waiting.length > 0 && random.isOnceIn(2)) {
    const taken = random.pick(waiting) as HeldSale;
    voucher.restore(taken.kept.voucher);
    // With the id of the sale taken up, held stands for that entry of the list, not for a new one.
    held.InvoiceID = taken.InvoiceID;
  } else {
    // The mark is set before the sale is kept, so it is already in the voucher that waits.
    voucher.change({ Notes: marked(voucher.id) });
    for (const line of lines) voucher.enter(line, 'Invoice', { ItemQty: 1 + random.below(5) });
    held.keep();
    if (random.isOnceIn(2)) return;
  }
  // The sale is dropped only after saveAgreed has reported success; one that was not saved goes on
  // waiting.
  if (await saveAgreed(app, voucher)) held.drop();
}

export default documentKind(save, (rowsOf) => {
  const notes = rowsOf('bfruInvoiceHeader').map(({ InvoiceNote }) => String(InvoiceNote ?? ''));
  const sold = notes.filter((note) => note.startsWith('held '));
  const twice = sold.find((note, index) => sold.indexOf(note) !== index);
  if (twice) throw new Error(`The invoice "${twice}" was sold twice`);
});
