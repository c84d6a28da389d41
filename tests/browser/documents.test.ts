/*
 * Sells two items to a customer and reads the documents that come of it, first by taps and then by
 * keys. The sale has to be saved before the list of documents is opened, for the receipt and the
 * cash invoice in it come from there. The last part searches within the invoice, opens a line and
 * goes on to the paper.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('everybody reads what was sold, with a thumb or with a keyboard alone', async () => {
  const t = await openBrowser();
  await t.key('start').waitFor();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
  for (const item of ['Still water 600 ml', 'Orange juice 1 L']) {
    await t.type('searchtext', item);
    await t.tap('item', item);
    await t.tap('1');
    await t.tap('ok');
  }
  await t.tap('Next');
  await t.sees('Summary');
  await t.tap('Next');
  await t.tap('yes');
  await t.sees('Documents to send: 1');
  await t.run((app) => void app.core.addPanel('sales-viewsales'));
  await t.key('voucher').waitFor();
  await t.isAccessible();
  await t.tap('voucher', 'Receipt');
  await t.tap('View');
  await t.tap('part_1');
  await t.isAccessible();
  await t.tap('backButton');
  await t.tap('voucher', 'Cash invoice');
  await t.tap('View');
  await t.tap('line', 'Orange juice');
  await t.sees('Price per');
  await t.isAccessible();

  await t.tap('titlebarSearch');
  await t.settled();
  await t.page.keyboard.type('water');
  // The arrow moves through what the search has left, so the juice has to be gone before it is
  // pressed; otherwise Enter could open the wrong line.
  await t.key('line', 'Orange juice').waitFor({ state: 'hidden' });
  await t.press('ArrowDown', 'Enter');
  // The line counts as open only when its button says so to assistive technology, through its
  // expanded state.
  await t.page.getByRole('button', { name: 'Still water 600 ml', expanded: true }).waitFor();
  await t.press('Control+Enter');
  await t.key('paper').waitFor();
});
