/*
 * Runs the score cards against a test app: asking uploads the day's work first and keeps the
 * answer, a failed upload ends the request before anything is kept, and figures of today are
 * merged into the stored elements by kind.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { keptFigures } from './keptFigures.ts';
import { askScoreCard, getDailyScoreCardKPI, type TodayScore } from './scoreCards.ts';

const maya = () => startTestApp({ user: 'maya' });

test('what was done until now counts in the score, which is kept', async () => {
  const t = await maya();
  await t.visitCustomer();
  const asked = await t.run(() => askScoreCard(t.app, 'today'));
  const visits = { ScoreElementID: 1, ScoreAchievedValue: 1, ScoreTargetValue: 14, ScoreAchieve: 1 / 14 };
  expect(asked.answer).toMatchObject({ ok: true, reply: { data: [visits, {}, {}] } });
  expect(await keptFigures(t.app, 'MRCHDLYSC')).toMatchObject({
    data: [visits, {}, {}],
    toldAt: expect.stringMatching(/^20260302\d{9}$/),
  });
});

test('whoever asks for scores is answered, also when his work could not be sent', async () => {
  const t = await maya();
  await t.visitCustomer();
  t.isOnline = false;
  const asked = await t.run(() => askScoreCard(t.app, 'month'));
  expect(t.message()).toBe('SyncExeption');
  // The answer settles only after the message has been dealt with, so this tap has to come before
  // awaiting it.
  await t.tap('ok');
  expect(asked.answer).toMatchObject({ ok: false });
  expect(await keptFigures(t.app, 'MRCHMTDSC')).toBeUndefined();
});

// Stored are factor 3 and count 4, today brings 1 and 1. Element 5 adds both (4 and 5), 6 takes
// today's alone, 11 has its factor set to 0, and 12 takes today's factor but keeps the stored
// count.
test.each<[id: number, factor: number, count: number]>([
  [5, 4, 5],
  [6, 1, 1],
  [11, 0, 4],
  [12, 1, 4],
])('today is added to score element %i as its kind wants it', async (ScoreElementID, ScoreFactor, count) => {
  const t = await maya();
  // The order of -1 sorts this row to the front, where the test reads it; a weight of 0 would
  // leave it out.
  await t.app.data.transaction((tx) =>
    tx.executeEach(
      `INSERT INTO bfrdScoreCardScoreElementKPI (ScoreElementID, ScoreWeight, ScoreFactor, ScoreFactorCount, ScoreOrder)
        VALUES (?, 1, 3, 4, -1)`,
      [[ScoreElementID]],
    ),
  );
  await t.app.data.transaction((tx) =>
    tx.executeSql('INSERT INTO bfrdScoreElement (ScoreElementID) VALUES (?)', [ScoreElementID]),
  );
  const today: TodayScore[] = [{ ScoreElementID, ScoreFactor: 1, ScoreFactorCount: 1 }];
  const [first] = await getDailyScoreCardKPI(t.app, today);
  expect(first).toMatchObject({ ScoreElementID, ScoreFactor, ScoreFactorCount: count });
});
