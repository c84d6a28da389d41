/*
 * Checks how a scheduled run is chosen and what happens at named moments of the working day. The
 * first tests hand bare entries and moments to nextRun, so the result depends on no clock or
 * database. The others use a whole app with a practice company: start puts two events into the
 * company's data before the app begins, and the tests reach checkSyncEvent directly or by tapping
 * through a journey and a visit.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { rows } from '../../../sandbox/data.ts';
import { startTestApp, type TestAppOptions } from '../../../tests/app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { bfrdSynchEvent, Scope, type SynchSchedule } from '../tables/sync.ts';
import { MUST_STOP, nextRun } from './schedule.ts';

const [SYNC, UPLOAD, WITH_MEDIA, WITH_PICTURES] = [1, 2, 3, 4] as const;

/** By its hour; Monday is 2 March 2026. */
const at = (hour: number, day = 2): Date => new Date(2026, 2, day, hour);
/**
 * The hour doubles as the ID, so a test can find its entry by hour. The year 2000 has no effect,
 * because nextRun reads only the time of day from SynchTime.
 */
const entry = (hour: number, SynchScopeID: Scope = UPLOAD): SynchSchedule => ({
  ScheduleSynchID: hour,
  SynchScopeID,
  SynchTime: toTolkaString(new Date(2000, 0, 1, hour)),
  SynchScopeDescLan1: null,
  SyncViolationModeID: null,
});
const morningAndAfternoon = [entry(8), entry(14)];

// Each row gives the entries, the last run, the present, and the expected hour and time. In the
// case missed for days, the last run was on the 1st at 8, so the entry for 14 falls due that same
// day and the one for 8 on the 2nd. Both have the same scope, so the earlier stays in front.
test.each([
  ['the next one of today', morningAndAfternoon, at(8), at(10), 14, at(14)],
  ['the first one of tomorrow', morningAndAfternoon, at(14), at(15), 8, at(8, 3)],
  ['one that was missed is due since its time', morningAndAfternoon, at(8), at(15), 14, at(14)],
  ['one that was missed for days is due once', morningAndAfternoon, at(8, 1), at(10, 4), 14, at(14, 1)],
  [
    'of several that are due, the one that does most',
    [entry(8), entry(9, WITH_PICTURES), entry(10, WITH_MEDIA), entry(11, SYNC)],
    at(7),
    at(12),
    10,
    at(10),
  ],
  [
    'the earliest, not the one that does most, when none is due',
    [entry(14, SYNC), entry(9)],
    at(8),
    at(8),
    9,
    at(9),
  ],
] as const)('%s', (_, entries, last, now, hour, time) => {
  expect(nextRun(entries, last, now)).toEqual({
    entry: entries.find(({ ScheduleSynchID }) => ScheduleSynchID === hour),
    time,
  });
});

test('days off are left out, and a calendar of nothing but days off has no next one', () => {
  const isTuesday = (day: Date): boolean => day.getDay() === 2;
  // Monday at 8 is not later than the last run and Tuesday is off, which leaves Wednesday the 4th.
  expect(nextRun([entry(8)], at(8), at(9), isTuesday)?.time).toEqual(at(8, 4));
  // The search ends after 366 days without a working day, so this returns instead of looping
  // forever.
  expect(nextRun([entry(8)], at(8), at(9), () => true)).toBeUndefined();
  expect(nextRun([], at(8), at(9))).toBeUndefined();
});

/** The company wants the work at the start of a journey, and everything before a visit. */
async function start(options: TestAppOptions = {}) {
  const company = createCompany();
  const events = rows(bfrdSynchEvent, [
    { SynchEventCode: 'STARTJOURNEY', SynchScopeID: Scope.Upload },
    { SynchEventCode: 'CUSTOMERVISIT', SynchScopeID: Scope.Sync, SynchEventModeID: MUST_STOP },
  ]);
  company.change((data) => void data.set(events.table.name, events.rows));
  return startTestApp({ user: 'sami', company, ...options });
}

test('the company gets what it wants at a moment of the day, and at others nothing happens', async () => {
  const t = await start();
  const event = async (code: string) => (await t.run(() => t.app.sync.checkSyncEvent(code))).answer;
  expect(await event('ENDJOURNEY')).toEqual({ ok: true });
  // ENDJOURNEY has no row among the events, so checkSyncEvent agrees before any run starts.
  expect(await t.company.uploaded('bfruHHUserLog')).toEqual([]);
  expect(await event('STARTJOURNEY')).toEqual({ ok: true });
  expect(await t.company.uploaded('bfruHHUserLog')).not.toEqual([]);
  // Changed only after the upload above, so the new value can reach the device only through the
  // download that CUSTOMERVISIT asks for.
  t.company.setSetting('MoneyRound', 1);
  expect(await event('CUSTOMERVISIT')).toEqual({ ok: true });
  expect(t.app.tolka.getSetting('MoneyRound', 0)).toBe(1);
});

test('without a network a journey starts after a word, and no visit begins', async () => {
  const t = await start();
  t.isOnline = false;
  await t.tap('tolka-startjourney');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  // STARTJOURNEY lacks the mode MUST_STOP, so its failed upload is told but the journey still
  // opens.
  expect(t.app.core.getActiveModal()?.panelCode).toBe('tolka-startjourney');
  await t.run(() => t.app.core.removePanelModal());

  await t.startJourney();
  await t.open('tolka-customerlist');
  await t.tap('VisitCustomer');
  // With MUST_STOP the message joins the demand and the reason why the run failed.
  expect(t.shown()).toContain('Your company wants a synchronisation first The company cannot be reached.');
  await t.tap('ok');
  expect(t.app.menu.menuLevel).toBe(2);
  // What was interrupted can be taken up again.
  expect(t.app.core.getObjectSetting('syncEventConnectionMsg')).toMatchObject({
    SynchEventCode: 'CUSTOMERVISIT',
  });
});

test('a device that has lost its salesman tells its number, which the company needs', async () => {
  const t = await start();
  const number = t.app.device.getDeviceId();
  t.company.assign(number, null);
  await t.tap('tolka-startjourney');
  expect(t.shown()).toContain(`Its number is ${number}`);
  await t.tap('ok');
  await t.run(() => t.app.core.removePanelModal());
  await t.run(() => t.app.sync.checkSyncEvent('CUSTOMERVISIT'));
  expect(t.shown()).toMatch(new RegExp(`a synchronisation first .* Its number is ${number}`));
});

test('a scan while the company has its synchronisation leaves the app as free as it was', async () => {
  const t = await start();
  await t.startJourney();
  await t.open('tolka-customerlist');
  // Holds back the company's answer, so that the scan falls into the middle of the running
  // synchronisation.
  t.company.fail('SyncDownload', 'delay:5000');
  await t.tap('VisitCustomer');
  await t.scan('no such customer');
  expect(t.message()).toBe('CustomerNotFound');
  await t.wait(5000);
  // It lies above all that the synchronisation has told since.
  expect(t.shown()).toContain('OK');
  await t.tap('ok');
  // How many messages lie beneath does not matter, but all must be closed before the mask and the
  // menu are checked.
  while (t.message()) await t.tap('ok');
  expect(t.app.core.messages.mask).toBeUndefined();
  expect(t.app.menu.menuLevel).toBe(3);
});
