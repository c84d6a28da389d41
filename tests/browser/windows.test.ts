/*
 * Opens the app in two windows: the later one takes over by its button, after which the earlier
 * one shows the notice instead.
 */
import { test } from 'vitest';
import { openBrowser } from './browser.ts';

test('a second window says so, and can take over', async () => {
  const t = await openBrowser();
  await t.firstDownload();
  const first = t.page;
  const second = await t.open();
  await t.sees('open in another window');
  await second.getByRole('button').click();
  await second.getByText('open in another window').waitFor({ state: 'hidden' });
  await t.signIn();

  t.page = first;
  await t.sees('open in another window');
});
