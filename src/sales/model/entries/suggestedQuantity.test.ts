/*
 * Fills a fresh voucher of two items for each row and compares what their lines hold afterwards;
 * the asker refuses whatever it is asked.
 */
import { expect, test } from 'vitest';
import { startVoucher, type TestItem } from '../testVoucher.ts';
import { fillInvoiceItemsSuggestedQty } from './soldQuantity.ts';

/** Sold in packs of two only. */
const packs = { ItemUnitID2: 2, ItemPackSize12: 2, DefaultSalesUnit: 2 };

// With packs of two and 5 in stock, 3 goes up to 4, but 5 would go up to 6, which is not there, so
// it goes down to 4.
test.each<[string, suggested: number, TestItem, entered: number]>([
  ['as much as is suggested', 7, {}, 7],
  ['no more than there is', 7, { VanQty: 5 }, 5],
  ['in whole packs, rather one more', 3, { ...packs, VanQty: 5 }, 4],
  ['but none that is not there', 7, { ...packs, VanQty: 5 }, 4],
  ['also when the last pack is broken', 5, { ...packs, VanQty: 5 }, 4],
  ['no more than a line may hold', 70, { VanQty: 90 }, 20],
  ['nothing without a price', 7, { prices: null }, 0],
  ['nothing that is not sold', 7, { ViewInSales: 0 }, 0],
  ['services, of which there is no stock', 3, { ItemIsService: 1, VanQty: -1 }, 3],
])('%s', async (_, suggested, item, entered) => {
  const settings = { EnforceMinUnitPolicy: 'DefaultSalesUnit' in item ? 2 : 0, MaxQuantity: 20 };
  const { app, voucher, lines } = await startVoucher([item, {}], { settings });
  // Only the first item gets a suggestion, so the 9 entered here has to be gone afterwards:
  // filling clears the voucher first.
  voucher.enter(lines[1]!, 'Invoice', { ItemQty: 9 });
  voucher.told.InvocieItemSuggestedQty = new Map([[1, suggested]]);
  await fillInvoiceItemsSuggestedQty({ app, voucher }, () => true, { settle: async () => false });
  expect(lines.map(({ InvoiceItemQty }) => InvoiceItemQty)).toEqual([entered, 0]);
});
