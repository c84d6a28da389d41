/*
 * Checks that the list of saved vouchers holds an entry beyond its usual length as long as the
 * runtime still needs it.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { ScreenController } from '../screens/ScreenController.ts';
import { rememberSaved, savedAs } from './savedVouchers.ts';

test('what waits to be taken up again is known as saved, however much was saved since', async () => {
  const t = await startTestApp();
  const { core, data } = t.app;
  const { runtime } = core.screens;
  const screen = { panelCode: 'sales-invoice', definition: { enableRuntime: true } } as ScreenController;
  runtime.add(screen, 'unsaved', { voucher: { id: 'a-1' } });
  // The app could not bring it back when it was started again.
  runtime.setAside('sales-invoice');
  for (const id of ['a', 'b', 'c', 'd', 'e', 'f', 'g'])
    await data.transaction(async (tx) => rememberSaved(tx, runtime, `${id}-1`, `INV ${id}`));
  // After seven saves g to c fill the five places; a and b are pushed out, but a is still set
  // aside, so only b is forgotten.
  expect(['a-1', 'b-1', 'g-1'].map((id) => savedAs(core, id))).toEqual(['INV a', undefined, 'INV g']);
});
