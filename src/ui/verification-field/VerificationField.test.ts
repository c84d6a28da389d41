/*
 * Puts a verification field on the active panel of a started test app, types into it and moves the
 * clock, then compares the field's state, the drawn text and the calls of its two callbacks.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { VerificationField, verificationFieldView } from './VerificationField.ts';

async function open() {
  const t = await startTestApp({ user: 'sami' });
  const screen = t.app.core.activePanel!;
  const complete = vi.fn();
  const timeout = vi.fn();
  const field = new VerificationField(screen, { complete, timeout });
  screen.view = () => verificationFieldView(field);
  // The empty run gives the app a turn to draw the view that was just put in place.
  await t.run(() => undefined);
  return { t, field, complete, timeout };
}

test('a whole code is handed over once; letters are no code, and a refused one says so until it is changed', async () => {
  const { t, field, complete } = await open();
  await t.type('verificationField', '12a');
  expect([field.getValue(), complete.mock.calls]).toEqual([undefined, []]);
  // Arabic digits are folded to 1234 before they are counted.
  await t.type('verificationField', '١٢٣٤');
  expect([field.getValue(), complete.mock.calls]).toEqual(['1234', [['1234']]]);
  await t.run(() => field.setVerified(false));
  expect(t.shown()).toContain('This is not the right code');
  await t.type('verificationField', '123');
  expect(t.shown()).not.toContain('This is not the right code');
});

test('another code can be typed right behind a refused one', async () => {
  const { t, field, complete } = await open();
  await t.type('verificationField', '9999');
  await t.run(() => field.setVerified(false));
  // Five digits that begin with the refused 9999 lose those four, which leaves 1.
  await t.type('verificationField', '99991');
  expect([field.digits, t.shown().includes('This is not the right code')]).toEqual(['1', false]);
  await t.type('verificationField', '1234');
  expect(complete).toHaveBeenLastCalledWith('1234');
});

test('the code holds for two minutes by the clock of the company, and a new one anew', async () => {
  const { t, field, timeout } = await open();
  expect(t.shown()).toContain('02:00');
  await t.wait(1000);
  expect(t.shown()).toContain('01:59');
  await t.wait(119_000);
  // At exactly 120 seconds nothing is left, yet the code still holds: `timeout` waits for the tick
  // at minus one, which also stops the timer.
  expect([t.shown().includes('00:00'), timeout.mock.calls.length]).toEqual([true, 0]);
  await t.wait(5000);
  expect(timeout).toHaveBeenCalledTimes(1);
  field.reset(true);
  await t.wait(60_000);
  field.setVerified(true);
  await t.wait(100_000);
  // Verifying stopped the count at 60, so the further 100 seconds change nothing.
  expect([field.RemainingTime, timeout.mock.calls.length]).toEqual([60, 1]);
});
