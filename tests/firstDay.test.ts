/*
 * Drives the app from an empty device to the end of a day by taps and typed codes. Each test
 * starts an app of its own, and then looks at the panel, at the rows on the device or at what the
 * company has received. A restart in the middle stands for an app that was killed: what has to
 * survive it must have been stored before.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../sandbox/company.ts';
import { startTestApp } from './app.ts';

test('a new device fetches its data, and the first sign-in opens home', async () => {
  const t = await startTestApp({ isNew: true });
  await t.tap('start');
  await t.signIn('sami');
  expect(t.app.core.activePanel?.panelCode).toBe('tolka-home');
  expect(t.app.menu.menuLevel).toBe(1);
});

test('a download that is killed on its way starts again, and the device is as good as new', async () => {
  const company = createCompany();
  const t = await startTestApp({ isNew: true, company });
  // Set before the tap that starts the download, so that it is still under way when the app is
  // restarted.
  company.fail('GetSyncStream', 'delay:5000');
  await t.tap('start');
  expect(t.shown()).toContain('Getting your data');
  await t.restart();
  await t.tap('start');
  await t.signIn('sami');
  expect(t.shown()).toContain('Sami Haddad');
});

test('the chosen language outlives a restart', async () => {
  const t = await startTestApp();
  await t.tap('arabic');
  await t.restart();
  expect([t.app.core.LangTag, t.app.core.LangDir, document.documentElement.dir]).toEqual([
    'Lan2',
    'RTL',
    'rtl',
  ]);
  expect(t.shown()).toContain('اختر');
});

test('the log of a day is in the order of its steps, also when the app was killed during a visit', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  // Twenty minutes pass before the restart, so that the last step gets a time of its own.
  await t.wait(20 * 60_000);
  await t.restart();
  await t.signIn('sami');
  await t.tap('exitCustomer');
  await t.tap('yes');
  const steps = await t.rows<{ HHActionID: number; HHLogDate: string }>(
    'SELECT HHActionID, HHLogDate FROM bfruHHUserLog WHERE HHActionID IN (11, 13, 28) ORDER BY HHLogDate',
  );
  expect(steps.map(({ HHActionID }) => HHActionID)).toEqual([11, 13, 28]);
  // Times are compared as text, year first: the last step must lie after 08:20 on 2 March 2026.
  expect(steps[2]!.HHLogDate > '202603020820').toBe(true);
});

test('a whole day without a network is complete in the log, and with the company once there is one', async () => {
  const settings = { SpeedMeterCheckMode: 1, UnvisitedReasonMode: 1 };
  const t = await startTestApp({ user: 'sami', settings });
  // Not earlier, because startTestApp has to sign him in first.
  t.isOnline = false;
  await t.visitCustomer();
  await t.run(() => t.app.customer.exitCustomer());
  await t.run(() => t.app.menu.onMenuLabelTap({ key: 'BreakTime' }));
  // The same button serves twice, each time with another code.
  for (const code of ['55', '66']) {
    await t.type('BreakInOtPassword', code);
    await t.tap('breakInOut');
    await t.tap('yes');
  }
  await t.tap('tolka-endjourney');
  await t.type('EndJourneyCode', '4321');
  await t.tap('ok');
  await t.tap('AddReason');
  await t.tap('reason_1');
  await t.tap('ok');
  await t.tap('Confirm');
  expect(t.app.menu.menuLevel).toBe(1);

  t.isOnline = true;
  expect((await t.run(() => t.app.sync.fullUpload())).answer).toEqual({ ok: true });
  const steps = await t.company.uploaded('bfruHHUserLog');
  // Steps outside a journey carry the id 0 and are left out.
  const ofJourney = steps.filter(({ HHLogJourneyID }) => HHLogJourneyID !== 0);
  expect(ofJourney.map(({ HHActionID }) => HHActionID)).toEqual([11, 13, 28, 320, 321, 33]);
  expect(await t.company.uploaded('bfruACReason')).toMatchObject([{ ACTransID: 19, ReasonUseACID: 1 }]);
});
