/*
 * Starts the app as a merchandiser, refills the score table, opens her score screen and reads its
 * average and row states. The table test covers rounding, colour ranges and the order of rows; the
 * other starts without scores and also reaches the screen from home.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { MerchScoreBoardController } from './merch-merchscoreboard.ts';

const LOW = 'Low';
const FAIR = 'Fair';
const GOOD = '';

async function scoredBy(...scores: number[]) {
  const t = await startTestApp({ user: 'maya', role: 'merchandiser', hhType: 'KyMerchandising' });
  // The table has to be emptied first, or rows that the app starts with would count in the
  // average.
  await t.rows('DELETE FROM bfrdScoreboard');
  const row = { ToOwnerID: 102, MSIssueWeight: 0.1, WeightedElementScore: 1 };
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfrdScoreboard: scores.map((ElementScore, index) => ({
        ...row,
        MSIssueID: index,
        // The company's order is another than that of its rows.
        MSIssueSequence: scores.length - index,
        MSIssueDescLan1: `Element ${index}`,
        ElementScore,
      })),
    }),
  );
  await t.open('merch-merchscoreboard');
  return t;
}

// States are expected in the company's order, here the reverse of the scores given. From 51 and 50
// the mean 50.5 rounds to 51, and the 50 is listed first: Low, then Fair.
test.each([
  [[50], 50, [LOW]],
  [[51, 50], 51, [LOW, FAIR]],
  [[80, 81], 81, [GOOD, FAIR]],
  [[33, 34, 34], 34, [LOW, LOW, LOW]],
  // Between the ranges of the company and below them.
  [[50.5, -1], 25, [GOOD, GOOD]],
])('elements scored %j come to %d %%, each with its state', async (scores, average, states) => {
  const t = await scoredBy(...scores);
  const screen = t.app.core.getViewController('merch-merchscoreboard') as MerchScoreBoardController;
  expect(screen.average).toBe(average);
  const rows = [...document.querySelectorAll('main:not([hidden]) .list .row')];
  expect(rows.map((row) => row.querySelector('.state')?.textContent?.trim() ?? GOOD)).toEqual(states);
});

test('home leads there, and who has no scores yet reads where they come from', async () => {
  const t = await scoredBy();
  expect(t.shown()).toContain('No scores yet');
  await t.tap('backButton');
  await t.tap('Expand', "Today's score");
  await t.tap('card');
  await t.tap('MonthlyScore');
  expect(t.shown()).toContain('No scores yet');
});
