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
  // The first tap is a deliberate one: the thumb that has closed the dialog rests until home is seen.
  await t.settled();
  await t.page.locator('.shield').waitFor({ state: 'detached' });
  const { x, y, width, height } = (await t.key('tolka-customerlist').boundingBox())!;
  // The next step of the route list lies in the same place, and begins a visit. The thumb belongs to the page: from outside, a busy
  // machine would make it a patient one.
  await t.page.evaluate(
    async ([clientX, clientY]) => {
      const touch = { clientX, clientY, bubbles: true, cancelable: true, detail: 1 };
      for (let taps = 0, onNext = 0; onNext < 4 && taps < 100; taps++) {
        const target = document.elementFromPoint(clientX, clientY)!;
        for (const name of ['pointerdown', 'pointerup'])
          target.dispatchEvent(new PointerEvent(name, { ...touch, pointerType: 'touch' }));
        target.dispatchEvent(new MouseEvent('click', touch));
        if (document.querySelector('[key=VisitCustomer]')) onNext++;
        await new Promise((resolve) => setTimeout(resolve, 150));
      }
    },
    [x + width / 2, y + height / 2] as const,
  );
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
  await t.settled();
  const left = await place();
  expect(left[1]).toBeTruthy();

  // Another page with the same list begins at its top. What the browser tells late of a hidden list moves nothing.
  for (let times = 0; times < 8; times++) {
    await t.run(({ core }) => core.activePanel!.openPage({ name: 'another' }));
    await expect.poll(place).toEqual([0]);
    await t.tap('backButton');
    await t.settled();
    await t.page.waitForTimeout(300);
    expect(await place()).toEqual(left);
  }

  await t.run((app) => void app.core.addPanel('tolka-customerlist.{isOffSite:1}'));
  await expect.poll(place).toEqual([0]);
  await t.tap('backButton');
  await expect.poll(place).toEqual(left);
});
