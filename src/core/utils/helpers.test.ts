import { expect, test } from 'vitest';
import { getDistance } from '../../base/distance.ts';
import { ReadBarcodeGroup } from './barcodeGroup.ts';
import { validateEmail } from './email.ts';
import { hash256 } from './hash.ts';
import { ageOf } from './timeStamp.ts';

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

test('distances', () => {
  expect(getDistance(31.9539, 35.9106, 31.9539, 35.9106)).toBe(0);
  expect(getDistance(31.9539, 35.9106, 31.9539, 35.9116)).toBeCloseTo(94.3, 0);
  expect(getDistance(0, 0, 0, 180)).toBeCloseTo(180 * 60 * 1.1515 * 1609.344, 3);
});

test('SHA-256 of the UTF-8 bytes, in three forms', async () => {
  expect(await hash256('قهوة', 2)).toBe('16279a3c895acf10df4635d3364599fe4721da0c7047eb97c7b19fd773bd5402');
  expect(await hash256('abc', 1)).toBe('ungWv48Bz+pBQUDeXa4iI7ADYaOWF3qctBD/YfIAFa0=');
  expect(await hash256('abc')).toHaveLength(32);
});

test.each([
  ['lina@market.example.com', true],
  ['lina@market', false],
  ['lina@market..com', false],
  ['lina market@example.com', false],
])('%s is an address: %s', (text, valid) => {
  expect(validateEmail(text)).toBe(valid);
});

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
