/*
 * Checks how moments of the working day set off a synchronisation, both by calling
 * `checkSyncEvent` directly and by tapping through the screens. `start` gives each test a company
 * of its own with two such moments, one that merely uploads and one that must succeed before work
 * goes on. The tests then cut the network, take away the salesman or delay the reply, and look at
 * messages, menu level and settings.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { rows } from '../../../sandbox/data.ts';
import { startTestApp, type TestAppOptions } from '../../../tests/app.ts';
import { bfrdSynchEvent, Scope } from '../tables/sync.ts';
import { MUST_STOP } from './outcomes.ts';

/** The company wants the work at the start of a journey, and everything before a visit. */
async function start(options: TestAppOptions = {}) {
  const company = createCompany();
  const events = rows(bfrdSynchEvent, [
    { SynchEventCode: 'STARTJOURNEY', SynchScopeID: Scope.Upload },
    { SynchEventCode: 'CUSTOMERVISIT', SynchScopeID: Scope.Sync, SynchEventModeID: MUST_STOP },
  ]);
  // The rows go in before the app starts, because `checkSyncEvent` looks them up in the device's
  // own database.
  company.change((data) => void data.set(events.table.name, events.rows));
  return startTestApp({ user: 'sami', company, ...options });
}

test('the company gets what it wants at a moment of the day, and at others nothing happens', async () => {
  const t = await start();
  const event = async (code: string) => (await t.run(() => t.app.sync.checkSyncEvent(code))).answer;
  // No row names this moment, so the answer is ok before anything is sent, and the company's log
  // stays empty.
  expect(await event('ENDJOURNEY')).toEqual({ ok: true });
  expect(await t.company.uploaded('bfruHHUserLog')).toEqual([]);
  expect(await event('STARTJOURNEY')).toEqual({ ok: true });
  expect(await t.company.uploaded('bfruHHUserLog')).not.toEqual([]);
  // Changed only at the company: the device can know the value 1 only if the visit's
  // synchronisation also downloads.
  t.company.setSetting('MoneyRound', 1);
  expect(await event('CUSTOMERVISIT')).toEqual({ ok: true });
  expect(t.app.tolka.getSetting('MoneyRound', 0)).toBe(1);
});

test('without a network a journey starts after a word, and no visit begins', async () => {
  const t = await start();
  t.isOnline = false;
  await t.tap('tolka-startjourney');
  // Without `MUST_STOP`, `checkSyncEvent` shows nothing itself and hands the message back; after
  // OK the journey panel opens all the same.
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  expect(t.app.core.getActiveModal()?.panelCode).toBe('tolka-startjourney');
  await t.run(() => t.app.core.removePanelModal());

  await t.startJourney();
  await t.open('tolka-customerlist');
  await t.tap('VisitCustomer');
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
  // This moment is told through `syncEventRequired` with the failure as its reason, so the number
  // must appear there too.
  await t.run(() => t.app.sync.checkSyncEvent('CUSTOMERVISIT'));
  expect(t.shown()).toMatch(new RegExp(`a synchronisation first .* Its number is ${number}`));
});

test('a scan while the company has its synchronisation leaves the app as free as it was', async () => {
  const t = await start();
  await t.startJourney();
  await t.open('tolka-customerlist');
  // Holds the reply back, so that the scan falls into the middle of the running synchronisation.
  t.company.fail('SyncDownload', 'delay:5000');
  await t.tap('VisitCustomer');
  await t.scan('no such customer');
  expect(t.message()).toBe('CustomerNotFound');
  await t.wait(5000);
  // It lies above all that the synchronisation has told since.
  expect(t.shown()).toContain('OK');
  await t.tap('ok');
  while (t.message()) await t.tap('ok');
  expect(t.app.core.messages.mask).toBeUndefined();
  // Level 3 shows that the visit has begun; a refused one stays at 2, as in the test without a
  // network.
  expect(t.app.menu.menuLevel).toBe(3);
});
