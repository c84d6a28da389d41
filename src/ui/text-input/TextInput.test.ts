/*
 * Checks the limits of a typed value twice: as plain functions over a table of cases, and through
 * the dialog in a started app, where a refusal, a scan and leaving follow each other.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { checkInput, readInput } from './core-textinput.ts';

// 'abc' passes a minimum of 5 because it parses to NaN, and comparing with NaN is false. An empty
// text passes as Decimal, whose pattern needs no digit, but not as Integer.
test.each([
  [{ inputType: 'Integer' }, '12', undefined],
  [{ inputType: 'Integer' }, '1.5', 'NotInteger'],
  [{ inputType: 'Integer' }, '', 'NotInteger'],
  [{ inputType: 'Decimal' }, '1,5', undefined],
  [{ inputType: 'Decimal' }, '١٫٥', undefined],
  [{ inputType: 'Decimal' }, '', undefined],
  [{ inputType: 'Decimal' }, '-1', 'Notstring'],
  [{ inputMinVal: 5, inputMaxVal: 9 }, '4', 'ExceedMinmumVal'],
  [{ inputMinVal: 5, inputMaxVal: 9 }, '10', 'ExceedMaximumVal'],
  [{ inputMinVal: 5 }, 'abc', undefined],
  [{ inputMinLength: 2, inputMaxLength: 3 }, 'a', 'ExceedMinmumLen'],
  [{ inputMinLength: 2, inputMaxLength: 3 }, 'abcd', 'ExceedMaximumLen'],
] as const)('with %j, "%s" is refused with %s', (limits, typed, message) => {
  // Read before it is checked, as the dialog does; unread, '1,5' would be refused.
  expect(checkInput(readInput(typed, limits), limits)?.message).toBe(message);
});

test('a refused text stays as it was typed, a scan replaces it, and leaving answers nothing', async () => {
  const t = await startTestApp({ user: 'sami' });
  const ask = () => t.run(() => t.app.core.showInput('serial', { inputMaxLength: 5, inputType: 'String' }));
  const asked = await ask();
  await t.type('inputValue', 'too long');
  await t.tap('OK');
  expect(t.message()).toBe('ExceedMaximumLen');
  await t.tap('ok');
  expect(document.querySelector<HTMLInputElement>('[key=inputValue]')!.value).toBe('too long');
  await t.scan('SN-1');
  await t.press('Enter', 'inputValue');
  expect(asked.answer).toBe('SN-1');

  // 'x' keeps to the limits, so the missing answer comes from Cancel alone.
  const left = await ask();
  await t.type('inputValue', 'x');
  await t.tap('Cancel');
  expect(left).toEqual({ isDone: true, answer: undefined });
});
