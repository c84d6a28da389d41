/**
 * A cashier with a queue: she scans, taps, holds, takes up, pays and goes back in any order, while new data come and the app is killed. Whatever
 * was scanned is sold in the end, lies on an invoice on hold, or she was told that it is on none.
 */
import { expect, test } from 'vitest';
import { Random } from '../../../tests/faults/random.ts';
import { sumOf } from '../../base/arrays.ts';
import { hold } from './counterActions.ts';
import { POSInvoiceController } from './POSInvoiceController.ts';
import { codesOf, openCounter, signInAtCounter } from './testCounter.ts';

// To search for longer: ROUNDS=50 npx vitest run counter/anyOrder. To repeat a failure: SEED=… with its number.
const { ROUNDS = '2', SEED = '21', STEPS = '120' } = process.env;

const GOODS = ['Still water 600 ml', 'Orange juice 1 L', 'Sparkling water 750 ml', 'Apple juice 1 L'];
const ONLY_TAPPED = 'Guava nectar 1 L';
const TOLD = 'ScannedTooLate';

async function sellInAnyOrder(seed: number): Promise<number> {
  const random = new Random(seed);
  const t = await openCounter({ settings: { ValidateStockOnPOSOperations: 2 } });
  const codes: string[] = [];
  for (const name of GOODS) codes.push((await codesOf(t, name))[0]!);
  let units = 0;
  let told = 0;
  let last = 0;
  /** The same code twice in a row, and at once, is one scan of a nervous scanner. */
  const scan = () => {
    last = (last + 1 + random.below(codes.length - 1)) % codes.length;
    t.app.core.readBarcode(codes[last]!);
    units++;
  };
  /** She does not wait for its end. */
  const begin = (work: () => unknown): void => void t.app.core.run(work);
  /** False where something else has come in its way meanwhile. */
  const press = (key: string) =>
    t.tap(key).then(
      () => true,
      () => false,
    );
  const closeAll = () => {
    while (t.app.core.modalPanels.length > 0) t.app.core.removePanelModal();
  };
  /** She reads it, and the codes in it. */
  const readMessage = () => {
    if (t.message() === TOLD) told += t.shown().split(/\d{8,}/).length - 1;
    closeAll();
  };

  const does: Record<string, (counter: POSInvoiceController) => unknown> = {
    scan,
    tap(counter) {
      const line = [...counter.voucher.lines].find(({ ItemNameLan1 }) => ItemNameLan1 === ONLY_TAPPED)!;
      units += counter.goods.packOf(line);
      begin(() => counter.tap(line));
    },
    hold: (counter) => begin(() => hold(counter)),
    takeUp(counter) {
      const [first] = counter.held.waiting;
      if (first) begin(() => counter.begin(first));
    },
    download: () => begin(() => t.app.sync.fullSync()),
    back: () => press('backButton'),
    wait: () => t.wait(random.below(60)),
    async pay() {
      for (const key of ['ConfirmPayment', 'Confirm', 'yes']) {
        const isThere = press(key);
        if (random.isOnceIn(3)) scan();
        if (!(await isThere)) return;
      }
    },
    async kill() {
      await t.wait(80);
      closeAll();
      await t.restart();
      await signInAtCounter(t);
    },
  };
  const often = { scan: 14, tap: 2, hold: 2, takeUp: 2, download: 2, back: 2, wait: 2, pay: 6, kill: 1 };

  for (let step = 0; step < Number(STEPS); step++) {
    if (t.message()) readMessage();
    const counter = t.app.core.activePanel;
    if (counter instanceof POSInvoiceController) await does[random.pickBy(often)]!(counter);
    else await t.open('sales-posinvoice');
  }
  await t.wait(300);
  if (t.message()) readMessage();
  const [sold] = await t.rows<{ units: number }>(
    'SELECT TOTAL(InvoiceItemQty) AS units FROM bfruInvoiceDetail',
  );
  const waiting = t.app.tolka.inProcessInvoices.Invoices.flatMap(({ InvoiceDetail }) => InvoiceDetail);
  const held = sumOf(waiting, ({ InvoiceItemQty }) => InvoiceItemQty);
  expect(sold!.units + held + told, `Seed ${seed}`).toBe(units);
  return sold!.units;
}

test('whatever is scanned at a counter is sold, waits on hold, or the cashier knows', async () => {
  let sold = 0;
  for (let round = 0; round < Number(ROUNDS); round++) sold += await sellInAnyOrder(Number(SEED) + round);
  expect(sold).toBeGreaterThan(0);
}, 3_600_000);
