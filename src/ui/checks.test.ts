/*
 * Checks how meetAll treats a refusal that names a screen for the work. Only where the app lacks
 * that screen is the user asked whether to go on without it.
 */
import { expect, test } from 'vitest';
import { startVisits } from '../visits/customer/testVisits.ts';
import { type Check, meetAll } from './checks.ts';

test('work that this app has no screen for holds up nobody who wants to go on', async () => {
  const { app, steps, answers } = await startVisits();
  const workOn = (screen: string) => [(() => ({ message: 'due', screen })) satisfies Check<never>];
  answers.workNotInApp = true;
  expect(await meetAll(workOn('merch-unknown'), { app })).toBe(true);
  expect(await meetAll(workOn('tolka-customerlist'), { app })).toBe(false);
  answers.workNotInApp = false;
  expect(await meetAll(workOn('merch-unknown'), { app })).toBe(false);
  // The second run leaves a single 'due': its screen exists, so the question is not asked.
  expect(steps).toEqual(['due', 'workNotInApp', 'due', 'due', 'workNotInApp']);
});
