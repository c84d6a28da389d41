/*
 * Counts the layouts of one second while the app shows that it is busy, and waits until a whole
 * second brings fewer than three.
 */
import { expect, test } from 'vitest';
import { openBrowser } from './browser.ts';

test('showing that the app is at work takes no work', async () => {
  const t = await openBrowser();
  await t.firstDownload();
  const devtools = await t.context.newCDPSession(t.page);
  await devtools.send('Performance.enable');
  const layouts = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'LayoutCount')!.value;
  };
  // The inner promise never settles, so the app stays busy to the end; `void` keeps `run` from
  // waiting for it.
  await t.run((app) => void app.core.busy('Loading', () => new Promise(() => {})));
  await t.page.locator('.scale.wait').waitFor();
  const inOneSecond = async () => {
    const before = await layouts();
    await t.page.waitForTimeout(1000);
    return (await layouts()) - before;
  };
  // What was drawn before may still come to rest.
  await expect.poll(inOneSecond).toBeLessThan(3);
});
