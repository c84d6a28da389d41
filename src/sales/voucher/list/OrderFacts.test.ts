/*
 * Checks the facts about earlier sales and stock that an order shows beside its items. `open`
 * starts the app, visits the customer and replaces the company's answer with fixed rows; this must
 * happen before `openAgain` opens the voucher, which then looks up lines by their number. Opening
 * twice in the same app shows what a saved order has changed.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import { addDays, toTolkaString } from '../../../base/dates.ts';
import { screenOf } from '../testScreen.ts';

const WATER = 1013;
const LARGE_WATER = 1014;

async function open(featureCode: string) {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  const CustomerID = t.app.core.getIntSetting('VisitCustomerID', 0);
  const ago = (days: number) => toTolkaString(addDays(t.app.core.getDate(), -days));
  const nothing = {
    SalesVouDate: null,
    SalesItemQty: 0,
    BeforeFillingVouDate: null,
    BeforeFillingItemQty: 0,
  };
  // The row for customer -1 is newer and larger than the customer's own. It must not win, so 999
  // may not appear.
  const data = [
    { ...nothing, CustomerID, ItemID: WATER, SalesVouDate: ago(5), SalesItemQty: 24 },
    { ...nothing, CustomerID: -1, ItemID: WATER, SalesVouDate: ago(1), SalesItemQty: 999 },
    { ...nothing, CustomerID, ItemID: LARGE_WATER, BeforeFillingVouDate: ago(0), BeforeFillingItemQty: 6 },
  ];
  vi.spyOn(t.app.sales, 'getCustomerLastSalesInfoOnSalesOrder').mockResolvedValue({
    ok: true,
    reply: { data },
  } as never);
  const openAgain = async () => {
    await t.open('sales-invoice', { featureCode });
    await t.wait();
    const { itemStore } = screenOf(t);
    return (ItemID: number) => itemStore.find((line) => line.ItemID === ItemID)!;
  };
  return { t, openAgain };
}

test('an order tells what its customer bought last, and what he had left', async () => {
  const { t, openAgain } = await open('O');
  const line = await openAgain();
  // 24 pieces are shown as 2 packs and the date as days ago. The larger water has no sale, only
  // the 6 pieces that were left.
  expect(t.shown()).toMatch(/600 ml .* Bought 2 pk 5 days ago Still water 1.5 L .* Had 6 pc left today/);
  expect(line(WATER)).toMatchObject({ LastSoldQty: 24, InvoiceBeforeDays: 5, SIBNDQty: 0 });
});

test('a request for stock shows what the van that brings it has left after those of today', async () => {
  const { t, openAgain } = await open('CO');
  const before = (await openAgain())(WATER).OrderItemVanQty;
  expect(before).toBeGreaterThan(24);
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['2', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
  // The saved request for 2 packs takes 24 pieces off what the van has left, though they have not
  // been handed over yet.
  expect((await openAgain())(WATER).OrderItemVanQty).toBe(before - 24);
});
