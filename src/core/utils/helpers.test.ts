/*
 * Tables of cases pin down how a scanned text is split into codes, which texts pass as e-mail
 * addresses, and which class from 1 to 5 the age of a moment gets.
 */
import { expect, test } from 'vitest';
import { ageOf } from '../../base/dates.ts';
import { ReadBarcodeGroup, validateEmail } from './typedTexts.ts';

// The start index counts from 1, and 0 takes everything too. Empty pieces drop out, and without a
// separator the scan stays whole.
test.each([
  ['|', 2, 'H|A| B ', ['A', 'B']],
  ['|', 2, 'H|', []],
  ['|', 0, 'H|A|B', ['H', 'A', 'B']],
  ['n', 1, 'A\n\nB', ['A', 'B']],
  ['', 2, 'H|A', ['H|A']],
])('codes split at %j from %i on: %j', (GroupBarcodeSplitter, GroupBarcodeStartIndex, scan, codes) => {
  const item = { EnableGroupBarcode: 1, GroupBarcodeSplitter, GroupBarcodeStartIndex };
  expect(ReadBarcodeGroup(scan, item)).toEqual(codes);
  expect(ReadBarcodeGroup(scan, { ...item, EnableGroupBarcode: 0 })).toEqual([scan]);
});

test.each([
  ['lina@market.example.com', true],
  ['lina@market', false],
  ['lina@market..com', false],
  ['lina market@example.com', false],
])('%s is an address: %s', (text, valid) => {
  expect(validateEmail(text)).toBe(valid);
});

// Months count from 0, so (2025, 2, 1) is 1 March and seven days earlier is 22 February.
test.each([
  ['the same minute', new Date(2025, 2, 1, 9, 7, 59), 1],
  ['the same minute of another hour', new Date(2025, 2, 1, 6, 7), 2],
  ['yesterday, in another month', new Date(2025, 1, 28, 23, 59), 3],
  ['seven days ago', new Date(2025, 1, 22), 4],
  ['eight days ago', new Date(2025, 1, 21), 5],
  ['tomorrow', new Date(2025, 2, 2), 5],
  ['the same day of another year', new Date(2024, 2, 1, 9, 7), 5],
])('%s', (_, moment, age) => {
  expect(ageOf(moment, new Date(2025, 2, 1, 9, 7, 3))).toBe(age);
});
