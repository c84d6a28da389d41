import { expect, test } from 'vitest';
import { openBrowser } from './browser.ts';

/** Stands on the road, with the route list as the next step. */
async function onTheRoad() {
  const t = await openBrowser();
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanelModal('tolka-startjourney', { StartJourneyBarcode: 'test' }));
  await t.tap('ok');
  await t.key('tolka-customerlist').waitFor();
  return t;
}

test('an impatient thumb presses nothing that it has not seen', async () => {
  const t = await onTheRoad();
  const { x, y, width, height } = (await t.key('tolka-customerlist').boundingBox())!;
  // The next step of the route list lies in the same place, and begins a visit.
  for (let tap = 0; tap < 6; tap++) {
    await t.page.touchscreen.tap(x + width / 2, y + height / 2);
    await t.page.waitForTimeout(150);
  }
  await t.sees('Start visit');
  await t.tap('VisitCustomer');
  await t.key('VisitCustomer').waitFor({ state: 'detached' });
});

test('the way back leads to the row that was left, in an inner page as in a screen', async () => {
  const t = await onTheRoad();
  await t.tap('tolka-customerlist');
  await t.tap('AllCustomers');
  /** The row that has the focus and where it is seen; without one, how far the list has been scrolled. */
  const place = () =>
    t.page.evaluate(() => {
      const list = document.querySelector('#app > :not([hidden]) .body')!;
      const row = document.activeElement!.closest('.row');
      if (!row) return [Math.round(list.scrollTop)];
      return [Math.round(row.getBoundingClientRect().top), row.querySelector('.name')?.textContent];
    });
  await t.page
    .locator('.body')
    .last()
    .evaluate((list) => list.scrollTo(0, 1500));
  await t.tap('customer', 'Market');
  const left = await place();
  expect(left[1]).toBeTruthy();

  // Another page with the same list begins at its top. What the browser tells late of a hidden list moves nothing.
  for (let times = 0; times < 8; times++) {
    await t.run(({ core }) => core.activePanel!.openPage({ name: 'another' }));
    await expect.poll(place).toEqual([0]);
    await t.tap('backButton');
    await t.page.waitForTimeout(300);
    expect(await place()).toEqual(left);
  }

  await t.run((app) => void app.core.addPanel('tolka-customerlist.{isOffSite:1}'));
  await expect.poll(place).toEqual([0]);
  await t.tap('backButton');
  await expect.poll(place).toEqual(left);
});
