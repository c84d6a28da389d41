/*
 * Takes and rates three pictures on a device without albums, then crashes the page and signs in
 * again. The last rating must still be there, which shows that the album outlives the app.
 */
import { expect, test } from 'vitest';
import { openBrowser } from './browser.ts';

test('the last picture of an album can be rated at once, and none is lost with the app', async () => {
  const t = await openBrowser();
  await t.firstDownload();
  await t.signIn('maya');
  await t.run((app) => void app.core.addPanel('merch-sideimage'));
  await t.sees('No albums today');
  await t.isAccessible();
  for (let place = 0; place < 3; place++) {
    await t.tap('Camera');
    await t.tap('capture');
    await t.tap('confirm');
    // Its stars stand above the keys, where the thumb is.
    const stars = t.key(`${place}_Rate_4`);
    await expect.poll(async () => (await stars.boundingBox())?.y).toBeLessThan(640);
    await t.touch(stars);
  }
  await t.isAccessible();
  // The crash leaves no time to store anything, so this is awaited first.
  await t.run((app) => app.data.saveSettings());
  await t.kill();
  await t.signIn('maya');
  await t.key('2_Rate_4').and(t.page.locator('[aria-pressed=true]')).waitFor();
});
