/*
 * Drives the app with real touch points instead of mouse clicks, to see that what fingers do is
 * what the app counts. Some tests let the browser's own tap act with a chosen hand; others place,
 * move and lift single fingers by id, so that touches overlap. Expected quantities are picked so
 * that a lost, doubled or misplaced touch gives a different text. Most reads are polled, as the
 * screen may follow a touch a little later.
 */
import { expect, test } from 'vitest';
import { openBrowser } from './browser.ts';
import type { Hand } from './fingers.ts';

type Browser = Awaited<ReturnType<typeof openBrowser>>;

/** The whole quantity that the keypad holds, in the unit that is typed. */
const typed = async (t: Browser) =>
  (await t.page.locator('.about p > b').innerText()).replace(/\s+/g, ' ').trim();
/**
 * One tap after the other, never at once: the quantities below depend on the order of the keys.
 */
const touchAll = async (t: Browser, ...keys: string[]) => {
  for (const key of keys) await t.tap(key);
};

test.each<[Hand, 'phone' | 'tablet']>([
  ['quick', 'phone'],
  ['sliding', 'phone'],
  ['resting', 'tablet'],
])('what a %s hand types on a %s stands where it was typed', async (hand, size) => {
  const t = await openBrowser({ hand, size });
  t.company.setSetting('VanStocktakingMode', 7);
  await t.firstDownload();
  await t.signIn();

  // Tabs, batches and serials.
  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
  await t.tap('item', 'Still water 200 ml');
  // Each tab keeps its own number. Coming back to field0 must show its 6 again, and field1 its 2;
  // a digit that landed in the wrong tab would show up in one of them.
  await touchAll(t, '6', 'field1', '2', 'field0');
  await expect.poll(() => typed(t)).toBe('6 pk');
  await t.tap('field1');
  await expect.poll(() => typed(t)).toBe('2 pk');
  await t.tap('ok');
  await t.type('searchtext', 'Fresh milk 500 ml');
  await t.tap('item', 'Fresh milk 500 ml');
  await touchAll(t, 'featureinvoice', '3');
  await t.tap('entry', 'L20261209');
  await touchAll(t, '4', 'ok');
  // 3 went to the batch that was open first and 4 to the one tapped by name, so the line shows 3 +
  // 4 = 7. Had the tap on the batch been missed, the keys would have made 34.
  await t.key('item', '7 pc').waitFor();
  await t.type('searchtext', 'Hot and cold dispenser');
  await t.tap('item', 'Hot and cold dispenser');
  await touchAll(t, 'featureinvoice', 'entry', 'ok');
  await t.key('item', '1 pc').waitFor();

  // The fields of a form, one after the other.
  await t.run((app) => app.core.setSetting('VisitCustomerID', 101));
  await t.run((app) => void app.core.addPanel('sales-advancedpayment'));
  await t.tap('PaymentType', 'Cheque');
  // The first three digits make the amount of 400, then field1 takes the 7 and 8 as the number of
  // the cheque.
  await touchAll(t, '4', '0', '0', 'field1', '7', '8', 'ok');
  await t.sees('400.00');
  await t.key('Number', '78').waitFor();

  // Two states of one item.
  await t.run((app) => void app.core.addPanel('store-stocktaking'));
  await t.tap('SelectReason');
  await t.pick();
  await t.type('CardName', 'Huda Nasser');
  await t.tap('Next');
  await t.type('searchtext', 'Orange juice 1 L');
  await t.tap('item', 'Orange juice 1 L');
  await t.tap('9');
  // Moves to the second state, so that the 5 goes there and the 9 stays with the first.
  await t.touch(t.page.locator('.pad [key=entry]').nth(1));
  await t.tap('5');
  const states = t.page.locator('.pad .entries .row');
  await expect.poll(() => states.nth(1).textContent()).toContain('5');
  // The 9 pieces of the first state are shown as 1 pk 3 pc, a pk being 6 of them. A 5 that went
  // astray would have made 95.
  await expect.poll(() => states.first().textContent()).toMatch(/1\s*pk\s*3\s*pc/);
});

test('an item that is tapped twice opens its keypad and types nothing; two thumbs count in the order in which they come', async () => {
  const t = await openBrowser();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
  await t.key('item').first().waitFor();
  await t.settled();
  const { fingers } = t;
  // The second touch lands where the item was, although the keypad may lie there by then. It must
  // not count as a digit.
  await fingers.tapTwice(t.key('item', 'Orange juice 1 L'));
  await t.key('ok').waitFor();
  await t.settled();
  expect(await t.page.locator('.counts b').allTextContents()).toEqual(['0', '0', '0']);
  // Each comes before the last one has gone, and slides a little.
  const keys = ['1', '2', 'field1', '5', 'field0'];
  // Every finger has its place in the list as its id. The next one goes down first, then the last
  // one goes up, and each slides 4 pixels four times, 16 in all. The final finger has no successor
  // and is lifted after the loop.
  for (const [place, key] of keys.entries()) {
    await fingers.down(t.key(key), place);
    if (place > 0) await fingers.up(place - 1);
    for (let way = 0; way < 16; way += 4) await fingers.move(4, place);
  }
  await fingers.up(keys.length - 1);
  await expect.poll(() => typed(t)).toBe('12 pk');

  // Who slides off a key takes it back, and a tab may be pressed for long.
  await fingers.down(t.key('8'));
  await fingers.move(-80);
  await fingers.down(t.key('field1'), 1);
  await t.page.waitForTimeout(1200);
  await fingers.up(1);
  await fingers.up();
  await expect.poll(() => typed(t)).toBe('5 pk');
  await t.tap('field0');
  await expect.poll(() => typed(t)).toBe('12 pk');
  await t.tap('ok');

  // A digit that comes and goes while a batch is still pressed belongs to that batch.
  await t.type('searchtext', 'Fresh milk 500 ml');
  await t.tap('item', 'Fresh milk 500 ml');
  await touchAll(t, 'featureinvoice', '3');
  await t.settled();
  const batch = t.key('entry', 'L20261209');
  // The batch is pressed but not yet released when the 4 comes and goes. Only if the press alone
  // selects it do the batches add up to 3 + 4 = 7.
  await fingers.down(batch, 0);
  await fingers.down(t.key('4'), 1);
  await fingers.up(1);
  await fingers.up(0);
  await t.tap('ok');
  await t.key('item', '7 pc').waitFor();
});

test('sales at the till are paid and saved with touches alone', async () => {
  const t = await openBrowser({ size: 'tablet', hand: 'sliding' });
  // The address changes before the download, because browsers keep storage apart for each host:
  // data fetched under the first one would not be found here.
  await t.page.goto(t.address.replace('localhost', 'carla.localhost'));
  await t.firstDownload();
  await t.signIn('carla');
  await touchAll(t, 'sales-openworkingday', 'Start', 'yes', 'sales-posinvoice');
  const sell = () => touchAll(t, 'item1011', 'item1012', 'ConfirmPayment', '5', '0', 'Confirm', 'yes');
  // The message for the next customer has to be there before the second sale starts, or its first
  // taps could meet the end of the first one.
  await sell();
  await t.sees('Ready for the next customer');
  await sell();
  await t.sees('2 invoices');
});

test('title bars and menus answer while another hand rests on the glass, and a slow pen once', async () => {
  const t = await openBrowser({ size: 'tablet', hand: 'resting' });
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
  await t.tap('backButton');
  await t.key('backButton').waitFor({ state: 'detached' });

  await t.run((app) => app.menu.setMenuWidth(1));
  await t.settled();
  const folder = t.page.locator('nav details').first();
  // Reads the state of the element itself, so that a toggle that happened twice is seen as no
  // change.
  const isOpen = () => folder.evaluate((details) => (details as HTMLDetailsElement).open);
  const wasOpen = await isOpen();
  await t.touch(folder.locator('summary'));
  await expect.poll(isOpen).toBe(!wasOpen);

  // Browsers send a click of their own after a pen, however slow it is.
  const { x, y } = (await folder.locator('summary').boundingBox())!;
  const devtools = await t.context.newCDPSession(t.page);
  const pen = { x: x + 50, y: y + 20, button: 'left', clickCount: 1, pointerType: 'pen' } as const;
  await t.page.waitForTimeout(400); // what is new wants to be read
  // The pen is sent as a mouse event with a pointer type of its own, past the helper for fingers,
  // and stays down for 400 ms.
  await devtools.send('Input.dispatchMouseEvent', { type: 'mousePressed', ...pen });
  await t.page.waitForTimeout(400);
  await devtools.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...pen });
  await t.settled();
  // The touch above has turned the folder once, and the pen must turn it back. If both the pen and
  // the browser's click counted, it would end up as the touch left it.
  expect(await isOpen()).toBe(wasOpen);
});

test('plus and minus stay under two thumbs, however long the count gets', async () => {
  const t = await openBrowser();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('store-stocktaking'));
  await t.tap('SelectReason');
  await t.pick();
  await t.type('CardName', 'Huda Nasser');
  await t.tap('Next');
  await t.type('searchtext', 'Orange juice 1 L');
  await t.tap('item', 'Orange juice 1 L');
  await touchAll(t, '9', 'ok');
  const { fingers } = t;
  /** Each thumb comes before the other one has gone. */
  const press = async (key: string, times: number) => {
    await t.settled();
    for (let time = 0; time < times; time++) {
      await fingers.down(t.key(key), time % 2);
      if (time > 0) await fingers.up((time + 1) % 2);
    }
    await fingers.up((times + 1) % 2);
    await t.settled();
    return (await t.page.locator('.stepper .entered').innerText()).replace(/\s+/g, ' ');
  };
  // Boxes of both keys, position and size together, to compare before and after.
  const places = () => Promise.all(['ItemQtyMinus', 'ItemQtyAdd'].map((key) => t.key(key).boundingBox()));
  await t.settled();
  const before = await places();
  // The count starts at 9, which is 1 pk 3 pc, and 24 presses add exactly 1 ct. One press too few
  // or too many would change the rest, and the same number of minus presses has to lead back.
  expect(await press('ItemQtyAdd', 24)).toBe('1 ct 1 pk 3 pc');
  expect(await places()).toEqual(before);
  expect(await press('ItemQtyMinus', 24)).toBe('1 pk 3 pc');
});

test('days, codes and maps answer thumbs that slide and hands that rest', async () => {
  const t = await openBrowser({ size: 'tablet' });
  const { fingers } = t;
  await t.firstDownload();
  await t.signIn();

  // A map is spread with one finger on a marker, which is not tapped by that.
  await t.run((app) => void app.core.addPanel('tolka-customerlist'));
  await t.tap('CustomerListButton');
  const marker = t.page.getByRole('button', { name: 'Warm Loaf Bakery' });
  const bubble = t.page.locator('.bubble');
  const measure = t.page.locator('.measure span');
  await marker.waitFor();
  await t.settled();
  const far = await measure.textContent();
  // The second finger starts 60 pixels above the first and moves up 12 times by 10, so the gap
  // grows from 60 to 180. Both are lifted without a bubble opening, though the first one never
  // left the marker.
  await fingers.down(marker, 0);
  await fingers.down(marker, 1, -60);
  for (let way = 0; way < 120; way += 10) await fingers.move(-10, 1);
  await fingers.up(1);
  await fingers.up(0);
  await expect.poll(() => measure.textContent()).not.toBe(far);
  await t.settled();
  expect(await bubble.count()).toBe(0);
  await t.page.waitForTimeout(400); // it glides to its end
  // A resting tap leaves a touch on the edge of the glass that later taps do not lift, so the
  // sliding ones at the end of this test have it beside them too.
  await fingers.tap(marker, 'resting');
  await bubble.waitFor();

  // The other hand stays on the glass.
  const tap = async (hand: Hand, ...keys: string[]) => {
    for (const key of keys) {
      await t.settled();
      await fingers.tap(t.key(key), hand);
    }
  };
  // The picker's promise is not awaited here, since it waits for the taps that follow. Its result
  // is left in the page's title, where the test can read it.
  await t.run(({ tolka }) => {
    void tolka.showDatePicker({ dateValue: new Date(2026, 2, 31, 12) }).then((date) => {
      document.title = String(date);
    });
  });
  // From 31 March the month goes to April, the day to the 12th and then one further: 13 April.
  await tap('resting', 'Month_Up', 'd_12', 'Day_Up', 'Ok');
  await expect.poll(() => t.page.title()).toContain('Apr 13 2026');
  await t.run(({ core }) => {
    void core.addPanelModal('tolka-accesscard', { ACTransCode: 'EXDCUSTCREDIT', ACCustomField8: 1500 });
  });
  // 477 loses its last digit to the delete key and gets a 1: 471.
  await tap('sliding', '4', '7', '7', 'delete', '1');
  await expect.poll(() => t.key('AcCodeValue').inputValue()).toBe('471');
});
