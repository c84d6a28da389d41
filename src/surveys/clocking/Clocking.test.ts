/*
 * Plays clocking in and out on a test app, from refused attempts to a restart and the next day.
 * What counts is read from what is shown, from the log in the database and from the state of
 * `survey`.
 */
import { expect, test } from 'vitest';
import { clockCodes } from '../../../sandbox/demo/surveyDays.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

const atBranch = (settings = {}) => startTestApp({ user: 'nadia', settings });

/** In haste, which changes nothing. On a busy machine the key may be gone before the second tap. */
const tapTwice = (t: TestApp) => Promise.allSettled([t.tap('confirmButton'), t.tap('confirmButton')]);

async function clockIn(t: TestApp, code = clockCodes.in): Promise<void> {
  await t.open('survey-clockin');
  await t.type('code', code);
  await tapTwice(t);
}

/**
 * Leaving before the work is done has to be approved first; only then is the code typed.
 */
async function clockOut(t: TestApp): Promise<void> {
  await t.run(() => void t.app.core.addPanel('survey-clockout'));
  await t.approve('CLOCKOUT');
  await t.type('code', clockCodes.out);
  await t.tap('confirmButton');
}

test('who clocks in, out and in again is at work, also after the app was killed', async () => {
  const t = await atBranch();
  await t.run(() => void t.app.core.addPanel('survey-clockout'));
  expect(t.message()).toBe('DoClockIn');
  await t.tap('ok');
  await clockIn(t, '');
  expect(t.message()).toBe('InvalidClockInBarcode');
  await t.tap('ok');
  await t.type('code', clockCodes.in);
  await t.tap('confirmButton');
  await t.run(() => void t.app.core.addPanel('survey-clockin'));
  expect(t.message()).toBe('AlreadyClockIn');
  await t.tap('ok');

  await clockOut(t);
  await t.run(() => void t.app.core.addPanel('survey-vanauditsalesman'));
  expect(t.message()).toBe('DoClockIn');
  await t.tap('ok');
  await clockIn(t);
  // What was kept only in memory is gone now, so being at work has to come from what was stored.
  await t.restart();
  await t.signIn('nadia');
  await t.open('survey-vanauditsalesman');
  expect(t.shown()).toContain('Sami Haddad');

  const steps = await t.rows(
    'SELECT HHActionID AS id FROM bfruHHUserLog WHERE HHActionID IN (322, 323) ORDER BY HHLogSerial',
  );
  // In, out and in again. Neither the refused attempts nor the second taps have left a step.
  expect(steps.map(({ id }) => id)).toEqual([322, 323, 322]);
  // She was allowed to go once, and that stands with the company.
  expect(await t.rows('SELECT ACTransID FROM bfruACReason')).toHaveLength(1);
});

test('a new day begins with nothing done', async () => {
  const t = await atBranch();
  await clockIn(t);
  // The app keeps running here: the change of day alone must end being at work.
  t.setClock(new Date(2026, 2, 3, 8));
  expect(t.app.survey.isAtWork).toBe(false);
});

test('who has done all that was planned goes without asking', async () => {
  const t = await atBranch({ PreFieldCheckMode: 2 });
  await clockIn(t);
  // Marks the journey as started without playing it.
  t.app.survey.setFinishTask('StartJourney', 1);
  // Unlike in `clockOut`, no approval comes between opening the screen and scanning.
  await t.open('survey-clockout');
  await t.scan(clockCodes.out);
  expect(t.app.survey.isDone('ClockOut')).toBe(true);
});
