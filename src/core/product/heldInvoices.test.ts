/*
 * Fills the list of waiting invoices of a whole test app, and checks what is left of it after a
 * full download and after a restart.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { type HeldInvoice, storeHeldInvoices } from './heldInvoices.ts';
import { rememberSaved } from './savedVouchers.ts';

test('invoices on hold outlive kills and downloads, but for one that was sold right before', async () => {
  const t = await startTestApp({ user: 'sami' });
  const held = (InvoiceID: number) => ({ InvoiceID, kept: { voucher: { id: `voucher-${InvoiceID}` } } });
  const ids = () => t.app.tolka.inProcessInvoices.Invoices.map(({ InvoiceID }) => InvoiceID);
  await t.run(async () => {
    for (const count of [1, 2, 3, 4]) {
      t.app.tolka.inProcessInvoices.Invoices = [1, 2, 3, 4].slice(0, count).map(held) as HeldInvoice[];
      // Nobody waits for it, so the calls may overtake the writes; each write takes the list as it
      // is when it begins.
      void storeHeldInvoices(t.app);
    }
    const { core, data } = t.app;
    await data.transaction(async (tx) => rememberSaved(tx, core.screens.runtime, 'voucher-2', 'INV2'));
    // Others were sold since, and it is still in the list.
    for (const id of ['a', 'b', 'c', 'd', 'e', 'f'])
      await data.transaction(async (tx) => rememberSaved(tx, core.screens.runtime, id));
  });
  await t.run(() => t.app.sync.fullSync({ IncludeMedia: 0, uploadImage: 0 }));
  expect(ids()).toEqual([1, 2, 3, 4]);
  await t.restart();
  // Only reading the stored list again drops invoice 2, since its voucher is known as saved, even
  // after six later ones.
  expect(ids()).toEqual([1, 3, 4]);
});
