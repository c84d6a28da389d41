/*
 * Uses the app as a thumb does on a phone: sliding on keypads and lists, turning the screen on its
 * side, and typing with an on-screen keyboard. Positions are measured from outside with bounding
 * boxes, after the page has settled. The keyboard is imitated by changing what the page reads from
 * visualViewport, so no real one is needed.
 */
import type { Locator } from 'playwright-core';
import { expect, test } from 'vitest';
import { openBrowser } from './browser.ts';

type Browser = Awaited<ReturnType<typeof openBrowser>>;

/** Moves a finger up from the middle of what it has touched. */
async function slide({ fingers }: Browser, touched: Locator, pixels: number): Promise<void> {
  await fingers.down(touched);
  // The way is split into four moves, so that the page sees a slide and not one jump: 60 pixels
  // become four times 15.
  for (let step = 0; step < 4; step++) await fingers.move(-pixels / 4);
  await fingers.up();
}

test('on a keypad a thumb that slides presses, and only lists scroll; on its side a phone has room for them', async () => {
  const t = await openBrowser();
  t.company.setSetting('VanStocktakingMode', 7);
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
  const name = () => t.page.locator('.pad h2').textContent();
  const entries = t.page.locator('.pad > .scroll');

  await t.type('searchtext', 'Fresh milk');
  await t.tap('item', 'Fresh milk 500 ml');
  await t.settled();
  // A slide of 18 pixels that begins on this key must still count as a press, which shows in the
  // heading: another item's name takes its place.
  await slide(t, t.key('down'), 18);
  await expect.poll(name).not.toBe('Fresh milk 500 ml');
  await t.tap('cancel');

  // Batches are typed, serials are only chosen.
  for (const item of ['Fresh milk 500 ml', 'Hot and cold dispenser']) {
    // Each item is looked up with the phone upright, also after the round before has left it on
    // its side.
    await t.page.setViewportSize({ width: 360, height: 740 });
    await t.type('searchtext', item);
    await t.tap('item', item);
    await t.tap('featureinvoice');
    for (const width of [740, 640]) {
      await t.page.setViewportSize({ width, height: 360 });
      await t.settled();
      // A list that is not visible has no box, and the test then fails right here.
      const { x, y, height, width: across } = (await entries.boundingBox())!;
      expect(height).toBeGreaterThan(200);
      expect(across).toBeGreaterThan(180);
      // The three answers are compared as one array, so a failure tells which edge was crossed:
      // left, right or bottom.
      expect([x > 0, x + across < width, y + height < 360]).toEqual([true, true, true]);
      // Nothing lies over its rows, nor over what comes next.
      for (const part of [entries.locator('.row').first(), t.key('ok'), t.key('cancel')])
        await part.click({ trial: true });
    }
    await t.tap('cancel');
  }

  // A month of six weeks is seen whole.
  await t.run(({ tolka }) => void tolka.showDatePicker({ dateValue: new Date(2026, 4, 1) }));
  await t.settled();
  // Month 4 is May, and 1 May 2026 is a Friday. In weeks that begin on Sunday, five empty places
  // and 31 days make 36, one more than five rows hold.
  const [lastDay, next] = await Promise.all(['d_31', 'Ok'].map((key) => t.key(key).boundingBox()));
  expect(lastDay!.y + lastDay!.height).toBeLessThanOrEqual(next!.y);
  await t.tap('Cancel');

  await t.page.setViewportSize({ width: 360, height: 740 });
  await t.run((app) => void app.core.addPanel('store-stocktaking'));
  await t.tap('SelectReason');
  await t.pick();
  await t.type('CardName', 'Huda Nasser');
  await t.tap('Next');
  await t.type('searchtext', 'Orange juice 1 L');
  await t.tap('item', 'Orange juice 1 L');
  await t.settled();
  await t.page.waitForTimeout(400); // what is new wants to be read
  // The same finger on a list scrolls it. Less than the full 60 pixels is asked for, because
  // browsers use up some of the movement before they take it for scrolling.
  await slide(t, entries, 60);
  await expect.poll(() => entries.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(20);
});

test('a keyboard that lies over the page covers nothing of the app', async () => {
  const t = await openBrowser();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
  await t.type('searchtext', 'still');
  await t.settled();
  const place = () =>
    t.page.locator('#app').evaluate((app) => {
      const { top, height } = app.getBoundingClientRect();
      return { top, height };
    });
  /** What browsers on iPhones tell of the part of the page that is seen. */
  const see = (seen: { height: number; pageTop: number; scale: number }) =>
    t.page.evaluate((told) => {
      // The viewport's own values are read-only, so they are covered by new properties. They must
      // be configurable, or the second call of see could not define them again.
      for (const [name, value] of Object.entries(told))
        Object.defineProperty(visualViewport, name, { value, configurable: true });
      // Defining properties raises no event, so the app has to be told of the change.
      visualViewport!.dispatchEvent(new Event('resize'));
    }, seen);

  await see({ height: 400.5, pageTop: 120, scale: 1 });
  expect(await place()).toEqual({ top: 120, height: 400.5 });
  const found = (await t.key('item', 'Still water').boundingBox())!;
  const field = (await t.key('searchtext').boundingBox())!;
  expect(found.y).toBeGreaterThan(120);
  expect(field.y).toBeGreaterThan(found.y);
  // The seen part ends at 120 + 400.5 = 520.5, and the search field must end there or above.
  expect(field.y + field.height).toBeLessThanOrEqual(520.5);

  // Two fingers show a part of the app, which stays as it is.
  await see({ height: 370, pageTop: 120, scale: 2 });
  // At scale 2 the smaller height comes from zooming and not from a keyboard, so the app keeps the
  // whole 740 pixels.
  expect(await place()).toEqual({ top: 0, height: 740 });
  await see({ height: 740, pageTop: 0, scale: 1 });
  expect(await place()).toEqual({ top: 0, height: 740 });
});
