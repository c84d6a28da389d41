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
  await t.run((app) => void app.core.busy('Loading', () => new Promise(() => {})));
  await t.page.locator('.scale.wait').waitFor();
  await t.page.waitForTimeout(500);
  const before = await layouts();
  await t.page.waitForTimeout(1000);
  expect((await layouts()) - before).toBeLessThan(3);
});
