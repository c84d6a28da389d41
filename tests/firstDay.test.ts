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
  await t.wait(20 * 60_000);
  await t.restart();
  await t.signIn('sami');
  await t.tap('exitCustomer');
  await t.tap('yes');
  const steps = await t.rows<{ HHActionID: number; HHLogDate: string }>(
    'SELECT HHActionID, HHLogDate FROM bfruHHUserLog WHERE HHActionID IN (11, 13, 28) ORDER BY HHLogDate',
  );
  expect(steps.map(({ HHActionID }) => HHActionID)).toEqual([11, 13, 28]);
  expect(steps[2]!.HHLogDate > '202603020820').toBe(true);
});
