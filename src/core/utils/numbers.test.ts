/*
 * Rounding, writing, reading and cutting of numbers are checked where binary fractions, negative
 * zero or odd input could spoil them. toBe tells -0 from 0, so rows expecting 0 also rule out a
 * negative zero.
 */
import { expect, test } from 'vitest';
import { cutDecimals, formatNumber, round, toFloat, toInt } from './numbers.ts';

// 1.005 * 100 is 100.49999999999999 in binary; trimmed to 15 digits it is 100.5 and rounds to 101.
test.each([
  [1.005, 2, 1.01],
  [-1.005, 2, -1.01],
  [1.0049, 2, 1],
  [2.5, 0, 3],
  [1.115 * 3, 2, 3.35], // 3.3449999999999998 in binary
  [0.1 + 0.2, 3, 0.3],
  [8_999_999_999.995, 2, 9_000_000_000],
  [1e-9, 3, 0],
  [-0.0001, 3, 0],
  [1e21, 3, 1e21],
])('%d with %i decimals is %d', (value, decimals, rounded) => {
  expect(round(value, decimals)).toBe(rounded);
});

test.each([
  [1234567.891, 2, '1,234,567.89'],
  [-5, 3, '-5.000'],
  [999, 0, '999'],
  [999.995, 2, '1,000.00'],
  [1.005, 2, '1.01'],
  [-0.001, 2, '0.00'],
  [0.5, 200, '0.500000000000000'],
])('%d with %i decimals is written %s', (value, decimals, text) => {
  expect(formatNumber(value, decimals)).toBe(text);
});

// In a replacement string "$&" would mean the matched text, so the separator has to be inserted
// through a function.
test('separators are the caller’s', () => {
  expect(formatNumber(1234.5, 2, '$&', ',')).toBe('1$&234,50');
});

test('numbers are read from whatever holds them', () => {
  expect(['12.9kg', '-7.5', '', 'x', '1e3', null, undefined, Number.NaN, -7.9].map(toInt)).toEqual([
    12, -7, 0, 0, 1, 0, 0, 0, -7,
  ]);
  expect(['12.50', '١٢٫٥', '', 'x', null].map(toFloat)).toEqual([12.5, 12.5, 0, 0, 0]);
});

// Places are capped at 15; 10 ** 400 would be Infinity and give NaN.
test('cut decimals are not rounded up', () => {
  expect(cutDecimals(99.999, 2)).toBe(99.99);
  expect(cutDecimals(1.15, 2)).toBe(1.15);
  expect(cutDecimals('-0.001', 2)).toBe(0);
  expect(cutDecimals(1.5, 400)).toBe(1.5);
});
