/*
 * Tracks a shelf before filling, confirms it, and checks that the list then shows it as being
 * filled and lets the user go on to the state after filling.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('whoever has looked at a shelf comes back to the list, and everybody can go on from there', async () => {
  const t = await openBrowser();
  await t.firstDownload();
  await t.signIn('maya');
  await t.run(async (app) => {
    const text = 'SELECT CustomerID FROM bfrdLocation';
    const customer = await app.data.transaction((tx) => tx.getRecord<{ CustomerID: number }, []>({ text }));
    // The visit is set to a customer who has a location before the panel opens.
    app.core.setSetting('VisitCustomerID', customer!.CustomerID);
    void app.core.addPanel('merch-locationtracking');
  });
  for (const key of ['trackBeforeButton', 'confirmButton', 'yes']) await t.tap(key);
  await t.sees('Being filled');
  await t.isAccessible();
  // Nothing lies over it.
  await t.tap('trackAfterButton');
  await t.sees('After filling');
});
