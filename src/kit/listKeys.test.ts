/*
 * Types letters into one `ListKeys` under a faked clock and checks the names reached, each search
 * starting from where the last one ended.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { ListKeys } from './listKeys.ts';

afterEach(() => void vi.useRealTimers());

test('letters lead to a name, the same letter to the next one, and a pause begins anew', () => {
  vi.useFakeTimers();
  const names = ['Maya', 'Sami', 'Émile', 'Muna', 'Sara', 'أحمد'];
  const keys = new ListKeys();
  let at = 0;
  const type = (letter: string): string => {
    at = keys.lead(letter, { index: at, length: names.length, page: 3, names: () => names }) ?? at;
    return names[at]!;
  };
  // "sa" still fits Sami, where its search begins; only "sar" moves on, to Sara.
  expect([...'sar'].map(type)).toEqual(['Sami', 'Sami', 'Sara']);
  vi.advanceTimersByTime(2000);
  expect([...'mmm'].map(type)).toEqual(['Maya', 'Muna', 'Maya']);
  vi.advanceTimersByTime(2000);
  expect([...'em'].map(type)).toEqual(['Émile', 'Émile']);
  vi.advanceTimersByTime(2000);
  // No name begins with both letters, so `lead` gives undefined and `at` stays.
  expect([...'اx'].map(type)).toEqual(['أحمد', 'أحمد']);
});
