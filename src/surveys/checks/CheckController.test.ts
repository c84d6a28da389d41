/*
 * Runs the check of the vans in a whole test app, through taps, restarts and a clock that the
 * tests move, to pin down when a check counts as finished and when it may be opened. Each test
 * starts an app of its own, so nothing passes from one to the next. The day begins as 2 March
 * 2026. Opening needs a supervisor at work, so a test either marks the clock-in or uses the mode
 * in which nobody clocks in.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

/**
 * The whole team: checking Sami leaves the check incomplete, and the other three complete it.
 */
const [SAMI, ...OTHERS] = ['Sami Haddad', 'Omar Khalil', 'Youssef Amer', 'Tariq Salem'] as const;

async function atBranch(settings: Record<string, number> = {}): Promise<TestApp> {
  const t = await startTestApp({ user: 'nadia', settings });
  t.app.survey.setFinishTask('ClockIn', 1);
  return t;
}
const openVans = (t: TestApp) =>
  t.open("survey-vanmaintenance.{option:'Electrical'}", { option: 'Electrical' });
const isFinished = (t: TestApp) => t.app.survey.isDone('VanMaintenanceElectrical');

test('a check is finished with the last van, whatever a synchronisation finds', async () => {
  const t = await atBranch();
  for (const [vans, isLast] of [
    [[SAMI], false],
    [OTHERS, true],
  ] as const) {
    await openVans(t);
    for (const van of vans) await t.tap('Checked', van);
    await t.tap('confirmButton');
    await t.run(() => t.app.sync.fullSync());
    expect(isFinished(t)).toBe(isLast);
    // The clock-in was only marked, not saved as a result, so marks written anew from the database
    // lack it, and the next round could not open the check.
    t.app.survey.setFinishTask('ClockIn', 1);
  }
});

test('what was begun yesterday waits until she is at work, and finishes nothing today', async () => {
  const t = await atBranch();
  await openVans(t);
  await t.tap('Checked', SAMI);
  t.setClock(new Date(2026, 2, 3, 8));
  await t.restart();
  // Begun on another day, the screen is refused without a message and its entry is kept.
  expect(t.message()).toBeUndefined();
  await t.signIn('nadia');
  // Marks hold for one day only, so yesterday's clock-in no longer counts.
  t.app.survey.setFinishTask('ClockIn', 1);
  await openVans(t);
  for (const van of OTHERS) await t.tap('Checked', van);
  await t.tap('confirmButton');
  const days = await t.rows('SELECT SurveyBatchDateInt AS day FROM bfruSupervisorSurveyResults ORDER BY Id');
  // Sami keeps the day on which he was checked. That one older result is enough to stop the save
  // from finishing today's check, though all four vans are done.
  expect(days.map(({ day }) => day)).toEqual([20260302, 20260303, 20260303, 20260303]);
  expect(isFinished(t)).toBe(false);
});

test('midnight finishes nothing, and a check is finished without those who have left the team', async () => {
  const t = await atBranch({ ClockInOutReadMode: 4, UserCanEditSurveyProcess: 0 });
  const check = async (...vans: readonly string[]) => {
    for (const van of vans) await t.tap('Checked', van);
    await t.tap('confirmButton');
  };
  await openVans(t);
  await check(...OTHERS);
  await openVans(t);
  // The screen stays open over midnight. Its day is then no longer today, so even the last van
  // finishes nothing.
  t.setClock(new Date(2026, 2, 3, 0, 5));
  await check(SAMI);
  expect(isFinished(t)).toBe(false);

  await openVans(t);
  await check('Omar Khalil', 'Youssef Amer');
  const leave = { SupervisorOwnerDescLan1: 'Tariq Salem' };
  await t.run(() => t.app.data.transaction((tx) => tx.deleteData({ bfrdSupervisorOwners: leave })));
  await openVans(t);
  // Nothing is entered, so there are no results to record; the save only finishes the check with
  // what was found earlier today.
  await check();
  await t.run(() => t.app.sync.fullSync());
  expect(isFinished(t)).toBe(true);
});

test('who switches location off is not where she was before', async () => {
  const branch = { latitude: 24.7, longitude: 46.7 };
  let isOn = true;
  const t = await startTestApp({
    user: 'nadia',
    settings: {
      ClockInOutReadMode: 4,
      GPSValidationIsMustToStartSurveyProcess: 1,
      GpsErrorMargin: 100,
      GpsLocationMode: 1,
    },
    device: { isLocationOn: async () => isOn, readPosition: async () => branch },
  });
  const at = { BranchLatitude: branch.latitude, BranchLongitude: branch.longitude };
  await t.run(() => t.app.data.transaction((tx) => tx.updateData({ bfrdCompany: [{ pk: {}, dt: at }] })));
  await openVans(t);
  expect(t.shown()).toContain('0 of 4 checked');
  await t.tap('backButton');
  // The device reads `isOn` at each call, so this switches location off in the running app.
  isOn = false;
  // Not awaited, because the opening waits for answers that the test gives below.
  await t.run(() => void openVans(t));
  expect(t.message()).toBe('TurnOnLocation');
  await t.tap('ok');
  await t.approve('BRKGPS');
});

test('who may check from elsewhere may do so for a day', async () => {
  const t = await atBranch({ ClockInOutReadMode: 4, GPSValidationIsMustToStartSurveyProcess: 1 });
  void openVans(t);
  await t.approve('BRKGPS');
  await t.tap('Checked', SAMI);
  // On the same day the screen comes back with its work and does not ask for the approval again;
  // on the next day it needs a new one.
  await t.restart();
  await t.signIn('nadia');
  expect(t.shown()).toContain('1 of 4 checked');
  t.setClock(new Date(2026, 2, 3, 8));
  await t.restart();
  await t.signIn('nadia');
  void openVans(t);
  await t.approve('BRKGPS');
  expect(t.shown()).toContain('1 of 4 checked');
});
