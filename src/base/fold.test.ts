/*
 * Checks that `fold` brings spellings of one word together without merging different words, and
 * that `plainDigits` touches digits alone.
 */
import { expect, test } from 'vitest';
import { fold, plainDigits } from './fold.ts';

// Both sides are folded, as the typed one need not be in folded form: "É" itself becomes "e".
test.each([
  ['Café Crème', 'cafe creme'],
  ['L’Œuvre', "l'oeuvre"],
  ['أبو', 'ابو'],
  ['الأمل', 'الامل'],
  ['بقالة', 'بقاله'],
  ['٢٣٧١', '2371'],
  ['۲۳۷۱', '2371'],
  ['مُستشفى', 'مستشفي'],
  ['شـــاي', 'شاي'],
  ['شيء', 'شي'],
  ['مؤسسة آل رائد', 'موسسه ال رايد'],
  ['\u200fﻻ', 'لا'],
  ['e\u0301', 'É'],
])('%s is found by %s', (written, typed) => expect(fold(written)).toBe(fold(typed)));

// Two words that folded alike would leave the set smaller than the list.
test('different words stay different', () => {
  const words = ['سمك', 'سمن', 'شمس', 'Pain', 'Pin', '12', '21'];
  expect(new Set(words.map(fold)).size).toBe(words.length);
});

test('only the digits of a code or a password change', () =>
  expect(plainDigits('Abé-١٢۳ة')).toBe('Abé-123ة'));
