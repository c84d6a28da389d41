/*
 * Checks scores from the plain sum up to the screen. The first tests hand answers straight to
 * scoreCardOf, broken ones included. The last one lets a merchandiser refresh her cards, go
 * offline and wait for the next day.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { scoreCardOf } from '../../core/product/scoreCards.ts';
import { scoreColor } from '../../ui/figures/scoreState.ts';

// Values are fractions of the whole: 0.2 + 0.3 + 0.005 gives 50.5. A number sent as text counts
// too. The rows also fix the edges: 50 is still red and 80 still orange.
test.each([
  [[0.2, 0.3, 0.005], 50.5, 'orange'],
  [[0.2, '0.3'], 50, 'red'],
  [[0.1, 0.7], 80, 'orange'],
  [[0.801], 80.1, '#3cb878'],
  [[], 0, 'red'],
])('elements worth %j come to %d %%, %s', (values, total, color) => {
  const score = scoreCardOf(
    values.map((value, id) => ({
      ScoreElementID: id,
      ScoreAchieve: 1,
      ScoreWeight: 1,
      ScoreValue: value as number,
    })),
  );
  expect([score.total, scoreColor(score.total)]).toEqual([total, color]);
});

// Something that is no list, or a list without usable elements, gives an empty card instead of an
// error.
test.each([undefined, {}, 'none', [null, 1]])('an answer like %j tells no scores', (told) => {
  expect(scoreCardOf(told)).toEqual({ elements: [], total: 0 });
});

test('a merchandiser sees what her score is made of, today and in the month, and keeps it until the day ends', async () => {
  const t = await startTestApp({ user: 'maya', role: 'merchandiser', hhType: 'KyMerchandising' });
  await t.visitCustomer();
  await t.run(() => t.app.customer.exitCustomer());
  await t.tap('Expand', "Today's score");
  await t.tap('showScoreCardElementKPIDetails');
  expect(t.shown()).toContain('No scores yet');
  await t.tap('RefreshDailyScoreCard');
  // One of 14 visits is 7.1 %, and that share of 40 points is 2.9.
  expect(t.shown()).toMatch(
    /Today's score 2.9 % Low .* Shops visited 1 of 14 .* Visits 7.1 % 1 of 14 done 2.9 of 40 points Low/,
  );
  await t.tap('Filter_month');
  await t.tap('RefreshMTDScoreCard');
  expect(t.shown()).toMatch(/Score this month 72.9 % Fair .* Visits 87.8 % 35.1 of 40 points/);
  await t.tap('Filter_today');
  // A refresh that fails must leave the card of before in place.
  t.isOnline = false;
  await t.tap('RefreshDailyScoreCard');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  expect(t.shown()).toContain("Today's score 2.9 %");
  // A whole day passes the end of today, after which its score no longer shows.
  await t.wait(24 * 60 * 60_000);
  expect(t.shown()).toContain('No scores yet');
});
