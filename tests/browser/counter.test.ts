/*
 * Sells one item at a desktop till, from opening the working day to the message for the next
 * customer. Once the invoice is open, input comes as scanned codes and key presses; no button is
 * tapped any more.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

const WATER = '6281000010131';

test('a cashier sells with a scanner and a keyboard alone', async () => {
  const t = await openBrowser({ size: 'desktop' });
  await t.page.goto(t.address.replace('localhost', 'carla.localhost'));
  await t.firstDownload();
  await t.signIn('carla');
  for (const key of ['sales-openworkingday', 'Start', 'yes']) await t.tap(key);
  await t.tap('sales-posinvoice');
  // The codes below go to whatever element has the focus, so the test waits until that is the
  // barcode field.
  await t.key('ItemBarcode').and(t.page.locator(':focus')).waitFor();
  const { keyboard } = t.page;
  // A scanner types, faster than anything is drawn.
  await t.page.evaluate(
    (codes) => {
      const field = document.activeElement as HTMLInputElement;
      // Both codes arrive in one go, with no drawing in between. The value is appended to: were
      // the field not emptied at Enter, the second code would read 6281000010131999.
      for (const code of codes) {
        field.value += code;
        field.dispatchEvent(new Event('input', { bubbles: true }));
        for (const name of ['keydown', 'keyup'])
          field.dispatchEvent(new KeyboardEvent(name, { key: 'Enter', bubbles: true }));
      }
    },
    [WATER, '999'],
  );
  await t.sees('Nothing here has this code');
  await t.isAccessible();
  await t.press('.', '2', 'Enter');
  await t.key('ConfirmPayment').waitFor();
  await t.sees('25.42');
  // Without what was not added; then the money, and the last question. Each has to be read first.
  for (const next of ['yes', 'Confirm', 'yes']) {
    // Each press answers what is shown and then waits for the next question, so the last `yes` is
    // still open after the loop and takes one more press.
    await keyboard.press('Control+Enter');
    await t.key(next).waitFor();
    await t.page.waitForTimeout(400);
  }
  await keyboard.press('Control+Enter');
  await t.sees('Ready for the next customer');
});
