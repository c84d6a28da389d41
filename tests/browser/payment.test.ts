/*
 * Sells one item and goes through the ways to pay for it: cash, a credit card form that is opened
 * and left again, and a card terminal that ends the sale. Accessibility is checked at the screens
 * and dialogs on the way, so the order of taps matters.
 */
import { expect, test } from 'vitest';
import { openBrowser } from './browser.ts';

test('a customer can pay in several ways with everybody', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
  await t.tap('item');
  for (const key of ['1', 'ok', 'Next', 'Payment']) await t.tap(key);
  await t.isAccessible();
  // Cash, in several currencies.
  await t.tap('PaymentType');
  await t.isAccessible();
  await t.tap('ValueInSelected');
  await t.isAccessible();
  for (const key of ['1', 'ok', 'OK']) await t.tap(key);
  await t.tap('PaymentType', 'Credit card');
  await t.isAccessible();
  // The keypad leaves the field in sight that it fills.
  await t.tap('Number');
  await t.key('ok').waitFor();
  await expect
    .poll(async () => {
      // Both boxes are measured anew at each poll, since the page may still be moving. A field at
      // 300 that is 50 high needs a foot that starts below 350.
      const [field, foot] = [t.key('Number'), t.page.locator('.foot[role=dialog]')];
      const [{ height, y }, { y: top }] = [(await field.boundingBox())!, (await foot.boundingBox())!];
      return y + height < top;
    })
    .toBe(true);
  for (const key of ['cancel', 'backButton']) await t.tap(key);
  await t.tap('PaymentType', 'Card terminal');
  for (const key of ['rest', 'ok', 'Confirm', 'yes', 'ok']) await t.tap(key);
  await t.sees('Documents to send');
});
