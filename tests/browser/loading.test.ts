/*
 * Opens a screen whose code can come from nowhere, and expects a message instead of silence.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('where the network goes before the app is there as a whole, the user hears that a screen cannot be opened', async () => {
  const t = await openBrowser();
  await t.firstDownload();
  await t.signIn();
  await t.installed();
  // Without its service worker and caches, the app can get the code of a new screen only over the
  // network, which is cut next.
  await t.page.evaluate(async () => {
    const worker = await navigator.serviceWorker.getRegistration();
    await worker?.unregister();
    for (const name of await caches.keys()) await caches.delete(name);
  });
  // Nor does the browser remember anything, once somebody listens to its requests.
  await t.page.route('**/*', (route) => route.continue());
  await t.offline();
  await t.run((app) => void app.core.run(() => app.core.addPanel('sales-waterdelivery')));
  await t.sees('Something went wrong');
});
