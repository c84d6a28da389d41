/*
 * Walks through the screen for setting up a wallet device: getting it ready, a trial payment, the
 * list of payments and a refused check of eligibility.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

// Pay without an amount is refused first, so the 1.5 listed later comes from the second tap.
test('a wallet device is set up, and tried with a payment that is nobody else’s', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open('tolka-momkinregestration');
  await t.tap('Initialize');
  expect(t.shown()).toContain('{"state":"ready"}');
  await t.tap('Pay');
  expect(t.message()).toBe('ThereIsNoEnteredValue');
  await t.tap('ok');
  await t.type('Amount', '1.5');
  await t.tap('Pay');
  await t.tap('GetTransations');
  expect(t.shown()).toContain('"amount":1.5');
  t.company.fail('momkinCheckEligibility', 'refuse:Not registered');
  await t.tap('CheckEligibility');
  expect(t.shown()).toContain('Not registered');
});
