/*
 * Tests the voucher screen with a catalogue that is not read as a whole: the list opens with six
 * items, and a search or a scan fetches others. What they guard is that goods outside the current
 * list still count, be it after another search, a restart, the reopening of a saved order or
 * through a promotion. An item has to be in the list before `order` can tap it, so tests search
 * first and order afterwards.
 */
import { expect, test } from 'vitest';
import { openVoucherScreen, screenOf, tapAll } from '../testScreen.ts';

async function open(featureCode: string, config: { isReturnRequest?: 1 } = {}) {
  // With these two settings the list opens with 6 rows. They are the same for each kind of voucher
  // here, though the invoice at the end does not follow them.
  const settings = { ApplyHugeNumOfItems: 1, NumberOfItemsInMobileScreens: 6 };
  const { t, screen } = await openVoucherScreen({ featureCode, ...config }, settings);
  const shown = () => screen.itemStore.rows.map(({ ItemNameLan1 }) => ItemNameLan1);
  const order = async (name: string, quantity: string) => {
    await t.tap('item', name);
    for (const key of [quantity, 'ok']) await t.tap(key);
  };
  return { t, screen, shown, order };
}

test('what is looked for is read, and what was ordered stays on the order', async () => {
  const { t, screen, shown, order } = await open('O');
  expect(shown()).toHaveLength(6);
  expect(shown()[0]).toBe('Still water 200 ml');
  await order('Still water 600 ml', '2');

  // All words, in any order; other letters, and signs that stand for letters.
  for (const typed of ['juice orange', 'JUICE or%ge', 'orang_ juice']) {
    // The order of the words and their case do not matter. `%` stands for any number of letters
    // and `_` for one, so `or%ge` and `orang_` both find orange.
    await t.type('searchtext', typed);
    expect(shown()).toContain('Orange juice 200 ml');
    expect(shown()).not.toContain('Still water 600 ml');
  }
  await order('Orange juice 200 ml', '1');
  await t.type('searchtext', 'basmati');
  // Shows what was ordered in place of what was searched: the two lines come back although neither
  // matches basmati.
  await t.tap('AllItems');
  expect(shown()).toEqual(['Still water 600 ml', 'Orange juice 200 ml']);

  // The Arabic name is searched too. The water has been out of the list since, and must return
  // with its 2 packs and not as an empty line.
  await t.type('searchtext', 'مياه');
  expect(t.shown()).toMatch(/Still water 600 ml 2 pk/);
  // In smallest units: 2 packs of water are 24, 1 of juice is 6.
  expect(screen.voucher.filled.map(({ OrderItemQty }) => OrderItemQty)).toEqual([24, 6]);

  // A scanned item comes to the list, and a killed app knows all that was ordered.
  await t.scan('6281000020110');
  expect(screen.keypad.itemRecord?.ItemUnitBarcode1).toBe('6281000020110');
  await t.restart();
  await t.signIn('sami');
  const again = screenOf(t);
  expect(again.voucher.filled.map(({ ItemNameLan1 }) => ItemNameLan1)).toEqual([
    'Still water 600 ml',
    'Orange juice 200 ml',
  ]);
  await t.tap('Next');
  expect(t.message()).toBeUndefined();
});

test('what the search hides is not ordered by a scan either', async () => {
  const { t, screen } = await open('O');
  const [rice] = await t.rows<{ ItemID: number; ItemUnitBarcode1: string }>(
    "SELECT ItemID, ItemUnitBarcode1 FROM bfrdItem WHERE ItemNameLan1 LIKE 'Basmati%' LIMIT 1",
  );
  // Changes the item after the screen has opened, so the scan has to heed what the database says
  // now.
  await t.rows('UPDATE bfrdItem SET ViewInOrderTaking = 0 WHERE ItemID = ?', rice!.ItemID);
  await t.scan(rice!.ItemUnitBarcode1);
  expect(t.message()).toBe('ItemNotOffered');
  await t.tap('ok');
  expect(screen.itemStore.rows.map(({ ItemID }) => ItemID)).not.toContain(rice!.ItemID);
});

test('an order that is changed keeps goods that nobody has looked for', async () => {
  const { t, order } = await open('O');
  await t.type('searchtext', 'basmati');
  await order('Basmati', '2');
  await tapAll(t, 'Next', 'Next', 'yes');
  const { OrderType, OrderNumber } = (
    await t.rows<{ OrderType: number; OrderNumber: string }>('SELECT * FROM bfruOrderHeader')
  )[0]!;
  // Opens the saved order on a new screen without any search. Its rice is not among the first
  // items, so it must be read for the order's sake.
  await t.open('sales-invoice', { featureCode: 'O', OrderType, OrderNumber });
  expect(t.message()).toBeUndefined();
  expect(screenOf(t).voucher.filled).toHaveLength(1);
});

test('promotions give goods that nobody has looked for', async () => {
  const { t, screen, order } = await open('O');
  await t.type('searchtext', 'tomato paste');
  await order('Tomato paste', '3');
  await t.tap('Next');
  const { promotions } = screen.voucher;
  const [output] = promotions!.Order![0]!.ProOutputList;
  // `line` gives undefined for goods that the voucher does not know, and the names below would
  // then not match.
  const names = output!.promotionItemList.map(({ ItemID }) => screen.voucher.line(ItemID)?.ItemNameLan1);
  expect(names).toEqual([expect.stringContaining('corn'), expect.stringContaining('peas')]);
});

test('requests of returns are searched as well, invoices hold what is in the van', async () => {
  const request = await open('R', { isReturnRequest: 1 });
  await request.t.type('searchtext', 'fresh milk');
  await request.order('Fresh milk 1 L', '3');
  expect(request.screen.voucher.totals.ReturnItemQty).toBeGreaterThan(0);

  const invoice = await open('I');
  // The setting of 6 does not apply here: an invoice lists far more rows without a search.
  expect(invoice.shown().length).toBeGreaterThan(50);
});
