/*
 * Follows the merchandiser's scores on the home page from not asked, through an answer and a
 * failed request, to the next day. The card of the month is asked for separately from today's
 * score.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';

test('scores are asked for at home, tell how old they are, and stay when nobody answers; those of yesterday tell nothing of today', async () => {
  const t = await startTestApp({ user: 'maya' });
  await t.visitCustomer();
  // The block belongs to the levels outside a shop, so the visit has to end before it can be seen.
  await t.run(() => t.app.customer.exitCustomer());
  expect(t.shown()).toContain("Today's score Not asked yet");
  await t.tap('Expand', "Today's score");
  await t.tap('RefreshTodayScoreCard');
  expect(t.shown()).toContain("Today's score 2.9 % Low Visits 7.1 %");
  t.isOnline = false;
  await t.tap('RefreshTodayScoreCard');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  expect(t.shown()).toContain("Today's score 2.9 %");
  await t.tap('card');
  expect(t.shown()).toContain('Monthly score card Not asked yet');
  t.isOnline = true;
  await t.tap('RefreshScoreCard');
  expect(t.shown()).toMatch(/Monthly score card \d+(\.\d)? %/);
  await t.tap('today');
  // A day later the choice is still today's score, but the one told yesterday no longer counts for
  // it.
  await t.wait(24 * 60 * 60_000);
  expect(t.shown()).toContain("Today's score Not asked yet");
});
