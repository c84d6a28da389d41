/*
 * Evaluates expressions of calculated fields against one row and expects a list with one value;
 * broken expressions and unknown fields give null instead of an error.
 */
import { expect, test } from 'vitest';
import { getCalculatedFieldsValus } from './calculatedFields.ts';

const row = {
  Qty: 3,
  Price: 0.1,
  Code: '7',
  Name: "Al Hilal's",
  Note: null,
  Saved: new Date(2025, 6, 30, 14, 5),
  'Net total': 20,
};

// Results are compared exactly, so 3 * 0.1 may not come out as 0.30000000000000004.
// `[constructor]` must not find what objects inherit, and 100,000 open brackets must not overflow
// the stack.
test.each([
  ['[Qty] * [Price]', 0.3],
  ['2 + 3 * 4 - 6 / 2', 11],
  ['-(2 + [Lines.Qty]) % 4', -1],
  ['[Net total] / 0', null],
  ['Iif([Qty] = 0, 0, [Net total] / [Qty]) > 6.6', true],
  ["[Name] + ' (' + [Qty] & ')'", "Al Hilal's (3)"],
  ["[Name] = 'Al Hilal''s' and not [Qty] > 3 || false", true],
  ['[Code] >= 7 AND [Code] < 10', true],
  ['[Note] + [Qty]', 3],
  ["IsNull([Note], 'none')", 'none'],
  ["Substring([Saved], 0, 8) + Upper(Trim(' a '))", '20250730A'],
  ['Iif(IsNullOrEmpty([Note]), [Saved], null)', row.Saved],
  ['Round(2.345, 2) + Max(1, [Qty])', 5.35],
  ['[Missing]', null],
  ['[constructor]', null],
  // broken ones
  ['[Qty', null],
  ['(1 + 2', null],
  ['1 2', null],
  ['Iif(1, 2', null],
  ['alert(1)', null],
  ['toString()', null],
  ['', null],
  ['('.repeat(100_000), null],
])('%.60s is %s', (expression, value) => {
  expect(getCalculatedFieldsValus([row], expression)).toEqual([value]);
});
