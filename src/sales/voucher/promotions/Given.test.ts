/*
 * Sells a series of invoices to one customer and follows what promotions each sale still earns,
 * given what the earlier ones have used up. The sales build on each other, so their order and
 * quantities matter: the expected lists hold only in this sequence. In between, the first invoice
 * is refused by the company, synced again, looked up and at last withdrawn, and the counts of what
 * was given are compared after each step.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../../tests/app.ts';
import type { EarlierInvoice } from '../../../data/tables/earlierInvoices.ts';
import { calculatePromotion } from '../../model/promotions/calculatePromotion.ts';
import { readInvoicePromotions } from '../../promotions/earlierPromotions.ts';
import { screenOf } from '../testScreen.ts';

const NECTAR = 1041;
const JUICE = 1032;
const COFFEE = 6041;
const COCOA = 13031;

/** Sells so many of each item, together with what they earn. */
async function sell(t: TestApp, items: Record<number, number>): Promise<number[]> {
  await t.open('sales-invoice');
  const screen = screenOf(t);
  const { voucher } = screen;
  // Keys of an object are strings, hence the conversion back. Whole-number keys come in ascending
  // order, so the juice (1032) is entered before the nectar (1041), however the call lists them.
  for (const [ItemID, ItemQty] of Object.entries(items)) {
    voucher.enter(voucher.line(Number(ItemID))!, 'Invoice', { ItemQty });
  }
  const promotions = await t.app.promotion.initPromotion(voucher.terms.CustomerID);
  // Calculated before the sale is saved, because afterwards its own gifts would already count
  // against it.
  const earned = await calculatePromotion(t.app, voucher, promotions);
  await t.run(() => screen.show('summary'));
  await t.tap('Next');
  await t.tap('yes');
  // A calculation that fails gives an empty list, which the expectations then show as a missing
  // promotion.
  return earned.ok ? earned.promotions.Invoice!.map(({ proData }) => proData.ProID) : [];
}

test('what is given counts at once, whatever the company knows of it, until its document is cancelled', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  const issued = () =>
    t.rows('SELECT ProID, TotalBonusQty, TotalBonusAndValue FROM bfrdProCustomerIssuedBonus ORDER BY ProID');

  expect(await sell(t, { [NECTAR]: 6, [JUICE]: 12, [COFFEE]: 6 })).toEqual([1, 4, 5, 9]);
  // Just two rows for four promotions: 4 and 5 give points instead of goods and are checked with
  // the invoice further down.
  expect(await t.rows('SELECT * FROM bfruProOutput ORDER BY ProID')).toMatchObject([
    { DocumentTypeID: 4, DocumentNumber: 'INV00007', ProID: 1, ItemID: JUICE, TotalBonusQty: 2 },
    { DocumentTypeID: 4, DocumentNumber: 'INV00007', ProID: 9, ItemID: COCOA, TotalBonusQty: 1 },
  ]);
  // The cocoa is given once, and the many points twice a month.
  expect(await sell(t, { [NECTAR]: 6, [COFFEE]: 12 })).toEqual([4, 5]);
  expect(await sell(t, { [COFFEE]: 6 })).toEqual([4]);

  // The refused invoice stays with the company unaccepted, yet its gifts must go on counting after
  // the sync.
  t.company.refuse('INV00007', 'Busy');
  await t.run(() => t.app.sync.fullSync());
  const counted = [
    { ProID: 1, TotalBonusQty: 2, TotalBonusAndValue: 4.5 },
    { ProID: 9, TotalBonusQty: 1, TotalBonusAndValue: 1 },
  ];
  expect(await issued()).toEqual(counted);
  t.company.refuse('INV00007');
  await t.run(() => t.app.sync.fullSync());
  // A second sync must neither lose the counts nor add them again: 2 stays 2.
  expect(await issued()).toEqual(counted);
  // The same basket is sold again at the end, so the two results differ only by what the
  // withdrawal gives back.
  expect(await sell(t, { [NECTAR + 1]: 6, [COFFEE]: 6 })).toEqual([4]);
  // The invoice can be looked up with what it gave.
  const [invoice] = await t.rows<EarlierInvoice>(
    "SELECT * FROM bfrdInvoiceHistory WHERE InvoiceNumber = 'INV00007'",
  );
  expect(await t.app.data.transaction((tx) => readInvoicePromotions(tx, invoice!))).toMatchObject({
    InvoicePromotionDefinition: [{ ProID: 1 }, { ProID: 4 }, { ProID: 5 }, { ProID: 9 }],
    InvoicePromotionOutput: [
      { ProID: 1, ItemID: JUICE, TotalBonusQty: 2 },
      { ProID: 9, ItemID: COCOA, TotalBonusQty: 1 },
    ],
    InvoiceLoyaltyPointPromotionOutput: [
      { ProID: 4, PointQty: 10 },
      { ProID: 5, PointQty: 50 },
    ],
  });

  // Names the document by the type and number that its output rows carry.
  await t.run(() => t.app.data.transaction((tx) => t.app.promotion.withdrawPromotions(tx, 4, 'INV00007')));
  // With the first invoice withdrawn, 9 is free again, and 5 has been used once instead of twice.
  expect(await sell(t, { [NECTAR + 1]: 6, [COFFEE]: 6 })).toEqual([4, 5, 9]);
});
