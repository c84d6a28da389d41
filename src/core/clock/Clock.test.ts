/*
 * Runs the clock in a whole test app against a company server whose time each test can set. The
 * first two tests call the clock directly; the others go through connects and uploads, where
 * followServer decides whether to believe the server. They then check both the clock and what it
 * dated: log rows, the visit stamp of a customer and the notes for the company.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { startTestApp } from '../../../tests/app.ts';
import { toTolkaString } from '../../base/dates.ts';

test('the clock follows the company server, with the deviation that the company wants', async () => {
  const t = await startTestApp({ settings: { DeviationFromServerTimeInMinute: 2 } });
  const { core } = t.app;
  core.setSetting('serverDate', null);
  expect(core.getDate()).toEqual(new Date());
  // The server is 5 minutes ahead and the company wants 2 more, so the clock runs 7 ahead of the
  // device. Without a serverDate, as above, the deviation is not added either.
  core.clock.setServerTime(toTolkaString(new Date(Date.now() + 5 * 60_000)));
  expect(core.getDate().getTime() - Date.now()).toBe(7 * 60_000);
});

test('a clock set back is noticed, also after a restart; the server may set it back', async () => {
  const t = await startTestApp();
  const now = new Date();
  t.app.core.getDate();
  await t.wait(61_000);
  await t.restart();
  t.setClock(new Date(now.getTime() - 60 * 60_000));
  // The new Clock has read the latest time seen from lastInstant, and an hour back is far beyond
  // the tolerance of 2 minutes.
  expect(t.app.core.clock.isSetBack()).toBe(true);
  t.app.core.clock.setServerTime(toTolkaString(new Date()));
  expect(t.app.core.clock.isSetBack()).toBe(false);
});

/** A working day, with a company that can be told what time it is. */
async function startDay() {
  const company = { time: () => new Date() };
  // The arrow looks up company.time at each call, so a test can replace it while the server runs.
  const t = await startTestApp({ user: 'sami', company: createCompany({ now: () => company.time() }) });
  const log = () => t.rows('SELECT HHLogDate, _IsUploaded FROM bfruHHUserLog ORDER BY Id');
  return { t, company, log };
}

test('a server that has lost its time changes neither the clock nor the log', async () => {
  const { t, company, log } = await startDay();
  await t.app.sync.fullUpload();
  await t.startJourney();
  const before = await log();
  company.time = () => new Date(2000, 0, 1);
  expect(await t.app.sync.connect()).toMatchObject({ ok: true });
  expect(t.app.core.getDate()).toEqual(new Date());
  expect(await log()).toEqual(before);
  // Proves that the log held both sent and waiting rows; otherwise the comparison above would say
  // less.
  expect(new Set(before.map((row) => row._IsUploaded))).toEqual(new Set([0, 1]));
});

test('a server that has lost its time is told of once each time, so everything can be sent', async () => {
  const { t, company } = await startDay();
  const notes = () => t.rows("SELECT Id FROM bfruhhExceptionLog WHERE HHExceptionFunction = 'Connect'");
  await t.app.sync.fullUpload();
  // The second round shows that the mark for a told error is cleared by a right server time: the
  // first leaves one note, the second makes it two, however many uploads and restarts lie between.
  for (const times of [1, 2]) {
    company.time = () => new Date(2000, 0, 1);
    await t.app.sync.fullUpload();
    await t.restart();
    await t.app.sync.fullUpload();
    await t.app.sync.fullUpload();
    expect(await t.app.sync.waitingWork()).toEqual({ documents: 0, others: 0 });
    expect(await notes()).toHaveLength(times);
    company.time = () => new Date();
    await t.app.sync.connect();
  }
});

test('when the clock was ahead, what it dated too late takes the right time, and work in a visit stays in it', async () => {
  const { t, company, log } = await startDay();
  const right = new Date();
  company.time = () => right;
  await t.app.sync.fullUpload();
  const sent = await log();
  t.setClock(new Date(2026, 2, 5, 8, 0));
  await t.visitCustomer();
  // He sets the clock right himself, and lets the server confirm it.
  t.setClock(right);
  await t.app.sync.connect();
  expect(t.app.core.clock.isSetBack()).toBe(false);
  const after = await log();
  // Rows that the company has keep their time, since only unconfirmed ones are corrected.
  expect(after.slice(0, sent.length)).toEqual(sent);
  // One single time is left for all later rows, and an empty set would fail, so there must be such
  // rows.
  expect(new Set(after.slice(sent.length).map((row) => row.HHLogDate))).toEqual(
    new Set([toTolkaString(right)]),
  );
  const [customer] = await t.rows(
    'SELECT _LastVisitDate FROM bfrdCustomer WHERE CustomerID = ?',
    t.app.core.getIntSetting('VisitCustomerID', 0),
  );
  expect(customer).toEqual({ _LastVisitDate: toTolkaString(right) });
});

test('work that a wrong server time has dated into the future does not keep the clock there', async () => {
  const { t, company } = await startDay();
  company.time = () => new Date(2099, 0, 1);
  await t.startJourney();
  await t.app.sync.fullUpload();
  await t.app.sync.connect();
  expect(t.app.core.getDate().getFullYear()).toBe(2099);
  company.time = () => new Date();
  // Where the company already has work from 2099, its right time is believed only because the
  // device's own clock also lies before that work and within 24 hours of the server's time.
  await t.app.sync.connect();
  expect(t.app.core.getDate()).toEqual(new Date());
});
