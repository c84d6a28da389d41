/** A salesman who sells what the warehouse holds. */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { screenOf } from './testScreen.ts';

// The switch is a column of the owner table and is set before the screen opens. Two packs of water
// are 24 pieces, and the amount shows while typing, before ok.
test('he types what the customer wants, of goods by weight too, and sees what the warehouse has of it', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdOwner SET AllowOnlineInvoice = 1'));
  await t.open('sales-invoice');
  const screen = screenOf(t);
  expect(t.shown()).toContain('in the warehouse');
  expect(t.shown()).not.toContain('on the van');

  const tap = async (keys: string) => {
    for (const key of keys.split(' ')) await t.tap(key);
  };
  await t.tap('item', 'Still water 600 ml');
  await t.tap('2');
  expect(t.shown()).toContain('27.05 SAR');
  await t.tap('ok');
  expect([t.message(), screen.voucher.totals.InvoiceItemQty]).toEqual([undefined, 24]);

  const chicken = screen.itemStore.find(({ ItemNameLan1 }) => ItemNameLan1 === 'Whole chicken')!;
  await t.run(() => screen.keypad.show(chicken));
  // A chicken counts as 1100 by weight: 20 typed is 20,000, which makes 18 pieces (18.18 without
  // the fraction).
  await tap('2 0 ok');
  expect(chicken.Invoice).toMatchObject({ ItemQty: 20_000, ItemCWQty: 18 });
  await t.run(() => screen.keypad.show(chicken, 'InvoiceItemCWQty'));
  // Typed by count it goes the other way: 5 stands for 15 pieces, and 15 × 1100 gives 16,500.
  await tap('5 ok');
  expect(chicken.Invoice).toMatchObject({ ItemQty: 16_500, ItemCWQty: 15 });
});
