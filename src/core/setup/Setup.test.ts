/*
 * Plays the first run in a test app that starts as new, so that setup covers the screen until the
 * data are there. The pretend company brings the faults and the missing assignment, taps go by
 * key, and the outcome is read from the shown texts or from the state of the core.
 */
import { expect, test, vi } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { startTestApp } from '../../../tests/app.ts';

test('a first download that fails can be tried again, and ends in the login', async () => {
  const t = await startTestApp({ isNew: true });
  await t.tap('arabic');
  expect(t.app.core.LangDir).toBe('RTL');
  // The cut ends the first fetch in the failed step, from which the same key starts another one.
  t.company.fail('GetSyncStream', 'cut');
  await t.tap('start');
  expect(t.shown()).toContain('حاول مرة أخرى');
  await t.tap('start');
  expect(t.app.core.panels.map(({ panelCode }) => panelCode)).toEqual(['tolka-home', 'core-login']);
  expect(t.app.core.getActiveModal()).toBeUndefined();
});

test('a device that the company has not assigned shows its number', async () => {
  const company = createCompany();
  company.assign('test-device', null);
  const t = await startTestApp({ isNew: true, company });
  await t.tap('start');
  expect(t.shown()).toContain('test-device');
  await t.tap('copy');
  expect(t.shown()).toContain('Copied');
});

test('a browser that would soon delete the data says so before they are fetched, and is asked to keep them', async () => {
  const protectData = vi.fn();
  const t = await startTestApp({
    isNew: true,
    device: { forgetsSoon: true, mayLoseData: () => true, protectData },
  });
  await t.tap('start');
  expect(t.shown()).toContain('Add to Home Screen');
  // The first tap only changes the step to inTab and returns.
  expect(protectData).not.toHaveBeenCalled();
  await t.tap('start');
  expect(protectData).toHaveBeenCalledOnce();
  await t.signIn('sami');
  // Setup has set KnowsDataRisk when it showed the warning, which keeps home from repeating it.
  expect(t.shown()).not.toContain('Keep your data safe');
});
