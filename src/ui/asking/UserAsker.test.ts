/*
 * Tries out, through `agree`, when a demand for work on another screen lets the user go on.
 */
import { expect, test } from 'vitest';
import { startVisits } from '../../visits/customer/testVisits.ts';
import { agree, type Check } from './agree.ts';
import { UserAsker } from './UserAsker.ts';

test('work that this app has no screen for holds up nobody who wants to go on', async () => {
  const { app, steps, answers } = await startVisits();
  const mayGoOn = (screen: string) => {
    // Objects every time, so only the asker's answer decides.
    const isDue: Check<object> = () => ({ message: 'due', screen });
    return agree([isDue], {}, new UserAsker(app));
  };
  answers.workNotInApp = true;
  expect(await mayGoOn('merch-unknown')).toBe(true);
  expect(await mayGoOn('tolka-customerlist')).toBe(false);
  answers.workNotInApp = false;
  expect(await mayGoOn('merch-unknown')).toBe(false);
  // The second run adds a single 'due': its screen exists, so workNotInApp is not asked.
  expect(steps).toEqual(['due', 'workNotInApp', 'due', 'due', 'workNotInApp']);
});
