/*
 * Drives the change-password dialog through a test app and offers it five sets of passwords, of
 * which only the last is accepted.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

test('a new password is taken from whoever knows the old one, and types it twice', async () => {
  const t = await startTestApp({ user: 'sami' });
  const changed = await t.run(() => t.app.tolka.showChangePassword());
  const attempt = async (...typed: [string, string, string]): Promise<string | undefined> => {
    for (const [index, key] of ['CurrentPass', 'NewPass', 'RepeatedPass'].entries())
      await t.type(key, typed[index]!);
    await t.tap('ok');
    const message = t.message();
    // A refusal leaves its message over the dialog, which must be tapped away before the next
    // attempt can type.
    if (message) await t.tap('ok');
    return message;
  };
  expect(await attempt('2222', 'abcd', 'abcd')).toBe('wrongPassword');
  // Three characters are refused and the four of the later attempts are not, so the shortest
  // length for this user is 4.
  expect(await attempt('1111', 'abc', 'abc')).toBe('passwordTooShort');
  expect(await attempt('1111', '1111', '1111')).toBe('samePassword');
  expect(await attempt('1111', 'abcd', 'abce')).toBe('passwordsDiffer');
  expect(await attempt('1111', 'abcd', 'abcd')).toBeUndefined();
  expect(changed.answer).toEqual({ NewPass: 'abcd' });
});
