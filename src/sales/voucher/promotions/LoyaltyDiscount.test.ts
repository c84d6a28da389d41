/*
 * Follows the points of one customer through a sale, a return request and two returns, comparing
 * their worth in the database after each step. The sale spends all of them as a discount, the
 * request leaves them alone, and each return of half the goods brings half of them back. The steps
 * depend on each other: the returns are measured against the invoice sold first and against the
 * worth read before it.
 */
import { expect, test } from 'vitest';
import { POINTS_PLACE } from '../../../../sandbox/demo/loyaltyProgrammes.ts';
import { startTestApp, type TestApp } from '../../../../tests/app.ts';
import type { Customer } from '../../../data/tables/customers.ts';
import type { InvoiceHeader } from '../../../data/tables/invoices.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { screenOf } from '../testScreen.ts';

const WATER = 1014;

/**
 * Looked up at each use, since every document opened in the test brings its own voucher.
 */
const voucherOf = ({ app }: TestApp) => screenOf({ app }).voucher;

test('points turn into a discount, are gone then, and come back with the goods', async () => {
  const t = await startTestApp({ user: 'sami' });
  const [customer] = await t.rows<Customer>(
    'SELECT * FROM bfrdCustomer WHERE CustomerSequence = ?',
    POINTS_PLACE,
  );
  // Sums all balance rows of the customer and rounds to two decimals, so that fractions left by
  // adding don't disturb the exact comparison with 0.
  const worth = async () => {
    const [row] = await t.rows<{ Value: number }>(
      'SELECT round(SUM(PointValue), 2) AS Value FROM bfrdLoyaltyProgramCustomerPointBalance WHERE CustomerID = ?',
      customer!.CustomerID,
    );
    return row!.Value;
  };
  const before = await worth();
  await t.visitCustomer(customer!.CustomerDescLan1!);
  await t.open('sales-invoice');
  await t.run(() => voucherOf(t).enter(voucherOf(t).line(WATER)!, 'Invoice', { ItemQty: 6 }));
  // Kept from before the discount, as the yardstick for the total now and for the saved line
  // later.
  const { InvoiceItemQtyPriceVal: goods, InvoiceItemTotalVal: total } = voucherOf(t).totals;
  await t.tap('Next');
  expect(t.shown()).toContain('The points are worth');
  await t.tap('LoyaltyDiscountVal');
  // More than the points are worth, to see the entry refused.
  for (const digit of '999') await t.tap(digit);
  await t.tap('ok');
  expect(t.message()).toBe('PaymentExceedsCustomerPointBalance');
  // The first key closes the message, the second fills in what is possible, the third confirms it.
  for (const key of ['ok', 'rest', 'ok']) await t.tap(key);
  const { totals } = voucherOf(t);
  expect(totals.InvoiceLoyaltyDiscountVal).toBe(before);
  // The total drops by more than the discount itself: a discount of 10 takes off 11.5.
  expect(totals.InvoiceItemTotalVal).toBeCloseTo(total - before * 1.15, 1);
  await t.tap('Next');
  expect((t.app.core.activePanel as InvoiceController).page!.name).toBe('summary');
  await t.run(() =>
    t.app.core.addPanelModal('sales-discountdetails', { voucher: voucherOf(t), part: 'Invoice' }),
  );
  expect(t.shown()).toContain(`Paid with points ${before}`);
  await t.tap('confirm');
  for (const key of ['Next', 'yes']) await t.tap(key);
  // Confirms however many questions follow the save.
  while (t.message()) await t.tap('yes');

  const [line] = await t.rows('SELECT * FROM bfruInvoiceDetail');
  // The discount has a column of its own; the price of the goods stays as it was before.
  expect(line).toMatchObject({ InvoiceItemLoyaltyDiscountVal: before, InvoiceItemQtyPriceVal: goods });
  // Spent as soon as the invoice is saved, without waiting for a sync. The sync that follows must
  // not bring the points back or take them twice.
  expect(await worth()).toBe(0);
  await t.run(() => t.app.sync.fullSync());
  expect(await worth()).toBe(0);

  const [sold] = await t.rows<InvoiceHeader>('SELECT * FROM bfruInvoiceHeader');
  // He only asks to give it back: nothing has come back yet.
  await t.open('sales-invoice', { featureCode: 'F', isReturnRequest: 1 });
  await t.tap('invoice', sold!.InvoiceNumber);
  await t.run(() => voucherOf(t).enter(voucherOf(t).line(WATER)!, 'Return', { ItemQty: 3 }));
  for (const key of ['Next', 'Next']) await t.tap(key);
  await t.pick('Good');
  // The reasons come from the data, so the first one on the page is taken by whatever key it has.
  await t.tap(document.querySelector('[key^=reason_]')!.getAttribute('key')!);
  for (const key of ['ok', 'yes']) await t.tap(key);
  expect(await t.rows('SELECT 1 FROM bfruReturnRequestHeaderV2')).toHaveLength(1);
  expect(await worth()).toBe(0);

  await t.open('sales-invoice', { featureCode: 'F' });
  await t.tap('invoice', sold!.InvoiceNumber);
  await t.run(() => voucherOf(t).enter(voucherOf(t).line(WATER)!, 'Return', { ItemQty: 3 }));
  // Three of the six sold come back, so half of the invoice total does too, discount included.
  expect(voucherOf(t).totals.ReturnItemTotalVal).toBeCloseTo(sold!.InvoiceTotalVal / 2, 1);
  for (const key of ['Next', 'Next']) await t.tap(key);
  await t.pick('Good');
  await t.tap('yes');
  // Half the goods restore half the points: a worth of 20 before the sale would now stand at 10.
  expect(await worth()).toBeCloseTo(before / 2, 1);

  await t.run(() => t.app.sync.fullSync());
  // This return is entered without choosing the invoice, and must still arrive at the same value.
  await t.open('sales-invoice', { featureCode: 'MULR' });
  await t.run(() => voucherOf(t).enter(voucherOf(t).line(WATER)!, 'Return', { ItemQty: 3 }));
  expect(voucherOf(t).totals.ReturnItemTotalVal).toBeCloseTo(sold!.InvoiceTotalVal / 2, 1);
  for (const key of ['Next', 'Next']) await t.tap(key);
  await t.pick('Good');
  await t.tap('yes');
  // Both halves together restore the full worth, up to rounding.
  expect(await worth()).toBeCloseTo(before, 1);
});
